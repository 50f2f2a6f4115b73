#pragma once

#include "game/events/core/deferred_event_services.h"
#include "kit/framework/services/service.h"
#include "services/events/event_service.h"

namespace account {
class GameAccountConflictMonitoringService;
}

namespace leaderboards {
class LeaderboardsService;
}

namespace events {

// Sends the scores of all events in one request: after every level, and when events become active with points that the backend may not
// have, as they do at a start. If that fails it tries again by itself, for an event may end before another level is won.
class LeaderboardScoreSendingService : public engine::Living, public framework::IService, public IScoreSender {
public:
    LeaderboardScoreSendingService(const EventService& eventService, leaderboards::LeaderboardsService& leaderboardsService,
                                   const account::GameAccountConflictMonitoringService& conflicts, const engine::IDeviceClock& clock)
        : m_eventService(eventService), m_leaderboardsService(leaderboardsService), m_conflicts(conflicts), m_clock(clock) {}

    engine::Task<> SendScoresToLeaderboard() override;
    void OnActiveEventsChanged();

private:
    EventService::Scores PresentScores() const;
    // Sends the scores; true when the backend has them.
    engine::Task<bool> SendPresentScores();
    engine::Task<> TryAgainUntilSent();

    const EventService& m_eventService;
    leaderboards::LeaderboardsService& m_leaderboardsService;
    const account::GameAccountConflictMonitoringService& m_conflicts;
    const engine::IDeviceClock& m_clock;
    bool m_isTryingAgain = false;
};

}  // namespace events
