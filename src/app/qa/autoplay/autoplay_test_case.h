#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "app/qa/autoplay/autoplay_task.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace engine {
class Assets;
}

namespace qa {

using AutoplayTasks = engine::List<std::unique_ptr<AutoplayTask>>;

// One scripted run through the game. The flags tell on which occasions it is to run.
struct AutoplayTestCase {
    AutoplayTestCase() = default;
    AutoplayTestCase(AutoplayTestCase&&) = default;

    bool runWhenBuilding = false, runWhenScheduled = false, runInMergeRequest = false;
    AutoplayTasks tasks;

    void Describe(engine::Fields& f);
};

// Test cases are JSON files:
//
//     {"runInMergeRequest": true, "tasks": [
//         {"$type": "TestAutomation.Tasks.PressFIButtonAutoplayTask, GameMain", "ButtonID": "Settings", "Timeout": 20}]}
//
// What is wrong with one is logged.
class AutoplaySerialisation {
public:
    // Reads a test case; logs what is wrong with it, and throws that.
    static AutoplayTestCase DeserializeTextToTestcase(std::string_view text);

    // The test case in that file; none when there is no good one.
    static std::unique_ptr<AutoplayTestCase> LoadTestCaseFromResources(const engine::Assets& assets, const std::string& path);
    static std::unique_ptr<AutoplayTestCase> LoadTestCaseFromFile(const std::string& path);
    static std::optional<AutoplayTasks> LoadTasksFromFile(const std::string& path);

    // Whether a file is a test case that does something; logs nothing.
    static bool IsTaskListFile(const std::string& path);
    static bool TrySaveTestCaseToFile(const std::string& path, const AutoplayTestCase& testCase);
};

// Numbered tasks that are stated by their class alone: {"1": "ClearClipboardTask"}.
struct AutoPlayTaskConverter {
    // Reads the tasks. What is no task is logged and left out.
    static engine::OrderedMap<int, std::unique_ptr<AutoplayTask>> ReadJson(const engine::Value& from);
};

}  // namespace qa
