/*
 * Builds log lines of the form "prefix - message" and hands them to the engine's log, each with
 * its level. The prefix comes from the caller's signature: QualifiedName cuts it down to the bare
 * qualified name, and GetMessagePrefix then sets the points. ErrorLog writes its line and throws
 * the same text, while Assert throws without writing and keeps the text in the shared s_lastError.
 * LogToFile goes past the engine's log and appends the bare message to a file of its own.
 */
#include "kit/foundation/log_utils.h"

#include <cstdio>
#include <fstream>

#include "engine/app/folders.h"
#include "engine/base/log.h"
#include "engine/data/type_registry.h"

namespace foundation {

namespace {

constexpr std::string_view k_logFile = "QXVLog.txt";
constexpr std::string_view k_unnamed = "(anonymous namespace)::";

// "board::Roller::Roll" from "virtual Task<int> board::Roller<Dice>::Roll(int) [T = Dice]". What stands in angle
// brackets is left out; the name ends at its parameters, so a lambda counts as the method that holds it.
std::string QualifiedName(std::string_view signature) {
    std::string name;
    int depth = 0;
    while (!signature.empty()) {
        // This marker holds a space and a parenthesis, which would clear the name or end it too
        // early, so it is removed whole before single characters are looked at.
        if (signature.starts_with(k_unnamed)) {
            signature.remove_prefix(k_unnamed.size());
            continue;
        }
        const char c = signature.front();
        signature.remove_prefix(1);
        if (c == '<') {
            ++depth;
        } else if (c == '>') {
            --depth;
        } else if (depth == 0 && c == '(') {
            break;
        } else if (depth == 0 && (c == ' ' || c == '*' || c == '&')) {
            // What was gathered so far was a keyword or the return type, so the name starts anew:
            // "virtual", then "Task", are dropped before "board::Roller::Roll" is reached.
            name.clear();
        } else if (depth == 0) {
            name += c;
        }
    }
    return name;
}

std::string Line(std::string_view message, const LogUtils::Caller& caller) {
    return fmt::format("{} - {}", LogUtils::GetMessagePrefix(caller), message);
}

}  // namespace

std::string LogUtils::s_lastError;

void LogUtils::DebugLog(std::string_view message, Caller caller) { engine::WriteLog(engine::LogLevel::Info, Line(message, caller)); }

void LogUtils::WarningLog(std::string_view message, Caller caller) { engine::WriteLog(engine::LogLevel::Warning, Line(message, caller)); }

void LogUtils::ErrorLog(std::string_view message, Caller caller) {
    const std::string line = Line(message, caller);
    engine::WriteLog(engine::LogLevel::Error, line);
    throw engine::LoggedError(line);
}

void LogUtils::ErrorLog(std::string_view message, bool withoutException, Caller caller) {
    // This picks the overload that throws, so the write below is reached only with
    // `withoutException` and no line is logged twice.
    if (!withoutException) ErrorLog(message, caller);
    engine::WriteLog(engine::LogLevel::Error, Line(message, caller));
}

void LogUtils::ExceptionLog(const std::exception& exception) { engine::WriteLog(engine::LogLevel::Error, exception.what()); }

void LogUtils::ExceptionLog(const std::exception& exception, const engine::Described& context) {
    engine::WriteLog(engine::LogLevel::Error, fmt::format("{} (in {})", exception.what(), engine::TypeRegistry::NameOf(context)));
}

void LogUtils::Assert(bool condition, std::string_view message, Caller caller) {
    if (condition) return;
    s_lastError = Line(message, caller);
    throw engine::Error(s_lastError);
}

void LogUtils::LogToFile(const engine::Folders& folders, std::string_view message) {
    try {
        std::ofstream file;
        // A stream reports failure through flags unless told otherwise; with this, a failed open,
        // write or close lands in the catch below.
        file.exceptions(std::ios::badbit | std::ios::failbit);
        file.open(fmt::format("{}/{}", folders.PersistentData(), k_logFile), std::ios::app);
        file << message << '\n';
        // Closed by hand because the destructor would swallow an error in flushing the buffered
        // text.
        file.close();
    } catch (const std::exception& error) {
        std::puts(error.what());
        throw;
    }
}

std::string LogUtils::GetMessagePrefix(Caller caller) {
    const std::string name = QualifiedName(caller.function_name());
    const std::size_t method = name.rfind("::");
    if (method == std::string::npos) return name;

    std::string prefix;
    for (std::size_t i = 0; i < method; ++i) {
        // Skips the first colon of a pair so that the second one becomes the point:
        // "foundation::JsonUtils" gives "foundation.JsonUtils".
        if (name[i] == ':') ++i;
        prefix += name[i] == ':' ? '.' : name[i];
    }
    return prefix + name.substr(method);
}

}  // namespace foundation
