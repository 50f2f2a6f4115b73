#include "services/backend/leaderboards/gm_leagues_service.h"

namespace backend {

engine::Task<LeagueResponse> GMLeaguesService::GetLeague(std::string url) {
    return Perform<LeagueResponse>(RouteTo(RouteKeys::GetLeague, MethodType::GET, url).AddAcceptHeaders({LeagueResponse::k_contentType}));
}

engine::Task<MyTeamResponse> GMLeaguesService::GetMyTeam(std::string url) {
    return Perform<MyTeamResponse>(
        RouteTo(RouteKeys::GetLeagueMyTeam, MethodType::GET, url).AddAcceptHeaders({MyTeamResponse::k_contentType}));
}

engine::Task<LeagueRegistrationResponse> GMLeaguesService::PutRegistration(std::string url) {
    return Perform<LeagueRegistrationResponse>(RouteTo(RouteKeys::PutLeagueRegistration, MethodType::PUT, url));
}

}  // namespace backend
