#pragma once

#include "services/leaderboards/leaderboard_providers.h"

namespace backend {
class GMClansLeaderboardsService;
class GMLeaderboardService;
class GMLeaguesService;
}  // namespace backend

namespace leaderboards {

// The boards and leagues of our backend. All that it remembers is where the clan boards are.
class GmLeaderboardProvider : public engine::Living,
                              public ILeaderboardProvider,
                              public IClanLeaderboardProvider,
                              public ILeagueProvider,
                              public ICachingLeaderboardProvider {
public:
    GmLeaderboardProvider(backend::GMLeaderboardService& players, backend::GMClansLeaderboardsService& clans,
                          backend::GMLeaguesService& leagues)
        : m_gmLeaderboardService(players), m_gmClansLeaderboardsService(clans), m_gmLeaguesService(leagues) {}

    // The regional clan board's address stays until the caches are cleared.
    void SetLeaderboardsRegion(std::string countryCode) override { m_countryCode = std::move(countryCode); }
    engine::Task<std::optional<Scores>> GetPlayerScores() override;
    engine::Task<bool> SendScores(Scores scores, std::string clan) override;
    using ILeaderboardProvider::GetLeaderboardRanks;
    Fetch<LeaderboardRanksModel> GetLeaderboardRanks(std::string leaderboardUrl, bool appendRanks, bool appendRecordsSize, int recordsSize,
                                                     std::string bucketId) override;
    Fetch<LeaderboardDataAndRanks> GetFlushingLeaderboardRanks(std::string countryCode) override;
    Fetch<LeaderboardMetadataModel> GetLeaderboardMetadata(std::string leaderboardUrl) override;
    engine::Task<bool> IsLeaderboardActive(std::string leaderboardUrl) override;
    engine::Task<std::optional<TextMap>> GetLeaderboardsList() override;

    Fetch<ClanLeaderboardsModel> GetClansLeaderboardsList() override;
    engine::Task<std::optional<TextMap>> RegisterClanToGlobalLeaderboard(std::string clanUuid) override;
    engine::Task<std::optional<TextMap>> RegisterClanToRegionalLeaderboard(std::string clanUuid) override;
    Fetch<ClanLeaderboardDataAndRanksModel> GetGlobalClanRanks(std::string clanUuid) override {
        return GetClanRanks(clanUuid, Reach::Global);
    }
    Fetch<ClanLeaderboardDataAndRanksModel> GetRegionalClanRanks(std::string clanUuid) override {
        return GetClanRanks(clanUuid, Reach::Regional);
    }
    Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string url) override;
    Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string url, int recordSize) override;
    engine::Task<bool> RegisterClanToLeaderboardByUrl(std::string url) override;

    Fetch<LeagueResponse> GetLeague(std::string url) override;
    Fetch<MyTeamResponse> GetMyTeam(std::string url) override;
    engine::Task<LeagueRegistrationStatus> RegisterToLeagueByUrl(std::string url) override;

    // Forgets what it knows of the clan boards, and asks anew.
    engine::Task<> GetClansLeaderboardsUrls(std::string countryCode);
    void ClearCaches() override;

    std::string ClanGlobalLeaderboardUrl;  // empty until it is learned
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
