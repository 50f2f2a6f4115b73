/*
 * Sorts log lines by their level into errors, warnings and, for whatever is neither, infos. The
 * object hands itself to the log by reference and so must stay in place until its destructor takes
 * it off again.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/base/log.h"

// Gathers what is logged while it lives, in place of the console.
class LogLines : public engine::ILogListener {
public:
    LogLines() {
        engine::SetLowestLogLevel(engine::LogLevel::Silent);
        engine::AddLogListener(*this);
    }
    ~LogLines() override {
        engine::RemoveLogListener(*this);
        engine::SetLowestLogLevel(engine::LogLevel::Info);
    }

    void OnLogLine(engine::LogLevel level, std::string_view line) override {
        if (level == engine::LogLevel::Error) {
            errors.emplace_back(line);
        } else if (level == engine::LogLevel::Warning) {
            warnings.emplace_back(line);
        } else {
            infos.emplace_back(line);
        }
    }

    std::vector<std::string> infos, warnings, errors;
};
