/*
 * Builds the XML text of a logging configuration in log4j's form. A ConfigurationBuilder collects
 * appenders, root references and levels through chained setters, whose order doesn't matter, and
 * BuildXml then asks each appender definition for its class and inner XML. Appenders are attached
 * to the root by name, so the caller must add one under that same name.
 */
#include "kit/foundation/log_configuration.h"

#include <fmt/core.h>

namespace foundation {

namespace {

// Replaces what can't stand in a double-quoted attribute; '>' is allowed there. Each character is
// looked at once, so the ampersand of an added entity isn't escaped again.
std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        switch (c) {
            case '&': escaped += "&amp;"; break;
            case '<': escaped += "&lt;"; break;
            case '"': escaped += "&quot;"; break;
            default: escaped += c;
        }
    }
    return escaped;
}

std::string Parameter(std::string_view name, std::string_view value) {
    return fmt::format(R"(<param name="{}" value="{}"/>)", name, Escaped(value));
}

std::string LevelElement(LogLevel level) { return fmt::format(R"(<level value="{}"/>)", ToLoggingLibraryString(level)); }

}  // namespace

std::string ToLoggingLibraryString(LogLevel level) {
    switch (level) {
        case LogLevel::Verbose: return "TRACE";
        case LogLevel::Warn: return "WARN";
        case LogLevel::Error: return "ERROR";
        case LogLevel::Fatal: return "FATAL";
        case LogLevel::Off: return "OFF";
        // Info has no case of its own, so a new level without one would also be written as INFO.
        default: return "INFO";
    }
}

AppenderDefinition& AppenderDefinition::SetLayoutPattern(std::string pattern) {
    m_layoutPattern = std::move(pattern);
    return *this;
}

AppenderDefinition& AppenderDefinition::SetLogThreshold(LogLevel level) {
    m_logThreshold = level;
    return *this;
}

// Writes only what has been set, so a definition with neither setting gives an empty text. The
// parameter stands before the layout, as log4j's format orders them.
std::string AppenderDefinition::ToXml() const {
    std::string xml;
    if (m_logThreshold) xml += Parameter("Threshold", ToLoggingLibraryString(*m_logThreshold));
    if (m_layoutPattern) xml += R"(<layout class="PatternLayout">)" + Parameter("ConversionPattern", *m_layoutPattern) + "</layout>";
    return xml;
}

// This pattern is only a start value, which SetLayoutPattern can replace. "%-5level" pads the
// level to five characters, so that INFO and ERROR take the same width.
ConsoleAppenderDefinition::ConsoleAppenderDefinition() { SetLayoutPattern("%date [%thread] %-5level %logger - %message%n"); }

std::string ConsoleAppenderDefinition::Type() const { return "ConsoleAppender"; }

std::string EngineAppenderDefinition::Type() const { return "EngineLogAppender"; }

ConfigurationBuilder& ConfigurationBuilder::AddAppender(const std::string& name, std::shared_ptr<const AppenderDefinition> definition) {
    // The definition is shared and not copied. It is asked for its XML only in BuildXml, so a
    // change made to it until then still shows.
    m_appenders[name] = std::move(definition);
    return *this;
}

ConfigurationBuilder& ConfigurationBuilder::AttachAppenderToRoot(const std::string& name) {
    // A list and not a map: attaching a name twice writes two references.
    m_rootAppenderRefs.push_back(name);
    return *this;
}

ConfigurationBuilder& ConfigurationBuilder::SetRootLogLevel(LogLevel level) {
    m_rootLogLevel = level;
    return *this;
}

ConfigurationBuilder& ConfigurationBuilder::SetLogLevelForType(const std::string& className, LogLevel level) {
    // A later level for the same class replaces the earlier one.
    m_customLoggers[className] = level;
    return *this;
}

std::string ConfigurationBuilder::BuildXml() const {
    std::string xml = R"(<?xml version="1.0" encoding="UTF-8"?><log4j:configuration xmlns:log4j="http://jakarta.apache.org/log4j/">)";
    for (const auto& [name, definition] : m_appenders) {
        xml += fmt::format(R"(<appender name="{}" class="{}">{}</appender>)", Escaped(name), definition->Type(), definition->ToXml());
    }
    // Within the root element the level comes before the appender references, as log4j's format
    // orders them.
    xml += "<root>" + LevelElement(m_rootLogLevel);
    for (const std::string& name : m_rootAppenderRefs) xml += fmt::format(R"(<appender-ref ref="{}"/>)", Escaped(name));
    xml += "</root>";
    // These elements set a level and name no appender, since log4j's loggers pass their lines on
    // to the root's appenders by default.
    for (const auto& [className, level] : m_customLoggers) {
        xml += fmt::format(R"(<logger name="{}">{}</logger>)", Escaped(className), LevelElement(level));
    }
    return xml + "</log4j:configuration>";
}

ConfigurationBuilder DefaultConfigurations::GetDevelopmentDefault() {
    ConfigurationBuilder builder;
    builder.AddAppender("EngineAppender", std::make_shared<EngineAppenderDefinition>());
    // The chain ends in a reference to the local builder. Returning by value copies it, so the
    // caller gets a builder of its own that it can go on changing.
    return builder.SetRootLogLevel(LogLevel::Info).AttachAppenderToRoot("EngineAppender");
}

ConfigurationBuilder DefaultConfigurations::GetTestDefault() {
    ConfigurationBuilder builder;
    builder.AddAppender("ConsoleAppender", std::make_shared<ConsoleAppenderDefinition>());
    return builder.SetRootLogLevel(LogLevel::Info).AttachAppenderToRoot("ConsoleAppender");
}

}  // namespace foundation
