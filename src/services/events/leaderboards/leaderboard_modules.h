#pragma once

#include "services/events/event_module.h"
#include "services/events/leaderboards/leaderboard_task_runners.h"
#include "services/events/saved/saved_records.h"

// What puts an event on a leaderboard. These modules know how to register and to fetch; their event says when.
namespace events {

class Event;

// Makes the task that registers the player in a league and finds his team's leaderboard.
class LeagueRegistrationWrapper : public engine::Living {
public:
    struct Outcome {
        TaskWrapperResult result{};
        std::string leagueUrl;
        std::string teamLeaderboardUrl;
        int participantsCount = 0;
    };
    using OnCompleteCallback = engine::Callback<const Outcome&>;

    // `league` is the relation of the league's link in the event's player data.
    LeagueRegistrationWrapper(std::string league, dlc::GmContentEngineService& contentEngineService,
                              leaderboards::LeaderboardsService& service)
        : m_league(std::move(league)), m_contentEngineService(contentEngineService), m_leaderboardsService(service) {}

    // The league's address is looked up unless it is given.
    TaskWrapperPtr CreateRegistrationTask(const std::string& playerDataUrl, std::string leagueUrl, OnCompleteCallback callback);

private:
    void OnTaskCompleted(const TaskWrapperData& data);

    const std::string m_league;
    dlc::GmContentEngineService& m_contentEngineService;
    leaderboards::LeaderboardsService& m_leaderboardsService;
    std::string m_leagueUrl;
    OnCompleteCallback m_callback;
};

// Base of the modules that put an event on a leaderboard. An event has at most one, of whatever kind. Of each sort of request one is under
// way at a time.
class LeaderboardModule : public EventModule, public ILeaderboardScoreModule {
public:
    static constexpr int recordsSizeMaxValue = 100;

    LeaderboardModule(Event& parentEvent, leaderboards::LeaderboardsService& leaderboardsService, std::string scoreType)
        : m_parentEvent(parentEvent), m_leaderboardsService(leaderboardsService), m_scoreType(std::move(scoreType)) {}

    std::type_index GetBaseType() const override { return typeid(LeaderboardModule); }
    std::string ScoreType() const override { return m_scoreType; }
    std::string PlayerScoreId() const override;

    // Asks for the ranks; nothing happens before the player is registered.
    void RequestRanks(bool forceFetch);
    engine::Task<> RequestRanksAsync(bool forceFetch);
    // The ranks of the last request; empty when that has failed.
    FetchLeaderboardRanksOutput LeaderboardRanksData() const { return OutputOf<FetchLeaderboardRanksOutput>(m_lastRanks); }

protected:
    virtual std::string LeaderboardUrl() const = 0;

    LeagueRegistrationWrapper RegistrationFor(std::string league) const;
    // Starts a task, unless the one that is there is still under way.
    void StartTask(TaskWrapperPtr& task, std::string id, std::shared_ptr<ITaskRunner> runner, TaskWrapper::OnTaskCompleted onCompleted);
    static engine::Task<> CompletionOf(TaskWrapperPtr task);

    // The task's output, or an empty one, whose result is Unknown before the first task has completed and Failed after one that gave none.
    template <class Output>
    static Output OutputOf(const TaskWrapperData& data) {
        if (const auto output = data.GetTaskOutputDataOrDefault<Output>()) return *output;
        Output none;
        if (data.Result != TaskWrapperResult::Unknown) none.Result = TaskWrapperResult::Failed;
        return none;
    }

    Event& m_parentEvent;
    leaderboards::LeaderboardsService& m_leaderboardsService;

private:
    void OnRanksFetched(const TaskWrapperData& data) { m_lastRanks = data; }

    const std::string m_scoreType;
    TaskWrapperPtr m_getRanksTask;
    TaskWrapperData m_lastRanks;
};

// The event's leaderboard, out of which each race makes a smaller one of its own. The league's address is always looked up anew.
class CompetitiveRaceLeaderboardModule : public LeaderboardModule {
public:
    static constexpr const char* tier1UrlLinkRel = "tier-1";
    static constexpr const char* tier2UrlLinkRel = "tier-2";

    using LeaderboardModule::LeaderboardModule;

    // Make the tasks that register the player; the caller has to enqueue them.
    TaskWrapperPtr CreateInitialRegistrationTask();
    TaskWrapperPtr CreateFinalRegistrationTask();
    SavedDataRaceLeaderboard& RaceSavedData() const;

private:
    std::string LeaderboardUrl() const override { return RaceSavedData().LeaderboardUrl; }
    void OnInitialRegistration(const LeagueRegistrationWrapper::Outcome& outcome);
    void OnFinalRegistration(const LeagueRegistrationWrapper::Outcome& outcome);

    LeagueRegistrationWrapper m_initialRegistration = RegistrationFor(tier1UrlLinkRel);
    LeagueRegistrationWrapper m_finalRegistration = RegistrationFor(tier2UrlLinkRel);
};

// The board of the player's team in the event's league.
class LeagueLeaderboardModule : public LeaderboardModule {
public:
    static constexpr const char* leagueUrlLinkRel = "league";

    using LeaderboardModule::LeaderboardModule;

    // Makes a task that the caller has to enqueue.
    TaskWrapperPtr CreateRegistrationTask();
    SavedDataTeamLeaderboard& TeamSavedData() const;

    // Asks when the league starts and ends.
    void RequestLeagueLeaderboardData();
    engine::Task<> RequestLeagueLeaderboardDataAsync();
    FetchLeagueDataOutput LeagueLeaderboardData() const { return OutputOf<FetchLeagueDataOutput>(m_lastLeagueData); }

private:
    std::string LeaderboardUrl() const override { return TeamSavedData().LeaderboardUrl; }
    void OnRegistration(const LeagueRegistrationWrapper::Outcome& outcome);
    void OnLeagueDataFetched(const TaskWrapperData& data) { m_lastLeagueData = data; }

    LeagueRegistrationWrapper m_registration = RegistrationFor(leagueUrlLinkRel);
    TaskWrapperPtr m_getLeagueDataTask;
    TaskWrapperData m_lastLeagueData;
};

// A league in which clans are ranked too.
class CompetitiveClanLeaderboardModule : public LeagueLeaderboardModule {
public:
    using LeagueLeaderboardModule::LeagueLeaderboardModule;

    TaskWrapperPtr CreateCompetitiveClanRegistrationTask();
    SavedDataClansLeaderboard& ClansSavedData() const;

    void RequestCompetitiveRanks(bool forceFetch);
    engine::Task<> RequestCompetitiveRanksAsync(bool forceFetch);
    FetchClansLeaderboardRanksOutput ClansLeaderboardRanksData() const {
        return OutputOf<FetchClansLeaderboardRanksOutput>(m_lastClanRanks);
    }

    // Asks for the members of another clan.
    void RequestOtherClanLeaderboard(const std::string& clanId, bool forceFetch);
    engine::Task<FetchLeaderboardRanksOutput> RequestOtherClanRanksAsync(std::string clanId, bool forceFetch);

private:
    void OnClanRegistration(const TaskWrapperData& data);
    void OnClanRanksFetched(const TaskWrapperData& data) { m_lastClanRanks = data; }

    TaskWrapperPtr m_getCompetitiveRanksTask;
    TaskWrapperPtr m_getOtherRanksTask;
    TaskWrapperData m_lastClanRanks;
};

}  // namespace events
