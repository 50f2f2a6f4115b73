#include "game/events/leaderboards/leaderboard_score_sending_service.h"

#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "services/leaderboards/leaderboards_service.h"

namespace events {

static constexpr float k_firstPauseSeconds = 2, k_longestPauseSeconds = 60;

engine::Task<> LeaderboardScoreSendingService::SendScoresToLeaderboard() {
    if (!co_await TrySend()) GoOnTrying();
}

engine::Task<bool> LeaderboardScoreSendingService::TrySend() {
    EventService::Scores scores;
    for (const auto& [id, event] : m_eventService.GetAllEvents()) {
        if (const auto* const updater = dynamic_cast<const ILeaderboardScoreUpdater*>(event.get())) updater->UpdateScores(scores);
    }
    return m_leaderboardsService.SendScores(scores);
}

engine::Task<> LeaderboardScoreSendingService::GoOnTrying() {
    if (std::exchange(m_isTrying, true)) co_return;
    const engine::Undo done([this] { m_isTrying = false; });
    float pause = k_firstPauseSeconds;
    do {
        co_await engine::GameSeconds(pause);
        pause = std::min(2 * pause, k_longestPauseSeconds);
    } while (!co_await TrySend());
}

}  // namespace events
