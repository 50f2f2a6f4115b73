/*
 * Runs one WebSocket connection from opening to end on top of a provider. ConnectAsync starts two
 * workers: ListenWorker moves arriving messages into the receive queue and raises
 * OnReceiveMessage, SendWorker empties the send queue. The ways to end meet in Close, which lets
 * the first reason count, stops the workers and raises OnDisconnect. Others may run during a wait,
 * so m_state is looked at again after it.
 */
#include "services/backend/transport/websocket_handler.h"

#include <algorithm>

#include "engine/base/waits.h"
#include "services/backend/transport/http_request.h"
#include "services/backend/transport/websocket_provider.h"

namespace backend {

using engine::Task;

WebsocketHandler::WebsocketHandler(IWebSocketFactory& sockets, const engine::IDeviceClock& clock, std::string connectionUri,
                                   int connectTimeoutMilliseconds, int sendQueuePollPeriodMilliSeconds)
    : ConnectionUri(std::move(connectionUri)),
      m_clock(clock),
      m_provider(sockets.CreateSocket()),
      m_connectTimeout(engine::TimeSpan::Milliseconds(std::max(connectTimeoutMilliseconds, 0))),
      m_sendQueuePollPeriod(engine::TimeSpan::Milliseconds(std::max(sendQueuePollPeriodMilliSeconds, 0))) {}

WebsocketHandler::~WebsocketHandler() { MarkDead(); }

// After Dispose the provider is null. m_state is a closed one by then, and being tested first it
// keeps the null from being used.
bool WebsocketHandler::IsConnected() const { return m_state == SocketState::Open && m_provider->State() == ProviderSocketState::Open; }

Task<bool> WebsocketHandler::ConnectAsync() {
    if (m_state != SocketState::Created) co_return false;
    m_state = SocketState::Connecting;
    try {
        // A time-out or a failed connection task doesn't throw here, as TaskWithTimeout overlooks
        // it; the provider's state below tells.
        co_await TaskWithTimeout(m_provider->ConnectAsync(HttpRequestBuilder::ApplyUrlRewrites(ConnectionUri)));
    } catch (const std::exception&) {
        CloseAfterError(CloseStatusCode::ConnectException);
        co_return false;
    }
    // m_state comes first, as a Dispose during the wait leaves no provider to ask. Close then does
    // nothing, since the end has been reported.
    if (m_state != SocketState::Connecting || m_provider->State() != ProviderSocketState::Open) {
        Close(SocketState::ClosedError, CloseStatusCode::ConnectFailure);
        co_return false;
    }
    m_state = SocketState::Open;
    ListenWorker(OnReceiveMessage);
    SendWorker();
    co_return true;
}

Task<> WebsocketHandler::TaskWithTimeout(Task<> task) {
    co_await engine::WhenAny(Overlook(task), engine::Delay(m_clock, m_connectTimeout));
}

Task<> WebsocketHandler::Overlook(Task<> task) {
    try {
        co_await task;
    } catch (const std::exception&) {
    }
}

Task<> WebsocketHandler::ListenWorker(engine::Listeners<> onReceiveMessage) {
    try {
        while (m_state == SocketState::Open) {
            std::optional<std::string> message = co_await m_provider->ReceiveText();
            // The state changed during the wait, so whoever changed it reports the end, and the
            // message is dropped.
            if (m_state != SocketState::Open) co_return;
            if (!message) co_return Close(SocketState::ClosedNormal, CloseStatusCode::RemoteClose);
            m_receiveQueue.Add(std::move(*message));
            // Taken before the listeners run, as afterwards the handler may be gone and m_state
            // must not be read.
            const engine::MarkHandle self = Mark();
            onReceiveMessage.RaiseEach("A listener to a WebSocket");
            if (!self.IsAlive()) co_return;
        }
    } catch (const std::exception&) {
        if (m_state == SocketState::Open) CloseAfterError(CloseStatusCode::ListenException);
    }
}

// Sends what is in the queue while the connection is open. When it has ended, the receiving worker reports that, as it knows the
// reason.
Task<> WebsocketHandler::SendWorker() {
    try {
        while (m_state == SocketState::Open) {
            // Thrown so that CloseAfterError reports a stop as a normal local close, not as a
            // failure.
            if (m_cancelSource.stop_requested()) throw engine::Cancelled("The workers were cancelled");
            if (auto message = IsConnected() ? m_sendQueue.TryTake() : std::nullopt) {
                co_await m_provider->SendText(std::move(*message));
            } else {
                co_await engine::Delay(m_clock, m_sendQueuePollPeriod, m_cancelSource.get_token());
                co_await engine::Yield();
            }
        }
    } catch (const std::exception&) {
        if (m_state == SocketState::Open) CloseAfterError(CloseStatusCode::SendTextException);
    }
}

Task<bool> WebsocketHandler::CloseAsync() {
    if (m_state != SocketState::Open) co_return false;
    try {
        if (IsConnected()) {
            // Set before the handshake, so that ListenWorker doesn't report the answer to it as a
            // close by the other side.
            m_state = SocketState::Closing;
            co_await TaskWithTimeout(m_provider->CloseAsync());
        }
    } catch (const std::exception&) {
        CloseAfterError(CloseStatusCode::CloseException);
        co_return false;
    }
    // Also reached when the handshake timed out or failed in its task; the end still counts as
    // normal.
    Close(SocketState::ClosedNormal, CloseStatusCode::LocalClose);
    co_return true;
}

void WebsocketHandler::Dispose() {
    // Held in a local variable, as a listener may destroy the handler during Close. The provider
    // is destroyed when this returns.
    const auto provider = std::move(m_provider);
    Close(SocketState::ClosedNormal, CloseStatusCode::LocalClose);
}

// Ends the connection and tells the listeners. Callers must not touch the handler afterwards, as a listener may have destroyed it.
void WebsocketHandler::Close(SocketState state, CloseStatusCode reason) {
    if (m_state == SocketState::ClosedNormal || m_state == SocketState::ClosedError) return;
    m_state = state;
    CancelWorkers();
    OnDisconnect.RaiseEach("A listener to a WebSocket", reason);
}

void WebsocketHandler::CloseAfterError(CloseStatusCode reason) {
    try {
        // Throws the exception being handled once more to sort it by type, so this method may be
        // called from a catch block only. Cancelled comes first, as the second handler would catch
        // it too.
        throw;
    } catch (const engine::Cancelled&) {
        Close(SocketState::ClosedNormal, CloseStatusCode::LocalClose);
    } catch (const std::exception&) {
        Close(SocketState::ClosedError, reason);
    }
}

void WebsocketHandler::MessageQueue::Add(std::string message) {
    const std::scoped_lock lock(m_lock);
    m_messages.push_back(std::move(message));
}

// Doesn't wait for a message: an empty queue gives none at once.
std::optional<std::string> WebsocketHandler::MessageQueue::TryTake() {
    const std::scoped_lock lock(m_lock);
    if (m_messages.empty()) return std::nullopt;
    std::string oldest = std::move(m_messages.front());
    m_messages.pop_front();
    return oldest;
}

int WebsocketHandler::MessageQueue::Count() const {
    const std::scoped_lock lock(m_lock);
    return static_cast<int>(m_messages.size());
}

}  // namespace backend
