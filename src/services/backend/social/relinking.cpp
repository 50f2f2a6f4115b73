/*
 * Gathers what a player needs to choose between two progresses when a social login belongs to
 * someone else. GetRelinkResult compares the player ids and, only when they differ, lets
 * GetChangingPlayerData read both sides. The reads run side by side and write into one shared
 * result, which is copied out at the end. If a part fails, that result is dropped for an Error
 * one, which holds just the local credentials and a message.
 */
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

// Defined here because the header only declares RemoteInventoryState, and its use as an
// IRemoteState needs the full type.
RelinkState GetRelinkingPlayersResult::CreateInventoryRelinkState() const {
    return remoteInventoryState ? RelinkState(*remoteInventoryState) : RelinkState();
}

Task<GetRelinkingPlayersResult> RelinkPlayersDataProvider::GetRelinkResult(AuthData localAuth, LoginResponseModel login) {
    // resultType isn't given and so starts as CurrentOrNewLinkCreated. It keeps that value even
    // when the player changes, so playerChanging has to be looked at too.
    const auto result = std::make_shared<GetRelinkingPlayersResult>(GetRelinkingPlayersResult{localAuth, login});
    result->playerChanging = localAuth.playerId != login.playerId;
    // With local id "A" and login id "A" there is nothing to choose, and the optional remote parts
    // stay empty.
    if (!result->playerChanging) co_return *result;
    try {
        // The id is checked before any request, as it becomes part of a request path.
        if (IsValidPlayerId(login.playerId) && co_await GetChangingPlayerData(result)) co_return *result;
        co_return GetRelinkingPlayersResult::Error(localAuth, "Error relinking player");
    } catch (const std::exception& error) {
        co_return GetRelinkingPlayersResult::Error(localAuth, std::string("Exception relinking player ") + error.what());
    }
}

// Asks for everything at once: one answer after the other, a slow line would take longer than anybody waits for a sign-in.
Task<bool> RelinkPlayersDataProvider::GetChangingPlayerData(std::shared_ptr<GetRelinkingPlayersResult> result) {
    // The reads below use this session's service, so it has to live until WhenAll has finished.
    const std::unique_ptr<PlayerSession> other = m_root.OpenSession(result->remoteAuth);
    const std::string playerId = result->remoteAuth.playerId;
    const auto state = m_root.PlayerStateService().GetRemote(other->service, playerId);
    const auto profile = m_root.PlayerProfileService().GetRemoteAsync(other->service, playerId);
    const auto consent = m_root.ConsentService().GetRemoteConsentList(other->service, playerId);
    const auto localInventory = GetLocalInventory(result);
    const auto remoteInventory = GetRemoteInventory(result, *other);
    co_await engine::WhenAll(state, profile, consent, localInventory, remoteInventory);

    result->remotePlayerState = state.Result();
    result->remotePlayerProfile = profile.Result();
    result->remoteConsent = consent.Result();
    // The device's own copies are taken after the wait, so they are as recent as the remote
    // answers.
    result->localPlayerState = m_root.PlayerStateService().GetLocalData();
    result->localPlayerProfile = m_root.PlayerProfileService().GetData();
    result->localConsent = m_root.ConsentService().LoadAllLocal();
    // One failed part fails the whole: with a good state, consent and inventory but a profile
    // error this is false, and GetRelinkResult answers with Error.
    co_return !result->remotePlayerState->wasError && remoteInventory.Result() && !result->remotePlayerProfile->WasError &&
        !result->remoteConsent->wasError;
}

Task<> RelinkPlayersDataProvider::GetLocalInventory(std::shared_ptr<GetRelinkingPlayersResult> result) {
    inventory::GMInventoryService& inventory = m_root.InventoryService();
    inventory.performMerge = false;
    // Turns merging on again when the coroutine ends, also when one of the waits below throws.
    const engine::Undo mergeAgain([&inventory] { inventory.performMerge = true; });
    co_await inventory.BuildInventory();
    // Waits first, so that the copy includes the transactions that were still pending.
    co_await inventory.ItemManager()->WaitForPendingTransactionsCompleteAsync();
    result->localInventoryState = inventory.ItemManager()->GetInventoryState()->Clone();
}

Task<bool> RelinkPlayersDataProvider::GetRemoteInventory(std::shared_ptr<GetRelinkingPlayersResult> result, PlayerSession& other) {
    // The order matters: GetPlayer needs the player route, and its answer carries the links from
    // which the inventory route is made.
    other.AddPlayerRoute(m_root.HttpDomain() + "/players/" + result->remoteAuth.playerId);
    const ResponseLinks player = co_await other.service.PerformManagedRoute(RouteKeys::GetPlayer);
    if (player.WasError) co_return false;
    other.AddInventoryRoute(player);

    inventory::GMInventoryService& inventory = m_root.InventoryService();
    result->remoteInventoryState = std::make_shared<inventory::RemoteInventoryState>(co_await inventory.GetRemoteInventory(other.service));
    // A 404 passes, as a player without an inventory can still be chosen; any other error ends the
    // read.
    if (result->remoteInventoryState->WasNon404Error()) co_return false;
    result->remoteInventoryVersion = co_await inventory.GetRemoteInventoryVersion(other.service);
    co_return true;
}

}  // namespace backend
