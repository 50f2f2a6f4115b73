#include "services/backend/leaderboards/gm_clans_leaderboards_service.h"

#include "kit/foundation/codecs/url.h"

namespace backend {

using engine::Task;

template <class T>
Task<std::optional<T>> GMClansLeaderboardsService::Ask(RouteKeys key, MethodType method, std::string url, OnComplete onComplete) {
    return PerformAndReport<T>(RouteTo(key, method, url).AddAcceptHeaders({T::k_contentType}), onComplete);
}

Task<std::optional<ClanLeaderboardsModel>> GMClansLeaderboardsService::GetAllClanLeaderboards(OnComplete onComplete) {
    return Ask<ClanLeaderboardsModel>(RouteKeys::GetClanLeaderboards, MethodType::GET, Api() + "/player-scores/clan-ranks/leaderboards",
                                      onComplete);
}

Task<std::optional<ClansFlushingLeaderboardModel>> GMClansLeaderboardsService::PostLocalFlushing(std::string clanUuid,
                                                                                                 OnComplete onComplete) {
    return PostFlushing("/player-scores/clan-ranks/flushing", clanUuid, onComplete);
}

Task<std::optional<ClansFlushingLeaderboardModel>> GMClansLeaderboardsService::PostGlobalFlushing(std::string clanUuid,
                                                                                                  OnComplete onComplete) {
    return PostFlushing("/player-scores/clan-ranks/flushing/global", clanUuid, onComplete);
}

Task<std::optional<ClansFlushingLeaderboardModel>> GMClansLeaderboardsService::PostFlushing(std::string endpointUrl, std::string clanUuid,
                                                                                            OnComplete onComplete) {
    return Ask<ClansFlushingLeaderboardModel>(RouteKeys::PostClansFlushingLeaderboard, MethodType::POST,
                                              Api() + endpointUrl + "/" + foundation::PathSegment(clanUuid), onComplete);
}

Task<std::optional<ClanRanksModel>> GMClansLeaderboardsService::GetClanRanks(std::string url, OnComplete onComplete) {
    return Ask<ClanRanksModel>(RouteKeys::GetClanRanks, MethodType::GET, url, onComplete);
}

Task<std::optional<ClanRanksAroundMeModel>> GMClansLeaderboardsService::GetClanRanksAroundMe(std::string url, OnComplete onComplete) {
    return Ask<ClanRanksAroundMeModel>(RouteKeys::GetClanRanksAroundMe, MethodType::GET, url, onComplete);
}

Task<ClanRanksResponse> GMClansLeaderboardsService::GetClansLeaderboardRanks(std::string url, int recordsSize) {
    if (recordsSize > 0) url += "?records_size=" + std::to_string(recordsSize);
    return Perform<ClanRanksResponse>(
        RouteTo(RouteKeys::GetClansLeaderboardRanks, MethodType::GET, url).AddAcceptHeaders({ClanRanksResponse::k_contentType}));
}

Task<SimpleResponse> GMClansLeaderboardsService::PostRegisterClanToLeaderboard(std::string url) {
    return Perform<SimpleResponse>(RouteTo(RouteKeys::PostRegisterClanToLeaderboard, MethodType::POST, url));
}

}  // namespace backend
