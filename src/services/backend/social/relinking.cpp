#include "services/backend/social/relinking.h"

#include "engine/base/undo.h"
#include "services/backend/core/player_session.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/player_profile_service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/inventory/gm_inventory_service.h"
#include "services/inventory/item_manager.h"

namespace backend {

using engine::Task;

GetRelinkingPlayersResult GetRelinkingPlayersResult::Error(AuthData localAuth, std::string message) {
    return {.localAuth = std::move(localAuth), .resultType = ConnectWithSocialResultType::Error, .errorMessage = std::move(message)};
}

RelinkState GetRelinkingPlayersResult::CreateInventoryRelinkState() const {
    return remoteInventoryState ? RelinkState(*remoteInventoryState) : RelinkState();
}

Task<GetRelinkingPlayersResult> RelinkPlayersDataProvider::GetRelinkResult(AuthData localAuth, LoginResponseModel login) {
    const auto result = std::make_shared<GetRelinkingPlayersResult>(GetRelinkingPlayersResult{localAuth, login});
    result->playerChanging = localAuth.playerId != login.playerId;
    if (!result->playerChanging) co_return *result;
    try {
        if (IsValidPlayerId(login.playerId) && co_await GetChangingPlayerData(result)) co_return *result;
        co_return GetRelinkingPlayersResult::Error(localAuth, "Error relinking player");
    } catch (const std::exception& error) {
        co_return GetRelinkingPlayersResult::Error(localAuth, std::string("Exception relinking player ") + error.what());
    }
}

Task<bool> RelinkPlayersDataProvider::GetChangingPlayerData(std::shared_ptr<GetRelinkingPlayersResult> result) {
    const std::unique_ptr<PlayerSession> other = m_root.OpenSession(result->remoteAuth);
    const std::string playerId = result->remoteAuth.playerId;

    result->remotePlayerState = co_await m_root.PlayerStateService().GetRemote(other->service, playerId);
    if (result->remotePlayerState->wasError) co_return false;
    result->localPlayerState = m_root.PlayerStateService().GetLocalData();

    if (!co_await GetChangingPlayerInventoryData(result, *other)) co_return false;

    result->localPlayerProfile = m_root.PlayerProfileService().GetData();
    result->remotePlayerProfile = co_await m_root.PlayerProfileService().GetRemoteAsync(other->service, playerId);
    if (result->remotePlayerProfile->WasError) co_return false;

    result->localConsent = m_root.ConsentService().LoadAllLocal();
    result->remoteConsent = co_await m_root.ConsentService().GetRemoteConsentList(other->service, playerId);
    co_return !result->remoteConsent->wasError;
}

Task<bool> RelinkPlayersDataProvider::GetChangingPlayerInventoryData(std::shared_ptr<GetRelinkingPlayersResult> result,
                                                                     PlayerSession& other) {
    other.AddPlayerRoute(m_root.HttpDomain() + "/players/" + result->remoteAuth.playerId);
    const ResponseLinks player = co_await other.service.PerformManagedRoute(RouteKeys::GetPlayer);
    if (player.WasError) co_return false;
    other.AddInventoryRoute(player);

    inventory::GMInventoryService& inventory = m_root.InventoryService();
    {
        inventory.performMerge = false;
        const engine::Undo mergeAgain([&inventory] { inventory.performMerge = true; });
        co_await inventory.BuildInventory();
        co_await inventory.ItemManager()->WaitForPendingTransactionsCompleteAsync();
        result->localInventoryState = inventory.ItemManager()->GetInventoryState()->Clone();
    }
    result->remoteInventoryState = std::make_shared<inventory::RemoteInventoryState>(co_await inventory.GetRemoteInventory(other.service));
    if (result->remoteInventoryState->WasNon404Error()) co_return false;
    result->remoteInventoryVersion = co_await inventory.GetRemoteInventoryVersion(other.service);
    co_return true;
}

}  // namespace backend
