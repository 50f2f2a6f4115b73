#pragma once

#include "kit/framework/services/deferred_initialise_service.h"

namespace backend {
class GameManagerService;
}

namespace framework {
class SignalService;
}

namespace account {

class GameAccountService;

// Connects to the backend while the game goes on, and signals the backend::ResponseType.
class DeferredGameManagerService : public framework::DeferredStepService {
public:
    DeferredGameManagerService(backend::GameManagerService& gmService, framework::SignalService& signals);

    // Raised when the connection failed and trying again later may help.
    engine::Listeners<> OnlineConnectionFailedEvent;

private:
    engine::Task<> ConnectAsync();

    backend::GameManagerService& m_gmService;
    framework::SignalService& m_signals;
};

// Builds the backend's inventory after a connect. Remote saves wait for that.
class DeferredGameManagerInventoryService : public framework::DeferredStepService {
public:
    DeferredGameManagerInventoryService(backend::GameManagerService& gmService, GameAccountService& accounts);

private:
    engine::Task<> InitialiseBrisaInventory();

    backend::GameManagerService& m_gmService;
    GameAccountService& m_accounts;
};

// Makes the backend's account the active one, as soon as there is an active one at all. The game's start has no such step.
class DeferredLoadFromRemote : public framework::DeferredStepService {
public:
    explicit DeferredLoadFromRemote(GameAccountService& accounts);

private:
    engine::Task<> LoadRemoteSave();

    GameAccountService& m_accounts;
};

}  // namespace account
