/*
 * Drives a stack of flow states through pushes, swaps and pops, and checks the order of their life
 * cycles, the queue of requests, busy states, messages and recovery from errors. A request starts
 * at once if it can; what has to wait goes on in Update, which the tests call by hand, one call
 * for one frame. Helper states override single hooks to delay, count, throw or make requests from
 * inside, and Trace turns the stack's events into text. The last test lets chance combine all of
 * this and checks that the stack keeps getting ready again.
 */
#include "kit/framework/flow/flow_stack.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

#include "engine/base/enum_names.h"
#include "engine/base/life.h"
#include "engine/base/random.h"
#include "kit/framework/flow/fs_base.h"
#include "log_lines.h"

using namespace framework;

namespace {

// Writes down what happens to the states of a stack.
class Trace : public engine::Living {
public:
    explicit Trace(FlowStack& stack) {
        stack.FlowStateFSMChangedEvent.Add(this, &Trace::OnState);
        stack.FlowStackTopStateChangedEvent.Add(this, &Trace::OnTop);
    }

    // Returns what has gathered since the last call and starts afresh, so a test can also use it
    // to drop the events of its setup.
    std::string Take() { return std::exchange(m_text, {}); }

private:
    // Adds an entry such as "A:Active " for a state's step; a new top is written in brackets, as
    // "[A] " or "[none] ".
    void OnState(FlowState& state, FlowStateFSMStateEnum newState) { m_text += state.Name() + ":" + engine::EnumName(newState) + " "; }
    void OnTop(engine::Maybe<FlowState> top) { m_text += "[" + (top ? top->Name() : "none") + "] "; }

    std::string m_text;
};

class Named : public FSBase {
public:
    explicit Named(std::string name) : m_name(std::move(name)) {}
    // The traces and the checks of the top go by this name, so the states within one test need
    // different ones.
    std::string Name() const override { return m_name; }

    using FlowState::QueueTransition;

private:
    const std::string m_name;
};

class FlowStackTest : public testing::Test {
protected:
    void Tell(FlowState& state, const char* message) { state.ReceiveMessage(std::make_shared<StringFlowMessage>(message)); }

    engine::Life life;
    FlowStack stack;
    // Subscribes to the stack when it is built, so it has to be declared after it.
    Trace trace{stack};
};

TEST_F(FlowStackTest, StatesPassThroughTheirLifeCyclesInOrder) {
    auto& a = life.New<Named>("A");
    auto& b = life.New<Named>("B");
    auto& c = life.New<Named>("C");

    // Plain states complete each step as they enter it, so this whole test runs without a single
    // Update and the push is done when it returns.
    EXPECT_EQ(stack.Push(a).response, FlowStackRequestResponseEnum::AcceptedImmediate);
    EXPECT_EQ(trace.Take(), "A:Attaching A:Attached A:Active [A] ");
    stack.Push(b);
    EXPECT_EQ(trace.Take(), "A:Deactivated A:Backgrounding A:Backgrounded B:Attaching B:Attached B:Active [B] ");
    // A doesn't appear in the trace: it stays in the background while the state above it is
    // exchanged.
    stack.Swap(c);
    EXPECT_EQ(trace.Take(), "B:Deactivated B:Detaching B:Unattached C:Attaching C:Attached C:Active [C] ");
    // C is gone completely before A starts to come back, and the new top is announced last, when
    // it is already active.
    stack.Pop();
    EXPECT_EQ(trace.Take(), "C:Deactivated C:Detaching C:Unattached A:Foregrounding A:Attached A:Active [A] ");
    stack.Pop();
    EXPECT_EQ(trace.Take(), "A:Deactivated A:Detaching A:Unattached [none] ");
    EXPECT_TRUE(stack.ReadyForRequest());
}

// A state that attaches only when told to.
class Slow : public Named {
public:
    using Named::Named;
    // Also governs detaching. While it is false the state stays in either step, and with it the
    // request that brought it there.
    bool mayAttach = false;
    bool occupiesSpace = true;

protected:
    bool OccupySpace() const override { return occupiesSpace; }
    // Left empty to keep the base from completing the step on entry; the update below does it when
    // the test allows.
    void StateEntry_Attaching() override {}
    void StateUpdate_Attaching() override {
        if (mayAttach) QueueTransition(Transition::CompleteAttachment);
    }
    void StateEntry_Detaching() override {}
    void StateUpdate_Detaching() override {
        if (mayAttach) QueueTransition(Transition::CompleteDetachment);
    }
};

TEST_F(FlowStackTest, RequestsWaitTheirTurnAndTheEleventhIsRejected) {
    auto& slow = life.New<Slow>("Slow");
    stack.Push(slow);
    // Slow is still attaching, so the ten pushes wait in the queue and fill it. The pop that
    // follows is the eleventh and is refused.
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(stack.Push(life.New<Named>(std::to_string(i))).response, FlowStackRequestResponseEnum::AcceptedPending);
    }
    EXPECT_FALSE(stack.Pop().Accepted());

