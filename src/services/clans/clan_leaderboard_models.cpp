/*
 * Names the fields of the leaderboard documents for the engine's Fields and compares documents.
 * The keys are written out apart from the members, so renaming a member leaves its key as it is,
 * while a new member needs an entry in Describe.
 */
#include "services/clans/clan_leaderboard_models.h"

#include <algorithm>

#include "engine/data/fields.h"

namespace clans {

std::optional<std::string> ClanLeaderboardsModel::TryGetGlobalLeaderboardUrl() const {
    const auto url = data.Find(k_globalLeaderboardKey);
    return url ? std::optional(*url) : std::nullopt;
}

void ClanLeaderboardsModel::Describe(engine::Fields& f) { f("data", data)("leaderboardFlushTime", leaderboardFlushTime); }

// Compares the members declared here; what BaseResponse holds plays no part in equality.
bool ClanLeaderboardsModel::operator==(const ClanLeaderboardsModel& other) const {
    return data == other.data && leaderboardFlushTime == other.leaderboardFlushTime;
}

void ClanRankScoreModel::Describe(engine::Fields& f) {
    f("bucket", bucket)("clan", clan)("image", image)("name", name)("rank", rank)("rankDelta", rankDelta);
    f("newEntry", newEntry)("score", score)("flagged", flagged);
}

void ClanRanksPage::Describe(engine::Fields& f) { f("ordering", ordering)("scoreType", scoreType)("scores", scores); }

bool ClanRanksPage::operator==(const ClanRanksPage& other) const {
    return ordering == other.ordering && scoreType == other.scoreType && scores == other.scores;
}

// Names links and hands the same description on to the base. The base's name must stand before
// Describe, or this method would call itself.
void ClanRanksModel::Describe(engine::Fields& f) { ClanRanksPage::Describe(f("links", links)); }

// Several keys are written with hyphens here, unlike the leaderboardFlushTime of
// ClanLeaderboardsModel.
void ClansFlushingLeaderboardModel::Describe(engine::Fields& f) {
    f("leaderboard-flush-time", leaderboardFlushTime)("leaderboard-id", leaderboardId);
    f("links", links)("ordering", ordering)("clan-rank", clanRank);
}

bool ClansFlushingLeaderboardModel::operator==(const ClansFlushingLeaderboardModel& other) const {
    return leaderboardFlushTime == other.leaderboardFlushTime && leaderboardId == other.leaderboardId && links == other.links &&
           ordering == other.ordering && clanRank == other.clanRank;
}

}  // namespace clans
