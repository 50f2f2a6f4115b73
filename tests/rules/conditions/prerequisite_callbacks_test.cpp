#include <gtest/gtest.h>

#include "kit/foundation/json.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "log_lines.h"
#include "rules/conditions/callbacks/game_prerequisite_callback_service.h"
#include "rules/conditions/game_prerequisite_instances.h"
#include "rules/conditions/types/trigger_prerequisites.h"
#include "rules/framework/game_message_service.h"

namespace conditions {
namespace {

class FSShopWindow : public framework::FSBase {};

class PrerequisiteCallbacks : public testing::Test {
protected:
    struct Goal : engine::Living {
        framework::PrerequisiteCollection conditions;
        GamePrerequisiteInstanceList list;
        std::function<void()> whenMet;

        void OnChanged(framework::PrerequisiteInstanceListBase&, bool, float) {
            if (whenMet) whenMet();
        }
    };

    Goal& Follow(const std::string& type, const std::string& data) {
        Goal& goal = goals.emplace_back();
        foundation::Json::Populate(fmt::format(R"([{{"Type": "{}", "Data": {{{}}}}}])", type, data), goal.conditions);
        goal.list.AddPrerequisitesAsGamePrerequisteInstancesWithParameters(goal.conditions, package);
        goal.list.ProgressChangedEvent.Add(&goal, &Goal::OnChanged);
        goal.list.RegisterWith(service);
        return goal;
    }
    Goal& FollowMessage(const std::string& key) { return Follow("GameMessageTriggerPrerequisite", R"("Message": ")" + key + "\""); }

    LogLines log;
    presentation::FlowSpyRepeater spy;
    TapToContinueCallbackGenerator taps;
    framework::GameMessageService messages;
    GamePrerequisiteCallbackService service{spy, taps, messages};
    framework::PrerequisitePackage package;
    std::deque<Goal> goals;
};

TEST_F(PrerequisiteCallbacks, KeysMayBePatterns) {
    struct Case {
        const char *key, *message;
        bool matches;
    };
    for (const Case& c : {Case{"Roll", "Roll", true},
                          {"Roll", "RollAgain", false},
                          {"Roll*", "RollAgain", false},
                          {"?Roll*", "RollAgain", true},
                          {"?*Ended|Close", "CeremonyEnded", true},
                          {"?*Ended|Close", "Close", true},
                          {"?*Ended|Close", "Closed", false},
                          {"?*", "x", true},
                          {"?", "?", false},
                          {"?!", "x", true},
                          {"?!A|B", "B", false},
                          {"?!A|B", "C", true}}) {
        Goal& goal = FollowMessage(c.key);
        messages.RecieveMessage(std::string(c.message));
        EXPECT_EQ(goal.list.Met(), c.matches) << c.key << " " << c.message;
    }
}

TEST_F(PrerequisiteCallbacks, EachKindHearsItsOwnEvent) {
    Goal& state = Follow("FlowStateTriggerPrerequisite", R"("StateName": "FSShopWindow")");
    Goal& message = Follow("FlowMessageTriggerPrerequisite", R"("MessageString": "Buy")");
    Goal& tap = Follow("TapToContinueTriggerPrerequisite", "");
    Goal& polled = Follow("MinimumLevelPrerequisite", R"("MinimumLevel": 3)");
    const auto met = [&] { return std::array{state.list.Met(), message.list.Met(), tap.list.Met(), polled.list.Met()}; };
    FSShopWindow shop;

    package.Set("MatchGameLevel", 3);
    spy.OnFlowStackTopStateChanged(shop);
    EXPECT_EQ(met(), (std::array{true, false, false, false}));
    spy.OnFlowMessageProcessed(framework::StringFlowMessage("Buy"), shop, {});
    EXPECT_EQ(met(), (std::array{true, true, false, false}));
    taps.Invoke();
    EXPECT_EQ(met(), (std::array{true, true, true, false}));
    service.Update();
    EXPECT_EQ(met(), (std::array{true, true, true, true}));

    TriggerPrerequisiteUtils::ResetTriggerPrerequisites(tap.conditions);
    EXPECT_FALSE(tap.conditions.CheckPrerequisites(package));
}

// The tutorial registers and removes prerequisites within a callback, whenever a step is done.
TEST_F(PrerequisiteCallbacks, WhatACallbackChangesCountsFromTheNextEvent) {
    Goal& first = FollowMessage("Roll");
    Goal& beside = FollowMessage("Roll");
    Goal *next = nullptr, *dropped = nullptr;
    first.whenMet = [&] {
        first.list.UnregisterFrom(service);
        next = &FollowMessage("Roll");
        dropped = &FollowMessage("Roll");
        dropped->list.UnregisterFrom(service);
    };
    messages.RecieveMessage(std::string("Roll"));
    EXPECT_TRUE(beside.list.Met());
    EXPECT_FALSE(next->list.Met());

    messages.RecieveMessage(std::string("Roll"));
    EXPECT_TRUE(next->list.Met());
    EXPECT_FALSE(dropped->list.Met());

    for (Goal* goal : {&beside, next}) goal->list.UnregisterFrom(service);
    EXPECT_TRUE(messages.MessageReceivedEvent.IsEmpty());
}

}  // namespace
}  // namespace conditions
