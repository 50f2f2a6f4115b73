// Runs in which the game plays itself.
#include <gmock/gmock.h>
#include <thread>

#include "app/qa/autoplay/autoplay_arguments.h"
#include "app/qa/autoplay/autoplay_controller.h"
#include "app/qa/autoplay/autoplay_test_case.h"
#include "engine/app/folders.h"
#include "engine/assets/assets.h"
#include "engine/platform/files.h"
#include "game_on_device.h"
#include "log_lines.h"
#include "test_engine.h"

namespace qa {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Builds the JSON of one task. The members are pasted in as they stand before the closing brace,
// so they must begin with a comma: Task("DelayTask", R"(, "Delay": 0.5)") gives an object with
// "$type" followed by "Delay": 0.5.
std::string Task(const std::string& type, const std::string& members = "") {
    return R"({"$type": "Quorvel.AutoplayFramework.)" + type + R"(, Quorvel.AutoplayFramework")" + members + "}";
}

// A test case played without the game.
class AutoplayRun {
public:
    // Both texts go into JSON arrays unchanged, so tasks are separated by commas and an error to
    // ignore brings its own quotation marks. The two files exist only as assets of the test
    // engine.
    explicit AutoplayRun(const std::string& tasks, const std::string& errorsToIgnore = "")
        : m_engine({{"Case.json", R"({"tasks": [)" + tasks + "]}"},
                    {"Data.json", R"({"Type": "AutoplayData", "Data": {"ErrorsToIgnore": [)" + errorsToIgnore + "]}}"}}) {
        // The run is started here, but its frames pass only in RunFrames, so a test can still add
        // a task before the first one.
        controller.StartAutomatedTestingWithArguments(
            {.InputPathInResources = "Case", .OutputFilePath = m_folder.Path() + "/report.json", .ExitOnComplete = true},
            *m_engine->GetAssets().Load<AutoplayData>("Data"));
    }

