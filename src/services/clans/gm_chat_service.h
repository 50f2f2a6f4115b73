#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/value.h"
#include "services/backend/transport/websocket_handler.h"

namespace backend {
class GMCAuthenticator;
class PlayerLife;
}  // namespace backend

namespace engine {
class Fields;
}

namespace clans {

struct GMChatMessage {
    std::string message;
    std::uint64_t time_sent = 0;
    std::string player_id, message_type, message_id;
    bool flagged = false;
    bool hidden = false;

    void Describe(engine::Fields& f);
    bool operator==(const GMChatMessage&) const = default;
};

// A clan's chat room, over one WebSocket. When the connection ends, its owner connects again. It ends with the player, too.
class GMChatService : public engine::Living {
public:
    GMChatService(backend::PlayerLife& player, const backend::GMCAuthenticator& gmAuth, std::string webSocketDomain,
                  backend::IWebSocketFactory& sockets, const engine::IDeviceClock& clock);

    // Opens the room. It ends an earlier connection without telling OnDisconnect, and drops what waited to be sent there.
    engine::Task<bool> ConnectAsync(std::string clanId, int connectTimeoutMilliseconds, int sendQueuePollPeriodMilliSeconds);
    engine::Task<bool> DisconnectAsync();
    bool IsConnected() const { return m_handler && m_handler->IsConnected(); }
    // The connection's address. It holds the session's token: never log or show it.
    std::optional<std::string> ConnectionUrl() const;

    // The next three functions send to the chat. Before the room has been opened for the first time, they do nothing.
    void SendMessage(std::optional<std::string> message);
    void GetHistory();
    void GetConnectionCount();

    engine::Listeners<const std::vector<GMChatMessage>&> OnMessageReceived;  // each new message comes in a list of its own
    engine::Listeners<const std::vector<GMChatMessage>&> OnMessageHistoryReceived;
    engine::Listeners<backend::CloseStatusCode> OnDisconnect;

private:
    void Send(const engine::Value& request);
    void Receive();
    void LeaveRoom();
    void OnClosed(backend::CloseStatusCode reason) { OnDisconnect(reason); }

    const backend::GMCAuthenticator& m_gmAuth;
    const std::string m_webSocketDomain;
    backend::IWebSocketFactory& m_sockets;
    const engine::IDeviceClock& m_clock;
    std::shared_ptr<backend::WebsocketHandler> m_handler;
};

}  // namespace clans
