/*
 * Stands between the game and the provider, and answers repeated reads of boards and pages from a
 * cache that expires. A read goes through ReadThroughCache, which asks the provider on a miss; the
 * player's or the clan's own row may then be added. SendScores works on the same cache: it
 * compares the new scores with the last ones sent and drops the boards that the new ones may have
 * changed. League calls and registrations go straight to the provider.
 */
#include "services/leaderboards/leaderboards_service.h"

#include <algorithm>

#include "kit/framework/time/time_provider.h"
#include "services/backend/core/player_life.h"

namespace leaderboards {

using engine::Task;

// With old scores wins 3 and coins 5, new scores wins 3 and coins 9 give just wins. A type that is
// missing from either set is not listed, so boards that rank by it count as out of date.
static ScoreTypes UnchangedScoresTypes(const Scores& newScores, const Scores& oldScores) {
    ScoreTypes types;
    for (const auto& [type, value] : newScores) {
        const int* const old = oldScores.Find(type);
        if (old && *old == value) types.Add(type);
    }
    return types;
}

static void AppendPlayerIfNotPresent(LeaderboardDataAndRanks& board) {
    if (!board.ranks || !board.data || !board.data->playerRank) return;
    if (std::ranges::any_of(board.ranks->scores, &ScoreModel::currentPlayer)) return;
    // The row goes to the end whatever its rank: after ten rows, a player of rank 57 becomes the
    // eleventh. The flag is set because the search above goes by it, so a second call adds
    // nothing.
    board.ranks->scores.emplace_back(*board.data->playerRank).currentPlayer = true;
}

static void AppendPlayerClanIfNotFound(const std::string& clanUuid, ClanLeaderboardDataAndRanksModel& board) {
    if (!board.ranks || !board.data || !board.data->clanRank) return;
    if (std::ranges::count(board.ranks->scores, clanUuid, &ClanRankScoreModel::clan) > 0) return;
    board.ranks->scores.emplace_back(*board.data->clanRank).bucket.clear();
}

LeaderboardsService::LeaderboardsService(GmLeaderboardProvider& provider, const framework::ITimeProvider& timeService,
                                         backend::PlayerLife& player)
    : m_provider(provider), m_timeService(timeService) {
    // Scores remembered from one player would make equal scores of the next count as already sent,
    // so the clearing is bound to the player's life.
    player.Bind(this, &LeaderboardsService::ClearServiceAndProviderCaches);
}

void LeaderboardsService::SetLeaderboardsRegion(const std::optional<std::string>& countryCode) {
    if (!countryCode || countryCode == m_countryCode) return;
    m_countryCode = countryCode;
    m_provider.SetLeaderboardsRegion(*countryCode);
}

void LeaderboardsService::SetCacheExpirySeconds(int seconds) {
    // Zero and negative values keep the present lifetime. Items already cached keep the expiry
    // they were stored with.
    if (seconds > 0) m_currentExpirySeconds = seconds;
}

void LeaderboardsService::ClearServiceCache() {
    // With the remembered scores gone, the next SendScores sends even unchanged ones, unless its
    // set is empty and so equals the cleared cache.
    m_scoreCache.Clear();
    m_leaderboardCache.ClearCache();
}

void LeaderboardsService::ClearServiceAndProviderCaches() {
    ClearServiceCache();
    m_provider.ClearCaches();
}

Task<bool> LeaderboardsService::SendScores(Scores scores, std::string clan) {
    // The turn is held until the coroutine ends, so that it spans the comparison, the sending and
    // the update of m_scoreCache.
    const auto turn = co_await m_sending.Take();
    if (LeaderboardUtils::AreEqual(scores, m_scoreCache)) co_return true;
    // Comes before the send, so these boards are gone even when it fails. A LeaderboardRanksModel
    // names no score type, so such pages go whenever the scores differ.
    m_leaderboardCache.ClearCacheRetainingUnchangedScoreTypes(UnchangedScoresTypes(scores, m_scoreCache));
    if (!co_await m_provider.SendScores(scores, clan)) co_return false;
    // Reached after a success alone: scores that failed to go out still differ from the cache, and
    // the next call tries again.
    m_scoreCache = std::move(scores);
    co_return true;
}

template <class T>
Fetch<T> LeaderboardsService::ReadThroughCache(std::string cacheKey, bool ignoreCachedItem, std::function<Fetch<T>()> fetch) {
    if (!ignoreCachedItem) {
        if (auto cached = m_leaderboardCache.TryGetCacheItem<T>(cacheKey, m_timeService.UtcNow())) co_return cached;
    }
    const std::shared_ptr<T> fetched = co_await fetch();
    // The lifetime starts when the answer arrives: with 60 seconds, a board that arrives at
    // 12:00:00 is out of date from 12:01:00. A null answer is not stored, so a failed forced read
    // leaves an earlier entry in place.
    m_leaderboardCache.AddOrUpdateItem(m_timeService.UtcNow() + engine::TimeSpan::Seconds(m_currentExpirySeconds), cacheKey, fetched);
    co_return fetched;
}

Fetch<LeaderboardDataAndRanks> LeaderboardsService::GetRegionalLeaderboardRanks(bool addPlayerIfNotPresent, bool ignoreCachedItem) {
    return GetFlushingLeaderboardRanks(m_countryCode.value_or(""), addPlayerIfNotPresent, ignoreCachedItem);
}

Fetch<LeaderboardDataAndRanks> LeaderboardsService::GetGlobalLeaderboardRanks(bool addPlayerIfNotPresent, bool ignoreCachedItem) {
    return GetFlushingLeaderboardRanks({}, addPlayerIfNotPresent, ignoreCachedItem);
}

Fetch<LeaderboardDataAndRanks> LeaderboardsService::GetFlushingLeaderboardRanks(std::string countryCode, bool addPlayerIfNotPresent,
                                                                                bool ignoreCachedItem) {
    const auto board =
        co_await ReadThroughCache<LeaderboardDataAndRanks>(LeaderboardDataAndRanks::BuildCacheKey(countryCode), ignoreCachedItem,
                                                           [&] { return m_provider.GetFlushingLeaderboardRanks(countryCode); });
    if (board && addPlayerIfNotPresent) AppendPlayerIfNotPresent(*board);
    co_return board;
}

Fetch<LeaderboardRanksModel> LeaderboardsService::GetLeaderboardRanksByUrl(std::string leaderboardUrl, bool appendRanks,
                                                                           bool appendRecordsSize, int recordsSize, std::string bucketId,
                                                                           bool ignoreCachedItem) {
    const std::string key = LeaderboardRanksModel::BuildCacheKey(leaderboardUrl, appendRanks, appendRecordsSize, recordsSize, bucketId);
    const auto page = co_await ReadThroughCache<LeaderboardRanksModel>(key, ignoreCachedItem, [&] {
        return m_provider.GetLeaderboardRanks(leaderboardUrl, appendRanks, appendRecordsSize, recordsSize, bucketId);
    });
    // A forced read can fail while an older page is still cached; that page goes too, so the next
    // call asks the provider again.
    if (!page) m_leaderboardCache.ClearCacheItemByKey(key);
    co_return page;
}

Task<bool> LeaderboardsService::RegisterClanToLeaderboards(std::string clan) {
    const auto global = co_await m_provider.RegisterClanToGlobalLeaderboard(clan);
    const auto regional = co_await m_provider.RegisterClanToRegionalLeaderboard(clan);
    // Both registrations are tried even if the first fails. The optionals are tested for presence,
    // so an empty map counts as success.
    co_return global&& regional;
}

Task<bool> LeaderboardsService::RegisterClanToLeaderboardByUrl(std::string clansLeaderboardUrl) {
    co_return co_await m_provider.RegisterClanToLeaderboardByUrl(clansLeaderboardUrl);
}

Fetch<ClanLeaderboardDataAndRanksModel> LeaderboardsService::GetGlobalClanLeaderboardRanks(std::string clanUuid,
                                                                                           bool addPlayerClanIfNotPresent,
                                                                                           bool ignoreCachedItem) {
    return GetClanBoard(clanUuid, /*isGlobal*/ true, addPlayerClanIfNotPresent, ignoreCachedItem);
}

Fetch<ClanLeaderboardDataAndRanksModel> LeaderboardsService::GetRegionalClanLeaderboardRanks(std::string clanUuid,
                                                                                             bool addPlayerClanIfNotPresent,
                                                                                             bool ignoreCachedItem) {
    return GetClanBoard(clanUuid, /*isGlobal*/ false, addPlayerClanIfNotPresent, ignoreCachedItem);
}

Fetch<ClanLeaderboardDataAndRanksModel> LeaderboardsService::GetClanBoard(std::string clanUuid, bool isGlobal,
                                                                          bool addPlayerClanIfNotPresent, bool ignoreCachedItem) {
    using Board = ClanLeaderboardDataAndRanksModel;
    // The key tells global from regional, so a clan's two boards are cached side by side.
    const auto board = co_await ReadThroughCache<Board>(Board::BuildCacheKey(clanUuid, isGlobal), ignoreCachedItem, [&] {
        return isGlobal ? m_provider.GetGlobalClanRanks(clanUuid) : m_provider.GetRegionalClanRanks(clanUuid);
    });
    if (board && addPlayerClanIfNotPresent) AppendPlayerClanIfNotFound(clanUuid, *board);
    co_return board;
}

Fetch<ClanLeaderboardRanksModel> LeaderboardsService::GetClansLeaderboardRanksByUrl(std::string clansLeaderboardUrl, int recordsSize,
                                                                                    bool ignoreCachedItem) {
    co_return co_await ReadThroughCache<ClanLeaderboardRanksModel>(
        ClanLeaderboardRanksModel::BuildCacheKey(clansLeaderboardUrl, recordsSize), ignoreCachedItem,
        [&] { return m_provider.GetClansLeaderboardRanksByUrl(clansLeaderboardUrl, recordsSize); });
}

Fetch<LeagueResponse> LeaderboardsService::GetLeague(std::string leagueUrl) { co_return co_await m_provider.GetLeague(leagueUrl); }

Fetch<MyTeamResponse> LeaderboardsService::GetMyTeam(std::string leagueUrl) { co_return co_await m_provider.GetMyTeam(leagueUrl); }

Task<LeagueRegistrationStatus> LeaderboardsService::PutRegistration(std::string leagueUrl) {
    co_return co_await m_provider.RegisterToLeagueByUrl(leagueUrl);
}

}  // namespace leaderboards
