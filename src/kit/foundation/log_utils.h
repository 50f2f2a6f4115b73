#pragma once

#include <exception>
#include <fmt/core.h>
#include <source_location>
#include <string>
#include <string_view>

namespace engine {
class Described;
class Folders;
}  // namespace engine

namespace foundation {

// The log of the game's own code. Each line names the class and method that wrote it:
// "foundation.JsonUtils::ConvertToString - text". An error is logged and then thrown, so it ends the operation that
// reported it; where the operation goes on, pass `withoutException`.
class LogUtils {
public:
    using Caller = std::source_location;

    static void DebugLog(std::string_view message, Caller caller = Caller::current());
    static void WarningLog(std::string_view message, Caller caller = Caller::current());
    [[noreturn]] static void ErrorLog(std::string_view message, Caller caller = Caller::current());
    static void ErrorLog(std::string_view message, bool withoutException, Caller caller = Caller::current());

    // Logs an error that was caught, as it stands; the context is the object that it concerns.
    static void ExceptionLog(const std::exception& exception);
    static void ExceptionLog(const std::exception& exception, const engine::Described& context);

    // Throws when the condition isn't met, without logging; the line stays readable in LastError.
    static void Assert(bool condition, std::string_view message, Caller caller = Caller::current());
    static const std::string& LastError() { return s_lastError; }

    // A dictionary as text. Every entry has the pair separator in front, also the first one; "null" stands for no dictionary.
    template <class Dictionary>
    static std::string DictionaryToLog(const Dictionary* dictionary, std::string_view pairSeparator, std::string_view keyValueSeparator) {
        if (!dictionary) return "null";
        std::string text;
        for (const auto& [key, value] : *dictionary) text += fmt::format("{}{}{}{}", pairSeparator, key, keyValueSeparator, value);
        return text;
    }

    // Adds one line to the log file beside the player's data.
    static void LogToFile(const engine::Folders& folders, std::string_view message);

    // The caller's class and method: the folders and classes around it joined by points, then "::" and its own name.
    static std::string GetMessagePrefix(Caller caller = Caller::current());

private:
    static std::string s_lastError;
};

}  // namespace foundation
