#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "services/backend/core/auth_data.h"
#include "services/backend/core/session_models.h"
#include "services/backend/player_data/consent_service.h"
#include "services/backend/player_data/player_profile_models.h"
#include "services/backend/player_data/player_state.h"

namespace inventory {
struct InventoryState;
class RemoteInventoryState;
}  // namespace inventory

namespace backend {

class GameManagerService;
class PlayerSession;

enum class ConnectWithSocialResultType { CurrentOrNewLinkCreated, SwitchedAccounts, Error };

// How the read of one part of the other player's data went. Both flags are false when the part wasn't read.
struct RelinkState {
    bool WasServerError = false;
    bool IsRemoteNull = false;

    RelinkState() = default;
    explicit RelinkState(const IRemoteState& state) : WasServerError(state.WasNon404Error()), IsRemoteNull(state.IsNullData()) {}
};

// Whose a social account is. When it is another player's, here is that player's progress beside this device's, to choose from.
struct GetRelinkingPlayersResult {
    AuthData localAuth;
    LoginResponseModel remoteAuth;
    ConnectWithSocialResultType resultType{};
    bool playerChanging = false;
    std::string errorMessage;

    engine::Value localPlayerState;
    std::optional<GetRemotePlayerStateResult> remotePlayerState;
    std::shared_ptr<inventory::InventoryState> localInventoryState;
    std::shared_ptr<inventory::RemoteInventoryState> remoteInventoryState;
    std::int64_t remoteInventoryVersion = 0;
    engine::Value localPlayerProfile;
    std::optional<GetPlayerProfileResponse> remotePlayerProfile;
    engine::OrderedMap<std::string, ConsentTypeDataStoreResponse> localConsent;
    std::optional<GetRemoteConsentListResult> remoteConsent;

    static GetRelinkingPlayersResult Error(AuthData localAuth, std::string message);

    // Whether the account can't simply be linked to the present player.
    bool IsRelinkUnacceptable() const { return resultType == ConnectWithSocialResultType::Error || playerChanging; }

    RelinkState CreatePlayerRelinkState() const { return remotePlayerState ? RelinkState(*remotePlayerState) : RelinkState(); }
    RelinkState CreateProfileRelinkState() const { return remotePlayerProfile ? RelinkState(*remotePlayerProfile) : RelinkState(); }
    RelinkState CreateInventoryRelinkState() const;
};

// Reads another player's data in a session of its own, so that this device's requests and what it knows stay untouched.
class RelinkPlayersDataProvider : public engine::Living {
public:
    explicit RelinkPlayersDataProvider(GameManagerService& root) : m_root(root) {}

    // Reads the data after the login as the social account's player.
    engine::Task<GetRelinkingPlayersResult> GetRelinkResult(AuthData localAuth, LoginResponseModel login);

private:
    engine::Task<bool> GetChangingPlayerData(std::shared_ptr<GetRelinkingPlayersResult> result);
    engine::Task<> GetLocalInventory(std::shared_ptr<GetRelinkingPlayersResult> result);
    engine::Task<bool> GetRemoteInventory(std::shared_ptr<GetRelinkingPlayersResult> result, PlayerSession& other);

    GameManagerService& m_root;
};

}  // namespace backend
