#pragma once

#include "services/leaderboards/leaderboard_models.h"

namespace leaderboards {

struct LeaderboardCacheItem {
    std::string cacheKey;
    engine::DateTime itemExpiry;
    std::shared_ptr<ICachableLeaderboardItem> cacheItem;
};

// The boards and pages that were read a short while ago. It keeps the very object that it is given, and hands out copies.
class LeaderboardCache {
public:
    using Items = engine::OrderedMap<std::string, LeaderboardCacheItem>;

    // Finds what was kept; none for one that has expired, which goes, and for one of another class, which stays.
    template <class T>
    std::shared_ptr<T> TryGetCacheItem(std::string_view cacheKey, engine::DateTime currentTime) {
        return std::dynamic_pointer_cast<T>(CopyOf(cacheKey, currentTime));
    }
    void AddOrUpdateItem(engine::DateTime itemExpiry, const std::string& cacheKey, std::shared_ptr<ICachableLeaderboardItem> cacheItem);

    void ClearCacheItemByKey(std::string_view cacheKey) { m_leaderboardCache.Remove(cacheKey); }
    void ClearCache() { m_leaderboardCache.Clear(); }
    void ClearExpired(engine::DateTime currentTime);
    void ClearCacheRetainingUnchangedScoreTypes(const ScoreTypes& unchangedScoreTypes);

    const Items& AllItems() const { return m_leaderboardCache; }

private:
    std::shared_ptr<ICachableLeaderboardItem> CopyOf(std::string_view cacheKey, engine::DateTime currentTime);

    Items m_leaderboardCache;
};

}  // namespace leaderboards
