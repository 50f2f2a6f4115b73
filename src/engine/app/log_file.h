#pragma once

#include <csignal>
#include <string>

#include "engine/base/log.h"

namespace engine {

// Keeps the log in the folder as "GameLog.txt", and the one of the run before as "GameLog-before.txt". When the program crashes, its last
// lines say so and name the calls that led there; that log is "GameLog-crash.txt" until the next crash, however often the game starts.
class LogFile : public ILogListener {
public:
    explicit LogFile(const std::string& folder);
    LogFile(const LogFile&) = delete;
    LogFile& operator=(const LogFile&) = delete;
    ~LogFile() override;

    void OnLogLine(LogLevel level, std::string_view line) override;

private:
    static void OnCrash(int signal, siginfo_t* info, void* context);

    std::size_t m_size = 0;
};

}  // namespace engine
