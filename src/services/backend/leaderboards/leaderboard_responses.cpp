#include "services/backend/leaderboards/leaderboard_responses.h"

#include <tuple>

#include "engine/data/fields.h"
#include "kit/foundation/records/lenient_list.h"

namespace backend {

void LeaderboardLink::Describe(engine::Fields& f) { f("href", href)("rel", rel); }

void TypedScore::Describe(engine::Fields& f) { f("type", type)("value", value); }

void PlayerScoresRequestModel::Describe(engine::Fields& f) { f("scores", scores)("clan", clan); }

void PlayerScoresModel::Describe(engine::Fields& f) { f("scores", scores)("clan", clan); }

void LeaderboardsListModel::LeaderboardModel::Describe(engine::Fields& f) { f("id", id)("game_code", game_code); }

void LeaderboardsListModel::Describe(engine::Fields& f) { f("leaderboards", leaderboards); }

void LeaderboardMetadataModel::Describe(engine::Fields& f) {
    f("end_at", end_at)("links", links)("refresh_rate", refresh_rate)("score_type", score_type)("start_at", start_at);
}

bool LeaderboardMetadataModel::operator==(const LeaderboardMetadataModel& other) const {
    const auto members = [](const LeaderboardMetadataModel& m) {
        return std::tie(m.end_at, m.links, m.refresh_rate, m.score_type, m.start_at);
    };
    return members(*this) == members(other);
}

void LeaderboardRanksModel::ScoreModel::Describe(engine::Fields& f) {
    f("bucket", bucket)("currentPlayer", currentPlayer)("delta", delta)("newEntry", newEntry)("player", player);
    f("playerProfile", playerProfile)("publicScores", publicScores)("rank", rank)("rankedScore", rankedScore);
}

void LeaderboardRanksModel::Describe(engine::Fields& f) { f("scores", scores, foundation::LenientList(scores))("links", links); }

void PlayerRankModel::Describe(engine::Fields& f) {
    f("current_player", current_player)("player", player)("player-profile", playerProfile)("public_scores", public_scores);
    f("rank", rank)("rank_delta", rank_delta)("ranked_score", ranked_score)("new_entry", new_entry);
}

void FlushingLeaderboardModel::Describe(engine::Fields& f) {
    f("leaderboard-flush-time", leaderboardFlushTime)("score_type", score_type)("ordering", ordering)("links", links);
    f("player-rank", playerRank);
}

bool FlushingLeaderboardModel::operator==(const FlushingLeaderboardModel& other) const {
    const auto members = [](const FlushingLeaderboardModel& m) {
        return std::tie(m.leaderboardFlushTime, m.score_type, m.ordering, m.links, m.playerRank);
    };
    return members(*this) == members(other);
}

void LeagueResponse::Describe(engine::Fields& f) {
    using engine::FieldStyle;
    f("startAt", startAt, FieldStyle::Required)("endAt", endAt, FieldStyle::Required)("links", links, FieldStyle::Required);
}

void MyTeamResponse::Describe(engine::Fields& f) {
    f("playerRank", playerRank)("participantsAtStartNumber", participantsAtStartNumber)("links", links, engine::FieldStyle::Required);
}

LeagueRegistrationStatus LeagueRegistrationResponse::GetStatus() const {
    constexpr int k_leaderboardEndedCode = 2000;
    if (!WasError) return LeagueRegistrationStatus::Success;
    const auto first = GetFirstError();
    return first && first->clientCode == k_leaderboardEndedCode ? LeagueRegistrationStatus::FailedLeaderboardEnded
                                                                : LeagueRegistrationStatus::Failed;
}

}  // namespace backend
