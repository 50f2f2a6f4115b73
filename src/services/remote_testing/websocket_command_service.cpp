#include "services/remote_testing/websocket_command_service.h"

#include "services/backend/game_manager_service.h"

namespace remote_testing {

using engine::Task;

WebsocketCommandService::WebsocketCommandService(backend::GameManagerService& gmService, int maxConnectRetries,
                                                 int connectRetryTimeInMilliseconds, bool autoConnect)
    : m_autoConnect(autoConnect), m_webSocketProvider(gmService, maxConnectRetries, connectRetryTimeInMilliseconds) {
    m_handler.RegisterCommand("DebugLog", &WebsocketCommandHandler::Create<TestDebugCommand>);
    gmService.OnConnectResult.Add(this, &WebsocketCommandService::OnGmConnectResult);
    m_webSocketProvider.OnMessageReceived.Add(this, &WebsocketCommandService::ReceiveMessage);
}

Task<bool> WebsocketCommandService::Init() {
    if (!m_isEnabled) co_return false;
    if (!m_webSocketProvider.Connected() && !co_await m_webSocketProvider.Connect()) co_return false;
    m_isInitialised = true;
    co_return true;
}

Task<bool> WebsocketCommandService::StopListening() {
    if (!m_webSocketProvider.Connected() || !co_await m_webSocketProvider.Disconnect()) co_return false;
    m_isInitialised = false;
    co_return true;
}

void WebsocketCommandService::Disable() {
    if (!std::exchange(m_isEnabled, false)) return;
    m_isInitialised = false;
    m_webSocketProvider.Disconnect();  // also gives up a connection attempt that is under way
}

void WebsocketCommandService::OnGmConnectResult(backend::ResponseType response) {
    if (response == backend::ResponseType::Success || m_autoConnect) Init();
}

void WebsocketCommandService::ReceiveMessage(const std::string& message) {
    const auto command = CommandConfig::TryDeserialize(message);
    if (command) OnCommandExecutedResult(command->Name, m_handler.TryExecuteCommand(*command));
}

}  // namespace remote_testing
