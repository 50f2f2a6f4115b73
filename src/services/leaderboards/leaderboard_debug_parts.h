#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/task.h"
#include "engine/scene/component.h"

namespace engine {
class TextField;
}

// What the debug pages of the leaderboards are made of.
namespace leaderboards {

// A profile as the studio's other games write it.
struct LeaderboardsPlayerProfile {
    bool linked = false;
    bool flagged = false;
    std::string picture;
    std::string displayName;
    std::string nickname;
    std::string clanName;
    std::string clanId;

    void Describe(engine::Fields& f);
};

// One row of the score editor.
class ScoreItem : public engine::Component {
public:
    std::string ScoreType() const;
    // The number in the row's field; 0 for a text that is no number.
    int ScoreValue() const;

    void Describe(engine::Fields& f) override;

    engine::Ref<engine::TextField> scoreType;
    engine::Ref<engine::TextField> score;
};

// Lets a game that has clans tell the debug pages which clan the player is in.
class ClanIdInjector : public engine::Component {
public:
    using GetClanIdDelegate = std::function<engine::Task<std::optional<std::string>>()>;

    // Sets the function that finds the player's clan, for the first injector on the object or below it.
    static void SetClanIdDelegate(engine::SceneObject& root, GetClanIdDelegate callback);
    // The player's clan; none while nobody has told whom to ask.
    engine::Task<std::optional<std::string>> GetClanId() const;

private:
    GetClanIdDelegate m_clanIdDelegate;
};

}  // namespace leaderboards
