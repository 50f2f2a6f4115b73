/*
 * Runs a clan's chat over a WebSocket and turns incoming text into events. ConnectAsync replaces
 * the handler and attaches OnClosed and Receive to it; requests leave as JSON objects through
 * Send. Receive tells a single message from a history by the shape of the JSON. All methods share
 * m_handler, which is null before the first connection and after LeaveRoom, but stays set after
 * DisconnectAsync.
 */
#include "services/clans/gm_chat_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/debug.h"
#include "services/backend/core/authenticator.h"
#include "services/backend/core/player_life.h"
#include "services/backend/core/serialisation_utils.h"

namespace clans {

using engine::Value;

namespace {

// These names go under the outer "message" key. The text of a chat message goes under the
// "message" key inside "data".
constexpr const char* k_sendMessageRequest = "sendmessage";
constexpr const char* k_getHistoryRequest = "requesthistory";
constexpr const char* k_getConnectionCountRequest = "countconnections";

const auto s_chatDebug = foundation::DebugManager::GetDebug<GMChatService>();

// On failure it logs the text with the exception and returns nothing, so Receive raises no event
// for that text.
template <class T>
std::optional<T> ReadChat(const std::string& text) {
    auto read = backend::SerialisationUtils::TryDeserialize<T>(text);
    if (!read.HasException()) return std::move(read.Data);
    s_chatDebug.ErrorFormat("[GMChatService] Exception on deserialising: {}; {}", text, *read.Exception);
    return std::nullopt;
}

}  // namespace

void GMChatMessage::Describe(engine::Fields& f) {
    f("message", message)("time_sent", time_sent)("player_id", player_id)("message_type", message_type);
    f("message_id", message_id)("flagged", flagged)("hidden", hidden);
}

GMChatService::GMChatService(backend::PlayerLife& player, const backend::GMCAuthenticator& gmAuth, std::string webSocketDomain,
                             backend::IWebSocketFactory& sockets, const engine::IDeviceClock& clock)
    : m_gmAuth(gmAuth), m_webSocketDomain(std::move(webSocketDomain)), m_sockets(sockets), m_clock(clock) {
    player.Bind(this, &GMChatService::LeaveRoom);
}

void GMChatService::LeaveRoom() {
    // The member is emptied before Dispose runs, so code reached from there already finds no room.
    // The local pointer keeps the handler alive until Dispose returns.
    if (const auto handler = std::exchange(m_handler, nullptr)) handler->Dispose();
}

engine::Task<bool> GMChatService::ConnectAsync(std::string clanId, int connectTimeoutMilliseconds, int sendQueuePollPeriodMilliSeconds) {
    // The clan id is encoded so that its characters can't be taken for query syntax: an id "a&b"
    // must not start a second parameter.
    const std::string address = m_webSocketDomain + "?channel=" + foundation::PercentEncode(clanId) + "&token=" + m_gmAuth.SessionToken();
    if (m_handler) {
        // The listeners come off first, so disposing of the old handler can't reach OnDisconnect.
        // Receive reads from m_handler, so a late event of the old handler would otherwise read
        // from its successor.
        m_handler->OnDisconnect.Remove(this, &GMChatService::OnClosed);
        m_handler->OnReceiveMessage.Remove(this, &GMChatService::Receive);
        m_handler->Dispose();
    }
    // The local copy keeps this handler alive: a listener may connect anew, and so replace the member, before this attempt has
    // ended.
    const auto handler = m_handler = std::make_shared<backend::WebsocketHandler>(m_sockets, m_clock, address, connectTimeoutMilliseconds,
                                                                                 sendQueuePollPeriodMilliSeconds);
    // Attached before connecting starts, so that nothing raised during the attempt is missed.
    handler->OnDisconnect.Add(this, &GMChatService::OnClosed);
    handler->OnReceiveMessage.Add(this, &GMChatService::Receive);
    co_return co_await handler->ConnectAsync();
}

engine::Task<bool> GMChatService::DisconnectAsync() {
    // The copy keeps the handler alive across the wait, even if LeaveRoom or a new ConnectAsync
    // changes the member meanwhile. Without a handler there is nothing to close, and the result is
    // true.
    const auto handler = m_handler;
    co_return !handler || co_await handler->CloseAsync();
}

std::optional<std::string> GMChatService::ConnectionUrl() const {
    return m_handler ? std::optional(m_handler->ConnectionUri) : std::nullopt;
}

void GMChatService::SendMessage(std::optional<std::string> message) {
    // A message "hi" goes out as {"message":"sendmessage","data":{"message":"hi"}}. Without a
    // message the inner key is still there, with a default Value.
    Send(Value::Object{{"message", k_sendMessageRequest}, {"data", Value::Object{{"message", message ? Value(*message) : Value()}}}});
}

void GMChatService::GetHistory() { Send(Value::Object{{"message", k_getHistoryRequest}}); }

void GMChatService::GetConnectionCount() { Send(Value::Object{{"message", k_getConnectionCountRequest}}); }

void GMChatService::Send(const Value& request) {
    if (m_handler) m_handler->Send(engine::WriteJson(request));
}

void GMChatService::Receive() {
    // Takes at most one text per call, and finding none is no error.
    const std::optional<std::string> text = m_handler->TryDequeueString();
    if (!text) return;
    // This first parse serves to see whether the text is an object or an array; ReadChat then
    // parses the same text again into the matching type.
    const Value json = backend::SerialisationUtils::TryDeserialize<Value>(*text).Data;
    if (json.IsObject()) {
        if (const auto message = ReadChat<GMChatMessage>(*text)) OnMessageReceived({*message});
    } else if (json.IsArray()) {
        if (const auto history = ReadChat<std::vector<GMChatMessage>>(*text)) OnMessageHistoryReceived(*history);
    } else {
        s_chatDebug.Error("[GMChatService] Unknown Message: " + *text);
    }
}

}  // namespace clans
