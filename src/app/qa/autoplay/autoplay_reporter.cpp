/*
 * Gathers the outcome of a run from two sides, the task results handed in by a caller and the
 * error lines that arrive from the engine's log, and turns it into one JSON report. Both sides
 * write to the same record under one lock. Either can set its pass flag to false and nothing here
 * sets it back, so a single bad task or unignored error decides the run.
 */
#include "app/qa/autoplay/autoplay_reporter.h"

#include <filesystem>
#include <fmt/core.h>

#include "engine/data/fields.h"
#include "engine/platform/files.h"
#include "kit/foundation/json.h"

namespace qa {

using enum AutoplayTaskResult;

void AutoplayTaskReportItem::Describe(engine::Fields& f) {
    f("name", name)("description", description)("result", result, engine::FieldStyle::ByName);
}

void AutoplayReportData::Describe(engine::Fields& f) {
    f("Name", Name)("Time", Time)("Passed", Passed)("Tasks", Tasks)("Errors", Errors)("IgnoredErrors", IgnoredErrors);
}

AutoplayReporter::AutoplayReporter(std::string_view testSuiteFilePath, engine::List<std::string> errorsToIgnore)
    : m_errorsToIgnore(std::move(errorsToIgnore)) {
    m_data.Name = std::filesystem::path(testSuiteFilePath).stem().string();
    // Registered last, so that the name is in place before a line can come in from another thread.
    engine::AddLogListener(*this);
}

void AutoplayReporter::AddTaskReport(AutoplayTaskReportItem item) {
    const std::lock_guard hold(m_lock);
    // A skipped task leaves the run passed; Failed, Cancelled and Timeout fail it.
    if (item.result != Complete && item.result != Skipped) m_data.Passed = false;
    m_data.Tasks.push_back(std::move(item));
}

void AutoplayReporter::AddErrorLog(const std::string& text) {
    const std::lock_guard hold(m_lock);
    const auto isIn = [&](const std::string& ignored) { return text.find(ignored) != text.npos; };
    if (std::any_of(m_errorsToIgnore.begin(), m_errorsToIgnore.end(), isIn)) {
        m_data.IgnoredErrors.push_back(text);
        return;
    }
    m_data.Errors.push_back(text);
    m_data.Passed = false;
}

bool AutoplayReporter::Passed() const {
    const std::lock_guard hold(m_lock);
    return m_data.Passed;
}

void AutoplayReporter::SaveToFile(const std::string& path) const {
    const std::lock_guard hold(m_lock);
    engine::WriteFile(path, foundation::Json::Serialize(m_data, true));
}

void AutoplayReporter::OnLogLine(engine::LogLevel level, std::string_view line) {
    // The texts to ignore are searched in this whole string, so an entry "stacktrace" would match
    // every logged error.
    if (level == engine::LogLevel::Error) AddErrorLog(fmt::format("Message| {} stacktrace| ", line));
}

}  // namespace qa
