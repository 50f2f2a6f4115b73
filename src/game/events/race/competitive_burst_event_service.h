#pragma once

#include "game/events/leaderboards/leaderboard_event_service.h"

namespace events {

// The tokens of a level that counts for a race.
class CompetitiveBurstEventService : public LeaderboardEventService {
public:
    using LeaderboardEventService::LeaderboardEventService;

    std::optional<account::LevelLossInformation> GetLevelLossInformation(const match_scene::LevelParameters& level,
                                                                         const account::IEventProgressTracker& eventProgress) override;
};

}  // namespace events
