#pragma once

#include <string>
#include <vector>

#include "engine/base/log.h"

namespace engine {

class Engine;

// Gathers the warnings and errors that are logged while it lives.
class LoggedProblems : public ILogListener {
public:
    LoggedProblems() { AddLogListener(*this); }
    ~LoggedProblems() override { RemoveLogListener(*this); }

    void OnLogLine(LogLevel level, std::string_view line) override {
        if (level >= LogLevel::Warning) lines.emplace_back(line);
    }

    std::vector<std::string> lines;
};

// Loads every asset there is and answers what the log says about them.
std::vector<std::string> CheckAssets(Engine& engine);

}  // namespace engine
