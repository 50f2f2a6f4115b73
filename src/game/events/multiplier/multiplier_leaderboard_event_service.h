#pragma once

#include "game/events/leaderboards/leaderboard_event_service.h"

namespace events {

// The multiplier that the player has built up.
class MultiplierLeaderboardEventService : public LeaderboardEventService {
public:
    using LeaderboardEventService::LeaderboardEventService;

    std::optional<account::LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                         const account::IEventProgressTracker& eventProgress) override;
};

}  // namespace events