    stack.Update();
    EXPECT_FALSE(stack.ReadyForRequest());
    // The next update completes Slow's attachment and no more. After that each update carries out
    // one waiting push, so the names 0 to 9 come to the top one by one.
    slow.mayAttach = true;
    stack.Update();
    EXPECT_EQ(stack.Top()->Name(), "Slow");
    for (int i = 0; i < 10; ++i) {
        stack.Update();
        EXPECT_EQ(stack.Top()->Name(), std::to_string(i));
    }
}

class Counter : public Named {
public:
    using Named::Named;
    int turns = 0;

protected:
    void StateUpdate_Active() override { ++turns; }
};

TEST_F(FlowStackTest, WhoIsUncoveredBetweenTwoRequestsGetsNoTurn) {
    auto& below = life.New<Counter>("Below");
    auto& leaving = life.New<Slow>("Leaving");
    leaving.mayAttach = true;
    stack.Push(below);
    stack.Push(leaving);
    stack.Update();
    // Leaving starts to detach but needs an update to finish, so the push behind it has to wait.
    stack.Pop();
    stack.Push(life.New<Named>("Next"));
    stack.Update();
    // Below is on top for the moment between the two requests, yet its update isn't called,
    // because the next request is about to cover it. It gets its first turn once nothing is
    // waiting any more.
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(below));
    stack.Update();
    EXPECT_EQ(stack.Top()->Name(), "Next");
    EXPECT_EQ(below.turns, 0);
    stack.Pop();
    stack.Update();
    EXPECT_EQ(below.turns, 1);
}

TEST_F(FlowStackTest, NextStateArrivesWhileOneWithoutSpaceStillLeaves) {
    auto& leaving = life.New<Slow>("A");
    leaving.mayAttach = true;
    leaving.occupiesSpace = false;
    stack.Push(leaving);
    stack.Update();
    // The state has attached by now; from here on the flag holds up its detaching.
    leaving.mayAttach = false;
    trace.Take();

    stack.Swap(life.New<Named>("B"));
    // B may attach next to A, since A takes up no space, but it stops at Attached. It becomes
    // active and is announced as the top only after A is Unattached.
    EXPECT_EQ(trace.Take(), "A:Deactivated A:Detaching B:Attaching B:Attached ");
    leaving.mayAttach = true;
    stack.Update();
    EXPECT_EQ(trace.Take(), "A:Unattached B:Active [B] ");
}

TEST_F(FlowStackTest, ImpossibleRequestsAreLoggedAndChangeNothing) {
    LogLines log;
    auto& a = life.New<Named>("A");
    // Five requests are refused, each with one error: a pop of an empty stack, a push without a
    // state, a push of a state that is already there, a swap of it with itself, and a push of it
    // onto a second stack.
    EXPECT_FALSE(stack.Pop().Accepted());
    EXPECT_FALSE(stack.RequestOperation({FlowStackOperationType::Push, {}}).Accepted());
    stack.Push(a);
    EXPECT_FALSE(stack.Push(a).Accepted());
    EXPECT_FALSE(stack.Swap(a).Accepted());
    FlowStack other;
    EXPECT_FALSE(other.Push(a).Accepted());
    EXPECT_EQ(log.errors.size(), 5u);
    EXPECT_TRUE(stack.ReadyForRequest());
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(a));
}

TEST_F(FlowStackTest, BusyTopLeavesWhenItIsReady) {
    auto& a = life.New<Named>("A");
    stack.Push(a);
    // A busy top delays the push instead of having it refused: the request stays in the queue and
    // is carried out by the first update after TryUnbusy.
    a.TryBusy();
    stack.Push(life.New<Named>("B"));
    stack.Update();
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(a));
    a.TryUnbusy();
    stack.Update();
    EXPECT_EQ(stack.Top()->Name(), "B");
    EXPECT_TRUE(stack.ReadyForRequest());
}

// A state that pushes another one from within the transition that makes it busy, when it can no longer leave.
class PushesTooLate : public Named {
public:
    using Named::Named;
    engine::Maybe<FlowState> next;

protected:
    void StateExit_Active() override {
        // Emptied before the push, so leaving the active step again later doesn't push a second
        // time.
        if (next) Stack()->Push(*std::exchange(next, {}));
    }
};

