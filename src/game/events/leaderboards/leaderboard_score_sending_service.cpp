#include "game/events/leaderboards/leaderboard_score_sending_service.h"

#include <algorithm>

#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "game/events/leaderboards/leaderboard_event.h"
#include "kit/framework/time/pause.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "services/leaderboards/leaderboards_service.h"

namespace events {

engine::Task<> LeaderboardScoreSendingService::SendScoresToLeaderboard() {
    if (!co_await SendPresentScores() && !m_isTryingAgain) TryAgainUntilSent();
}

// Sends the scores if the backend lacks one of them. All phones come here in the same second, as an event begins and ends for all
// players at once, so those whose player has won nothing since stay silent.
void LeaderboardScoreSendingService::OnActiveEventsChanged() {
    const auto& accepted = m_leaderboardsService.LastAcceptedScores();
    const auto isOwed = [&](const auto& entry) {
        const int* const known = accepted.Find(entry.first);
        return entry.second != (known ? *known : 0);
    };
    if (std::ranges::any_of(PresentScores(), isOwed)) SendScoresToLeaderboard();
}

engine::Task<> LeaderboardScoreSendingService::TryAgainUntilSent() {
    m_isTryingAgain = true;
    const engine::Undo done([this] { m_isTryingAgain = false; });
    framework::PauseAfterFailures pause;
    do {
        pause.OnResult(false, m_clock.UtcNow());
        co_await engine::Delay(m_clock, pause.Length());
        while (m_conflicts.IsGameUndecided()) co_await engine::NextFrame();
    } while (!co_await SendPresentScores());
}

// Sends nothing, and returns false, while it is still open which saved game goes on: the points to send are those of that game.
engine::Task<bool> LeaderboardScoreSendingService::SendPresentScores() {
    co_return !m_conflicts.IsGameUndecided() && co_await m_leaderboardsService.SendScores(PresentScores());
}

EventService::Scores LeaderboardScoreSendingService::PresentScores() const {
    EventService::Scores scores;
    for (const auto& [id, event] : m_eventService.GetAllEvents()) {
        if (const auto* const ranked = dynamic_cast<const LeaderboardEvent*>(event.get())) ranked->UpdateScores(scores);
    }
    return scores;
}

}  // namespace events
