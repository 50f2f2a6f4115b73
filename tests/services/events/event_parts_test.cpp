// The parts of the event framework that need no event: saved data, the inbox, components and tasks.
#include <gmock/gmock.h>

#include "engine/base/main_loop.h"
#include "kit/foundation/debug.h"
#include "log_lines.h"
#include "services/events/content/event_component.h"
#include "services/events/inbox_module.h"
#include "services/events/saved/events_player_state.h"
#include "services/events/tasks/task_manager.h"

namespace events {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using enum TaskWrapperResult;

class EventSavedGame : public testing::Test, public ISavedDataLocator {
protected:
    EventSavedGame() { foundation::DebugManager::Initialise(); }
    EventSavedData& SavedData() const override { return *state.GetOrCreateEventData("event"); }
    void Collect(int amount) {
        inbox.AddNotification(NotificationBuilder("red", "red")
                                  .WithPayload(std::make_shared<IntegerPayloadDataModel>(amount))
                                  .MergeOnAdd()
                                  .RemoveConsumedOnAdd());
    }

    LogLines log;
    SavedDataModelFactory factory;
    mutable EventsPlayerState state{factory};
    InboxModule inbox{*this};
};

TEST_F(EventSavedGame, NotificationsComeOnceUnlessTheyAddUp) {
    inbox.AddNotification({"reward", "reward-claimable"});
    inbox.ConsumeAllNotificationsOfType("reward-claimable");
    Collect(3);
    const engine::Value saved = state.GetStateData();
    EXPECT_EQ(*saved.Find("event")->Find("data")->Find("NotificationInbox")->Find("PendingNotifications"), engine::ParseJson(R"({"red": {
        "Id": "red", "Type": "red", "RemoveConsumedOnAdd": true, "MergeOnAdd": true,
        "PayloadContainer": {"Type": "IntegerNotificationPayload", "Payload": {"Integer": 3}}}})"));
    state.Clear();
    state.LoadStateData(saved);

    Collect(4);
    EXPECT_EQ(inbox.GetPendingAmountOfType("red"), 7);
    inbox.ConsumeNotification("red");
    inbox.AddNotification({"reward", "reward-claimed"});
    EXPECT_FALSE(inbox.HasPendingNotifications());
    Collect(2);
    EXPECT_EQ(inbox.GetPendingAmountOfType("red"), 2);
    EXPECT_EQ(inbox.GetConsumedNotifications().size(), 1u);
}

TEST_F(EventSavedGame, ARecordThatCannotBeReadCostsNoOther) {
    state.LoadStateData(engine::ParseJson(R"({"other": {}, "event": {"data": {
        "Forgotten": {}, "CollectedItems": {"CollectedItems": "many"}, "Rewards": {"Claimed": ["a"]}, "TeamLeaderboard": {},
        "NotificationInbox": {"PendingNotifications": {"red": {"Id": "red", "Type": "red", "PayloadContainer": {"Type": "Rewards", "Payload": {}}}}}}}})"));
    EXPECT_THAT(log.errors,
                ElementsAre(HasSubstr("SaveDataModel 'Forgotten'"), HasSubstr("Data validation"), HasSubstr("'CollectedItems'")));
    EXPECT_TRUE(GetSavedDataOfType<SavedDataRewards>().Claimed.Contains("a"));
    EXPECT_EQ(GetSavedDataOfType<SavedDataTeamLeaderboard>().ParticipantsCount, INT_MIN);
    EXPECT_FALSE(inbox.GetPendingNotifications().at(0).TryGetPayloadOfType<NotificationPayloadDataModel>());
}

TEST(EventComponents, WhatIsRequiredDependsOnThePlace) {
    const struct {
        const char *type, *data;
        bool isTaken;
    } cases[] = {
        {"goal-v3", R"({"rules": []})", true},
        {"goal-v3", R"({"goal-type": "a"})", false},
        {"distribution-v2", R"({"chance": 1, "max-items-per-level": null, "level-group-rel": "", "distribution-view-rel": ""})", true},
        {"distribution-v2", R"({"chance": 1, "level-group-rel": "", "distribution-view-rel": ""})", false},
        {"reward-v2", R"({"rules": [], "type": "", "reward-view-rel": "", "credits": [{}]})", true},
        {"reward-v2", R"({"rules": [], "type": "", "reward-view-rel": "", "credits": [{"fallbackItems": [
            {"currency": "", "credit-type": "", "quantity": 1}]}]})",
         true},
        {"reward-v2", R"({"rules": [], "type": "", "reward-view-rel": "", "credits": [{"fallbackItems": [
            {"currency": "", "creditType": "", "quantity": 1}]}]})",
         false},
        {"tier-v1", "null", false},
    };
    const ComponentFactory factory;
    for (const auto& one : cases) {
        const engine::Value component = engine::Value::Object{{"type", one.type}, {"rel", "a"}, {"data", engine::ParseJson(one.data)}};
        if (one.isTaken) {
            EXPECT_NO_THROW(factory.CreateComponent("event", component)) << one.data;
        } else {
            EXPECT_THROW(factory.CreateComponent("event", component), engine::DataError) << one.data;
        }
    }
}

