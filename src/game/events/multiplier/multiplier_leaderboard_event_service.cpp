#include "game/events/multiplier/multiplier_leaderboard_event_service.h"

#include "game/events/multiplier/multiplier_leaderboard_event.h"

namespace events {

std::optional<account::LevelLossInformation> MultiplierLeaderboardEventService::GetLevelLossInformation(
    const match_scene::LevelParameters&, const account::IEventProgressTracker&) {
    const auto event = ActiveEvent<MultiplierLeaderboardEvent>();
    if (!event || event->MultiplierTier() < 1) return std::nullopt;
    return AtStake(event->ComponentProxyEvent().LoseLabel(), event->CurrentMultiplier());
}

}  // namespace events