    // Stops as soon as the engine quits, so the number is an upper limit and a test may ask for
    // more frames than the run needs. Each frame lasts 0.1 seconds.
    void RunFrames(int frames) {
        for (; frames > 0 && !m_engine->IsQuitting(); --frames) m_engine->RunFrame(0.1f);
    }
    // What the report says, or nothing when the run has not ended.
    engine::Value Report() {
        const auto text = engine::ReadFile(m_folder.Path() + "/report.json");
        // Each reading also checks that the report exists exactly when the engine is quitting:
        // neither a report written too early nor a quit without one gets through.
        EXPECT_EQ(text.has_value(), m_engine->IsQuitting());
        return text ? engine::ParseJson(*text) : engine::Value();
    }
    // Gives "name result" for each task in the order of the report. Call it only after the run has
    // ended, since it dereferences what it finds there.
    std::vector<std::string> Results() {
        std::vector<std::string> results;
        const engine::Value report = Report();
        for (const engine::Value& task : report.Find("Tasks")->AsArray()) {
            results.push_back(task.Find("name")->AsText() + " " + task.Find("result")->AsText());
        }
        return results;
    }
    int ExitCode() { return m_engine->ExitCode(); }

private:
    LogLines m_log;
    TempFolder m_folder;
    TestEngine m_engine;

public:
    // Members are initialised in the order of their declaration, and this one is created on the
    // engine's stage, so it has to stay below m_engine.
    AutoplayControllerBase& controller = m_engine->GetStage().Create("Controller").Add<AutoplayControllerBase>();
};

TEST(Autoplay, TasksFollowEachOtherAndTheReportTellsHowTheyWent) {
    AutoplayRun run(Task("LogAutoplayTask", R"(, "Message": "Hello")") + "," + Task("DelayTask", R"(, "Delay": 0.5, "timeout": 2)"));
    // Four frames make 0.4 seconds, which is short of the delay of 0.5, so there must be no report
    // yet. The ten frames that follow are more than enough.
    run.RunFrames(4);
    EXPECT_EQ(run.Report(), engine::Value());
    run.RunFrames(10);
    EXPECT_THAT(run.Results(), ElementsAre("LogAutoplayTask Complete", "DelayTask Complete"));
    EXPECT_TRUE(run.Report().Find("Passed")->AsBool());
    EXPECT_EQ(run.Report().Find("Name")->AsText(), "Case");
    EXPECT_EQ(run.ExitCode(), 0);
}

TEST(Autoplay, ATaskThatTakesTooLongFailsTheRunAndTheNextOneFollows) {
    // Ignoring the message only moves it from "Errors" to "IgnoredErrors". The task still ends as
    // a timeout, and that alone makes the exit code 1 in both rounds.
    for (const bool isIgnored : {false, true}) {
        AutoplayRun run(
            Task("WaitForSceneActiveAutoplayTask", R"(, "SceneID": "Nowhere", "Timeout": 1)") + "," + Task("ClearClipboardTask"),
            isIgnored ? R"("Timed Out")" : "");
        // Eight frames are 0.8 seconds, still within the timeout of 1. Eight more go past it and
        // leave time for the next task.
        run.RunFrames(8);
        EXPECT_EQ(run.Report(), engine::Value());
        run.RunFrames(8);
        EXPECT_THAT(run.Results(), ElementsAre("WaitForSceneActiveAutoplayTask Timeout", "ClearClipboardTask Complete"));
        const engine::Value report = run.Report();
        EXPECT_EQ(report.Find("Errors")->AsArray().size(), isIgnored ? 0 : 1);
        EXPECT_THAT(engine::WriteJson(*report.Find(isIgnored ? "IgnoredErrors" : "Errors")), HasSubstr("Timed Out"));
        EXPECT_EQ(run.ExitCode(), 1);
    }
}

TEST(Autoplay, AnErrorLoggedByAnybodyFailsTheRun) {
    AutoplayRun run(Task("DelayTask", R"(, "Delay": 0.5)"));
    run.RunFrames(2);
    // The error comes from another thread while the delay is running. Joining at once makes sure
    // that it has been logged before the next frame. The task itself still completes, so only the
    // logged error can fail the run.
    std::thread([] { engine::WriteLog(engine::LogLevel::Error, "lost the player's coins"); }).join();
    run.RunFrames(10);
    EXPECT_THAT(run.Results(), ElementsAre("DelayTask Complete"));
    EXPECT_THAT(engine::WriteJson(*run.Report().Find("Errors")), HasSubstr("lost the player's coins"));
    EXPECT_EQ(run.ExitCode(), 1);
}

TEST(Autoplay, ASkippedTaskFailsNothing) {
    AutoplayRun run(Task("DelayTask", R"(, "Delay": 100)"));
    run.RunFrames(2);
    // The delay of 100 seconds cannot end by itself here. No frame is run after the skip, so
    // skipping the last task has to write the report and quit at once.
    run.controller.SkipCurrentTask();
    EXPECT_THAT(run.Results(), ElementsAre("DelayTask Skipped"));
    EXPECT_EQ(run.ExitCode(), 0);
}

// Throws only after it has waited for the end of a frame, so the error comes out when the routine
// is resumed and not when the task is started.
class BrokenTask : public AutoplayTask {
public:
    std::string GetDescription() const override { return {}; }
    engine::Routine Execute(engine::Engine&) override {
        co_yield engine::EndOfFrame{};
        throw engine::Error("broken");
    }
};

TEST(Autoplay, ATaskThatEndsWithAnErrorHoldsNobodyUp) {
    // The case begins without tasks, and the broken one is added before any frame has run, so it
    // is the only one in the report.
    AutoplayRun run("");
    run.controller.AddTask(std::make_unique<BrokenTask>());
    run.RunFrames(5);
    EXPECT_THAT(run.Results(), ElementsAre("BrokenTask Failed"));
    EXPECT_EQ(run.ExitCode(), 1);
}

TEST(Autoplay, BadTestCasesAreNotPlayed) {
    // Three ways to be bad: text that is not JSON, a "$type" that names a class which is not a
    // task, and a "$type" that comes after another member.
    const std::string noTask = Task("AutoplayTestCase"), lateType = R"({"Delay": 1, "$type": "DelayTask"})";
    for (const std::string& text : {std::string("{"), R"({"tasks": [)" + noTask + "]}", R"({"tasks": [)" + lateType + "]}"}) {
        const LogLines log;
        const TempFolder folder;
        const std::string file = folder.Path() + "/case.json";
        engine::WriteFile(file, text);
        // Asking whether a file is a task list must log nothing, while loading it must log exactly
        // one error and return null. The question comes first because the log is empty only until
        // the loading.
        EXPECT_FALSE(AutoplaySerialisation::IsTaskListFile(file));
        EXPECT_THAT(log.errors, IsEmpty());
        EXPECT_EQ(AutoplaySerialisation::LoadTestCaseFromFile(file), nullptr) << text;
        EXPECT_EQ(log.errors.size(), 1);
    }
}

TEST(Autoplay, ATestCaseSurvivesSaving) {
    const TempFolder folder;
    const std::string file = folder.Path() + "/case.json";
    // Here the tasks are wrapped in an object with "$values", while AutoplayRun passes a plain
    // array. Reading accepts both forms.
    const AutoplayTestCase testCase = AutoplaySerialisation::DeserializeTextToTestcase(
        R"({"$type": "Quorvel.AutoplayFramework.AutoplayTestCase, Quorvel.AutoplayFramework", "runWhenScheduled": true,
            "tasks": {"$type": "a list", "$values": [)" +
        Task("DelayTask", R"(, "Delay": 5, "Timeout": 10)") + "]}}");
    ASSERT_TRUE(AutoplaySerialisation::TrySaveTestCaseToFile(file, testCase));
    EXPECT_TRUE(AutoplaySerialisation::IsTaskListFile(file));
    const auto loaded = AutoplaySerialisation::LoadTestCaseFromFile(file);
    EXPECT_TRUE(loaded->runWhenScheduled);
    EXPECT_EQ(loaded->tasks[0]->GetDescription(), "Waits for 5 seconds.");
    EXPECT_EQ(loaded->tasks[0]->Timeout(), 10);
    // The same file can also be read for its tasks alone, without the rest of the test case.
    EXPECT_EQ(AutoplaySerialisation::LoadTasksFromFile(file)->Count(), 1);
}

TEST(Autoplay, NumberedTasksAreStatedByTheirClass) {
    const LogLines log;
    // The keys are the tasks' numbers and the values their class names. A class that is not a task
    // is logged and left out, and the other task keeps its number 7.
    const auto tasks = AutoPlayTaskConverter::ReadJson(engine::ParseJson(R"({"7": "ClearClipboardTask", "8": "AutoplayReporter"})"));
    ASSERT_EQ(tasks.Count(), 1);
    EXPECT_EQ(tasks.At(7)->GetDescription(), "Clears the contents of the clipboard");
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Invalid IAutoplayTask: AutoplayReporter")));
}

TEST(Autoplay, TheCommandLineAsksForARun) {
    const LogLines log;
    // A path for the report alone asks for no run: without a test path there are no arguments at
    // all.
    EXPECT_FALSE(TryGetAutoplayArguments({"AUTOPLAY_REPORT_OUTPUT_FILEPATH", "report.json"}));
    // Names and values alternate. The second test path replaces the first, " TRUE " counts as true
    // despite its spaces and capitals, "yes" does not count as true, and the last name has no
    // value after it, so the output path stays empty.
    const auto arguments = TryGetAutoplayArguments({"AUTOPLAY_TEST_PATH_IN_RESOURCES", "A", "EXIT_APPLICATION_ON_AUTOPLAY_COMPLETE",
                                                    " TRUE ", "ENABLE_AUTOPLAY_DEBUG_VIEW", "yes", "AUTOPLAY_TEST_PATH_IN_RESOURCES", "B",
                                                    "AUTOPLAY_REPORT_OUTPUT_FILEPATH"});
    ASSERT_TRUE(arguments);
    EXPECT_EQ(arguments->InputPathInResources, "B");
    EXPECT_EQ(arguments->OutputFilePath, "");
    EXPECT_TRUE(arguments->ExitOnComplete);
    EXPECT_FALSE(arguments->EnableDebugView);
    // Exactly one line is expected, so the call above that found no run must not have logged any
    // information.
    EXPECT_THAT(log.infos, ElementsAre(HasSubstr("AutoplayCommandLineUtilities Found Arguments: InputPathInResources: B,")));
}

TEST(Autoplay, DeletingThePlayersDataKeepsToTheGamesOwnFolder) {
    const TempFolder home;
    engine::WriteFile(home.Path() + "/letter.txt", "not the game's");
    const engine::Folders folders(home.Path());
    engine::WriteFile(folders.PersistentData() + "/progress", "level 7");
    // The link inside the data folder leads back to the home folder. A deletion that followed it
    // would take letter.txt along, while the right one removes only the link.
    std::filesystem::create_directory_symlink(home.Path(), folders.PersistentData() + "/link");
    folders.DeletePersistentData();
    EXPECT_FALSE(std::filesystem::exists(folders.PersistentData() + "/progress"));
    EXPECT_FALSE(std::filesystem::is_symlink(folders.PersistentData() + "/link"));
    EXPECT_TRUE(std::filesystem::exists(home.Path() + "/letter.txt"));
}

TEST(Autoplay, WithoutAWindowACaseThatCannotBeStartedEndsTheGameAsAFailure) {
    const LogLines log;
    const TempFolder device;
    engine::Engine engine({.commandLine = {AutoplayConsts::AUTOPLAY_TEST_PATH_IN_RESOURCES, "Autoplay/Nope"},
                           .assetFolder = "assets",
                           .dataFolder = device.Path(),
                           .isOffscreen = true,
                           .isSilent = true});
    // No frame is run after this call, so it has to log the error and quit with code 1 by itself.
    // Otherwise a run that nobody watches would go on without an end.
    ZelkAutoplayControllerImplementation::TryStartAutomatedTesting(engine);
    EXPECT_TRUE(engine.IsQuitting());
    EXPECT_EQ(engine.ExitCode(), 1);
    EXPECT_THAT(log.errors, testing::Not(testing::IsEmpty()));
}

// Plays a test case from the first start to its end, as fast as the machine can.
TEST(Autoplay, TheGamePlaysItself) {
    const TempFolder device;
    const std::string report = device.Path() + "/report.json";
    // The run is asked to exit when it is complete, because quitting is what the loop below waits
    // for. The report goes to the temporary device folder.
    GameOnDevice game(device, {.commandLine = {AutoplayConsts::AUTOPLAY_TEST_PATH_IN_RESOURCES, "Autoplay/FirstLevels",
                                               AutoplayConsts::AUTOPLAY_REPORT_OUTPUT_FILEPATH, report,
                                               AutoplayConsts::EXIT_APPLICATION_ON_AUTOPLAY_COMPLETE, "True"}});
    EXPECT_TRUE(game.RunUntil([&] { return game.Engine().IsQuitting(); }, 100'000));
    // The exit code tells only that something failed, so the whole report is printed with it, or
    // "no report" if the game did not get as far as writing one.
    EXPECT_EQ(game.Engine().ExitCode(), 0) << engine::ReadFile(report).value_or("no report");
}

}  // namespace
}  // namespace qa
