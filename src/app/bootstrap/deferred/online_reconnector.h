#pragma once

#include <stop_token>

#include "rules/account/saving/deferred_backend_services.h"

namespace backend {
enum class ResponseType;
}

namespace compliance {
class GameGeoLocationInfoService;
}

namespace engine {
class IDeviceClock;
}

namespace settings {
class IConnectivityService;
}

namespace bootstrap {

// Connects to the backend again after a connect has failed: as soon as the network is back or, when it was the server that
// failed, after a pause that grows with each attempt.
class OnlineReconnector : public engine::Living, public framework::IService {
public:
    struct Setup {
        backend::GameManagerService& gmService;
        settings::IConnectivityService& connectivity;
        framework::SignalService& signals;
        compliance::GameGeoLocationInfoService& geoLocationInfo;
        account::GameAccountService& accounts;
        const engine::IDeviceClock& clock;
    };

    OnlineReconnector(Setup setup, account::DeferredGameManagerService& firstConnect);

    // Raised after each attempt, however it ended: what needs the backend runs again then.
    engine::Listeners<>& ReconnectCompletedEvent() { return m_reconnect.DeferredCompletedEvent; }
    // Connects to the backend again after a sign-out.
    void DeferredGameManagerConnect() { m_reconnect.Start(); }

private:
    void OnConnectResult(backend::ResponseType result);
    void OnOnlineConnectionFailed();
    void OnNetworkReturned();
    engine::Task<> RetryLater(std::stop_token stop);
    void DeferredGameManagerReconnect();

    const Setup m_setup;
    account::DeferredGameManagerService m_reconnect;
    account::DeferredGameManagerInventoryService m_inventory;
    std::stop_source m_retry;
    bool m_isWaiting = false;
    bool m_mayPass = false;     // whether the last attempt failed because of the network, which may recover by itself
    int m_passingFailures = 0;  // how many attempts in a row have failed because of the network
};

}  // namespace bootstrap