TEST_F(FlowStackTest, RefusedStepIsLoggedOnceAndRepeated) {
    LogLines log;
    auto& a = life.New<PushesTooLate>("A");
    stack.Push(a);
    a.next = life.New<Named>("B");
    // Leaves the active step and so runs the hook that pushes B. A is in the middle of a
    // transition and can't be deactivated, so the request is accepted but its first step is
    // refused.
    a.TryBusy();
    // The step is tried again in these updates and refused as before, but the log must stay at one
    // error instead of growing each frame.
    for (int i = 0; i < 3; ++i) stack.Update();
    EXPECT_EQ(log.errors.size(), 1u);
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(a));
    a.TryUnbusy();
    stack.Update();
    EXPECT_EQ(stack.Top()->Name(), "B");
    EXPECT_EQ(log.errors.size(), 1u);
}

class Talker : public Named {
public:
    using Named::Named;
    std::vector<std::string> heard;

protected:
    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage& message) override {
        const std::string text = message.AsString();
        // Noted before the text is acted on, so that a message that throws still counts as heard.
        heard.push_back(text);
        if (text == "Throw") throw engine::Error("No");
        if (text == "Close") Stack()->Pop();
        return text == "Only" ? IFlowMessage::ProcessResult::OK_ActionedExclusive : IFlowMessage::ProcessResult::OK_Actioned;
    }
};

TEST_F(FlowStackTest, MessagesReachTheActiveStateInItsNextUpdate) {
    LogLines log;
    using Texts = std::vector<std::string>;
    auto& below = life.New<Talker>("A");
    auto& top = life.New<Talker>("B");
    stack.Push(below);
    stack.Push(top);
    // Meant for a state that isn't active. It isn't kept for later either: below has still heard
    // nothing at the end, after it has come back and had an update.
    Tell(below, "Covered");
    top.MessageFilterList().AddFilter("Test", std::make_shared<RegexFlowMessageFilter>("Secret", nullptr, true), 1);
    // Pairs of what is sent before one update and what is heard in it. An error doesn't stop the
    // message after it, an exclusive answer drops the rest for good, and the filter holds back
    // texts that contain "Secret". The pair with "Close" has to come last, because it removes the
    // state that the others talk to.
    const std::vector<std::pair<Texts, Texts>> cases = {
        {{"One", "Two"}, {"One", "Two"}},
        {{"Throw", "Next"}, {"Throw", "Next"}},
        {{"Only", "Next"}, {"Only"}},
        {{"TopSecret", "Open"}, {"Open"}},
        {{}, {}},
        {{"Close", "Close"}, {"Close"}},  // two taps in one frame close one screen
    };
    for (const auto& [sent, expected] : cases) {
        top.heard.clear();
        for (const std::string& text : sent) Tell(top, text.c_str());
        stack.Update();
        EXPECT_EQ(top.heard, expected);
    }
    EXPECT_EQ(log.errors.size(), 1u);
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(below));
    stack.Update();
    EXPECT_EQ(below.heard, Texts{});
}

// A state that by chance takes its time, becomes busy, throws, or asks for the next operation from inside its hooks.
class Restless : public FSBase {
public:
    // All states draw from the same generator, so a walk repeats exactly for the same seed. The
    // life is there for the states that this one creates itself.
    Restless(engine::Random& random, engine::Life& life) : m_random(random), m_life(life) {}

protected:
    using Hook = void (FSBase::*)();

    // The entry and the update of a step do the same, so a step that isn't completed on entry gets
    // another chance in each frame.
    void StateEntry_Attaching() override { Enter(&Restless::EnterAttaching); }
    void StateEntry_Backgrounding() override { Enter(&Restless::EnterBackgrounding); }
    void StateEntry_Foregrounding() override { Enter(&Restless::EnterForegrounding); }
    void StateEntry_Detaching() override { Enter(&Restless::EnterDetaching); }
    void StateUpdate_Attaching() override { Enter(&Restless::EnterAttaching); }
    void StateUpdate_Backgrounding() override { Enter(&Restless::EnterBackgrounding); }
    void StateUpdate_Foregrounding() override { Enter(&Restless::EnterForegrounding); }
    void StateUpdate_Detaching() override { Enter(&Restless::EnterDetaching); }
    void StateEntry_Active() override { Misbehave(); }
    void StateExit_Active() override { Misbehave(); }
    void StateUpdate_Active() override { Misbehave(); }
    void StateUpdate_Busy() override {
        if (Chance(4)) TryUnbusy();
        Misbehave();
    }
    void StateExit_Busy() override { Misbehave(); }
    void TransitionAction_Deactivate() override { Misbehave(); }
    void OnWillAttach() override { Misbehave(); }
    void OnWillForeground() override { Misbehave(); }

private:
    // Calls the base by its qualified name. A pointer to the base's virtual method would lead back
    // to the override above, which calls Enter again, without end.
    void EnterAttaching() { FSBase::StateEntry_Attaching(); }
    void EnterBackgrounding() { FSBase::StateEntry_Backgrounding(); }
    void EnterForegrounding() { FSBase::StateEntry_Foregrounding(); }
    void EnterDetaching() { FSBase::StateEntry_Detaching(); }

