#pragma once

#include "kit/foundation/service_manager.h"
#include "services/remote_testing/gm_websocket_provider.h"
#include "services/remote_testing/websocket_commands.h"

namespace backend {
enum class ResponseType;
}

namespace remote_testing {

// Lets the backend's testers drive this device: they push small commands, and it executes those that it knows. It listens from the
// first connect of the backend client on. Nothing goes back to them.
class WebsocketCommandService : public engine::Living, public foundation::IService {
public:
    // With autoConnect the service also tries when the client's connect has failed.
    WebsocketCommandService(backend::GameManagerService& gmService, int maxConnectRetries, int connectRetryTimeInMilliseconds,
                            bool autoConnect);

    WebsocketCommandHandler& Commands() { return m_handler; }

    // Begins to listen, if it doesn't yet. False while it is disabled, and when the line can't be had.
    engine::Task<bool> Init();
    // Stops listening; false when it didn't listen.
    engine::Task<bool> StopListening();
    // Whether the service is to listen, even if its connection has been lost.
    bool IsInitialised() const { return m_isInitialised; }

    bool IsEnabled() const { return m_isEnabled; }
    void Enable() { m_isEnabled = true; }
    // Disables the service, which stops listening, too.
    void Disable();

    // Listeners hear the command's name, and whether it went well.
    engine::Listeners<const std::string&, bool> OnCommandExecutedResult;

private:
    void OnGmConnectResult(backend::ResponseType response);
    void ReceiveMessage(const std::string& message);

    const bool m_autoConnect;
    WebsocketCommandHandler m_handler;
    GmWebsocketProvider m_webSocketProvider;
    bool m_isInitialised = false;
    bool m_isEnabled = true;
};

}  // namespace remote_testing
