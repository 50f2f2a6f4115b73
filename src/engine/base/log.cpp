/*
 * Writes log lines to the console and passes them to listeners, and turns the exception being
 * handled into such a line. The state is shared between threads and sits behind one lock. The
 * error functions rethrow the current exception to sort it by type, so they must be called from
 * inside a catch handler: elsewhere the bare throw ends the program.
 */
#include "engine/base/log.h"

#include <algorithm>
#include <cstdio>
#include <mutex>
#include <vector>

#include "engine/base/type_name.h"

namespace engine {

namespace {

struct Log {
    std::recursive_mutex lock;  // workers log too
    LogLevel lowest = LogLevel::Info;
    std::vector<ILogListener*> listeners;
};

Log& TheLog() {
    static Log log;
    return log;
}

constexpr const char* k_levelNames[] = {"debug", "info", "warning", "error"};

}  // namespace

void WriteLog(LogLevel level, std::string_view line) {
    Log& log = TheLog();
    std::lock_guard hold(log.lock);
    if (level >= log.lowest) {
        std::FILE* out = level >= LogLevel::Warning ? stderr : stdout;
        std::fprintf(out, "[%s] %.*s\n", k_levelNames[static_cast<int>(level)], static_cast<int>(line.size()), line.data());
        std::fflush(out);
    }
    // The level doesn't filter here: listeners hear dropped lines too. Walking a copy lets a
    // listener add or remove listeners meanwhile, and the recursive lock lets it log.
    for (ILogListener* listener : std::vector(log.listeners)) listener->OnLogLine(level, line);
}

void SetLowestLogLevel(LogLevel level) { TheLog().lowest = level; }

void AddLogListener(ILogListener& listener) {
    std::lock_guard hold(TheLog().lock);
    TheLog().listeners.push_back(&listener);
}

void RemoveLogListener(ILogListener& listener) {
    std::lock_guard hold(TheLog().lock);
    std::erase(TheLog().listeners, &listener);
}

std::string CurrentErrorText() {
    try {
        throw;
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown error";
    }
}

void LogCurrentError(std::string_view where) {
    try {
        throw;
    } catch (const LoggedError&) {
        return;
    } catch (...) {
        WriteLog(LogLevel::Error, std::string(where) + ": " + CurrentErrorText());
    }
}

void LogCurrentError(const std::type_info& where) { LogCurrentError(FullTypeName(where)); }

}  // namespace engine
