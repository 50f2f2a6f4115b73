#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "engine/data/type_registry.h"

namespace foundation {

enum class LogLevel { Verbose, Info, Warn, Error, Fatal, Off };

// The level's name in a logging configuration.
std::string ToLoggingLibraryString(LogLevel level);

// Where log lines are written, as the configuration states it.
class AppenderDefinition {
public:
    virtual ~AppenderDefinition() = default;

    AppenderDefinition& SetLayoutPattern(std::string pattern);
    AppenderDefinition& SetLogThreshold(LogLevel level);

    // The name of the class that writes.
    virtual std::string Type() const = 0;
    // The XML that stands within the appender's element.
    virtual std::string ToXml() const;

private:
    std::optional<std::string> m_layoutPattern;
    std::optional<LogLevel> m_logThreshold;
};

// Writes to standard output, with date, thread, level and class.
class ConsoleAppenderDefinition : public AppenderDefinition {
public:
    ConsoleAppenderDefinition();
    std::string Type() const override;
};

// Writes to the console log, which adds its own level and takes every line.
class EngineAppenderDefinition : public AppenderDefinition {
public:
    std::string Type() const override;
    std::string ToXml() const override { return {}; }
};

// Puts a logging configuration together.
class ConfigurationBuilder {
public:
    // Adds a place to write to; it replaces one of the same name.
    ConfigurationBuilder& AddAppender(const std::string& name, std::shared_ptr<const AppenderDefinition> definition);
    ConfigurationBuilder& AttachAppenderToRoot(const std::string& name);
    ConfigurationBuilder& SetRootLogLevel(LogLevel level);
    template <class T>
    ConfigurationBuilder& SetLogLevelForType(LogLevel level) {
        return SetLogLevelForType(engine::TypeName<T>(), level);
    }

    std::string BuildXml() const;

private:
    ConfigurationBuilder& SetLogLevelForType(const std::string& className, LogLevel level);

    engine::OrderedMap<std::string, std::shared_ptr<const AppenderDefinition>> m_appenders;
    engine::OrderedMap<std::string, LogLevel> m_customLoggers;
    std::vector<std::string> m_rootAppenderRefs;
    LogLevel m_rootLogLevel = LogLevel::Verbose;
};

struct DefaultConfigurations {
    static ConfigurationBuilder GetDevelopmentDefault();  // writes to the console log
    static ConfigurationBuilder GetTestDefault();         // writes to standard output
};

}  // namespace foundation
