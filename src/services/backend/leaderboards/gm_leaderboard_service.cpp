#include "services/backend/leaderboards/gm_leaderboard_service.h"

#include "kit/foundation/codecs/url.h"
#include "kit/framework/time/time_provider.h"

namespace backend {

using engine::Task;

template <class Entry, class T>
static engine::OrderedMap<std::string, T> MapOfAnswer(const std::optional<std::vector<Entry>>& list, std::string Entry::* key,
                                                      T Entry::* value) {
    if (!list) throw engine::Error("The answer lacks its list");
    engine::OrderedMap<std::string, T> map;
    for (const Entry& entry : *list) {
        if (!map.TryAdd(entry.*key, entry.*value)) throw engine::Error("The answer names '" + entry.*key + "' twice");
    }
    return map;
}

std::string GMLeaderboardService::OwnScoresUrl() const { return Api() + "/player-scores/" + foundation::PathSegment(m_online.Id()); }

RouteDefinition::Builder GMLeaderboardService::Read(RouteKeys key, std::string url, const char* mediaType,
                                                    std::vector<int> expectedErrors) const {
    auto route = RouteTo(key, MethodType::GET, std::move(url));
    return route.AddAcceptHeaders({mediaType}).WithOutboundContentType(mediaType).AddExpectedErrors(expectedErrors);
}

Task<std::optional<GMLeaderboardService::Scores>> GMLeaderboardService::GetPlayerScores(OnComplete onComplete) {
    auto route = RouteTo(RouteKeys::GetPlayerScores, MethodType::GET, OwnScoresUrl());
    const auto answer = co_await Perform<PlayerScoresModel>(route.AddAcceptHeaders({PlayerScoresModel::k_contentType}));
    std::optional<Scores> scores;
    if (!answer.WasError) scores = MapOfAnswer(answer.scores, &TypedScore::type, &TypedScore::value);
    if (onComplete) onComplete(answer.WasError, answer.StatusCode);
    co_return scores;
}

Task<std::optional<GMLeaderboardService::GameCodes>> GMLeaderboardService::GetLeaderboardsList(OnComplete onComplete) {
    using Board = LeaderboardsListModel::LeaderboardModel;
    const auto answer = co_await Perform<LeaderboardsListModel>(
        Read(RouteKeys::GetLeaderboards, Api() + "/player-scores/leaderboards", LeaderboardsListModel::k_contentType, {}));
    std::optional<GameCodes> boards;
    if (!answer.WasError) boards = MapOfAnswer(answer.leaderboards, &Board::id, &Board::game_code);
    if (onComplete) onComplete(answer.WasError, answer.StatusCode);
    co_return boards;
}

Task<> GMLeaderboardService::PutPlayerScores(Scores data, std::string clan, OnComplete onComplete) {
    PlayerScoresRequestModel body;
    for (const auto& [type, value] : data) body.scores.push_back({type, value});
    if (!clan.empty()) body.clan = clan;
    auto route = RouteTo(RouteKeys::PutPlayerScores, MethodType::PUT, OwnScoresUrl());
    route.AddAcceptHeaders({PlayerScoresModel::k_contentType}).WithOutboundContentType(PlayerScoresRequestModel::k_contentType);
    co_await PerformAndReport<SimpleResponse>(route.WithBody(foundation::Json::Serialize(body)), onComplete);
}

Task<std::optional<LeaderboardMetadataModel>> GMLeaderboardService::GetLeaderboardMetadata(std::string url, OnComplete onComplete) {
    return PerformAndReport<LeaderboardMetadataModel>(
        Read(RouteKeys::GetLeaderboardMetadata, url, LeaderboardMetadataModel::k_contentType, {404}), onComplete);
}

Task<bool> GMLeaderboardService::IsLeaderboardActive(std::string url) {
    const auto metadata = co_await GetLeaderboardMetadata(url);
    if (!metadata) co_return false;
    const auto start = engine::DateTime::Parse(metadata->start_at);
    const auto end = engine::DateTime::Parse(metadata->end_at);
    const engine::DateTime now = m_time.UtcNow();
    co_return start&& now > *start && (end ? now < *end : metadata->end_at.empty());
}

Task<> GMLeaderboardService::PostPlayerToLeaderboard(std::string url, bool checkIfLeaderboardActive, OnComplete onComplete) {
    if (checkIfLeaderboardActive && m_online.AuthenticatedAndOnline() && !co_await IsLeaderboardActive(url)) {
        if (onComplete) onComplete(true, -1);
        co_return;
    }
    auto route = RouteTo(RouteKeys::PostPlayerToLeaderboard, MethodType::POST, url + "/players");
    co_await PerformAndReport<SimpleResponse>(route.AddExpectedErrors({404, 422}), onComplete);
}

Task<std::optional<LeaderboardRanksModel>> GMLeaderboardService::GetLeaderboardRanks(std::string url, bool appendRanks,
                                                                                     OnComplete onComplete, bool appendRecordsSize,
                                                                                     int recordsSize, std::string bucketId) {
    if (appendRanks) url += "/ranks";
    if (appendRecordsSize) url += "?records_size=" + std::to_string(recordsSize);
    if (!bucketId.empty()) url += (appendRecordsSize ? "&bucket=" : "?bucket=") + foundation::PercentEncode(bucketId);
    return PerformAndReport<LeaderboardRanksModel>(Read(RouteKeys::GetLeaderboardRanks, url, LeaderboardRanksModel::k_contentType, {404}),
                                                   onComplete);
}

Task<std::optional<LeaderboardRanksModel>> GMLeaderboardService::GetLeaderboardRanksAroundMe(std::string url, bool enableRanksCount,
                                                                                             int ranksCount, OnComplete onComplete) {
    url += "/ranks_around_me";
    if (enableRanksCount) url += "?records_size=" + std::to_string(ranksCount);
    return PerformAndReport<LeaderboardRanksModel>(
        Read(RouteKeys::GetLeaderboardRanksAroundMe, url, LeaderboardRanksModel::k_contentType, {404, 422}), onComplete);
}

Task<std::optional<FlushingLeaderboardModel>> GMLeaderboardService::GetFlushingLeaderboard(std::string countryCode, OnComplete onComplete) {
    const std::string region = countryCode.empty() ? "global" : foundation::PathSegment(countryCode);
    auto route = RouteTo(RouteKeys::GetFlushingLeaderboard, MethodType::GET, Api() + "/player-scores/leaderboards/flushing/" + region);
    return PerformAndReport<FlushingLeaderboardModel>(route.AddAcceptHeaders({FlushingLeaderboardModel::k_contentType}), onComplete);
}

}  // namespace backend
