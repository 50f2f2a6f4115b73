#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/task.h"

namespace backend {

enum class ProviderSocketState { None, Connecting, Open, CloseSent, CloseReceived, Closed, Aborted };

// One WebSocket of the device, good for one connection. Its tasks fail when the connection does. Destroying it cuts the line.
class IWebSocketProvider {
public:
    virtual ~IWebSocketProvider() = default;

    virtual ProviderSocketState State() const = 0;
    virtual engine::Task<> ConnectAsync(std::string uri) = 0;
    virtual engine::Task<> CloseAsync() = 0;

    // One send and one receive may be under way at a time.
    virtual engine::Task<> SendText(std::string message) = 0;
    // The next whole text message; none when the connection was closed in good order.
    virtual engine::Task<std::optional<std::string>> ReceiveText() = 0;
};

// The device's way to WebSockets.
class IWebSocketFactory {
public:
    virtual ~IWebSocketFactory() = default;
    virtual std::unique_ptr<IWebSocketProvider> CreateSocket() = 0;
};

// Real sockets, for ws:// and wss://. Certificates are always checked against the system's trust store.
class NativeWebSocketFactory : public IWebSocketFactory {
public:
    explicit NativeWebSocketFactory(std::string userAgent) : m_userAgent(std::move(userAgent)) {}

    std::unique_ptr<IWebSocketProvider> CreateSocket() override;

private:
    const std::string m_userAgent;
};

}  // namespace backend
