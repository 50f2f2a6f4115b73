#pragma once

#include "kit/foundation/json.h"
#include "kit/foundation/service_manager.h"
#include "services/multiplayer/gm_matchmaking_service.h"

namespace multiplayer {

// What an update does to a number of a matchmaking record. The names are the backend's.
enum class UpdateOperation { noop, increment, decrement };

struct MatchmakingGetOpponentResult {
    std::string id;  // the id of the opponent's record
    std::string playerId;
    engine::Value profileData;  // null when the opponent has no profile
    MatchmakingParameters parameters;

    // The opponent's profile; throws an engine::DataError when it is no T.
    template <class T>
    T ProfileToObject() const {
        return profileData.IsNull() ? T() : foundation::Json::Deserialize<T>(profileData);
    }
    bool operator==(const MatchmakingGetOpponentResult&) const = default;
};

struct MatchmakingGetOpponentResults {
    bool success = false;
    engine::List<MatchmakingGetOpponentResult> opponents;

    bool operator==(const MatchmakingGetOpponentResults&) const = default;
};

// Matchmaking in plain results: whatever goes wrong at the backend is just no success.
class MatchmakingService : public engine::Living, public foundation::IService {
public:
    explicit MatchmakingService(IGMMatchmakingService& service) : m_service(service) {}

    // Registers the player, and gives the id of his record.
    engine::Task<std::optional<std::string>> TryRegister(RegisterOpponentRequestData data);
    // Raises or lowers one of the integers; anything else is refused.
    engine::Task<bool> TryUpdate(std::string id, ParamName paramName, UpdateOperation operation, int operandValue);
    // Searches for opponents; the search needs a filter.
    engine::Task<MatchmakingGetOpponentResults> TryGetOpponents(std::string group, int groupSize, FilterParameters filterParameters);

private:
    IGMMatchmakingService& m_service;
};

}  // namespace multiplayer
