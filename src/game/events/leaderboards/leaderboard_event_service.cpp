#include "game/events/leaderboards/leaderboard_event_service.h"

#include "engine/data/fields.h"
#include "engine/scene/template.h"

namespace events {

static const engine::Registered<LeaderboardEventServiceSettings> s_leaderboardEventServiceSettings;

void LeaderboardEventServiceSettings::Describe(engine::Fields& f) { f("EventProgressView", EventProgressView); }

account::LevelLossInformation LeaderboardEventService::AtStake(std::string text, int quantity) const {
    return {std::move(text), m_serviceSettings->EventProgressView, account::LevelLossInformation::Showing(quantity)};
}

}  // namespace events
