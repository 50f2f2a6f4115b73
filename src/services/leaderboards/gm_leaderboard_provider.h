#pragma once

#include "engine/base/task.h"
#include "services/leaderboards/leaderboard_models.h"

namespace backend {
class GMClansLeaderboardsService;
class GMLeaderboardService;
class GMLeaguesService;
}  // namespace backend

namespace leaderboards {

template <class T>
using Fetch = engine::Task<std::shared_ptr<T>>;

// The boards and leagues of our backend. All that it remembers is where the clan boards are. What fails completes with none, or with false.
class GmLeaderboardProvider : public engine::Living {
public:
    GmLeaderboardProvider(backend::GMLeaderboardService& players, backend::GMClansLeaderboardsService& clans,
                          backend::GMLeaguesService& leagues)
        : m_gmLeaderboardService(players), m_gmClansLeaderboardsService(clans), m_gmLeaguesService(leagues) {}

    // Sets the player's country. The known address of the regional clan board stays until the caches are cleared.
    void SetLeaderboardsRegion(std::string countryCode) { m_countryCode = std::move(countryCode); }
    engine::Task<std::optional<Scores>> GetPlayerScores();
    engine::Task<bool> SendScores(Scores scores, std::string clan);

    Fetch<LeaderboardRanksModel> GetLeaderboardRanks(std::string leaderboardUrl, std::string clanId, int numRecords) {
        return GetLeaderboardRanks(std::move(leaderboardUrl), /*appendRanks*/ true, /*appendRecordsSize*/ true, numRecords,
                                   std::move(clanId));
    }
    Fetch<LeaderboardRanksModel> GetLeaderboardRanks(std::string leaderboardUrl, bool appendRanks, bool appendRecordsSize, int recordsSize,
                                                     std::string bucketId);
    // Reads the board of a country, or the global one without a country. The player is registered first, where the board asks for that.
    Fetch<LeaderboardDataAndRanks> GetFlushingLeaderboardRanks(std::string countryCode);
    Fetch<LeaderboardMetadataModel> GetLeaderboardMetadata(std::string leaderboardUrl);
    engine::Task<bool> IsLeaderboardActive(std::string leaderboardUrl);
    engine::Task<std::optional<TextMap>> GetLeaderboardsList();

    Fetch<ClanLeaderboardsModel> GetClansLeaderboardsList();
    // Register a clan, and return the addresses of the board's links by their relations.
    engine::Task<std::optional<TextMap>> RegisterClanToGlobalLeaderboard(std::string clanUuid);
    engine::Task<std::optional<TextMap>> RegisterClanToRegionalLeaderboard(std::string clanUuid);
    Fetch<ClanLeaderboardDataAndRanksModel> GetGlobalClanRanks(std::string clanUuid) { return GetClanRanks(clanUuid, Reach::Global); }
    Fetch<ClanLeaderboardDataAndRanksModel> GetRegionalClanRanks(std::string clanUuid) { return GetClanRanks(clanUuid, Reach::Regional); }
    Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string url);
    Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string url, int recordSize);
    engine::Task<bool> RegisterClanToLeaderboardByUrl(std::string url);

    Fetch<LeagueResponse> GetLeague(std::string url);
    Fetch<MyTeamResponse> GetMyTeam(std::string url);
    engine::Task<LeagueRegistrationStatus> RegisterToLeagueByUrl(std::string url);

    // Fetches the addresses of the global clan board and of the country's, in place of the known ones.
    engine::Task<> GetClansLeaderboardsUrls(std::string countryCode);
    void ClearCaches();

    std::string ClanGlobalLeaderboardUrl;  // empty until the backend has told the address
    std::string ClanRegionalLeaderboardUrl;
    engine::DateTime ClanLeaderboardFlushTime;

private:
    enum class Reach { Global, Regional };

    Fetch<ClanLeaderboardDataAndRanksModel> GetClanRanks(std::string clanUuid, Reach reach);

    backend::GMLeaderboardService& m_gmLeaderboardService;
    backend::GMClansLeaderboardsService& m_gmClansLeaderboardsService;
    backend::GMLeaguesService& m_gmLeaguesService;
    std::string m_countryCode;
};

}  // namespace leaderboards
