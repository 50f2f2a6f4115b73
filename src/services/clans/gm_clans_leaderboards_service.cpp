/*
 * Reads the clan leaderboards and enters clans on them. Some routes have fixed paths under
 * "/player-scores/clan-ranks", while others use an address supplied by the caller through
 * RouteToUrl. Calls made through Reported take a completion callback and give an optional model.
 * Those made through Perform take no callback and give the response object itself.
 */
#include "services/clans/gm_clans_leaderboards_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"

namespace clans {

using backend::MethodType;
using backend::OnComplete;
using backend::RouteKeys;
using engine::Task;

Task<std::optional<ClanLeaderboardsModel>> GMClansLeaderboardsService::GetAllClanLeaderboards(OnComplete onComplete) {
    auto route = m_service.Route(RouteKeys::GetClanLeaderboards, MethodType::GET, "/player-scores/clan-ranks/leaderboards");
    return Reported<ClanLeaderboardsModel>(route.AddAcceptHeaders({ClanLeaderboardsModel::k_contentType}), std::move(onComplete));
}

// Differs from PostGlobalFlushing in the endpoint alone: for a clan "c1" the path ends in
// "/flushing/c1" here and in "/flushing/global/c1" there.
auto GMClansLeaderboardsService::PostLocalFlushing(const std::string& clanUuid, OnComplete onComplete) -> Flushing {
    return PostFlushing("/player-scores/clan-ranks/flushing", clanUuid, std::move(onComplete));
}

auto GMClansLeaderboardsService::PostGlobalFlushing(const std::string& clanUuid, OnComplete onComplete) -> Flushing {
    return PostFlushing("/player-scores/clan-ranks/flushing/global", clanUuid, std::move(onComplete));
}

// Both scopes share the route key and the answer model. The slash before the clan is added here,
// so endpoint must not end with one.
auto GMClansLeaderboardsService::PostFlushing(const std::string& endpoint, const std::string& clanUuid, OnComplete onComplete) -> Flushing {
    using Model = ClansFlushingLeaderboardModel;
    auto route =
        m_service.Route(RouteKeys::PostClansFlushingLeaderboard, MethodType::POST, endpoint + "/" + foundation::PathSegment(clanUuid));
    return Reported<Model>(route.AddAcceptHeaders({Model::k_contentType}), std::move(onComplete));
}

// The address is used as given, so any query it needs must already be in it.
Task<std::optional<ClanRanksModel>> GMClansLeaderboardsService::GetClanRanks(std::string url, OnComplete onComplete) {
    auto route = RouteToUrl(RouteKeys::GetClanRanks, MethodType::GET, std::move(url));
    return Reported<ClanRanksModel>(route.AddAcceptHeaders({ClanRanksModel::k_contentType}), std::move(onComplete));
}

Task<std::optional<ClanRanksAroundMeModel>> GMClansLeaderboardsService::GetClanRanksAroundMe(std::string url, OnComplete onComplete) {
    auto route = RouteToUrl(RouteKeys::GetClanRanksAroundMe, MethodType::GET, std::move(url));
    return Reported<ClanRanksAroundMeModel>(route.AddAcceptHeaders({ClanRanksAroundMeModel::k_contentType}), std::move(onComplete));
}

Task<ClanRanksResponse> GMClansLeaderboardsService::GetClansLeaderboardRanks(std::string url, int recordsSize) {
    // The size opens the query, so the address must come without one. A size of 50 appends
    // "?records_size=50"; zero or a negative number leaves the address unchanged.
    if (recordsSize > 0) url += "?records_size=" + std::to_string(recordsSize);
    auto route = RouteToUrl(RouteKeys::GetClansLeaderboardRanks, MethodType::GET, std::move(url));
    return Perform<ClanRanksResponse>(route.AddAcceptHeaders({ClanRanksResponse::k_contentType}));
}

// The answer is read as a SimpleResponse, and no accepted type is added to the route here.
Task<backend::SimpleResponse> GMClansLeaderboardsService::PostRegisterClanToLeaderboard(std::string url) {
    return Perform<backend::SimpleResponse>(RouteToUrl(RouteKeys::PostRegisterClanToLeaderboard, MethodType::POST, std::move(url)));
}

}  // namespace clans
