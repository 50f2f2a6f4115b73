#pragma once

#include <functional>

#include "engine/base/ref.h"
#include "engine/base/waits.h"
#include "kit/foundation/service_manager.h"
#include "services/leaderboards/gm_leaderboard_provider.h"
#include "services/leaderboards/leaderboard_cache.h"

namespace backend {
class PlayerLife;
}

namespace framework {
class ITimeProvider;
}

namespace leaderboards {

// The game's one way to leaderboards and leagues. It spares the backend boards that were read a moment ago and scores that it has
// already. What fails completes with none, false or Failed.
class LeaderboardsService : public engine::Living, public foundation::IService {
public:
    static constexpr int defaultExpirySeconds = 300;

    LeaderboardsService(GmLeaderboardProvider& provider, const framework::ITimeProvider& timeService, backend::PlayerLife& player);

    void SetLeaderboardsRegion(const std::optional<std::string>& countryCode);
    // Sets how long boards are kept that are read from now on; 0 and less are ignored.
    void SetCacheExpirySeconds(int seconds);
    int CacheExpirySeconds() const { return m_currentExpirySeconds; }
    void ClearServiceCache();
    void ClearServiceAndProviderCaches();

    engine::Task<std::optional<Scores>> GetScores() { return m_provider.GetPlayerScores(); }
    // Sends scores. The boards that a changed score may have moved are dropped first, however the send goes.
    engine::Task<bool> SendScores(Scores scores, std::string clan = {});

    // Reads a board. An entry that is added for the player, or for the clan, stays in the cached board.
    Fetch<LeaderboardDataAndRanks> GetRegionalLeaderboardRanks(bool addPlayerIfNotPresent, bool ignoreCachedItem = false);
    Fetch<LeaderboardDataAndRanks> GetGlobalLeaderboardRanks(bool addPlayerIfNotPresent, bool ignoreCachedItem = false);
    Fetch<LeaderboardRanksModel> GetLeaderboardRanksByUrl(std::string leaderboardUrl, bool appendRanks, bool appendRecordsSize,
                                                          int recordsSize, std::string bucketId, bool ignoreCachedItem = false);

    // Registers a clan to the global and the regional board.
    engine::Task<bool> RegisterClanToLeaderboards(std::string clan);
    engine::Task<bool> RegisterClanToLeaderboardByUrl(std::string clansLeaderboardUrl);
    Fetch<ClanLeaderboardDataAndRanksModel> GetGlobalClanLeaderboardRanks(std::string clanUuid, bool addPlayerClanIfNotPresent,
                                                                          bool ignoreCachedItem = false);
    Fetch<ClanLeaderboardDataAndRanksModel> GetRegionalClanLeaderboardRanks(std::string clanUuid, bool addPlayerClanIfNotPresent,
                                                                            bool ignoreCachedItem = false);
    Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string clansLeaderboardUrl, int recordsSize,
                                                                   bool ignoreCachedItem = false);

    // What the next three functions return is never cached.
    Fetch<LeagueResponse> GetLeague(std::string leagueUrl);
    Fetch<MyTeamResponse> GetMyTeam(std::string leagueUrl);
    engine::Task<LeagueRegistrationStatus> PutRegistration(std::string leagueUrl);

    // The scores that the backend has accepted, as far as this run knows.
    const Scores& LastAcceptedScores() const { return m_scoreCache; }
    // What the service remembers, for the debug pages.
    const LeaderboardCache& Cache() const { return m_leaderboardCache; }

private:
    template <class T>
    Fetch<T> ReadThroughCache(std::string cacheKey, bool ignoreCachedItem, std::function<Fetch<T>()> fetch);
    Fetch<LeaderboardDataAndRanks> GetFlushingLeaderboardRanks(std::string countryCode, bool addPlayerIfNotPresent, bool ignoreCachedItem);
    Fetch<ClanLeaderboardDataAndRanksModel> GetClanBoard(std::string clanUuid, bool isGlobal, bool addPlayerClanIfNotPresent,
                                                         bool ignoreCachedItem);

    GmLeaderboardProvider& m_provider;
    const framework::ITimeProvider& m_timeService;
    std::optional<std::string> m_countryCode;
    LeaderboardCache m_leaderboardCache;
    Scores m_scoreCache;
    engine::TaskLock m_sending;  // one send at a time, so that an older score that is sent again doesn't overtake a newer one
    int m_currentExpirySeconds = defaultExpirySeconds;
};

}  // namespace leaderboards
