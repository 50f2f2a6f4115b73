#include "services/events/leaderboards/leaderboard_update_module.h"

#include "engine/base/undo.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/game_manager_service.h"
#include "services/events/event_service.h"

namespace events {

bool LeaderboardUpdateModule::IsLeaderboardUpToDateForEndTime() const { return m_endOfFinalRanks == m_gameEvent.EndTime(); }

bool LeaderboardUpdateModule::CanUpdateLeaderboard() const {
    const auto interval = engine::TimeSpan::Seconds(m_updateIntervalSeconds);
    return framework::IsPauseOver(m_gameEvent.UtcNow(), m_nextUpdateTime, interval) && !m_leaderboardUpdateInProgress;
}

engine::Task<> LeaderboardUpdateModule::UpdateLeaderboardAsync(std::string fallbackGmIdToFind) {
    if (m_leaderboardUpdateInProgress || !m_gameEvent.Service().Setup().gameManagerService.AuthenticatedAndOnline()) co_return;
    m_leaderboardUpdateInProgress = true;
    const engine::Undo done([this] { m_leaderboardUpdateInProgress = false; });
    // While the time is uncertain, the device's clock may be ahead. Ranks that are read then never count as final.
    const bool isTimeCertain = m_gameEvent.Service().Setup().timeService.IsCertain();
    const engine::DateTime asked = m_gameEvent.UtcNow();
    co_await m_leagueLeaderboardModule.RequestRanksAsync(/*forceFetch*/ true);
    TakeRanks(m_leagueLeaderboardModule.LeaderboardRanksData(), fallbackGmIdToFind, isTimeCertain ? asked : engine::DateTime());
    m_nextUpdateTime = asked + engine::TimeSpan::Seconds(m_updateIntervalSeconds);
}

// Takes in the ranks. If they couldn't be read, the board keeps its old ones, which may be the final ones already.
void LeaderboardUpdateModule::TakeRanks(FetchLeaderboardRanksOutput ranks, const std::string& fallbackGmIdToFind, engine::DateTime asked) {
    const bool isRead = ranks.Result == TaskWrapperResult::Succeeded;
    m_pauseAfterFailures.OnResult(isRead, m_gameEvent.UtcNow());
    if (!isRead) return;
    m_leaderboardScores = std::move(ranks.scores);
    if (const auto own = FindCurrentPlayer(m_leaderboardScores, fallbackGmIdToFind)) {
        m_localPlayerScoreInLeaderboard = own;
        OnRankUpdated(own->rank);
        UpdateLocalPlayerScoreWithLocalScoreIfRequired(m_getLocalScore());
    }
    if (asked >= m_gameEvent.EndTime()) m_endOfFinalRanks = m_gameEvent.EndTime();
}

void LeaderboardUpdateModule::ForceUpdate(const std::string& fallbackGmIdToFind) {
    if (m_leaderboardUpdateInProgress || !m_pauseAfterFailures.IsOver(m_gameEvent.UtcNow())) return;
    m_nextUpdateTime = m_gameEvent.UtcNow() - engine::TimeSpan::Seconds(1);
    UpdateLeaderboardAsync(fallbackGmIdToFind);
}

void LeaderboardUpdateModule::UpdateLocalPlayerScoreWithLocalScoreIfRequired(int localScore) {
    auto& own = m_localPlayerScoreInLeaderboard;
    if (m_gameEvent.UtcNow() > m_gameEvent.EndTime() || !own || own->rankedScore == localScore) return;
    own->rankedScore = localScore;
    for (LeaderboardScore& score : m_leaderboardScores) {
        if (score.IsCurrentPlayer()) score.scoreModel.rankedScore = localScore;
    }
    std::ranges::stable_sort(m_leaderboardScores, std::greater(), &LeaderboardScore::RankedScore);
    int rank = 0;
    for (LeaderboardScore& score : m_leaderboardScores) {
        score.scoreModel.rank = ++rank;
        if (!score.IsCurrentPlayer()) continue;
        own->rank = rank;
        OnRankUpdated(rank);
    }
}

}  // namespace events
