#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "engine/base/task.h"

namespace engine {
class IDeviceClock;
}

namespace backend {

class IWebSocketFactory;
class IWebSocketProvider;

enum class SocketState { Created, Connecting, Open, Closing, ClosedNormal, ClosedError };

enum class CloseStatusCode {
    None,
    RemoteClose,
    LocalClose,
    ConnectFailure,
    SendTextException,
    ListenException,
    ConnectException,
    CloseException
};

// One attempt at one WebSocket connection, with a queue of text messages each way. Whoever wants another attempt makes a new
// handler. The queues may be used from any thread.
class WebsocketHandler : public engine::Living {
public:
    static constexpr int k_defaultConnectTimeoutMilliSeconds = 5000;
    static constexpr int k_defaultSendQueuePollPeriodMilliSeconds = 100;

    // The address is rewritten like a request's. The time-out holds for closing too.
    WebsocketHandler(IWebSocketFactory& sockets, const engine::IDeviceClock& clock, std::string connectionUri,
                     int connectTimeoutMilliseconds = k_defaultConnectTimeoutMilliSeconds,
                     int sendQueuePollPeriodMilliSeconds = k_defaultSendQueuePollPeriodMilliSeconds);
    // Cuts the connection without raising OnDisconnect.
    ~WebsocketHandler() override;

    std::string ConnectionUri;
    // Raised once, when the connection ends, with the first reason for that.
    engine::Listeners<CloseStatusCode> OnDisconnect;
    // Raised after each message has been queued. Only those hear it who listened when the connection opened.
    engine::Listeners<> OnReceiveMessage;

    engine::Task<bool> ConnectAsync();
    SocketState State() const { return m_state; }
    bool IsConnected() const;

    // Queues a message. What is queued before the connection opens goes out first; what is queued after its end never does.
    void Send(std::string message) { m_sendQueue.Add(std::move(message)); }
    std::optional<std::string> TryDequeueString() { return m_receiveQueue.TryTake(); }
    int GetQueuedStringCount() const { return m_receiveQueue.Count(); }

    // Closes the connection with the closing handshake. False when it wasn't open.
    engine::Task<bool> CloseAsync();
    // Ends the connection without a handshake.
    void CancelWorkers() { m_cancelSource.request_stop(); }
    void Dispose();

private:
    class MessageQueue {
    public:
        void Add(std::string message);
        std::optional<std::string> TryTake();
        int Count() const;

    private:
        mutable std::mutex m_lock;
        std::deque<std::string> m_messages;
    };

    engine::Task<> ListenWorker(engine::Listeners<> onReceiveMessage);
    engine::Task<> SendWorker();
    // Waits for a task no longer than the time-out, whatever becomes of it: the provider's state tells.
    engine::Task<> TaskWithTimeout(engine::Task<> task);
    engine::Task<> Overlook(engine::Task<> task);
    void Close(SocketState state, CloseStatusCode reason);
    // Ends the connection because of the exception that is being handled.
    void CloseAfterError(CloseStatusCode reason);

    const engine::IDeviceClock& m_clock;
    std::unique_ptr<IWebSocketProvider> m_provider;  // null once the connection has been disposed of
    const engine::TimeSpan m_connectTimeout;
    const engine::TimeSpan m_sendQueuePollPeriod;
    SocketState m_state = SocketState::Created;
    std::stop_source m_cancelSource;
    MessageQueue m_sendQueue;
    MessageQueue m_receiveQueue;
};

}  // namespace backend
