#pragma once

#include <limits>

#include "services/events/tasks/task_wrapper.h"
#include "services/leaderboards/leaderboard_models.h"

namespace dlc {
class GmContentEngineService;
}

namespace leaderboards {
class LeaderboardsService;
}

// The steps by which an event joins a league and reads its ranks. An output of a step that failed is empty.
namespace events {

struct LeaderboardScore {
    static constexpr int k_noValue = std::numeric_limits<int>::min();

    leaderboards::ScoreModel scoreModel;
    int scoreValue = k_noValue;  // the entry's public score of the type that was asked for

    bool IsCurrentPlayer() const { return scoreModel.currentPlayer; }
    int RankedScore() const { return scoreModel.rankedScore; }
};
using LeaderboardScores = engine::List<LeaderboardScore>;

struct FetchLeaderboardRanksOutput : TaskOutput {
    LeaderboardScores scores;
    std::optional<leaderboards::ScoreModel> currentPlayerScore;
};

struct FetchClansLeaderboardRanksOutput : TaskOutput {
    leaderboards::ClanLeaderboardRanksModel clanRanksModel;
};

struct FetchLeagueDataOutput : TaskOutput {
    engine::DateTime StartAt;
    engine::DateTime EndAt;
};

struct FetchLeagueUrlOutput : TaskOutput {
    std::string LeagueUrl;
};

struct FetchTeamLeaderboardOutput : TaskOutput {
    static constexpr const char* teamLeaderboardLinkRel = "team-leaderboard";

    int ParticipantsCount = 0;
    std::string LeaderboardUrl;
};

struct RegisterToLeagueOutput : TaskOutput {
    leaderboards::LeagueRegistrationStatus registerToLeagueOutput{};
};

struct RegisterToClanLeaderboardOutput : TaskOutput {};

// The player's entry. The backend doesn't mark it for one who has become another player since he registered; then it is found by
// the id of that time, and marked.
std::optional<leaderboards::ScoreModel> FindCurrentPlayer(LeaderboardScores& scores, std::string_view fallbackGmId);

class FetchLeagueUrlTaskRunner : public ITaskRunner {
public:
    FetchLeagueUrlTaskRunner(dlc::GmContentEngineService& contentEngineService, std::string playerDataUrl, std::string linkName)
        : m_contentEngineService(contentEngineService), m_playerDataUrl(std::move(playerDataUrl)), m_linkName(std::move(linkName)) {}

    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;
    bool operator==(const FetchLeagueUrlTaskRunner& other) const {
        return m_playerDataUrl == other.m_playerDataUrl && m_linkName == other.m_linkName;
    }

private:
    dlc::GmContentEngineService& m_contentEngineService;
    const std::string m_playerDataUrl;
    const std::string m_linkName;
};

// A step that asks the leaderboards service at one address.
class LeaderboardTaskRunnerBase : public ITaskRunner {
public:
    explicit LeaderboardTaskRunnerBase(leaderboards::LeaderboardsService& service, std::string url = {})
        : m_service(service), m_url(std::move(url)) {}

protected:
    leaderboards::LeaderboardsService& m_service;
    const std::string m_url;
};

// A step that, without an address of its own, takes the league that an earlier step has found.
class LeagueTaskRunnerBase : public LeaderboardTaskRunnerBase {
public:
    using LeaderboardTaskRunnerBase::LeaderboardTaskRunnerBase;

    bool operator==(const LeagueTaskRunnerBase& other) const { return typeid(*this) == typeid(other) && m_url == other.m_url; }

protected:
    std::string LeagueUrl(const TaskWrapperData& data) const;
};

class RegisterToLeagueTaskRunner : public LeagueTaskRunnerBase {
public:
    using LeagueTaskRunnerBase::LeagueTaskRunnerBase;
    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;
};

// Fetches the team's leaderboard; fails for a team that nobody is in.
class FetchTeamLeaderboardTaskRunner : public LeagueTaskRunnerBase {
public:
    using LeagueTaskRunnerBase::LeagueTaskRunnerBase;
    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;
};

class FetchLeagueDataTaskRunner : public LeaderboardTaskRunnerBase {
public:
    using LeaderboardTaskRunnerBase::LeaderboardTaskRunnerBase;
    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;
};

class FetchLeaderboardRanksTaskRunner : public LeaderboardTaskRunnerBase {
public:
    static constexpr const char* ranksEnding = "/ranks";

    FetchLeaderboardRanksTaskRunner(leaderboards::LeaderboardsService& service, std::string leaderboardUrl, std::string scoreType,
                                    int recordsSize, bool forceFetch, std::string clanId = {})
        : LeaderboardTaskRunnerBase(service, std::move(leaderboardUrl)),
          m_scoreType(std::move(scoreType)),
          m_recordsSize(recordsSize),
          m_forceFetch(forceFetch),
          m_clanId(std::move(clanId)) {}

    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;
    bool operator==(const FetchLeaderboardRanksTaskRunner& other) const {
        return m_url == other.m_url && m_scoreType == other.m_scoreType && m_recordsSize == other.m_recordsSize &&
               m_clanId == other.m_clanId;
    }

private:
    const std::string m_scoreType;
    const int m_recordsSize;
    const bool m_forceFetch;
    const std::string m_clanId;
};

class FetchClansLeaderboardRanksTaskRunner : public LeaderboardTaskRunnerBase {
public:
    FetchClansLeaderboardRanksTaskRunner(leaderboards::LeaderboardsService& service, std::string url, int recordsSize, bool forceFetch)
        : LeaderboardTaskRunnerBase(service, std::move(url)), m_recordsSize(recordsSize), m_forceFetch(forceFetch) {}

    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;

private:
    const int m_recordsSize;
    const bool m_forceFetch;
};

class RegisterToClansLeaderboardTaskRunner : public LeaderboardTaskRunnerBase {
public:
    using LeaderboardTaskRunnerBase::LeaderboardTaskRunnerBase;
    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData& data, std::stop_token token) override;
};

}  // namespace events
