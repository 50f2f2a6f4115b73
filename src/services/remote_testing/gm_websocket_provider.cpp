#include "services/remote_testing/gm_websocket_provider.h"

#include "services/backend/game_manager_service.h"
#include "services/remote_testing/gm_remote_testing_connector.h"

namespace remote_testing {

using engine::Task;

GmWebsocketProvider::GmWebsocketProvider(backend::GameManagerService& gmService, int maxConnectRetries, int connectRetryTimeInMilliseconds)
    : m_gmConnector(gmService.RemoteTestingConnector()),
      m_maxConnectRetries(maxConnectRetries),
      m_connectRetryTimeInMilliseconds(connectRetryTimeInMilliseconds) {
    m_gmConnector.OnMessageReceived.Add(this, &GmWebsocketProvider::Receive);
    m_gmConnector.OnDisconnect.Add(this, &GmWebsocketProvider::OnClosed);
    gmService.OnIdChanged.Add(this, &GmWebsocketProvider::RefreshConnection);
}

Task<bool> GmWebsocketProvider::Connect() {
    const bool isOpen = co_await m_gmConnector.ConnectAsync(m_maxConnectRetries, m_connectRetryTimeInMilliseconds);
    if (isOpen) m_connected = true;
    co_return isOpen;
}

Task<bool> GmWebsocketProvider::Disconnect() {
    m_connected = false;
    co_return co_await m_gmConnector.DisconnectAsync();
}

void GmWebsocketProvider::OnClosed(backend::CloseStatusCode) {
    if (!m_reconnecting.IsTaken()) m_connected = false;
}

// Opens the line anew when the client announces a player. An empty id means that there is none yet.
void GmWebsocketProvider::RefreshConnection(const std::string& playerId) {
    if (m_connected && !playerId.empty()) DisconnectAndReconnect();
}

Task<> GmWebsocketProvider::DisconnectAndReconnect() {
    const auto held = co_await m_reconnecting.Take();
    if (!m_connected) co_return;
    co_await m_gmConnector.DisconnectAsync();
    // Connects again, unless the owner has disconnected meanwhile.
    if (m_connected) m_connected = co_await Connect();
}

}  // namespace remote_testing
