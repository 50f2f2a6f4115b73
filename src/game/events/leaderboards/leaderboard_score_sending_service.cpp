#include "game/events/leaderboards/leaderboard_score_sending_service.h"

#include "services/leaderboards/leaderboards_service.h"

namespace events {

engine::Task<> LeaderboardScoreSendingService::SendScoresToLeaderboard() {
    EventService::Scores scores;
    for (const auto& [id, event] : m_eventService.GetAllEvents()) {
        if (const auto* const updater = dynamic_cast<const ILeaderboardScoreUpdater*>(event.get())) updater->UpdateScores(scores);
    }
    co_await m_leaderboardsService.SendScores(scores);
}

}  // namespace events