template <int Number>
struct StepOutput : TaskOutput {
    using TaskOutput::TaskOutput;
};

// A task that takes a frame, and throws when it has no result.
template <int Number>
struct Step : ITaskRunner {
    explicit Step(std::optional<TaskWrapperResult> result) : result(result) {}

    engine::Task<TaskOutputPtr> RunTaskWithResult(TaskWrapperData&, std::stop_token) override {
        co_await engine::NextFrame();
        hasRun = true;
        if (!result) throw engine::Error("It broke");
        co_return std::make_shared<StepOutput<Number>>(*result);
    }

    std::optional<TaskWrapperResult> result;
    bool hasRun = false;
};

class EventTasks : public testing::Test, public engine::Living {
protected:
    EventTasks() { foundation::DebugManager::Initialise(); }
    TaskWrapperPtr Enqueue(std::optional<TaskWrapperResult> firstResult) {
        second = std::make_shared<Step<2>>(Succeeded);
        const auto task = std::make_shared<TaskWrapper>("task", TaskWrapper::OnTaskCompleted(this, &EventTasks::OnCompleted),
                                                        TaskWrapper::Runners{std::make_shared<Step<1>>(firstResult), second});
        manager.EnqueueTask(task);
        return task;
    }
    void OnCompleted(const TaskWrapperData& data) { told.push_back(data.Result); }
    void RunFrames(int count) {
        while (count-- > 0) {
            loop.BeginFrame();
            loop.Pass();
        }
    }

    LogLines log;
    engine::MainLoop loop;
    TaskManager manager;
    std::shared_ptr<Step<2>> second;
    std::vector<TaskWrapperResult> told;
};

TEST_F(EventTasks, TheFirstStepDecidesHowItGoesOn) {
    const struct {
        std::optional<TaskWrapperResult> first;
        bool goesOn;
        TaskWrapperResult result;
    } cases[] = {
        {Succeeded, true, Succeeded}, {Unknown, true, Failed}, {Failed, false, Failed}, {Cancelled, false, Cancelled}, {{}, false, Failed}};
    for (const auto& one : cases) {
        const TaskWrapperPtr task = Enqueue(one.first);
        RunFrames(10);
        EXPECT_THAT(std::exchange(told, {}), ElementsAre(one.result));
        EXPECT_EQ(second->hasRun, one.goesOn);
        EXPECT_EQ(task->Output().GetTaskOutputDataOrDefault<StepOutput<1>>() != nullptr, one.result == Succeeded);
        EXPECT_EQ(task->Output().GetTaskOutputDataOrDefaultForError<StepOutput<1>>() != nullptr, one.first == Failed);
    }
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("It broke")));
}

TEST_F(EventTasks, OneOfAnIdRunsAtATimeUntilItIsCancelled) {
    manager.EnqueueTask(Enqueue(Succeeded));
    RunFrames(1);
    const auto ofTheFirst = second;
    Enqueue(Succeeded);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("already present in queue"), HasSubstr("among the active tasks")));

    manager.CancelTasks();
    Enqueue(Succeeded);
    RunFrames(10);
    EXPECT_FALSE(ofTheFirst->hasRun);
    EXPECT_THAT(told, ElementsAre(Cancelled, Succeeded));
}

TEST_F(EventTasks, AReleaseEndsThemWithoutAWord) {
    Enqueue(Succeeded);
    RunFrames(1);
    manager.Release();
    RunFrames(10);
    EXPECT_FALSE(second->hasRun);
    EXPECT_TRUE(told.empty());
    EXPECT_TRUE(log.errors.empty());
}

}  // namespace
}  // namespace events
