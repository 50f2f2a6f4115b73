#pragma once

#include <mutex>
#include <string>

#include "app/qa/autoplay/autoplay_task.h"
#include "engine/base/list.h"
#include "engine/base/log.h"

namespace qa {

struct AutoplayTaskReportItem {
    std::string name;
    std::string description;
    AutoplayTaskResult result;

    void Describe(engine::Fields& f);
};

struct AutoplayReportData {
    std::string Name;
    float Time = 0;
    bool Passed = true;
    engine::List<AutoplayTaskReportItem> Tasks;
    engine::List<std::string> Errors;
    engine::List<std::string> IgnoredErrors;

    void Describe(engine::Fields& f);
};

// Writes down how a run goes: every task, and every error that anybody logs meanwhile. An error fails the run unless it
// contains one of the texts to ignore.
class AutoplayReporter : public engine::ILogListener {
public:
    AutoplayReporter(std::string_view testSuiteFilePath, engine::List<std::string> errorsToIgnore);
    ~AutoplayReporter() override { StopListening(); }

    void AddTaskReport(AutoplayTaskReportItem item);
    void AddErrorLog(const std::string& text);
    void StopListening() { engine::RemoveLogListener(*this); }

    void SetExecutionTimeTotal(float seconds) { m_data.Time = seconds; }
    bool Passed() const;
    // Writes the report; throws when that fails.
    void SaveToFile(const std::string& path) const;

    void OnLogLine(engine::LogLevel level, std::string_view line) override;

private:
    const engine::List<std::string> m_errorsToIgnore;
    mutable std::mutex m_lock;  // workers log too
    AutoplayReportData m_data;
};

}  // namespace qa
