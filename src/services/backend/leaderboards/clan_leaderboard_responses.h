#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "services/backend/core/responses.h"

// The boards that rank clans, as the backend writes them.
namespace backend {

struct ClanLeaderboardsModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.clan-leaderboards-list.v1+json";
    static constexpr const char* globalLeaderboardKey = "global";

    engine::OrderedMap<std::string, std::string> data;  // the boards' addresses, by region
    engine::DateTime leaderboardFlushTime;

    std::optional<std::string> TryGetGlobalLeaderboardUrl() const;

    void Describe(engine::Fields& f);
    bool operator==(const ClanLeaderboardsModel& other) const {
        return data == other.data && leaderboardFlushTime == other.leaderboardFlushTime;
    }
};

struct ClanRankScoreModel {
    std::string bucket;
    std::string clan;
    std::string image;
    std::string name;
    int rank = 0;
    int rankDelta = 0;
    bool newEntry = false;
    int score = 0;
    bool flagged = false;  // whether the moderators have flagged the clan

    void Describe(engine::Fields& f);
    bool operator==(const ClanRankScoreModel&) const = default;
};

struct ClanRanksModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.clan-ranks.v2+json";

    std::vector<GenericLink> links;
    std::vector<std::string> ordering;
    std::string scoreType;
    std::vector<ClanRankScoreModel> scores;

    void Describe(engine::Fields& f);
    bool operator==(const ClanRanksModel& other) const {
        return links == other.links && ordering == other.ordering && scoreType == other.scoreType && scores == other.scores;
    }
};
using ClanRanksResponse = ClanRanksModel;

struct ClanRanksAroundMeModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.clan-ranks-around-me.v2+json";

    std::vector<std::string> ordering;
    std::string scoreType;
    std::vector<ClanRankScoreModel> scores;

    void Describe(engine::Fields& f);
    bool operator==(const ClanRanksAroundMeModel& other) const {
        return ordering == other.ordering && scoreType == other.scoreType && scores == other.scores;
    }
};

// A board that the backend empties on a schedule, global or regional, as one clan sees it.
struct ClansFlushingLeaderboardModel : BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.regional-clan-leaderboard.v2+json";

    std::string leaderboardFlushTime;
    std::string leaderboardId;
    std::vector<GenericLink> links;
    std::vector<std::string> ordering;
    std::optional<ClanRankScoreModel> clanRank;

    void Describe(engine::Fields& f);
    bool operator==(const ClansFlushingLeaderboardModel& other) const;
};

}  // namespace backend
