#include "services/leaderboards/gm_leaderboard_provider.h"

#include "services/backend/leaderboards/gm_clans_leaderboards_service.h"
#include "services/backend/leaderboards/gm_leaderboard_service.h"
#include "services/backend/leaderboards/gm_leagues_service.h"

namespace leaderboards {

using engine::Task;

namespace {

constexpr const char* k_leaderBoardKey = "leaderboard";
constexpr const char* k_registerURLKey = "register";
constexpr int k_flushingRecords = 100;

// A callback that keeps whether the request succeeded. The flag is shared, as the callback may outlive the caller.
struct ReportedSuccess {
    std::shared_ptr<bool> flag = std::make_shared<bool>(false);

    void operator()(bool hasError, int) const { *flag = !hasError; }
};

template <class Link>
engine::List<LinksModel> ToLinks(const std::vector<Link>& links) {
    engine::List<LinksModel> converted;
    for (const Link& link : links) converted.Add({link.href, link.rel});
    return converted;
}

engine::List<PublicScoreModel> ToPublicScores(const std::vector<backend::TypedScore>& scores) {
    engine::List<PublicScoreModel> converted;
    for (const backend::TypedScore& score : scores) converted.Add({score.type, score.value});
    return converted;
}

std::shared_ptr<const engine::Value> ToProfile(const engine::Value& profile) {
    return profile.IsNull() ? nullptr : std::make_shared<const engine::Value>(profile);
}

LeaderboardDataModel ToBoardData(const backend::FlushingLeaderboardModel& board) {
    LeaderboardDataModel data{
        board.leaderboardFlushTime, board.score_type, {board.ordering.begin(), board.ordering.end()}, ToLinks(board.links)};
    if (const auto& own = board.playerRank) {
        data.playerRank = ScoreModel{.currentPlayer = own->current_player,
                                     .delta = own->rank_delta,
                                     .newEntry = own->new_entry,
                                     .player = own->player,
                                     .playerProfile = ToProfile(own->playerProfile),
                                     .publicScores = ToPublicScores(own->public_scores),
                                     .rank = own->rank,
                                     .rankedScore = own->ranked_score};
    }
    return data;
}

ClanRankScoreModel ToClanEntry(const backend::ClanRankScoreModel& e) {
    return {e.bucket, e.clan, e.image, e.name, e.rank, e.rankDelta, e.newEntry, e.score, e.flagged};
}

ClansLeaderboardDataModel ToClanBoardData(const backend::ClansFlushingLeaderboardModel& board) {
    ClansLeaderboardDataModel data;
    data.leaderboardFlushTime = board.leaderboardFlushTime;
    data.leaderboardId = board.leaderboardId;
    data.links = ToLinks(board.links);
    data.ordering.assign(board.ordering.begin(), board.ordering.end());
    if (board.clanRank) data.clanRank = ToClanEntry(*board.clanRank);
    return data;
}

std::shared_ptr<ClanLeaderboardRanksModel> ToClanPage(const backend::ClanRanksModel& answer) {
    auto page = std::make_shared<ClanLeaderboardRanksModel>();
    page->links = ToLinks(answer.links);
    page->ordering.assign(answer.ordering.begin(), answer.ordering.end());
    page->scoreType = answer.scoreType;
    for (const auto& entry : answer.scores) page->scores.Add(ToClanEntry(entry));
    return page;
}

std::optional<TextMap> ToLinkMap(const std::optional<backend::ClansFlushingLeaderboardModel>& board) {
    if (!board) return std::nullopt;
    TextMap links;
    for (const backend::GenericLink& link : board->links) {
        if (!links.TryAdd(link.rel, link.href)) throw engine::Error("The clan board names the link '" + link.rel + "' twice");
    }
    return links;
}

}  // namespace

Task<std::optional<Scores>> GmLeaderboardProvider::GetPlayerScores() { return m_gmLeaderboardService.GetPlayerScores(); }

Task<bool> GmLeaderboardProvider::SendScores(Scores scores, std::string clan) {
    const ReportedSuccess sent;
    co_await m_gmLeaderboardService.PutPlayerScores(scores, clan, sent);
    co_return *sent.flag;
}

Fetch<LeaderboardRanksModel> GmLeaderboardProvider::GetLeaderboardRanks(std::string leaderboardUrl, bool appendRanks,
                                                                        bool appendRecordsSize, int recordsSize, std::string bucketId) {
    const auto answer =
        co_await m_gmLeaderboardService.GetLeaderboardRanks(leaderboardUrl, appendRanks, {}, appendRecordsSize, recordsSize, bucketId);
    if (!answer) co_return nullptr;
    auto page = std::make_shared<LeaderboardRanksModel>();
    for (const auto& e : answer->scores) {
        page->scores.Add({e.bucket, e.currentPlayer, e.delta, e.newEntry, e.player, ToProfile(e.playerProfile),
                          ToPublicScores(e.publicScores), e.rank, e.rankedScore});
    }
    page->links = ToLinks(answer->links);
    co_return page;
}

Fetch<LeaderboardDataAndRanks> GmLeaderboardProvider::GetFlushingLeaderboardRanks(std::string countryCode) {
    const auto answer = co_await m_gmLeaderboardService.GetFlushingLeaderboard(countryCode);
    if (!answer) co_return nullptr;
    auto board = std::make_shared<LeaderboardDataAndRanks>();
    board->data = ToBoardData(*answer);
    const std::string url = FindHref(board->data->links, k_leaderBoardKey);
    if (url.empty()) co_return nullptr;
    if (!FindHref(board->data->links, k_registerURLKey).empty()) {
        const ReportedSuccess registered;
        co_await m_gmLeaderboardService.PostPlayerToLeaderboard(url, /*checkIfLeaderboardActive*/ true, registered);
        if (!*registered.flag) co_return nullptr;
    }
    if (const auto page = co_await GetLeaderboardRanks(url, /*clanId*/ "", k_flushingRecords)) board->ranks = *page;
    co_return board;
}

Fetch<LeaderboardMetadataModel> GmLeaderboardProvider::GetLeaderboardMetadata(std::string leaderboardUrl) {
    const auto answer = co_await m_gmLeaderboardService.GetLeaderboardMetadata(leaderboardUrl);
    if (!answer) co_return nullptr;
    co_return std::make_shared<LeaderboardMetadataModel>(
        LeaderboardMetadataModel{answer->end_at, ToLinks(answer->links), answer->refresh_rate, answer->score_type, answer->start_at});
}

Task<bool> GmLeaderboardProvider::IsLeaderboardActive(std::string leaderboardUrl) {
    return m_gmLeaderboardService.IsLeaderboardActive(leaderboardUrl);
}

Task<std::optional<TextMap>> GmLeaderboardProvider::GetLeaderboardsList() { return m_gmLeaderboardService.GetLeaderboardsList(); }

Fetch<ClanLeaderboardsModel> GmLeaderboardProvider::GetClansLeaderboardsList() {
    const auto answer = co_await m_gmClansLeaderboardsService.GetAllClanLeaderboards();
    co_return answer ? std::make_shared<ClanLeaderboardsModel>(ClanLeaderboardsModel{answer->data, answer->leaderboardFlushTime}) : nullptr;
}

Task<std::optional<TextMap>> GmLeaderboardProvider::RegisterClanToGlobalLeaderboard(std::string clanUuid) {
    co_return ToLinkMap(co_await m_gmClansLeaderboardsService.PostGlobalFlushing(clanUuid));
}

Task<std::optional<TextMap>> GmLeaderboardProvider::RegisterClanToRegionalLeaderboard(std::string clanUuid) {
    co_return ToLinkMap(co_await m_gmClansLeaderboardsService.PostLocalFlushing(clanUuid));
}

Task<> GmLeaderboardProvider::GetClansLeaderboardsUrls(std::string countryCode) {
    ClearCaches();
    ClanLeaderboardFlushTime = {};
    const auto list = co_await GetClansLeaderboardsList();
    if (!list) co_return;
    if (const auto* const regional = list->data.Find(countryCode); regional && !countryCode.empty()) ClanRegionalLeaderboardUrl = *regional;
    if (const auto* const global = list->data.Find(backend::ClanLeaderboardsModel::globalLeaderboardKey))
        ClanGlobalLeaderboardUrl = *global;
    ClanLeaderboardFlushTime = list->LeaderboardFlushTime;
}

void GmLeaderboardProvider::ClearCaches() {
    ClanGlobalLeaderboardUrl.clear();
    ClanRegionalLeaderboardUrl.clear();
}

Fetch<ClanLeaderboardDataAndRanksModel> GmLeaderboardProvider::GetClanRanks(std::string clanUuid, Reach reach) {
    const std::string& learnedUrl = reach == Reach::Global ? ClanGlobalLeaderboardUrl : ClanRegionalLeaderboardUrl;
    if (learnedUrl.empty()) co_await GetClansLeaderboardsUrls(m_countryCode);
    const std::string url = learnedUrl;
    if (url.empty()) co_return nullptr;

    auto board = std::make_shared<ClanLeaderboardDataAndRanksModel>();
    if (!clanUuid.empty()) {
        auto& clans = m_gmClansLeaderboardsService;
        const auto answer = co_await (reach == Reach::Global ? clans.PostGlobalFlushing(clanUuid) : clans.PostLocalFlushing(clanUuid));
        if (answer) board->data = ToClanBoardData(*answer);
    }
    const auto page = co_await GetClansLeaderboardRanksByUrl(url);
    if (!page) co_return nullptr;
    board->ranks = *page;
    board->flushTime = ClanLeaderboardFlushTime;
    co_return board;
}

Fetch<ClanLeaderboardRanksModel> GmLeaderboardProvider::GetClansLeaderboardRanksByUrl(std::string url) {
    const auto answer = co_await m_gmClansLeaderboardsService.GetClanRanks(url);
    co_return answer ? ToClanPage(*answer) : nullptr;
}

Fetch<ClanLeaderboardRanksModel> GmLeaderboardProvider::GetClansLeaderboardRanksByUrl(std::string url, int recordSize) {
    const auto answer = co_await m_gmClansLeaderboardsService.GetClansLeaderboardRanks(url, recordSize);
    co_return answer.WasError ? nullptr : ToClanPage(answer);
}

Task<bool> GmLeaderboardProvider::RegisterClanToLeaderboardByUrl(std::string url) {
    co_return !(co_await m_gmClansLeaderboardsService.PostRegisterClanToLeaderboard(url)).WasError;
}

Fetch<LeagueResponse> GmLeaderboardProvider::GetLeague(std::string url) {
    const auto answer = co_await m_gmLeaguesService.GetLeague(url);
    co_return answer.WasError ? nullptr
                              : std::make_shared<LeagueResponse>(LeagueResponse{answer.startAt, answer.endAt, ToLinks(answer.links)});
}

Fetch<MyTeamResponse> GmLeaderboardProvider::GetMyTeam(std::string url) {
    const auto answer = co_await m_gmLeaguesService.GetMyTeam(url);
    if (answer.WasError) co_return nullptr;
    co_return std::make_shared<MyTeamResponse>(MyTeamResponse{answer.playerRank, answer.participantsAtStartNumber, ToLinks(answer.links)});
}

Task<LeagueRegistrationStatus> GmLeaderboardProvider::RegisterToLeagueByUrl(std::string url) {
    switch ((co_await m_gmLeaguesService.PutRegistration(url)).GetStatus()) {
        case backend::LeagueRegistrationStatus::Success: co_return LeagueRegistrationStatus::Success;
        case backend::LeagueRegistrationStatus::FailedLeaderboardEnded: co_return LeagueRegistrationStatus::FailedLeaderboardEnded;
        default: co_return LeagueRegistrationStatus::Failed;
    }
}

}  // namespace leaderboards
