/*
 * Holds boards and pages under string keys, each with its own expiry time. An expired entry goes
 * when it is looked up or when ClearExpired sweeps. After a change of scores, entries that rank by
 * a changed or unknown type can be dropped while the others stay.
 */
#include "services/leaderboards/leaderboard_cache.h"

namespace leaderboards {

std::shared_ptr<ICachableLeaderboardItem> LeaderboardCache::CopyOf(std::string_view cacheKey, engine::DateTime currentTime) {
    const LeaderboardCacheItem* const item = m_leaderboardCache.Find(cacheKey);
    if (!item) return nullptr;
    // An item due at 12:00 is already too old at 12:00, here as in ClearExpired.
    if (item->itemExpiry > currentTime) return item->cacheItem->GetCopy();
    ClearCacheItemByKey(cacheKey);
    return nullptr;
}

void LeaderboardCache::AddOrUpdateItem(engine::DateTime itemExpiry, const std::string& cacheKey,
                                       std::shared_ptr<ICachableLeaderboardItem> cacheItem) {
    // A null item is ignored, and what the key held before stays.
    if (cacheItem) m_leaderboardCache.Set(cacheKey, {cacheKey, itemExpiry, std::move(cacheItem)});
}

void LeaderboardCache::ClearExpired(engine::DateTime currentTime) {
    m_leaderboardCache.RemoveIf([&](const Items::Entry& entry) { return entry.second.itemExpiry <= currentTime; });
}

void LeaderboardCache::ClearCacheRetainingUnchangedScoreTypes(const ScoreTypes& unchangedScoreTypes) {
    m_leaderboardCache.RemoveIf(
        [&](const Items::Entry& entry) { return !entry.second.cacheItem->IsRelevantToScoreTypes(unchangedScoreTypes); });
}

}  // namespace leaderboards
