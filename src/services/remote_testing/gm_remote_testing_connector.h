#pragma once

#include <memory>
#include <string>

#include "services/backend/transport/websocket_handler.h"

namespace backend {
class GMCAuthenticator;
}

namespace foundation {
enum class StoreVendor;
}

namespace remote_testing {

// The line on which the backend's testers speak to this device. Every run has one; only a GmWebsocketProvider opens it.
class GmRemoteTestingConnector : public engine::Living {
public:
    struct Setup {
        const backend::GMCAuthenticator& gmAuth;
        std::string webSocketDomain;
        std::string gameCode;
        foundation::StoreVendor vendor;
        backend::IWebSocketFactory& sockets;
        const engine::IDeviceClock& clock;
    };

    explicit GmRemoteTestingConnector(Setup setup) : m_setup(std::move(setup)) {}

    // Opens the line. An earlier connection ends without telling OnDisconnect. The attempt is given up when the line is asked for anything
    // else meanwhile.
    engine::Task<bool> ConnectAsync(int maxConnectRetries, int connectRetryTimeInMilliseconds);
    // Closes the line; true without a connection yet, false when it had ended already.
    engine::Task<bool> DisconnectAsync();
    void SendMessage(std::string message);

    engine::Listeners<const std::string&> OnMessageReceived;
    // Raised for each attempt that fails, too.
    engine::Listeners<backend::CloseStatusCode> OnDisconnect;

private:
    static constexpr const char* k_remoteTestingEndpoint = "rct";

    // The line's address. It holds the session's token: never log or show it.
    std::string BuildConnectionUri() const;
    void ReplaceHandler();
    void Receive();
    void OnClosed(backend::CloseStatusCode reason) { OnDisconnect(reason); }

    const Setup m_setup;
    std::shared_ptr<backend::WebsocketHandler> m_webSocketHandler;
    int m_requests = 0;  // counts the calls to connect or disconnect, so that an attempt notices when a later call replaces it
};

}  // namespace remote_testing
