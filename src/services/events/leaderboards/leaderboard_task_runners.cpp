#include "services/events/leaderboards/leaderboard_task_runners.h"

#include "services/dlc/content_engine/gm_content_engine_service.h"
#include "services/events/event_log.h"
#include "services/events/saved/saved_records.h"
#include "services/leaderboards/leaderboards_service.h"

namespace events {

using engine::Task;

template <class Output>
static std::shared_ptr<Output> OutputOfStep(bool hasSucceeded) {
    auto output = std::make_shared<Output>();
    output->Result = hasSucceeded ? TaskWrapperResult::Succeeded : TaskWrapperResult::Failed;
    return output;
}

static std::optional<engine::DateTime> TimeOfLeague(const leaderboards::LeagueResponse& league, const std::string& text,
                                                    const char* which) {
    if (const auto time = engine::DateTime::Parse(text)) return engine::DateTime{time->ticks, engine::DateTimeKind::Utc};
    engine::Value::Array links;
    for (const auto& link : league.links) links.push_back(engine::Value::Object{{"href", link.href}, {"rel", link.rel}});
    const engine::Value::Object answer{{"startAt", league.startAt}, {"endAt", league.endAt}, {"links", links}};
    EventLog().ErrorFormat("[EventService] Failing to update the {} of the league data '{}'.", which, engine::WriteJson(answer));
    return std::nullopt;
}

std::optional<leaderboards::ScoreModel> FindCurrentPlayer(LeaderboardScores& scores, std::string_view fallbackGmId) {
    const auto marked = std::find_if(scores.rbegin(), scores.rend(), std::mem_fn(&LeaderboardScore::IsCurrentPlayer));
    if (marked != scores.rend()) return marked->scoreModel;
    if (fallbackGmId.empty()) return std::nullopt;
    for (LeaderboardScore& score : scores) {
        if (score.scoreModel.player.find(fallbackGmId) == std::string::npos) continue;
        score.scoreModel.currentPlayer = true;
        return score.scoreModel;
    }
    return std::nullopt;
}

Task<TaskOutputPtr> FetchLeagueUrlTaskRunner::RunTaskWithResult(TaskWrapperData&, std::stop_token) {
    const auto playerData = co_await m_contentEngineService.GetPlayerData(m_playerDataUrl);
    const std::string url = playerData.WasError ? std::string() : backend::FindHref(playerData.links, m_linkName);
    const auto output = OutputOfStep<FetchLeagueUrlOutput>(!url.empty());
    output->LeagueUrl = url;
    co_return output;
}

std::string LeagueTaskRunnerBase::LeagueUrl(const TaskWrapperData& data) const {
    const auto found = data.GetTaskOutputDataOrDefault<FetchLeagueUrlOutput>();
    return m_url.empty() && found ? found->LeagueUrl : m_url;
}

Task<TaskOutputPtr> RegisterToLeagueTaskRunner::RunTaskWithResult(TaskWrapperData& data, std::stop_token) {
    const auto status = co_await m_service.PutRegistration(LeagueUrl(data) + "/registration");
    const auto output = OutputOfStep<RegisterToLeagueOutput>(status == leaderboards::LeagueRegistrationStatus::Success);
    output->registerToLeagueOutput = status;
    co_return output;
}

Task<TaskOutputPtr> FetchTeamLeaderboardTaskRunner::RunTaskWithResult(TaskWrapperData& data, std::stop_token) {
    using Output = FetchTeamLeaderboardOutput;
    const std::string leagueUrl = LeagueUrl(data);
    if (leagueUrl.empty()) co_return OutputOfStep<Output>(false);
    const auto team = co_await m_service.GetMyTeam(leagueUrl + "/my-team");
    const std::string url = team ? leaderboards::FindHref(team->links, Output::teamLeaderboardLinkRel) : std::string();
    if (url.empty() || team->participantsAtStartNumber.value_or(1) < 1) co_return OutputOfStep<Output>(false);

    const auto output = OutputOfStep<Output>(true);
    output->LeaderboardUrl = url;
    output->ParticipantsCount = team->participantsAtStartNumber.value_or(SavedDataTeamLeaderboard::k_noCount);
    co_return output;
}

Task<TaskOutputPtr> FetchLeagueDataTaskRunner::RunTaskWithResult(TaskWrapperData&, std::stop_token) {
    const auto league = co_await m_service.GetLeague(m_url);
    if (!league) co_return OutputOfStep<FetchLeagueDataOutput>(false);
    const auto start = TimeOfLeague(*league, league->startAt, "start time");
    const auto end = TimeOfLeague(*league, league->endAt, "end time");
    const auto output = OutputOfStep<FetchLeagueDataOutput>(start && end);
    output->StartAt = start.value_or(engine::DateTime());
    output->EndAt = end.value_or(engine::DateTime());
    co_return output;
}

Task<TaskOutputPtr> FetchLeaderboardRanksTaskRunner::RunTaskWithResult(TaskWrapperData&, std::stop_token) {
    if (m_url.empty()) co_return OutputOfStep<FetchLeaderboardRanksOutput>(false);
    const auto page =
        co_await m_service.GetLeaderboardRanksByUrl(m_url, /*appendRanks*/ !m_url.ends_with(ranksEnding),
                                                    /*appendRecordsSize*/ m_recordsSize > 0, m_recordsSize, m_clanId, m_forceFetch);
    const auto output = OutputOfStep<FetchLeaderboardRanksOutput>(page != nullptr);
    if (!page) co_return output;
    for (const leaderboards::ScoreModel& entry : page->scores) {
        const auto asked = std::ranges::find(entry.publicScores, m_scoreType, &leaderboards::PublicScoreModel::type);
        output->scores.Add({entry, asked == entry.publicScores.end() ? LeaderboardScore::k_noValue : asked->value});
        if (entry.currentPlayer) output->currentPlayerScore = entry;
    }
    co_return output;
}

Task<TaskOutputPtr> FetchClansLeaderboardRanksTaskRunner::RunTaskWithResult(TaskWrapperData&, std::stop_token) {
    const auto page = co_await m_service.GetClansLeaderboardRanksByUrl(m_url, m_recordsSize, m_forceFetch);
    const auto output = OutputOfStep<FetchClansLeaderboardRanksOutput>(page != nullptr);
    if (page) output->clanRanksModel = *page;
    co_return output;
}

Task<TaskOutputPtr> RegisterToClansLeaderboardTaskRunner::RunTaskWithResult(TaskWrapperData&, std::stop_token) {
    co_return OutputOfStep<RegisterToClanLeaderboardOutput>(co_await m_service.RegisterClanToLeaderboardByUrl(m_url));
}

}  // namespace events
