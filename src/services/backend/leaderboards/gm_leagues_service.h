#pragma once

#include "services/backend/leaderboards/leaderboard_responses.h"
#include "services/backend/leaderboards/scores_client_base.h"

namespace backend {

// The leagues of live events, in which the backend puts the player into a team. Their addresses come with the events.
class GMLeaguesService : public ScoresClientBase {
public:
    using ScoresClientBase::ScoresClientBase;

    engine::Task<LeagueResponse> GetLeague(std::string url);
    engine::Task<MyTeamResponse> GetMyTeam(std::string url);
    engine::Task<LeagueRegistrationResponse> PutRegistration(std::string url);
};

}  // namespace backend
