/*
 * Plays the tasks of a test case one after another, reports their results and can end the program
 * with an exit code for the whole run. At startup the command line decides whether a controller is
 * created, which then loads the test case and queues its tasks. Each update starts the next task
 * if none is current, with one routine that executes it and a second that watches for a dead
 * routine or a timeout. A finished, failed or skipped task comes back through its completion
 * event, which records the result and makes room for the next.
 */
#include "app/qa/autoplay/autoplay_controller.h"

#include <fmt/core.h>

#include "app/qa/autoplay/autoplay_arguments.h"
#include "app/qa/autoplay/autoplay_reporter.h"
#include "app/qa/autoplay/autoplay_test_case.h"
#include "app/qa/autoplay/task_player_debug_view.h"
#include "app/qa/terms_acceptor.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/base/type_name.h"
#include "engine/data/fields.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace qa {

using enum AutoplayTaskResult;
using engine::LogLevel;

static const engine::Registered<AutoplayData> s_autoplayData;

void AutoplayData::Describe(engine::Fields& f) {
    f("ErrorsToIgnore", m_errorsToIgnore)("relativePathToTestCasesToRunFile", m_testCasesToRunFile)(
        "relativePathToAutoplayTestCasesRootFolder", m_testCasesRootFolder);
}

AutoplayControllerBase::AutoplayControllerBase() = default;
AutoplayControllerBase::~AutoplayControllerBase() = default;

void AutoplayControllerBase::OnCreated() {
    engine::Stage& stage = Object().GetStage();
    // The view is optional: without its template the pointer stays null, and the tasks run all the
    // same.
    if (const auto view = GetEngine().GetAssets().Load<engine::Template>("AutoplayTaskDebugView")) {
        m_autoplayDebugViewInstance = stage.Create(*view, &Object()).Find<TaskPlayerDebugView>().Get();
    }
    if (m_autoplayDebugViewInstance) m_autoplayDebugViewInstance->Init(*this);
    SetDebugUI(false);
    // Tasks may load other scenes, and the controller has to live through that to finish the run.
    stage.KeepAcrossLoads(Object());
}

void AutoplayControllerBase::SetDebugUI(bool active) {
    if (m_autoplayDebugViewInstance) m_autoplayDebugViewInstance->Object().SetActive(active);
}

void AutoplayControllerBase::StartAutomatedTestingWithArguments(const AutoplayArguments& arguments, const AutoplayData& data) {
    SetDebugUI(arguments.EnableDebugView);
    const auto testCase = AutoplaySerialisation::LoadTestCaseFromResources(GetEngine().GetAssets(), arguments.InputPathInResources);
    // Thrown before any task is added or a reporter made, so a failed start leaves nothing half
    // set up to play.
    if (!testCase) throw engine::LoggedError("There is no test case to play");
    for (auto& task : testCase->tasks) AddTask(std::move(task));
    m_testCaseReporter = std::make_unique<AutoplayReporter>(arguments.InputPathInResources, data.ErrorsToIgnore());
    m_reportOutputPath = arguments.OutputFilePath;
    m_exitApplicationOnRecordingComplete = arguments.ExitOnComplete;
}

void AutoplayControllerBase::OnUpdate() {
    // One task at a time. `m_nextTask` moves on as soon as a task starts, so while the third of 3
    // tasks runs it is already 3, which is how HandleTaskComplete recognises the last one.
    if (m_currentTask || m_nextTask == m_tasks.size()) return;
    m_currentTask = *m_tasks[m_nextTask++];
    // Subscribed before the routines start, so that even a task that completes at once is noticed.
    m_currentTask->OnCompleteTask.Add(this, &AutoplayControllerBase::OnTaskComplete);
    m_watcher = StartRoutine(RunTask(*m_currentTask));
}

engine::Routine AutoplayControllerBase::RunTask(AutoplayTask& task) {
    m_execution = StartRoutine(task.Execute(GetEngine()));
    OnAutoplayTaskStart.Raise(task);
    // OnTaskComplete clears `m_currentTask`, which ends this loop. The two branches that complete
    // the task don't yield, so they depend on that having happened before the condition is tested
    // again. A timeout of 0 or less means no limit.
    for (float elapsed = 0; m_currentTask == &task; elapsed += GetEngine().Time().Delta()) {
        if (!m_execution->IsRunning()) {  // the task's routine has ended without completing the task, mostly by an error
            task.CompleteTask(Failed);
        } else if (task.Timeout() > 0 && elapsed >= task.Timeout()) {
            // Stopped first, so that the timed-out task can't go on working while the next one
            // plays.
            m_execution->Stop();
            engine::WriteLog(LogLevel::Error, fmt::format("{} Timed Out | Task Description {}", engine::SimpleTypeName(typeid(task)),
                                                          task.GetDescription()));
            task.CompleteTask(Timeout);
        } else {
            co_yield engine::EndOfFrame{};
        }
    }
}

