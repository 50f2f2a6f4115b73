#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "services/backend/core/session_models.h"

namespace engine {
class Value;
}

namespace inventory {
struct InventoryDefinitionModel;
struct InventoryModel;
struct InventoryVersionModel;
}  // namespace inventory

namespace backend {

struct ClansFlushingLeaderboardModel;
struct ConsentsListModel;
struct PlayerStateGetModel;

// What the backend has answered last, one resource of each media type. It is kept in memory only.
class DataStore {
public:
    bool OfflineMode = false;
    std::string PlayerID;

    std::optional<SessionModel> Session;
    std::optional<LoginResponseModel> Login;
    std::optional<PlayerModel> Player;
    std::shared_ptr<ConsentsListModel> ConsentList;
    std::shared_ptr<ClansFlushingLeaderboardModel> ClansFlushingLeaderboard;

    std::shared_ptr<inventory::InventoryModel> Inventory;
    std::shared_ptr<inventory::InventoryVersionModel> InventoryVersion;
    std::shared_ptr<inventory::InventoryDefinitionModel> InventoryDefinition;

    std::shared_ptr<PlayerStateGetModel> PlayerState;
    std::string PlayerStateEtag;             // the entity tag, without its quotes
    std::uint64_t PlayerStateUpdatedAt = 0;  // Unix time

    // Keeps the resource if its type is one that this store has a member for; the body is null when there was none. Throws a
    // DataError when the resource doesn't fit its type.
    void HandleResponse(std::string_view contentType, const engine::Value& body, const HttpHeaders& headers);

private:
    void HandlePlayerState(std::shared_ptr<PlayerStateGetModel> state, const HttpHeaders& headers);
};

// A date in either of the backend's forms, ISO 8601 or HTTP's, as Unix time.
std::optional<std::uint64_t> ParseEpochSeconds(std::string_view date);

}  // namespace backend
