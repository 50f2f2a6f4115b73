#pragma once

#include <exception>
#include <fmt/core.h>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "engine/data/type_registry.h"

namespace log4cxx {
class Logger;
}

namespace foundation {

// The log of one class of the platform services. This base writes nothing and finds every level disabled.
class IDebug {
public:
    virtual ~IDebug() = default;

    bool IsVerboseEnabled() const { return IsEnabled(Severity::Verbose); }
    bool IsDebugEnabled() const { return IsEnabled(Severity::Debug); }
    bool IsInfoEnabled() const { return IsEnabled(Severity::Info); }
    bool IsWarnEnabled() const { return IsEnabled(Severity::Warn); }
    bool IsErrorEnabled() const { return IsEnabled(Severity::Error); }
    bool IsFatalEnabled() const { return IsEnabled(Severity::Fatal); }

    void Verbose(std::string_view message) const { Write(Severity::Verbose, message); }
    void Debug(std::string_view message) const { Write(Severity::Debug, message); }
    void Info(std::string_view message) const { Write(Severity::Info, message); }
    void Warn(std::string_view message) const { Write(Severity::Warn, message); }
    void Error(std::string_view message) const { Write(Severity::Error, message); }
    void Fatal(std::string_view message) const { Write(Severity::Fatal, message); }

    // Each of these writes the message, and the exception as an entry of its own.
    void Verbose(std::string_view message, const std::exception& exception) const { Write(Severity::Verbose, message, exception); }
    void Debug(std::string_view message, const std::exception& exception) const { Write(Severity::Debug, message, exception); }
    void Info(std::string_view message, const std::exception& exception) const { Write(Severity::Info, message, exception); }
    void Warn(std::string_view message, const std::exception& exception) const { Write(Severity::Warn, message, exception); }
    void Error(std::string_view message, const std::exception& exception) const { Write(Severity::Error, message, exception); }
    void Fatal(std::string_view message, const std::exception& exception) const { Write(Severity::Fatal, message, exception); }

    template <class... Args>
    using Format = fmt::format_string<Args...>;

    template <class... Args>
    void VerboseFormat(Format<Args...> format, Args&&... args) const {
        Write(Severity::Verbose, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void DebugFormat(Format<Args...> format, Args&&... args) const {
        Write(Severity::Debug, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void InfoFormat(Format<Args...> format, Args&&... args) const {
        Write(Severity::Info, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void WarnFormat(Format<Args...> format, Args&&... args) const {
        Write(Severity::Warn, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void ErrorFormat(Format<Args...> format, Args&&... args) const {
        Write(Severity::Error, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    void FatalFormat(Format<Args...> format, Args&&... args) const {
        Write(Severity::Fatal, format, fmt::make_format_args(args...));
    }

    // A short note of what the program just did, for a crash report.
    template <class... Args>
    void LeaveBreadcrumb(Format<Args...> detail, Args&&... args) const {
        Leave(fmt::format(detail, std::forward<Args>(args)...));
    }

protected:
    enum class Severity { Verbose, Debug, Info, Warn, Error, Fatal };

    virtual bool IsEnabled(Severity) const { return false; }
    virtual void Write(Severity, std::string_view) const {}
    virtual void Leave(const std::string&) const {}

private:
    void Write(Severity severity, std::string_view message, const std::exception& exception) const;
    void Write(Severity severity, fmt::string_view format, fmt::format_args args) const;
};

// The real log of a class, on the logging library's channel of the class's name.
class StandardDebugProvider : public IDebug {
public:
    explicit StandardDebugProvider(const std::string& className);

protected:
    bool IsEnabled(Severity severity) const override;
    void Write(Severity severity, std::string_view message) const override;
    void Leave(const std::string& breadcrumb) const override;

private:
    std::shared_ptr<log4cxx::Logger> m_logger;
};

// Hands out the logs of the platform services and says where they are written. Until Initialise, that is nowhere.
class DebugManager {
public:
    // A class gets its log like this: static const auto s_debug = foundation::DebugManager::GetDebug<DownloadManager>();
    template <class T>
    static StandardDebugProvider GetDebug() {
        return StandardDebugProvider(engine::TypeName<T>());
    }

    // Begins to write: everything from Info up goes to the console log.
    static void Initialise();
    // Begins to write as a configuration from ConfigurationBuilder::BuildXml says. One that can't be read is logged and writes nothing.
    static void Initialise(const std::string& xml);

    // Writes straight to the console log, whatever the configuration.
    static void EmergencyLog(std::string_view message);

    // Adds a listener for breadcrumbs. The first ten that were left while nobody listened are kept for the first listener added here.
    template <class C, class M>
    static void OnBreadcrumbLeft(C* object, M method) {
        InstOnBreadcrumbLeft().Add(object, method);
        ProcessUnsentBreadcrumbs();
    }
    // The listeners themselves: to remove one, or to add one that gets no earlier breadcrumbs.
    static engine::Listeners<const std::string&>& InstOnBreadcrumbLeft();
    static void BreadcrumbLeft(const std::string& text);

private:
    static void ProcessUnsentBreadcrumbs();
};

}  // namespace foundation