void AutoplayControllerBase::OnTaskComplete(AutoplayTaskResult result) {
    AutoplayTask& task = *m_currentTask;
    // A task reports once; a later completion of the same task no longer reaches the controller.
    task.OnCompleteTask.Remove(this, &AutoplayControllerBase::OnTaskComplete);
    HandleTaskComplete(result, task);
    // Cleared last, when the result is recorded: from here on OnUpdate may start the next task.
    m_currentTask = nullptr;
}

void AutoplayControllerBase::HandleTaskComplete(AutoplayTaskResult result, AutoplayTask& task) {
    OnAutoplayTaskComplete.Raise(task, result);
    // Without a test case there is no reporter, and results go only to the listeners of the event.
    if (!m_testCaseReporter) return;
    m_testCaseReporter->AddTaskReport({engine::SimpleTypeName(typeid(task)), task.GetDescription(), result});
    if (m_nextTask == m_tasks.size()) CompleteRecording();
}

void AutoplayControllerBase::CompleteRecording() {
    m_testCaseReporter->SetExecutionTimeTotal(static_cast<float>(GetEngine().Time().RealNow()));
    // An empty path means that no report is wanted. A report that can't be written ends the
    // program with 1, even if it wasn't asked to exit on completion, as the results would be lost.
    if (!m_reportOutputPath.empty() && !SaveReport()) return GetEngine().Quit(1);
    m_testCaseReporter->StopListening();
    if (m_exitApplicationOnRecordingComplete) GetEngine().Quit(m_testCaseReporter->Passed() ? 0 : 1);
}

// Turns a write error into false, so that the caller can choose the exit code.
bool AutoplayControllerBase::SaveReport() const {
    try {
        m_testCaseReporter->SaveToFile(m_reportOutputPath);
    } catch (const engine::Error& error) {
        engine::WriteLog(LogLevel::Error,
                         fmt::format("Failed to write report to {} with exception {}, Exiting", m_reportOutputPath, error.what()));
        return false;
    }
    engine::WriteLog(LogLevel::Info, "Report saved to " + m_reportOutputPath);
    return true;
}

void AutoplayControllerBase::SkipCurrentTask() {
    if (!m_currentTask) return;
    // Both routines stop before the task is completed, so that the watcher can't take the halted
    // execution for a failure.
    StopRoutines();
    m_currentTask->CompleteTask(Skipped);
}

// Drops the current task without a completion event or a report. The tasks stay in the list;
// setting the index to its end keeps OnUpdate from starting them.
void AutoplayControllerBase::ClearTasks() {
    StopRoutines();
    m_nextTask = m_tasks.size();
    m_currentTask = nullptr;
}

void AutoplayControllerBase::StopRoutines() {
    // Both are empty until the first task has started.
    if (m_watcher) m_watcher->Stop();
    if (m_execution) m_execution->Stop();
}

void ZelkAutoplayControllerImplementation::TryStartAutomatedTesting(engine::Engine& engine) {
    const std::optional<AutoplayArguments> arguments = TryGetAutoplayArguments(engine.Options().commandLine);
    if (!arguments) return;
    const bool isStarted = engine::Guarded(fmt::format("Whilst configuring {}, an exception occured", k_typeName), [&] {
        constexpr const char* k_path = AutoplayConsts::AUTOPLAY_DATA_RESOURCES_PATH;
        const auto data = engine.GetAssets().Load<AutoplayData>(k_path);
        // Thrown inside the guarded call, so missing data is handled like any other failed start.
        if (!data) throw engine::Error(fmt::format("Failed to find Autoplay data file at {} within resources", k_path));
        auto& controller = engine.GetStage().Create(k_typeName).Add<ZelkAutoplayControllerImplementation>();
        controller.StartAutomatedTestingWithArguments(*arguments, *data);
    });
    // If the test case couldn't be started, the program ends with an error: otherwise a script would wait for ever, or take the run
    // for passed.
    if (!isStarted && (arguments->ExitOnComplete || engine.Options().isOffscreen)) engine.Quit(1);
}

// Wipes the persistent data, so that a run doesn't depend on what an earlier one saved. This
// happens before the test case is loaded, so the data is gone even if there is none. Tasks start
// only in OnUpdate, by which time the wipe is done and the acceptor is added.
void ZelkAutoplayControllerImplementation::StartAutomatedTestingWithArguments(const AutoplayArguments& arguments,
                                                                              const AutoplayData& data) {
    engine::WriteLog(LogLevel::Info, "Deleting the contents of path " + GetEngine().GetFolders().PersistentData());
    GetEngine().GetFolders().DeletePersistentData();
    TermsAcceptor::AddTo(Object().GetStage());
    AutoplayControllerBase::StartAutomatedTestingWithArguments(arguments, data);
}

}  // namespace qa
