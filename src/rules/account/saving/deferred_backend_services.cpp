#include "rules/account/saving/deferred_backend_services.h"

#include "engine/base/waits.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/attribution_signals.h"
#include "services/backend/game_manager_service.h"

namespace account {

DeferredGameManagerService::DeferredGameManagerService(backend::GameManagerService& gmService, framework::SignalService& signals)
    : DeferredStepService("deferred-game-manager-init", "connect-to-gm-online", [this] { return ConnectAsync(); }),
      m_gmService(gmService),
      m_signals(signals) {}

engine::Task<> DeferredGameManagerService::ConnectAsync() {
    using enum backend::ResponseType;
    const backend::ResponseType result = co_await m_gmService.Connect();
    m_signals.Fire(result);
    if (result == Success) {
        m_signals.Fire(analytics::LoginSignal());
    } else if (result != UnprocessableEntity && result != ClientError) {
        OnlineConnectionFailedEvent();
    }
}

DeferredGameManagerInventoryService::DeferredGameManagerInventoryService(backend::GameManagerService& gmService,
                                                                         GameAccountService& accounts)
    : DeferredStepService("post-game-manager-online-connect-inventory-init", "inventory-service-build-inventory",
                          [this] { return InitialiseBrisaInventory(); }),
      m_gmService(gmService),
      m_accounts(accounts) {}

engine::Task<> DeferredGameManagerInventoryService::InitialiseBrisaInventory() {
    co_await engine::WhenAny(m_gmService.InventoryService().BuildInventory());  // it ends early if the player changes
    m_accounts.RemoteSaves().OnGMInventoryReadyForRemoteSave();
}

DeferredLoadFromRemote::DeferredLoadFromRemote(GameAccountService& accounts)
    : DeferredStepService("deferred-load-from-gmc", "load-remote-save-from-gmc", [this] { return LoadRemoteSave(); }),
      m_accounts(accounts) {}

engine::Task<> DeferredLoadFromRemote::LoadRemoteSave() {
    while (!m_accounts.ActiveAccount()) co_await engine::NextFrame();
    co_await m_accounts.TryLoadAccountRemote();
}

}  // namespace account
