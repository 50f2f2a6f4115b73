#pragma once

#include "engine/base/waits.h"
#include "services/backend/transport/websocket_handler.h"

namespace backend {
class GameManagerService;
}

namespace remote_testing {

class GmRemoteTestingConnector;

// The command service's line to the backend. Once opened it follows the player: whenever the client announces an id, the line is
// closed and opened anew with that player's session, and counts as connected all the while.
class GmWebsocketProvider : public engine::Living {
public:
    GmWebsocketProvider(backend::GameManagerService& gmService, int maxConnectRetries, int connectRetryTimeInMilliseconds);

    bool Connected() const { return m_connected; }
    engine::Task<bool> Connect();
    engine::Task<bool> Disconnect();

    engine::Listeners<const std::string&> OnMessageReceived;

private:
    void Receive(const std::string& message) { OnMessageReceived(message); }
    void OnClosed(backend::CloseStatusCode reason);
    void RefreshConnection(const std::string& playerId);
    engine::Task<> DisconnectAndReconnect();

    GmRemoteTestingConnector& m_gmConnector;
    const int m_maxConnectRetries;
    const int m_connectRetryTimeInMilliseconds;
    bool m_connected = false;
    engine::TaskLock m_reconnecting;
};

}  // namespace remote_testing
