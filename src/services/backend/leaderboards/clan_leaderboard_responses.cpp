#include "services/backend/leaderboards/clan_leaderboard_responses.h"

#include <tuple>

#include "engine/data/fields.h"
#include "kit/foundation/records/lenient_list.h"

namespace backend {

std::optional<std::string> ClanLeaderboardsModel::TryGetGlobalLeaderboardUrl() const {
    const std::string* const url = data.Find(globalLeaderboardKey);
    return url ? std::optional(*url) : std::nullopt;
}

void ClanLeaderboardsModel::Describe(engine::Fields& f) { f("data", data)("leaderboardFlushTime", leaderboardFlushTime); }

void ClanRankScoreModel::Describe(engine::Fields& f) {
    f("bucket", bucket)("clan", clan)("image", image)("name", name)("rank", rank)("rankDelta", rankDelta);
    f("newEntry", newEntry)("score", score)("flagged", flagged);
}

void ClanRanksModel::Describe(engine::Fields& f) {
    f("links", links)("ordering", ordering)("scoreType", scoreType)("scores", scores, foundation::LenientList(scores));
}

void ClanRanksAroundMeModel::Describe(engine::Fields& f) {
    f("ordering", ordering)("scoreType", scoreType)("scores", scores, foundation::LenientList(scores));
}

void ClansFlushingLeaderboardModel::Describe(engine::Fields& f) {
    f("leaderboard-flush-time", leaderboardFlushTime)("leaderboard-id", leaderboardId)("links", links)("ordering", ordering);
    f("clan-rank", clanRank);
}

bool ClansFlushingLeaderboardModel::operator==(const ClansFlushingLeaderboardModel& other) const {
    const auto members = [](const ClansFlushingLeaderboardModel& m) {
        return std::tie(m.leaderboardFlushTime, m.leaderboardId, m.links, m.ordering, m.clanRank);
    };
    return members(*this) == members(other);
}

}  // namespace backend
