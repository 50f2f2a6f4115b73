#pragma once

#include "services/backend/leaderboards/clan_leaderboard_responses.h"
#include "services/backend/leaderboards/scores_client_base.h"

namespace backend {

// The boards that rank clans. The calls with a callback complete without a result when they fail, the others with the error.
class GMClansLeaderboardsService : public ScoresClientBase {
public:
    using ScoresClientBase::ScoresClientBase;

    engine::Task<std::optional<ClanLeaderboardsModel>> GetAllClanLeaderboards(OnComplete onComplete = {});

    // Registers the clan to its country's board or to the global one, and tells its place.
    engine::Task<std::optional<ClansFlushingLeaderboardModel>> PostLocalFlushing(std::string clanUuid, OnComplete onComplete = {});
    engine::Task<std::optional<ClansFlushingLeaderboardModel>> PostGlobalFlushing(std::string clanUuid, OnComplete onComplete = {});

    engine::Task<std::optional<ClanRanksModel>> GetClanRanks(std::string url, OnComplete onComplete = {});
    engine::Task<std::optional<ClanRanksAroundMeModel>> GetClanRanksAroundMe(std::string url, OnComplete onComplete = {});

    // Reads a board's entries; with a size of 0 the backend chooses how many.
    engine::Task<ClanRanksResponse> GetClansLeaderboardRanks(std::string url, int recordsSize);
    engine::Task<SimpleResponse> PostRegisterClanToLeaderboard(std::string url);

private:
    template <class T>
    engine::Task<std::optional<T>> Ask(RouteKeys key, MethodType method, std::string url, OnComplete onComplete);
    engine::Task<std::optional<ClansFlushingLeaderboardModel>> PostFlushing(std::string endpointUrl, std::string clanUuid,
                                                                            OnComplete onComplete);
};

}  // namespace backend
