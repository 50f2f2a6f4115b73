/*
 * Connects the logs of single classes to log4cxx and carries breadcrumbs to their listeners. A log
 * entry passes the level check of its class's logger and goes to the appenders that one of the two
 * Initialise methods has set up. Breadcrumbs take another path: they go straight to the listeners,
 * or wait in a short queue until OnBreadcrumbLeft adds one. Trouble with the configuration itself
 * is reported through EmergencyLog, which doesn't depend on log4cxx.
 */
#include "kit/foundation/debug.h"

#include <deque>
#include <filesystem>
#include <log4cxx/helpers/loglog.h>
#include <log4cxx/logger.h>
#include <log4cxx/logmanager.h>
#include <log4cxx/xml/domconfigurator.h>
#include <optional>
#include <unistd.h>

#include "engine/base/log.h"
#include "engine/base/undo.h"
#include "kit/foundation/engine_log_appender.h"

namespace foundation {

namespace {

constexpr std::size_t k_keptBreadcrumbs = 10;
// Filled only while nobody listens, and emptied when a listener is added through OnBreadcrumbLeft.
std::deque<std::string> s_unsentBreadcrumbs;

// A file that exists as long as this object: the logging library reads its configuration from files only.
class TemporaryFile {
public:
    explicit TemporaryFile(const std::string& content) : m_path((std::filesystem::temp_directory_path() / "log.XXXXXX").string()) {
        // mkstemp replaces the X's in m_path with the characters it chose, so Path and the
        // destructor use the real name.
        const int file = mkstemp(m_path.data());
        const bool isWritten = file >= 0 && write(file, content.data(), content.size()) == static_cast<ssize_t>(content.size());
        if (file >= 0) close(file);
        if (!isWritten) throw engine::Error("The logging configuration can't be written to " + m_path);
    }
    // A copy would delete the file while the other object still relies on it.
    TemporaryFile(const TemporaryFile&) = delete;
    TemporaryFile& operator=(const TemporaryFile&) = delete;
    ~TemporaryFile() { unlink(m_path.c_str()); }

    const std::string& Path() const { return m_path; }

private:
    std::string m_path;
};

}  // namespace

void IDebug::Write(Severity severity, std::string_view message, const std::exception& exception) const {
    Write(severity, message);
    Write(severity, exception.what());
}

void IDebug::Write(Severity severity, fmt::string_view format, fmt::format_args args) const {
    // Asked before formatting, so an entry of a disabled level costs no building of text.
    if (IsEnabled(severity)) Write(severity, fmt::vformat(format, args));
}

// The table is indexed by IDebug::Severity and must keep the order of that enum: Warn is 3 and
// finds getWarn(). The parameter is an int because the enum is protected.
static log4cxx::LevelPtr LibraryLevel(int severity) {
    using log4cxx::Level;
    static const log4cxx::LevelPtr s_levels[] = {Level::getTrace(), Level::getDebug(), Level::getInfo(),
                                                 Level::getWarn(),  Level::getError(), Level::getFatal()};
    return s_levels[severity];
}

StandardDebugProvider::StandardDebugProvider(const std::string& className) {
    // Without a configuration the library would complain instead of writing nothing.
    log4cxx::helpers::LogLog::setQuietMode(true);
    m_logger = log4cxx::Logger::getLogger(className);
}

bool StandardDebugProvider::IsEnabled(Severity severity) const { return m_logger->isEnabledFor(LibraryLevel(static_cast<int>(severity))); }

void StandardDebugProvider::Write(Severity severity, std::string_view message) const {
    // forcedLog skips the library's own level check, which IsEnabled has just made.
    if (IsEnabled(severity)) m_logger->forcedLog(LibraryLevel(static_cast<int>(severity)), std::string(message));
}

// Breadcrumbs bypass the logger, so neither its level nor the configuration holds them back.
void StandardDebugProvider::Leave(const std::string& breadcrumb) const { DebugManager::BreadcrumbLeft(breadcrumb); }

void DebugManager::Initialise() {
    // Removes the appenders of an earlier call, which would otherwise write each entry once more.
    log4cxx::LogManager::resetConfiguration();
    const auto root = log4cxx::Logger::getRootLogger();
    root->addAppender(std::make_shared<EngineLogAppender>());
    root->setLevel(log4cxx::Level::getInfo());
}

void DebugManager::Initialise(const std::string& xml) {
    // The library creates appenders from the class names in the configuration, so this class has
    // to be known to it before the file is read.
    EngineLogAppender::registerClass();
    std::optional<TemporaryFile> file;
    try {
        file.emplace(xml);
    } catch (const std::exception& error) {
        // Nothing has been reset yet, so an earlier configuration stays in force.
        return EmergencyLog(error.what());
    }

    // While it reads the configuration, the logging library writes what it finds wrong there to the error stream.
    using log4cxx::helpers::LogLog;
    LogLog::setQuietMode(false);
    const engine::Undo quiet([] { LogLog::setQuietMode(true); });
    log4cxx::LogManager::resetConfiguration();
    const auto status = log4cxx::xml::DOMConfigurator::configure(file->Path());
    if (status != log4cxx::spi::ConfigurationStatus::Configured) EmergencyLog("The logging configuration can't be read");
}

void DebugManager::EmergencyLog(std::string_view message) { engine::WriteLog(engine::LogLevel::Error, message); }

engine::Listeners<const std::string&>& DebugManager::InstOnBreadcrumbLeft() {
    // Created on the first call, so static objects in other files can add listeners before main
    // begins.
    static engine::Listeners<const std::string&> s_listeners;
    return s_listeners;
}

void DebugManager::BreadcrumbLeft(const std::string& text) {
    if (!InstOnBreadcrumbLeft().IsEmpty()) {
        InstOnBreadcrumbLeft().Raise(text);
    } else if (s_unsentBreadcrumbs.size() < k_keptBreadcrumbs) {
        s_unsentBreadcrumbs.push_back(text);
    }
}

void DebugManager::ProcessUnsentBreadcrumbs() {
    // The queue is emptied before the loop, because BreadcrumbLeft appends to it when nobody
    // listens and would change it under the iteration.
    for (const std::string& text : std::exchange(s_unsentBreadcrumbs, {})) BreadcrumbLeft(text);
}

}  // namespace foundation
