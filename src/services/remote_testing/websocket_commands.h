#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "kit/foundation/json.h"

namespace remote_testing {

// One command as it comes over the line.
struct CommandConfig {
    std::string Name;
    engine::Value Config = engine::Value::Object();  // the command's own data; may be null

    // Reads a message; none for one that is no such command; the log says why.
    static std::optional<CommandConfig> TryDeserialize(const std::string& message);
    void Describe(engine::Fields& f);
};

// What the backend's testers can have this device do. A command describes the members of its data, and is registered as a type.
class IWebsocketCommand : public engine::Described {
public:
    virtual void Execute() = 0;
};

// The command "DebugLog", which writes a line into the log.
class TestDebugCommand : public IWebsocketCommand {
public:
    void Execute() override;
    void Describe(engine::Fields& f) override;

private:
    std::optional<std::string> m_type;  // "Warn" and "Error"; anything else is information
    std::string m_message;
};

// Knows commands by their names, and executes them.
class WebsocketCommandHandler {
public:
    // Makes a command; throws when the data makes no sense to it.
    using CommandCreator = std::function<std::unique_ptr<IWebsocketCommand>(const CommandConfig& config)>;

    template <class Command>
    static std::unique_ptr<IWebsocketCommand> Create(const CommandConfig& config) {
        config.Config.AsObject();  // null would pass as a command without data
        auto command = std::make_unique<Command>();
        foundation::Json::Populate(config.Config, *command);
        return command;
    }

    // Adds a command, in place of an earlier one of that name.
    void RegisterCommand(const std::string& commandKey, CommandCreator creator) { m_commandCreators[commandKey] = std::move(creator); }
    void UnregisterCommand(const std::string& commandKey) { m_commandCreators.Remove(commandKey); }
    // One instance of each registered command, made without data.
    engine::OrderedMap<std::string, std::unique_ptr<IWebsocketCommand>> GetRegisteredCommands() const;

    // Executes a command; false for an unknown name and for one that fails; the log says why.
    bool TryExecuteCommand(const CommandConfig& config) const;

private:
    engine::OrderedMap<std::string, CommandCreator> m_commandCreators;
};

}  // namespace remote_testing
