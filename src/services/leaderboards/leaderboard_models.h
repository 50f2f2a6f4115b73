#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/data/value.h"

// Boards, pages of ranks and leagues as the game sees them. All are values: a copy shares nothing but the players' profiles.
namespace leaderboards {

using Scores = engine::OrderedMap<std::string, int>;  // by score type
using TextMap = engine::OrderedMap<std::string, std::string>;
using ScoreTypes = engine::List<std::string>;

struct LeaderboardStrings {
    static constexpr const char* UnknownScoreType = "Unknown score type";
};

struct LeaderboardUtils {
    // Whether both lists hold the same scores, in whatever order.
    static bool AreEqual(const Scores& a, const Scores& b);
};

class ICachableLeaderboardItem {
public:
    virtual ~ICachableLeaderboardItem() = default;
    virtual std::shared_ptr<ICachableLeaderboardItem> GetCopy() const = 0;
    // Whether the item ranks by one of these types of score. Asked with the types that have not changed, it tells whether a cached
    // item is still up to date after scores were sent.
    virtual bool IsRelevantToScoreTypes(const ScoreTypes& scoreTypes) const {
        return HasScoreType() && scoreTypes.Contains(GetScoreType());
    }
    virtual std::string GetScoreType() const { return LeaderboardStrings::UnknownScoreType; }

    bool operator==(const ICachableLeaderboardItem&) const = default;

protected:
    virtual bool HasScoreType() const { return false; }
};

template <class Model>
struct CachableItem : ICachableLeaderboardItem {
    std::shared_ptr<ICachableLeaderboardItem> GetCopy() const override { return std::make_shared<Model>(static_cast<const Model&>(*this)); }
    bool operator==(const CachableItem&) const = default;
};

struct LinksModel {
    std::string href;
    std::string rel;

    bool operator==(const LinksModel&) const = default;
};

// The address of the first link of that relation; empty when there is none.
std::string FindHref(const engine::List<LinksModel>& links, std::string_view rel);

struct PublicScoreModel {
    std::string type;
    int value = 0;

    bool operator==(const PublicScoreModel&) const = default;
};

// One player's entry on a board.
struct ScoreModel {
    std::string bucket;
    bool currentPlayer = false;
    int delta = 0;  // by how much the rank has changed
    bool newEntry = false;
    std::string player;
    std::shared_ptr<const engine::Value> playerProfile;  // as that player's client wrote it: it may be anything, or none
    engine::List<PublicScoreModel> publicScores;
    int rank = 0;
    int rankedScore = 0;

    bool operator==(const ScoreModel&) const = default;
};

struct LeaderboardMetadataModel {
    std::string endAt;
    engine::List<LinksModel> links;
    std::string refreshRate;
    std::string scoreType;
    std::string startAt;
};

struct LeaderboardDataModel {
    std::string leaderboardFlushTime;
    std::string scoreType;
    engine::List<std::string> ordering;
    engine::List<LinksModel> links;
    std::optional<ScoreModel> playerRank;

    bool operator==(const LeaderboardDataModel&) const = default;
};

struct LeaderboardRanksModel : CachableItem<LeaderboardRanksModel> {
    engine::List<ScoreModel> scores;
    engine::List<LinksModel> links;

    static std::string BuildCacheKey(std::string_view leaderboardUrl, bool appendRanks, bool appendRecordsSize, int recordsSize,
                                     std::string_view bucketId);
    bool operator==(const LeaderboardRanksModel&) const = default;
};

struct LeaderboardDataAndRanks : CachableItem<LeaderboardDataAndRanks> {
    std::optional<LeaderboardDataModel> data;
    std::optional<LeaderboardRanksModel> ranks;

    static std::string BuildCacheKey(const std::string& countryCode) { return "leaderboardDataAndRanks-" + countryCode; }
    std::string GetScoreType() const override { return data ? data->scoreType : LeaderboardStrings::UnknownScoreType; }
    bool HasScoreType() const override { return data.has_value(); }
    bool operator==(const LeaderboardDataAndRanks&) const = default;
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
    bool flagged = false;

    bool operator==(const ClanRankScoreModel&) const = default;
};

struct ClansLeaderboardDataModel : CachableItem<ClansLeaderboardDataModel> {
    std::string leaderboardFlushTime;
    std::string leaderboardId;
    engine::List<LinksModel> links;
    engine::List<std::string> ordering;
    std::optional<ClanRankScoreModel> clanRank;

    bool operator==(const ClansLeaderboardDataModel&) const = default;
};

struct ClanLeaderboardRanksModel : CachableItem<ClanLeaderboardRanksModel> {
    engine::List<LinksModel> links;
    engine::List<std::string> ordering;
    std::string scoreType;
    engine::List<ClanRankScoreModel> scores;

    static std::string BuildCacheKey(std::string_view clansLeaderboardUrl, int recordsSize);
    std::string GetScoreType() const override { return scoreType; }
    bool HasScoreType() const override { return true; }
    bool operator==(const ClanLeaderboardRanksModel&) const = default;
};

struct ClanLeaderboardDataAndRanksModel : CachableItem<ClanLeaderboardDataAndRanksModel> {
    std::optional<ClansLeaderboardDataModel> data;
    std::optional<ClanLeaderboardRanksModel> ranks;
    engine::DateTime flushTime;

    static std::string BuildCacheKey(std::string_view clanUuid, bool isGlobal);
    std::string GetScoreType() const override { return ranks ? ranks->scoreType : LeaderboardStrings::UnknownScoreType; }
    bool HasScoreType() const override { return ranks.has_value(); }
    bool operator==(const ClanLeaderboardDataAndRanksModel&) const = default;
};

struct ClanLeaderboardsModel {
    TextMap data;  // the boards' addresses, under "global" and the regions
    engine::DateTime LeaderboardFlushTime;
};

struct LeagueResponse {
    std::string startAt;
    std::string endAt;
    engine::List<LinksModel> links;

    bool operator==(const LeagueResponse&) const = default;
};

struct MyTeamResponse {
    std::optional<int> playerRank;
    std::optional<int> participantsAtStartNumber;
    engine::List<LinksModel> links;

    bool operator==(const MyTeamResponse&) const = default;
};

enum class LeagueRegistrationStatus { Success, Failed, FailedLeaderboardEnded };

}  // namespace leaderboards
