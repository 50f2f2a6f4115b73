#pragma once

#include <memory>
#include <string>

#include "app/qa/autoplay/autoplay_task.h"
#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace qa {

struct AutoplayArguments;
class AutoplayReporter;
class TaskPlayerDebugView;

// The settings of all runs.
class AutoplayData : public engine::Asset {
public:
    const engine::List<std::string>& ErrorsToIgnore() const { return m_errorsToIgnore; }
    // Where the tools that prepare runs find the test cases.
    const std::string& RelativePathToTestCasesToRunFile() const { return m_testCasesToRunFile; }
    const std::string& RelativePathToAutoplayTestCasesRootFolder() const { return m_testCasesRootFolder; }
    void Describe(engine::Fields& f) override;

private:
    engine::List<std::string> m_errorsToIgnore;  // a logged error that contains one of them fails no run
    std::string m_testCasesToRunFile;
    std::string m_testCasesRootFolder;
};

// Plays a test case beside the running game: one task after the other, at most one a frame. When none is left, it writes the
// report and may end the program, with 0 when all went well and 1 when not.
class AutoplayControllerBase : public engine::Component, public engine::IUpdated {
public:
    AutoplayControllerBase();
    ~AutoplayControllerBase() override;

    // Starts a test case; throws when it can't be loaded.
    virtual void StartAutomatedTestingWithArguments(const AutoplayArguments& arguments, const AutoplayData& data);

    void AddTask(std::unique_ptr<AutoplayTask> task) { m_tasks.push_back(std::move(task)); }
    // Ends the present task; the next one follows.
    void SkipCurrentTask();
    // Drops all tasks. Nothing is reported any more.
    void ClearTasks();
    void SetDebugUI(bool active);

    engine::Listeners<AutoplayTask&> OnAutoplayTaskStart;
    engine::Listeners<AutoplayTask&, AutoplayTaskResult> OnAutoplayTaskComplete;

protected:
    void OnCreated() override;
    void OnUpdate() override;
    virtual void HandleTaskComplete(AutoplayTaskResult result, AutoplayTask& task);

private:
    engine::Routine RunTask(AutoplayTask& task);
    void OnTaskComplete(AutoplayTaskResult result);
    void StopRoutines();
    void CompleteRecording();
    bool SaveReport() const;

    engine::List<std::unique_ptr<AutoplayTask>> m_tasks;  // ended tasks stay, as their routines may still run
    std::size_t m_nextTask = 0;
    engine::Maybe<AutoplayTask> m_currentTask;
    std::shared_ptr<engine::RoutineHandle> m_watcher, m_execution;
    engine::Ref<TaskPlayerDebugView> m_autoplayDebugViewInstance;

    std::unique_ptr<AutoplayReporter> m_testCaseReporter;  // absent when the run has no test case
    std::string m_reportOutputPath;
    bool m_exitApplicationOnRecordingComplete = false;
};

// Runs test cases in this game: every run begins as a new player.
class ZelkAutoplayControllerImplementation : public AutoplayControllerBase {
public:
    static constexpr const char* k_typeName = "TestAutomation.ZelkAutoplayControllerImplementation";

    // Starts the run that the program's command line asks for, if any. It must be called before the player's files are read.
    static void TryStartAutomatedTesting(engine::Engine& engine);

    void StartAutomatedTestingWithArguments(const AutoplayArguments& arguments, const AutoplayData& data) override;
};

}  // namespace qa
