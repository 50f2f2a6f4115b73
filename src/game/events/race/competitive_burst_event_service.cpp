#include "game/events/race/competitive_burst_event_service.h"

#include "game/events/race/competitive_burst_event.h"

namespace events {

std::optional<account::LevelLossInformation> CompetitiveBurstEventService::GetLevelLossInformation(
    const match_scene::LevelParameters&, const account::IEventProgressTracker& eventProgress) {
    const auto event = ActiveEvent<CompetitiveBurstEvent>();
    const int tokens = event ? event->GetCurrentLevelProgress(eventProgress.CollectedItems()) : 0;
    if (tokens <= 0) return std::nullopt;
    return AtStake(event->ComponentProxyEvent().LoseLabel(), tokens);
}

}  // namespace events
