#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/value.h"
#include "services/backend/core/responses.h"

// Scores, leaderboards and leagues as the backend writes them. Their keys follow no one convention.
namespace backend {

// A link. Unlike a GenericLink it may lack either member.
struct LeaderboardLink {
    std::string href;
    std::string rel;

    void Describe(engine::Fields& f);
    bool operator==(const LeaderboardLink&) const = default;
};

struct TypedScore {
    std::string type;
    int value = 0;

    void Describe(engine::Fields& f);
    bool operator==(const TypedScore&) const = default;
};

struct PlayerScoresRequestModel {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.player-scores.v2+json";

    std::vector<TypedScore> scores;
    std::optional<std::string> clan;

    void Describe(engine::Fields& f);
};

struct PlayerScoresModel : BaseResponse {
    static constexpr const char* k_contentType = PlayerScoresRequestModel::k_contentType;

    std::optional<std::vector<TypedScore>> scores;
    std::string clan;

    void Describe(engine::Fields& f);
};

struct LeaderboardsListModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.leaderboard-list.v1+json";

    struct LeaderboardModel {
        std::string id;
        std::string game_code;

        void Describe(engine::Fields& f);
    };

    std::optional<std::vector<LeaderboardModel>> leaderboards;

    void Describe(engine::Fields& f);
};

struct LeaderboardMetadataModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.leaderboard.v1+json";

    std::string end_at;  // empty for a board that never ends
    std::vector<LeaderboardLink> links;
    std::string refresh_rate;
    std::string score_type;
    std::string start_at;

    void Describe(engine::Fields& f);
    bool operator==(const LeaderboardMetadataModel& other) const;
};

struct LeaderboardRanksModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.leaderboard-rank.v6+json";

    struct ScoreModel {
        std::string bucket;
        bool currentPlayer = false;
        int delta = 0;
        bool newEntry = false;
        std::string player;
        engine::Value playerProfile;
        std::vector<TypedScore> publicScores;
        int rank = 0;
        int rankedScore = 0;

        void Describe(engine::Fields& f);
        bool operator==(const ScoreModel&) const = default;
    };

    std::vector<ScoreModel> scores;
    std::vector<LeaderboardLink> links;

    void Describe(engine::Fields& f);
    bool operator==(const LeaderboardRanksModel& other) const { return scores == other.scores && links == other.links; }
};

struct PlayerRankModel {
    bool current_player = false;
    std::string player;
    engine::Value playerProfile;
    std::vector<TypedScore> public_scores;
    int rank = 0;
    int rank_delta = 0;
    int ranked_score = 0;
    bool new_entry = false;

    void Describe(engine::Fields& f);
    bool operator==(const PlayerRankModel&) const = default;
};

// A board that the backend empties on a schedule.
struct FlushingLeaderboardModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.flushing.leaderboard-rank.v1+json";

    std::string leaderboardFlushTime;
    std::string score_type;
    std::vector<std::string> ordering;
    std::vector<LeaderboardLink> links;  // the links "leaderboard" and, while the player isn't on the board, "register"
    std::optional<PlayerRankModel> playerRank;

    void Describe(engine::Fields& f);
    bool operator==(const FlushingLeaderboardModel& other) const;
};

struct LeagueResponse : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.teams.league.v2+json";

    std::string startAt;
    std::string endAt;
    std::vector<GenericLink> links;

    void Describe(engine::Fields& f);
};

struct MyTeamResponse : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.teams.team.v2+json";

    std::optional<int> playerRank;
    std::optional<int> participantsAtStartNumber;
    std::vector<GenericLink> links;

    void Describe(engine::Fields& f);
};

enum class LeagueRegistrationStatus { Success, Failed, FailedLeaderboardEnded };

struct LeagueRegistrationResponse : BaseResponseWithErrors {
    LeagueRegistrationStatus GetStatus() const;

    void Describe(engine::Fields&) {}
};

}  // namespace backend
