#pragma once

#include "services/backend/core/online_client.h"
#include "services/clans/clan_leaderboard_models.h"

namespace clans {

// The backend's boards on which clans are ranked. Addresses are those that the backend has named.
class GMClansLeaderboardsService : public backend::OnlineClient {
public:
    using OnlineClient::OnlineClient;

    engine::Task<std::optional<ClanLeaderboardsModel>> GetAllClanLeaderboards(backend::OnComplete onComplete = {});

    // Both enter the clan where it isn't yet, and tell its place.
    using Flushing = engine::Task<std::optional<ClansFlushingLeaderboardModel>>;
    Flushing PostLocalFlushing(const std::string& clanUuid, backend::OnComplete onComplete = {});
    Flushing PostGlobalFlushing(const std::string& clanUuid, backend::OnComplete onComplete = {});

    engine::Task<std::optional<ClanRanksModel>> GetClanRanks(std::string url, backend::OnComplete onComplete = {});
    engine::Task<std::optional<ClanRanksAroundMeModel>> GetClanRanksAroundMe(std::string url, backend::OnComplete onComplete = {});
    // Without a size above 0 the backend chooses.
    engine::Task<ClanRanksResponse> GetClansLeaderboardRanks(std::string url, int recordsSize);
    engine::Task<backend::SimpleResponse> PostRegisterClanToLeaderboard(std::string url);

private:
    Flushing PostFlushing(const std::string& endpoint, const std::string& clanUuid, backend::OnComplete onComplete);
};

}  // namespace clans
