#include "game/events/leaderboards/leaderboard_score_sending_service.h"

#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "kit/framework/time/pause.h"
#include "services/leaderboards/leaderboards_service.h"

namespace events {

engine::Task<> LeaderboardScoreSendingService::SendScoresToLeaderboard() {
    if (!co_await SendPresentScores() && !m_isTryingAgain) TryAgainUntilSent();
}

engine::Task<> LeaderboardScoreSendingService::TryAgainUntilSent() {
    m_isTryingAgain = true;
    const engine::Undo done([this] { m_isTryingAgain = false; });
    framework::PauseAfterFailures pause;
    do {
        pause.OnResult(false, m_clock.UtcNow());
        co_await engine::Delay(m_clock, pause.Length());
    } while (!co_await SendPresentScores());
}

engine::Task<bool> LeaderboardScoreSendingService::SendPresentScores() {
    EventService::Scores scores;
    for (const auto& [id, event] : m_eventService.GetAllEvents()) {
        if (const auto* const updater = dynamic_cast<const ILeaderboardScoreUpdater*>(event.get())) updater->UpdateScores(scores);
    }
    co_return co_await m_leaderboardsService.SendScores(scores);
}

}  // namespace events
