/*
 * Compares sets of scores, looks up links, and builds the keys under which the models are cached.
 * A key holds every argument of its builder, so that pages read with different arguments don't
 * share an entry.
 */
#include "services/leaderboards/leaderboard_models.h"

#include <algorithm>
#include <fmt/format.h>

namespace leaderboards {

bool LeaderboardUtils::AreEqual(const Scores& a, const Scores& b) { return std::ranges::is_permutation(a, b); }

std::string FindHref(const engine::List<LinksModel>& links, std::string_view rel) {
    const auto found = std::ranges::find(links, rel, &LinksModel::rel);
    // A link whose href is empty looks the same to the caller as no link.
    return found == links.end() ? std::string() : found->href;
}

std::string LeaderboardRanksModel::BuildCacheKey(std::string_view leaderboardUrl, bool appendRanks, bool appendRecordsSize, int recordsSize,
                                                 std::string_view bucketId) {
    const auto word = [](bool flag) { return flag ? "True" : "False"; };
    // Address u with true, false, 10 and bucket b gives leaderboardRanksModel-u-True-False-10-b.
    return fmt::format("leaderboardRanksModel-{}-{}-{}-{}-{}", leaderboardUrl, word(appendRanks), word(appendRecordsSize), recordsSize,
                       bucketId);
}

std::string ClanLeaderboardRanksModel::BuildCacheKey(std::string_view clansLeaderboardUrl, int recordsSize) {
    return fmt::format("clanRanksModel-{}-{}", clansLeaderboardUrl, recordsSize);
}

std::string ClanLeaderboardDataAndRanksModel::BuildCacheKey(std::string_view clanUuid, bool isGlobal) {
    return fmt::format("ClanLeaderboardDataAndRanksModel-{}-{}", isGlobal ? "Global" : "Regional", clanUuid);
}

}  // namespace leaderboards
