#pragma once

#include <functional>

#include "kit/framework/time/pause.h"
#include "services/events/leaderboards/leaderboard_modules.h"

namespace events {

// Keeps a league's leaderboard fresh: fetches it at an interval, and in between moves the player by the score that he has on this
// device. After the event's end only the backend's word counts.
class LeaderboardUpdateModule : public EventModule {
public:
    LeaderboardUpdateModule(int updateIntervalSeconds, Event& gameEvent, LeagueLeaderboardModule& leagueLeaderboardModule,
                            std::function<int()> getLocalScore)
        : m_updateIntervalSeconds(updateIntervalSeconds),
          m_gameEvent(gameEvent),
          m_leagueLeaderboardModule(leagueLeaderboardModule),
          m_getLocalScore(std::move(getLocalScore)) {}

    // Everybody on the board, as it was last read.
    const events::LeaderboardScores& LeaderboardScores() const { return m_leaderboardScores; }
    const std::optional<leaderboards::ScoreModel>& LocalPlayerScoreInLeaderboard() const { return m_localPlayerScoreInLeaderboard; }
    engine::Listeners<int> OnRankUpdated;

    // Whether the ranks are final. Those that were asked for before the end aren't, also when the studio has brought it forward since.
    bool IsLeaderboardUpToDateForEndTime() const;
    bool CanUpdateLeaderboard() const;
    // Fetches the board. The id is the one under which the player first registered. Offline nothing happens.
    engine::Task<> UpdateLeaderboardAsync(std::string fallbackGmIdToFind);
    // Fetches the board at once, unless a fetch has just failed.
    void ForceUpdate(const std::string& fallbackGmIdToFind);
    void UpdateLocalPlayerScoreWithLocalScoreIfRequired(int localScore);

private:
    void TakeRanks(FetchLeaderboardRanksOutput ranks, const std::string& fallbackGmIdToFind, engine::DateTime asked);

    const int m_updateIntervalSeconds;
    Event& m_gameEvent;
    LeagueLeaderboardModule& m_leagueLeaderboardModule;
    const std::function<int()> m_getLocalScore;
    bool m_leaderboardUpdateInProgress = false;
    events::LeaderboardScores m_leaderboardScores;
    std::optional<leaderboards::ScoreModel> m_localPlayerScoreInLeaderboard;
    engine::DateTime m_nextUpdateTime;
    framework::PauseAfterFailures m_pauseAfterFailures;
    engine::DateTime m_endOfFinalRanks;
};

}  // namespace events
