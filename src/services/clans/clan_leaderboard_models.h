/*
 * Plain data types for clan leaderboards, from the list of board addresses to the ranks on one
 * board. Both rank documents build on ClanRanksPage, and a clan's rank has the same type there and
 * on a flushing board. Describe lists a type's fields for the engine, and the documents' equality
 * looks at their own fields.
 */
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "services/backend/core/responses.h"

// The backend's documents about boards on which clans are ranked.
namespace clans {

struct ClanLeaderboardsModel : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.clan-leaderboards-list.v1+json";
    static constexpr const char* k_globalLeaderboardKey = "global";

    engine::OrderedMap<std::string, std::string> data;  // the boards' addresses: the global one, and one for each region
    engine::DateTime leaderboardFlushTime;

    // None when the list has no entry under k_globalLeaderboardKey.
    std::optional<std::string> TryGetGlobalLeaderboardUrl() const;

    void Describe(engine::Fields& f);
    bool operator==(const ClanLeaderboardsModel& other) const;
};

struct ClanRankScoreModel {
    std::string bucket, clan, image, name;
    int rank = 0;
    int rankDelta = 0;
    bool newEntry = false;
    int score = 0;
    bool flagged = false;

    void Describe(engine::Fields& f);
    // Defaulted, so a new member is compared without further work, while Describe has to be
    // extended by hand.
    bool operator==(const ClanRankScoreModel&) const = default;
};

// What every page of ranks holds.
struct ClanRanksPage : backend::BaseResponse {
    std::vector<std::string> ordering;
    std::string scoreType;
    std::vector<ClanRankScoreModel> scores;

    void Describe(engine::Fields& f);
    bool operator==(const ClanRanksPage& other) const;
};

struct ClanRanksModel : ClanRanksPage {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.clan-ranks.v2+json";

    std::vector<backend::GenericLink> links;

    void Describe(engine::Fields& f);
    // Compares the links and, through the base's operator, the page's fields.
    bool operator==(const ClanRanksModel&) const = default;
};
using ClanRanksResponse = ClanRanksModel;

// Adds just a content type; fields, Describe and equality are those of ClanRanksPage.
struct ClanRanksAroundMeModel : ClanRanksPage {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.clan-ranks-around-me.v2+json";
};

// A board that begins anew at its flush time, as one clan sees it.
struct ClansFlushingLeaderboardModel : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.player-scores.regional-clan-leaderboard.v2+json";

    // The flush time is kept as text, while ClanLeaderboardsModel holds its own as a DateTime.
    std::string leaderboardFlushTime, leaderboardId;
    std::vector<backend::GenericLink> links;
    std::vector<std::string> ordering;
    // May be absent, so check it before use.
    std::optional<ClanRankScoreModel> clanRank;

    void Describe(engine::Fields& f);
    bool operator==(const ClansFlushingLeaderboardModel& other) const;
};

}  // namespace clans
