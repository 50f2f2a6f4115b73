#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>

namespace engine {

// What an error report throws; it ends the operation that reported it.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// An error that its reporter has written to the log already, so that whoever catches it need not.
class LoggedError : public Error {
public:
    using Error::Error;
};

enum class LogLevel { Debug, Info, Warning, Error, Silent };

// Hears every line of the console log, for example to fail a test run on an error.
class ILogListener {
public:
    virtual ~ILogListener() = default;
    virtual void OnLogLine(LogLevel level, std::string_view line) = 0;
};

// The console log. Lines below the lowest level are dropped; warnings and errors go to standard error.
void WriteLog(LogLevel level, std::string_view line);
void SetLowestLogLevel(LogLevel level);
void AddLogListener(ILogListener& listener);
void RemoveLogListener(ILogListener& listener);

// The text of the exception that is being handled.
std::string CurrentErrorText();

// Logs the exception that is being handled, naming the call that ended with it; not a LoggedError.
void LogCurrentError(std::string_view where);
void LogCurrentError(const std::type_info& where);

// Runs one call into the game. An error ends that call only: it is logged, and the caller goes on with the next.
// `where` is a text or, as typeid(object), the class that is called.
template <class Where, class Call>
bool Guarded(const Where& where, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        LogCurrentError(where);
        return false;
    }
}

}  // namespace engine
