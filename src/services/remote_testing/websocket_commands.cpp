#include "services/remote_testing/websocket_commands.h"

#include "engine/data/fields.h"
#include "kit/foundation/debug.h"

namespace remote_testing {

static const engine::Registered<TestDebugCommand> s_debugCommand;
static const auto s_commandDebug = foundation::DebugManager::GetDebug<WebsocketCommandHandler>();

void CommandConfig::Describe(engine::Fields& f) {
    f("Name", Name, engine::FieldStyle::Required)("Config", Config, engine::FieldStyle::RequiredOrNull);
}

std::optional<CommandConfig> CommandConfig::TryDeserialize(const std::string& message) {
    try {
        const engine::Value json = engine::ParseJson(message);
        json.AsObject();
        auto command = foundation::Json::Deserialize<CommandConfig>(json, {.failOnUnknownMembers = true});
        if (!command.Config.IsNull()) command.Config.AsObject();
        return command;
    } catch (const engine::SyntaxError& error) {
        s_commandDebug.ErrorFormat("[WebsocketCommandService] Deserialization failed due to JsonReaderException: {}", error.what());
    } catch (const engine::DataError& error) {
        s_commandDebug.ErrorFormat("[WebsocketCommandService] Command failed to deserialize: {}", error.what());
    }
    return std::nullopt;
}

void TestDebugCommand::Describe(engine::Fields& f) { f("Type", m_type)("Message", m_message); }

void TestDebugCommand::Execute() {
    using enum engine::LogLevel;
    engine::WriteLog(m_type == "Warn" ? Warning : m_type == "Error" ? Error : Info, m_message);
}

engine::OrderedMap<std::string, std::unique_ptr<IWebsocketCommand>> WebsocketCommandHandler::GetRegisteredCommands() const {
    engine::OrderedMap<std::string, std::unique_ptr<IWebsocketCommand>> commands;
    for (const auto& [key, create] : m_commandCreators) commands[key] = create({});
    return commands;
}

bool WebsocketCommandHandler::TryExecuteCommand(const CommandConfig& config) const {
    const CommandCreator* create = m_commandCreators.Find(config.Name);
    if (!create) {
        s_commandDebug.ErrorFormat("[WebsocketCommandHandler] No command registered to Name: {}", config.Name);
        return false;
    }
    try {
        (*create)(config)->Execute();
        return true;
    } catch (const std::exception& error) {
        s_commandDebug.Error("[WebsocketCommandHandler] Error executing command: " + config.Name, error);
        return false;
    }
}

}  // namespace remote_testing
