/*
 * Sets out what can be asked of a keeper of boards, with separate interfaces for players' boards,
 * clan boards, leagues and the clearing of caches, so that a class can implement one of them or
 * several. Reads, sends and registrations return tasks, whose results come when they are awaited.
 * Setting the region and clearing the caches are plain calls.
 */
#pragma once

#include "engine/base/task.h"
#include "services/leaderboards/leaderboard_models.h"

// Whoever keeps the boards. What fails completes with none, or with false.
namespace leaderboards {

// A failed read is a null pointer, so test the result before using it.
template <class T>
using Fetch = engine::Task<std::shared_ptr<T>>;

class ILeaderboardProvider {
public:
    virtual ~ILeaderboardProvider() = default;

    virtual void SetLeaderboardsRegion(std::string countryCode) = 0;
    virtual engine::Task<std::optional<Scores>> GetPlayerScores() = 0;
    virtual engine::Task<bool> SendScores(Scores scores, std::string clan) = 0;

    // Passes the clan's id on as the bucket. A class that overrides the long form hides this short
    // one by C++ name lookup, unless it adds a using-declaration.
    Fetch<LeaderboardRanksModel> GetLeaderboardRanks(std::string leaderboardUrl, std::string clanId, int numRecords) {
        return GetLeaderboardRanks(std::move(leaderboardUrl), /*appendRanks*/ true, /*appendRecordsSize*/ true, numRecords,
                                   std::move(clanId));
    }
    virtual Fetch<LeaderboardRanksModel> GetLeaderboardRanks(std::string leaderboardUrl, bool appendRanks, bool appendRecordsSize,
                                                             int recordsSize, std::string bucketId) = 0;
    // Reads the board of a country, or the global one without a country. The player is registered first, where the board asks for that.
    virtual Fetch<LeaderboardDataAndRanks> GetFlushingLeaderboardRanks(std::string countryCode) = 0;

    virtual Fetch<LeaderboardMetadataModel> GetLeaderboardMetadata(std::string leaderboardUrl) = 0;
    virtual engine::Task<bool> IsLeaderboardActive(std::string leaderboardUrl) = 0;
    // None is a failure; an empty map is an answer that lists no boards.
    virtual engine::Task<std::optional<TextMap>> GetLeaderboardsList() = 0;
};

class IClanLeaderboardProvider {
public:
    virtual ~IClanLeaderboardProvider() = default;

    // Has the same signature as in ILeaderboardProvider, so a class that derives from both serves
    // both with one override.
    virtual engine::Task<bool> SendScores(Scores scores, std::string clan) = 0;
    virtual Fetch<ClanLeaderboardsModel> GetClansLeaderboardsList() = 0;
    // Register a clan, and answer with the board's addresses, by relation.
    virtual engine::Task<std::optional<TextMap>> RegisterClanToGlobalLeaderboard(std::string clanUuid) = 0;
    virtual engine::Task<std::optional<TextMap>> RegisterClanToRegionalLeaderboard(std::string clanUuid) = 0;
    virtual Fetch<ClanLeaderboardDataAndRanksModel> GetGlobalClanRanks(std::string clanUuid) = 0;
    virtual Fetch<ClanLeaderboardDataAndRanksModel> GetRegionalClanRanks(std::string clanUuid) = 0;
    virtual Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string url) = 0;
    virtual Fetch<ClanLeaderboardRanksModel> GetClansLeaderboardRanksByUrl(std::string url, int recordSize) = 0;
    virtual engine::Task<bool> RegisterClanToLeaderboardByUrl(std::string url) = 0;
};

class ILeagueProvider {
public:
    virtual ~ILeagueProvider() = default;

    virtual Fetch<LeagueResponse> GetLeague(std::string url) = 0;
    virtual Fetch<MyTeamResponse> GetMyTeam(std::string url) = 0;
    // A status in place of a bool lets the caller tell an ended leaderboard from other failures.
    virtual engine::Task<LeagueRegistrationStatus> RegisterToLeagueByUrl(std::string url) = 0;
};

class ICachingLeaderboardProvider {
public:
    virtual ~ICachingLeaderboardProvider() = default;
    virtual void ClearCaches() = 0;
};

}  // namespace leaderboards
