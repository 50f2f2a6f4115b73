/*
 * Reads score types and values out of editor rows, lists the fields of a player profile, and finds
 * the player's clan through a function handed in from outside. SetClanIdDelegate has to come
 * before GetClanId, which otherwise completes at once with none.
 */
#include "services/leaderboards/leaderboard_debug_parts.h"

#include "engine/base/text.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text_field.h"

namespace leaderboards {

static const engine::Registered<ScoreItem> s_scoreItem;
static const engine::Registered<ClanIdInjector> s_clanIdInjector;

void LeaderboardsPlayerProfile::Describe(engine::Fields& f) {
    f("linked", linked)("flagged", flagged)("picture", picture)("display-name", displayName)("nickname", nickname);
    f("clan-name", clanName)("clan-id", clanId);
}

std::string ScoreItem::ScoreType() const { return scoreType->Text(); }

// The text " 42 " gives 42. The caller can't tell a typed 0 from a text that is no number.
int ScoreItem::ScoreValue() const { return engine::ParseInt(engine::Trim(score->Text())).value_or(0); }

void ScoreItem::Describe(engine::Fields& f) { f("scoreType", scoreType)("score", score); }

void ClanIdInjector::SetClanIdDelegate(engine::SceneObject& root, GetClanIdDelegate callback) {
    // Without an injector on the root or below it, the function is dropped silently.
    if (const auto injector = root.FindInChildren<ClanIdInjector>()) injector->m_clanIdDelegate = std::move(callback);
}

engine::Task<std::optional<std::string>> ClanIdInjector::GetClanId() const {
    return m_clanIdDelegate ? m_clanIdDelegate() : engine::CompletedTask(std::optional<std::string>());
}

}  // namespace leaderboards