    bool Chance(int oneIn) { return m_random.Int(oneIn) == 0; }

    void Enter(void (Restless::*complete)()) {
        // The exchange stores the current step and yields the one tried before. A broken state
        // thus throws on its first call in a step and does nothing on later ones, so it never
        // completes a step itself.
        if (m_isBroken && CurrentState() != std::exchange(m_triedIn, CurrentState())) throw engine::Error("Broken");
        if (m_isBroken) return;
        // Completing comes first, so the misbehaviour may also strike when the way out of the step
        // is already queued.
        if (Chance(3)) (this->*complete)();
        Misbehave();
    }

    void Misbehave() {
        // The draws are independent, so one call can do several of these things. The throw comes
        // last, to let the busy mark and the requests made before it take effect.
        if (Chance(12)) TryBusy();
        if (Chance(20) && Stack()) Stack()->Push(m_life.New<Restless>(m_random, m_life));
        if (Chance(12) && Stack()) Stack()->Pop();
        if (Chance(12)) throw engine::Error("Restless");
    }

    engine::Random& m_random;
    engine::Life& m_life;
    // Draws from m_random, which must therefore be declared before it.
    const bool m_isBroken = Chance(4);  // a broken state throws where it should complete a step, and tries each step only once
    State m_triedIn{};
};

// Checks that every flow state comes to each step only from a step that leads there.
class OrderWatch : public engine::Living {
public:
    explicit OrderWatch(FlowStack& stack) { stack.FlowStateFSMChangedEvent.Add(this, &OrderWatch::OnState); }
    int mistakes = 0;

private:
    using S = FlowStateFSMStateEnum;

    void OnState(FlowState& state, S entered) {
        // Maps each step to those it may be entered from. Deactivated follows Active alone, so a
        // busy state has to become active again before it can leave.
        static const std::map<S, std::set<S>> k_leadTo = {
            {S::Attaching, {S::Unattached}},       {S::Attached, {S::Attaching, S::Foregrounding}},
            {S::Active, {S::Attached, S::Busy}},   {S::Busy, {S::Active}},
            {S::Deactivated, {S::Active}},         {S::Backgrounding, {S::Deactivated}},
            {S::Backgrounded, {S::Backgrounding}}, {S::Foregrounding, {S::Backgrounded}},
            {S::Detaching, {S::Deactivated}},      {S::Unattached, {S::Detaching}}};
        // A state seen for the first time counts as Unattached; for a known one try_emplace leaves
        // the entry as it is.
        S& last = m_last.try_emplace(&state, S::Unattached).first->second;
        if (!k_leadTo.at(entered).contains(last)) ++mistakes;
        last = entered;
    }

    std::map<FlowState*, S> m_last;
};

TEST(FlowStackRandomWalk, AlwaysComesBackToReady) {
    LogLines log;
    // The fixed seed makes a failure repeatable.
    engine::Random random(7);
    constexpr int k_steps = 100'000;
    int step = 0, longestWait = 0, operations = 0;
    while (step < k_steps) {
        // Each round of 1000 steps starts with an empty stack and new states. The life is declared
        // first and so outlasts the stack and the watch that refer to its states.
        engine::Life life;
        FlowStack stack;
        OrderWatch watch(stack);
        for (int i = 0, wait = 0; i < 1000; ++i, ++step) {
            auto& next = life.New<Restless>(random, life);
            // Out of six draws one pushes, one swaps, two pop and two leave the stack to itself.
            // Accepted requests are counted as 1 each.
            switch (random.Int(6)) {
                case 0: operations += stack.Push(next).Accepted(); break;
                case 1: operations += stack.Swap(next).Accepted(); break;
                case 2:
                case 3: operations += stack.Pop().Accepted(); break;
                default: break;
            }
            stack.Update();
            // Counts the updates in a row after which the stack isn't ready; one ready stack sets
            // it back to 0.
            wait = stack.ReadyForRequest() ? 0 : wait + 1;
            longestWait = std::max(longestWait, wait);
        }
        ASSERT_EQ(watch.mistakes, 0) << "after " << step << " steps";
        // Errors are expected here, since the states throw on purpose; they are dropped after each
        // round to keep the log small.
        log.errors.clear();
    }
    // More than 10,000 accepted requests show that the walk really moved. A stack stuck for good
    // early in a round would push the longest wait past 500.
    EXPECT_GT(operations, k_steps / 10);
    EXPECT_LT(longestWait, 500);
}

}  // namespace
