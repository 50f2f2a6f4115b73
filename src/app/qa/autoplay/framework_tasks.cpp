// The tasks that any game could have.
#include <fmt/core.h>

#include "app/qa/autoplay/autoplay_task.h"
#include "app/qa/autoplay/autoplay_utility.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/app/preferences.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"

namespace qa {

// Tasks with members of their own override this and must call it first, or their "Timeout" would
// no longer be read or written.
void AutoplayTask::Describe(engine::Fields& f) { f("Timeout", m_timeout); }

namespace {

using enum AutoplayTaskResult;

class ClearClipboardTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "Quorvel.AutoplayFramework.ClearClipboardTask, Quorvel.AutoplayFramework";

    std::string GetDescription() const override { return "Clears the contents of the clipboard"; }
    engine::Routine Execute(engine::Engine& engine) override {
        co_yield engine::EndOfFrame{};
        engine.GetInput().SetClipboard("");
        CompleteTask(Complete);
    }
};

class DelayTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "Quorvel.AutoplayFramework.DelayTask, Quorvel.AutoplayFramework";

    std::string GetDescription() const override { return fmt::format("Waits for {} seconds.", m_delay); }
    engine::Routine Execute(engine::Engine&) override {
        // The runner's limit goes on counting during the wait, so Timeout has to be 0 or longer
        // than Delay. With a Delay of 30 and a Timeout of 20 the runner gives up first.
        co_yield engine::WaitSeconds{m_delay};
        CompleteTask(Complete);
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("Delay", m_delay);
    }

private:
    float m_delay = 0;
};

class DeleteAllPlayerDataTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "Quorvel.AutoplayFramework.DeleteAllPlayerDataTask, Quorvel.AutoplayFramework";

    std::string GetDescription() const override { return "Deletes all player data in player prefs & persistent storage"; }
    engine::Routine Execute(engine::Engine& engine) override {
        engine.GetPreferences().DeleteAll();
        // Saving comes after DeleteAll, so that the emptied preferences are what gets stored.
        engine.GetPreferences().Save();
        engine.GetFolders().DeletePersistentData();
        CompleteTask(Complete);
        // Nothing is awaited here, and without this co_return the body would be no coroutine but a
        // plain function that lacks its return value.
        co_return;
    }
};

class WaitForSceneActiveAutoplayTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "Quorvel.AutoplayFramework.WaitForSceneActiveAutoplayTask, Quorvel.AutoplayFramework";

    std::string GetDescription() const override { return fmt::format("Waits until timeout, or the scene changes to {}.", m_sceneID); }
    // The scene is checked before the first yield, so the task completes without waiting a frame
    // if the scene is already active. It has no limit of its own: with a misspelled SceneID it
    // waits until the runner's Timeout, or for ever when that is 0.
    engine::Routine Execute(engine::Engine& engine) override {
        while (!IsSceneActive(engine.GetStage(), m_sceneID)) co_yield engine::EndOfFrame{};
        CompleteTask(Complete);
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("SceneID", m_sceneID);
    }

protected:
    // Shared with LoadSceneAutoplayTask, which loads this scene and then waits for it. "SceneID"
    // is therefore described once, in this class.
    std::string m_sceneID;
};

class LoadSceneAutoplayTask : public WaitForSceneActiveAutoplayTask {
public:
    static constexpr const char* k_typeName = "Quorvel.AutoplayFramework.LoadSceneAutoplayTask, Quorvel.AutoplayFramework";

    std::string GetDescription() const override { return fmt::format("Loads (or reloads) {} scene", m_sceneID); }
    // A plain function and no coroutine: the load is requested as soon as Execute is called, not
    // when the routine first runs. The caller then gets the waiting routine of the base class.
    engine::Routine Execute(engine::Engine& engine) override {
        engine.GetStage().LoadScene(m_sceneID);
        return WaitForSceneActiveAutoplayTask::Execute(engine);
    }
};

class LogAutoplayTask : public AutoplayTask {
public:
    static constexpr const char* k_typeName = "Quorvel.AutoplayFramework.LogAutoplayTask, Quorvel.AutoplayFramework";

    std::string GetDescription() const override { return fmt::format("Will log [{}]", m_message); }
    engine::Routine Execute(engine::Engine&) override {
        // Written at Info level, which the reporter passes over. At Error level the message would
        // fail the run unless the settings ignore it.
        engine::WriteLog(engine::LogLevel::Info, m_message);
        CompleteTask(Complete);
        co_return;
    }
    void Describe(engine::Fields& f) override {
        AutoplayTask::Describe(f);
        f("Message", m_message);
    }

private:
    std::string m_message;
};

// The classes above are local to this file and test cases name them by text, so the registry is
// the way to reach them. A new task needs a line here too, or no test case can create it.
const engine::Registered<ClearClipboardTask> s_clearClipboard;
const engine::Registered<DelayTask> s_delay;
const engine::Registered<DeleteAllPlayerDataTask> s_deleteAllPlayerData;
const engine::Registered<WaitForSceneActiveAutoplayTask> s_waitForSceneActive;
const engine::Registered<LoadSceneAutoplayTask> s_loadScene;
const engine::Registered<LogAutoplayTask> s_log;

}  // namespace

}  // namespace qa
