#include "services/events/leaderboards/leaderboard_modules.h"

#include "engine/base/waits.h"
#include "services/backend/game_manager_service.h"
#include "services/events/event_service.h"

namespace events {

using engine::Task;

TaskWrapperPtr LeagueRegistrationWrapper::CreateRegistrationTask(const std::string& playerDataUrl, std::string leagueUrl,
                                                                 OnCompleteCallback callback) {
    m_leagueUrl = std::move(leagueUrl);
    m_callback = std::move(callback);
    TaskWrapper::Runners runners;
    if (m_leagueUrl.empty()) runners.Add(std::make_shared<FetchLeagueUrlTaskRunner>(m_contentEngineService, playerDataUrl, m_league));
    runners.Add(std::make_shared<RegisterToLeagueTaskRunner>(m_leaderboardsService, m_leagueUrl));
    runners.Add(std::make_shared<FetchTeamLeaderboardTaskRunner>(m_leaderboardsService, m_leagueUrl));
    return std::make_shared<TaskWrapper>("register-to-league-and-fetch-team",
                                         TaskWrapper::OnTaskCompleted(this, &LeagueRegistrationWrapper::OnTaskCompleted),
                                         std::move(runners));
}

void LeagueRegistrationWrapper::OnTaskCompleted(const TaskWrapperData& data) {
    if (data.Result != TaskWrapperResult::Succeeded) return m_callback({data.Result, m_leagueUrl});
    const auto found = data.GetTaskOutputDataOrDefault<FetchLeagueUrlOutput>();
    const auto team = data.GetTaskOutputDataOrDefault<FetchTeamLeaderboardOutput>();
    m_callback({data.Result, found ? found->LeagueUrl : m_leagueUrl, team->LeaderboardUrl, team->ParticipantsCount});
}

std::string LeaderboardModule::PlayerScoreId() const { return m_parentEvent.PlayerData().CollectableItemId; }

LeagueRegistrationWrapper LeaderboardModule::RegistrationFor(std::string league) const {
    return {std::move(league), m_parentEvent.Service().Setup().gameManagerService.ContentEngineService(), m_leaderboardsService};
}

void LeaderboardModule::StartTask(TaskWrapperPtr& task, std::string id, std::shared_ptr<ITaskRunner> runner,
                                  TaskWrapper::OnTaskCompleted onCompleted) {
    if (task && !task->IsCompleted()) return;
    task = std::make_shared<TaskWrapper>(std::move(id), std::move(onCompleted), TaskWrapper::Runners{std::move(runner)});
    m_parentEvent.Tasks().EnqueueTask(task);
}

Task<> LeaderboardModule::CompletionOf(TaskWrapperPtr task) {
    return engine::WaitUntil([task] { return !task || task->IsCompleted(); });
}

void LeaderboardModule::RequestRanks(bool forceFetch) {
    const std::string url = LeaderboardUrl();
    if (url.empty()) return;
    StartTask(
        m_getRanksTask, "fetch-ranks-data",
        std::make_shared<FetchLeaderboardRanksTaskRunner>(m_leaderboardsService, url, PlayerScoreId(), recordsSizeMaxValue, forceFetch),
        {this, &LeaderboardModule::OnRanksFetched});
}

Task<> LeaderboardModule::RequestRanksAsync(bool forceFetch) {
    RequestRanks(forceFetch);
    co_await CompletionOf(m_getRanksTask);
}

SavedDataRaceLeaderboard& CompetitiveRaceLeaderboardModule::RaceSavedData() const {
    return m_parentEvent.GetSavedDataOfType<SavedDataRaceLeaderboard>();
}

TaskWrapperPtr CompetitiveRaceLeaderboardModule::CreateInitialRegistrationTask() {
    return m_initialRegistration.CreateRegistrationTask(m_parentEvent.PlayerData().PlayerDataUrl, /*leagueUrl*/ "",
                                                        {this, &CompetitiveRaceLeaderboardModule::OnInitialRegistration});
}

TaskWrapperPtr CompetitiveRaceLeaderboardModule::CreateFinalRegistrationTask() {
    return m_finalRegistration.CreateRegistrationTask(m_parentEvent.PlayerData().PlayerDataUrl, /*leagueUrl*/ "",
                                                      {this, &CompetitiveRaceLeaderboardModule::OnFinalRegistration});
}

void CompetitiveRaceLeaderboardModule::OnInitialRegistration(const LeagueRegistrationWrapper::Outcome& outcome) {
    if (outcome.result == TaskWrapperResult::Succeeded)
        RaceSavedData().State = SavedDataRaceLeaderboard::RegistrationState::InitialRegistration;
}

void CompetitiveRaceLeaderboardModule::OnFinalRegistration(const LeagueRegistrationWrapper::Outcome& outcome) {
    if (outcome.result != TaskWrapperResult::Succeeded) return;
    RaceSavedData().State = SavedDataRaceLeaderboard::RegistrationState::FinalRegistration;
    RaceSavedData().LeaderboardUrl = outcome.teamLeaderboardUrl;
}

SavedDataTeamLeaderboard& LeagueLeaderboardModule::TeamSavedData() const {
    return m_parentEvent.GetSavedDataOfType<SavedDataTeamLeaderboard>();
}

TaskWrapperPtr LeagueLeaderboardModule::CreateRegistrationTask() {
    const EventPlayerData& playerData = m_parentEvent.PlayerData();
    return m_registration.CreateRegistrationTask(playerData.PlayerDataUrl, playerData.LeagueUrl,
                                                 {this, &LeagueLeaderboardModule::OnRegistration});
}

void LeagueLeaderboardModule::OnRegistration(const LeagueRegistrationWrapper::Outcome& outcome) {
    if (outcome.result != TaskWrapperResult::Succeeded) return;
    m_parentEvent.SetLeagueUrl(outcome.leagueUrl);
    TeamSavedData().LeaderboardUrl = outcome.teamLeaderboardUrl;
    TeamSavedData().ParticipantsCount = outcome.participantsCount;
}

void LeagueLeaderboardModule::RequestLeagueLeaderboardData() {
    const std::string& url = m_parentEvent.PlayerData().LeagueUrl;
    if (url.empty()) return;
    StartTask(m_getLeagueDataTask, "fetch-league-data", std::make_shared<FetchLeagueDataTaskRunner>(m_leaderboardsService, url),
              {this, &LeagueLeaderboardModule::OnLeagueDataFetched});
}

Task<> LeagueLeaderboardModule::RequestLeagueLeaderboardDataAsync() {
    RequestLeagueLeaderboardData();
    co_await CompletionOf(m_getLeagueDataTask);
}

SavedDataClansLeaderboard& CompetitiveClanLeaderboardModule::ClansSavedData() const {
    return m_parentEvent.GetSavedDataOfType<SavedDataClansLeaderboard>();
}

TaskWrapperPtr CompetitiveClanLeaderboardModule::CreateCompetitiveClanRegistrationTask() {
    const auto runner =
        std::make_shared<RegisterToClansLeaderboardTaskRunner>(m_leaderboardsService, m_parentEvent.PlayerData().ClansLeaderboardUrl);
    return std::make_shared<TaskWrapper>("register-to-clans-leaderboard",
                                         TaskWrapper::OnTaskCompleted(this, &CompetitiveClanLeaderboardModule::OnClanRegistration),
                                         TaskWrapper::Runners{runner});
}

void CompetitiveClanLeaderboardModule::OnClanRegistration(const TaskWrapperData& data) {
    ClansSavedData().RegistrationCompleted = data.Result == TaskWrapperResult::Succeeded;
}

void CompetitiveClanLeaderboardModule::RequestCompetitiveRanks(bool forceFetch) {
    StartTask(m_getCompetitiveRanksTask, "fetch-competitive-ranks-data",
              std::make_shared<FetchClansLeaderboardRanksTaskRunner>(m_leaderboardsService, m_parentEvent.PlayerData().ClansLeaderboardUrl,
                                                                     recordsSizeMaxValue, forceFetch),
              {this, &CompetitiveClanLeaderboardModule::OnClanRanksFetched});
}

Task<> CompetitiveClanLeaderboardModule::RequestCompetitiveRanksAsync(bool forceFetch) {
    RequestCompetitiveRanks(forceFetch);
    co_await CompletionOf(m_getCompetitiveRanksTask);
}

void CompetitiveClanLeaderboardModule::RequestOtherClanLeaderboard(const std::string& clanId, bool forceFetch) {
    StartTask(m_getOtherRanksTask, "fetch-other-ranks-data",
              std::make_shared<FetchLeaderboardRanksTaskRunner>(m_leaderboardsService, TeamSavedData().LeaderboardUrl, PlayerScoreId(),
                                                                recordsSizeMaxValue, forceFetch, clanId),
              {});
}

Task<FetchLeaderboardRanksOutput> CompetitiveClanLeaderboardModule::RequestOtherClanRanksAsync(std::string clanId, bool forceFetch) {
    RequestOtherClanLeaderboard(clanId, forceFetch);
    const TaskWrapperPtr task = m_getOtherRanksTask;
    co_await CompletionOf(task);
    co_return OutputOf<FetchLeaderboardRanksOutput>(task->Output());
}

}  // namespace events
