/*
 * Checks which messages the flow filters let through, and what a flow spy hears when one scene's
 * stack replaces another's. The filter test builds a table of filters and runs an input message
 * and a text message through each of them. The spy test registers two flow services with one spy
 * service and compares the text that its spy has gathered. The order of registering and
 * deregistering matters there, since it mimics two scenes that overlap.
 */
#include <gmock/gmock.h>

#include "engine/scene/component.h"
#include "kit/framework/flow/flow_message_filters.h"
#include "kit/framework/flow/flow_spy.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/framework/flow/i_flow_input.h"
#include "log_lines.h"

using namespace framework;

namespace {

// Gives an input the fixed text "Roll", which the regex filters in the table match against. The
// remaining overrides just satisfy the interface.
class NamedInput : public engine::Living, public IFlowInput {
public:
    std::string Name() const override { return "Roll"; }
    FlowInputState ParentState() const override { return {}; }
    FlowInputState LocalState() const override { return {}; }
    FlowInputState EffectiveState() const override { return {}; }
    engine::Maybe<FlowView> ParentView() const override { return {}; }
    void SetParentView(engine::Maybe<FlowView>) override {}
    void Integrate() override {}
    void SetParentState(FlowInputState) override {}
    void SetLocalState(FlowInputState) override {}
    std::string AsString() const override { return Name(); }
};

TEST(FlowMessageFilterTest, LetThroughWhatTheySay) {
    const auto input = [](bool invert, FlowMessageFilterPtr chain = nullptr) {
        return std::make_shared<InputFlowMessageFilter>(chain, invert);
    };
    const auto text = [](const char* pattern, bool invert = false) {
        return std::make_shared<RegexFlowMessageFilter>(pattern, nullptr, invert);
    };
    const auto list = [](bool invert, std::initializer_list<FlowMessageFilterPtr> filters) {
        const auto made = std::make_shared<FlowMessageFilterList>(invert);
        // The filter's address serves as its key, because AddFilter throws when a key is taken.
        for (const auto& filter : filters) made->AddFilter(std::to_string(reinterpret_cast<std::uintptr_t>(filter.get())), filter, 1);
        return made;
    };
    NamedInput roll;
    const InputFlowMessage pressed(roll);
    const StringFlowMessage closeAll("CloseAll");

    struct Case {
        const char* name;
        FlowMessageFilterPtr filter;
        bool passesInput, passesText;
    };
    // The patterns need to match just a part, so "Close" finds "CloseAll". An invert flag turns
    // round a filter's own verdict and not that of its chain: for "Roll", input(true,
    // text("Close")) gives false, although inverting the combined result would give true. A list
    // lets a message through when all its filters do, an inverted one when none does, and an empty
    // one in either case.
    const Case cases[] = {
        {"inputs", input(false), true, false},
        {"no inputs", input(true), false, true},
        {"text within", text("Close"), false, true},
        {"the tutorial's step", std::make_shared<ORLogicFlowMessageFilter>(input(true), text("^Roll$")), true, true},
        {"not inverted by the first", input(true, text("Close")), false, true},
        {"neither", std::make_shared<ORLogicFlowMessageFilter>(input(false), text("None"), true), false, true},
        {"both", std::make_shared<ANDLogicFlowMessageFilter>(input(false), text("Roll")), true, false},
        {"one of two", std::make_shared<XORLogicFlowMessageFilter>(input(false), text("Roll")), false, false},
        {"empty list", list(false, {}), true, true},
        {"empty inverted list", list(true, {}), true, true},
        {"list", list(false, {input(false), text("Close")}), false, false},
        {"inverted list", list(true, {input(false), text("None")}), false, true},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.filter->Filter(pressed), c.passesInput) << c.name;
        EXPECT_EQ(c.filter->Filter(closeAll), c.passesText) << c.name;
    }
    LogLines log;
    FlowMessageFilterList taken;
    taken.AddFilter("Key", text("A"), 1);
    // A second filter under the same key is refused, even though its pattern and last argument
    // differ.
    EXPECT_THROW(taken.AddFilter("Key", text("B"), 2), engine::Error);
    // An unclosed bracket fails while the filter is being built, not when the first message
    // arrives.
    EXPECT_THROW(text("("), engine::Error);
}

class Spy : public FlowSpyBase {
public:
    // Turns off message reports, so "message " must not turn up in what was heard.
    bool ListenToMessages() const override { return false; }
    void OnFlowStackTopStateChanged(engine::Maybe<FlowState> top) override { heard += top ? "top " : "none "; }
    void OnFlowStateFSMStateChanged(FlowState&, FlowStateFSMStateEnum) override { heard += "."; }
    void OnFlowMessageProcessed(const IFlowMessage&, FlowState&, IFlowMessage::ProcessResult) override { heard += "message "; }
    std::string heard;
};

class Greedy : public FSBase {
    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage&) override { return IFlowMessage::ProcessResult::OK_Actioned; }
};

TEST(FlowSpyTest, FollowsTheNewestStack) {
    Greedy first, second;
    FlowService oldScene, newScene;
    FlowSpyService spies;
    Spy spy;
    spies.RegisterWithFlowService(oldScene);
    oldScene.Stack().Push(first);
    spies.AddFlowSpy(spy);
    // The message waits until the update. Greedy actions it, yet the spy stays silent.
    first.ReceiveMessage(std::make_shared<StringFlowMessage>("Roll"));
    oldScene.Update();
    EXPECT_EQ(spy.heard, "");
    spies.RegisterWithFlowService(newScene);
    spies.DeregisterFromFlowService(oldScene);  // the old scene leaves after the new one has come, which must change nothing
    oldScene.Stack().Pop();
    newScene.Stack().Push(second);
    // The new service's empty stack gives "none ". Pushing the second state gives three state
    // changes and then "top ". The pop on the old stack adds nothing.
    EXPECT_EQ(spy.heard, "none ...top ");
    spies.RemoveFlowSpy(spy);
    newScene.Stack().Pop();
    EXPECT_EQ(spy.heard, "none ...top none ");
}

}  // namespace
