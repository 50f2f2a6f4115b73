#pragma once

#include "engine/base/ordered.h"
#include "services/backend/leaderboards/leaderboard_responses.h"
#include "services/backend/leaderboards/scores_client_base.h"

namespace framework {
class ITimeProvider;
}

namespace backend {

// The player's scores, and the boards that rank players by them. Whatever fails completes without a result.
class GMLeaderboardService : public ScoresClientBase {
public:
    using Scores = engine::OrderedMap<std::string, int>;             // by score type
    using GameCodes = engine::OrderedMap<std::string, std::string>;  // by board id

    static constexpr int c_defaultGetLeaderboardRanksRecordsSize = 25;

    GMLeaderboardService(ServiceBase& serviceBase, const IOnlineAuthenticator& onlineAuthenticator, const framework::ITimeProvider& time)
        : ScoresClientBase(serviceBase, onlineAuthenticator), m_time(time) {}

    // Both tasks end with an error when the backend's answer lacks its list or names a key twice.
    engine::Task<std::optional<Scores>> GetPlayerScores(OnComplete onComplete = {});
    engine::Task<std::optional<GameCodes>> GetLeaderboardsList(OnComplete onComplete = {});

    engine::Task<> PutPlayerScores(Scores data, std::string clan = {}, OnComplete onComplete = {});

    engine::Task<std::optional<LeaderboardMetadataModel>> GetLeaderboardMetadata(std::string url, OnComplete onComplete = {});
    // Whether a board is running, by the trusted clock.
    engine::Task<bool> IsLeaderboardActive(std::string url);
    // Enters the player on a board. One that isn't running is reported with the status -1.
    engine::Task<> PostPlayerToLeaderboard(std::string url, bool checkIfLeaderboardActive, OnComplete onComplete = {});

    // A bucket is a group of players within the board: a clan.
    engine::Task<std::optional<LeaderboardRanksModel>> GetLeaderboardRanks(std::string url, bool appendRanks, OnComplete onComplete = {},
                                                                           bool appendRecordsSize = false,
                                                                           int recordsSize = c_defaultGetLeaderboardRanksRecordsSize,
                                                                           std::string bucketId = {});
    engine::Task<std::optional<LeaderboardRanksModel>> GetLeaderboardRanksAroundMe(std::string url, bool enableRanksCount, int ranksCount,
                                                                                   OnComplete onComplete = {});
    // The board of a country, or the global one without a country.
    engine::Task<std::optional<FlushingLeaderboardModel>> GetFlushingLeaderboard(std::string countryCode, OnComplete onComplete = {});

private:
    std::string OwnScoresUrl() const;
    // Makes the route of a GET request. It sends a Content-Type, although it has no body.
    RouteDefinition::Builder Read(RouteKeys key, std::string url, const char* mediaType, std::vector<int> expectedErrors) const;

    const framework::ITimeProvider& m_time;
};

}  // namespace backend
