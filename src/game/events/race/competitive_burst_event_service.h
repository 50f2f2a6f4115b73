#pragma once

#include "game/events/leaderboards/leaderboard_event_service.h"

namespace events {

// Tells a player who gives a level up how many tokens that would cost him in his race.
class CompetitiveBurstEventService : public LeaderboardEventService {
public:
    using LeaderboardEventService::LeaderboardEventService;

    std::optional<account::LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                         const account::IEventProgressTracker& eventProgress) override;
};

}  // namespace events
