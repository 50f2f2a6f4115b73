/*
 * Drives flow states and their views through a real stack and checks that the two move together,
 * also when a view is missing, late, broken or destroyed. The small views and states at the top
 * each bend one step, such as never finishing the presentation or throwing in it. Later tests
 * build on the same fixture for feature junctions, states with services and screens. Pushing or
 * popping moves things on at once where nothing has to wait, and Update carries on with what was
 * left.
 */
#include <gmock/gmock.h>

#include "engine/base/life.h"
#include "kit/framework/features/flow_feature.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/framework/scenes/serviced_views.h"
#include "kit/framework/signals/signal_service.h"
#include "log_lines.h"

using namespace framework;

namespace {

class CountingView : public FlowViewBasicPresentation {
public:
    // Counts calls, so that tests can tell a view was really brought up and not just put into a
    // state.
    void OnWillForeground() override { ++foregrounded; }
    int foregrounded = 0;
};

// A view that never completes its presentation by itself.
class EndlessView : public FlowViewBasicPresentation {
protected:
    // Leaves out the base's step, so the view stays in Presenting until something else completes
    // it.
    void StateEntry_Presenting() override {}
};

class BrokenView : public FlowViewBasicPresentation {
protected:
    void StateEntry_Presenting() override { throw engine::Error("No picture"); }
};

class WithView : public FSBase {
public:
    // Sets the view directly, so this state needs no provider.
    explicit WithView(FlowView& view) { m_view = view; }
};

class WithProvider : public FSBase {
public:
    explicit WithProvider(std::unique_ptr<IFlowViewProvider> provider) { m_viewProvider = std::move(provider); }
    bool mayComplete = true;

protected:
    // Lets a test hold the state in Initializing for as long as it likes.
    bool CanCompleteInitialization() const override { return mayComplete; }
};

class NoViewProvider : public BaseFlowViewProvider {
protected:
    // Answers the request at once with "not found", which is a different outcome from a view that
    // fails.
    void StartRequest() override { m_status->SetNotFoundError("Nothing there"); }
};

class FSBaseTest : public testing::Test {
protected:
    // Declared before the stack, so the stack is destroyed first and its states outlive it.
    engine::Life life;
    FlowStack stack;
};

TEST_F(FSBaseTest, ViewMovesAlongWithItsState) {
    auto& view = life.New<CountingView>();
    auto& state = life.New<WithView>(view);
    stack.Push(state);
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Interactive);
    EXPECT_EQ(view.InputState(), FlowInputState::Interactive);
    EXPECT_EQ(view.ParentFlowState(), engine::Maybe<FlowState>(state));
    stack.Push(life.New<FSBase>());
    // Covering the state with another one sends its view to the background and stops its input.
    // Popping the cover brings both back.
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Backgrounded);
    EXPECT_EQ(view.InputState(), FlowInputState::Unresponsive);
    stack.Pop();
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Interactive);
    stack.Pop();
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Dismissed);

    stack.Push(life.New<WithView>(view));  // a view that is used again isn't initialised again
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Interactive);
    // The view becomes Interactive three times in this test, but the hook is called for two of
    // them.
    EXPECT_EQ(view.foregrounded, 2);
}

TEST_F(FSBaseTest, ProviderMayHaveNoViewOrComeLater) {
    auto& withoutView = life.New<WithProvider>(std::make_unique<NoViewProvider>());
    stack.Push(withoutView);
    stack.Update();
    // Having no view isn't a failure: the state stays on the stack and simply has none.
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(withoutView));
    EXPECT_FALSE(withoutView.View());

    auto& waiting = life.New<WithProvider>(std::make_unique<NewFlowViewProvider<CountingView>>());
    waiting.mayComplete = false;
    stack.Push(waiting);
    stack.Update();
    // An update alone doesn't move it on. The state asks CanCompleteInitialization again on the
    // next update, and then goes through to Active with its view.
    EXPECT_EQ(waiting.CurrentState(), FlowStateFSMStateEnum::Initializing);
    waiting.mayComplete = true;
    stack.Update();
    EXPECT_EQ(waiting.CurrentState(), FlowStateFSMStateEnum::Active);
    EXPECT_EQ(waiting.View()->CurrentState(), FlowViewFSMStateEnum::Interactive);
}

TEST_F(FSBaseTest, FlowGoesOnWithoutAViewThatFailsOrGoes) {
    LogLines log;
    stack.Push(life.New<WithView>(life.New<BrokenView>()));
    // The exception in the presentation is logged once, and the view is still taken on to
    // Interactive, so the state isn't held up by it.
    EXPECT_EQ(stack.Top()->View()->CurrentState(), FlowViewFSMStateEnum::Interactive);
    EXPECT_EQ(log.errors.size(), 1u);

    auto view = std::make_unique<EndlessView>();
    auto& state = life.New<WithView>(*view);
    stack.Push(state);
    stack.Update();
    // The state waits in Attaching for a presentation that never ends.
    EXPECT_EQ(state.CurrentState(), FlowStateFSMStateEnum::Attaching);
    // Destroys the view while its state is waiting for it. The state must notice this, stay on the
    // stack and log no further error.
    view.reset();
    stack.Update();
    EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(state));
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(FSBaseTest, LeavesWhenItFailsBeforeItsViewIsSeen) {
    struct Broken : WithView {
        using WithView::WithView;
        // Throws without calling the base, so the view has not begun to come up when the state
        // fails.
        void StateEntry_Attaching() override { throw engine::Error("Nothing to show"); }
    };
    struct BrokenEarlier : WithView {
        using WithView::WithView;
        // Fails a step earlier, as soon as the view is handed over.
        void OnViewProvided() override { throw engine::Error("Nothing to show it with"); }
    };
    LogLines log;
    auto& below = life.New<WithView>(life.New<CountingView>());
    stack.Push(below);
    // Pushed and popped once, so this view has been dismissed before the third case below uses it
    // again. A used view takes a different way in, as it isn't initialised a second time.
    auto& usedBefore = life.New<CountingView>();
    stack.Push(life.New<WithView>(usedBefore));
    stack.Pop();
    for (FlowState* broken :
         std::initializer_list<FlowState*>{&life.New<Broken>(life.New<CountingView>()), &life.New<BrokenEarlier>(life.New<CountingView>()),
                                           &life.New<BrokenEarlier>(usedBefore)}) {
        stack.Push(*broken);
        stack.Update();
        // Nobody could see or close a state whose view never came up, so it is taken off, and the
        // state below gets its view back as Interactive.
        EXPECT_EQ(stack.Top(), engine::Maybe<FlowState>(below));
        EXPECT_EQ(below.View()->CurrentState(), FlowViewFSMStateEnum::Interactive);
    }
}

TEST_F(FSBaseTest, CanBeUsedThoughItFailsWhileItsViewComesUp) {
    struct SlowView : EndlessView {
        // Lets the test finish the presentation at a moment of its choosing.
        void EndPresentation() { QueueTransition(Transition::CompletePresentation); }
    };
    struct Broken : WithView {
        using WithView::WithView;
        void StateEntry_Attaching() override {
            // The base runs first this time, so the view is already coming up when the exception
            // is thrown. That is the difference from the test before, and here the state stays.
            WithView::StateEntry_Attaching();
            throw engine::Error("Nothing to show");
        }
    };
    LogLines log;
    auto& view = life.New<SlowView>();
    stack.Push(life.New<Broken>(view));
    stack.Update();
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Presenting);
    // The view still completes its way to Interactive after its state has failed, and the failure
    // is logged just once.
    view.EndPresentation();
    stack.Update();
    EXPECT_EQ(view.CurrentState(), FlowViewFSMStateEnum::Interactive);
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST(FlowViewTest, IsFreeOnlyAfterItHasCalledBack) {
    struct Caller : engine::Living {
        // Asks for the next transition from within the callback of the last one. The view still
        // counts as busy there, so the answer must be an error.
        void OnPresented(const FlowView::RequestStatus&) { answer = view.TryBeginInteraction().status; }
        CountingView view;
        FlowViewTransitionRequestStatusEnum answer{};
    } caller;
    // A view that hasn't been initialised can't be dismissed.
    EXPECT_EQ(caller.view.TryDismiss().status, FlowViewTransitionRequestStatusEnum::Error_InvalidTransition);
    caller.view.TryInitialize();
    caller.view.TryPresent({&caller, &Caller::OnPresented});
    EXPECT_EQ(caller.answer, FlowViewTransitionRequestStatusEnum::Error_TransitionInProgress);
    // The same request that was refused inside the callback succeeds once TryPresent has returned.
    EXPECT_EQ(caller.view.TryBeginInteraction().status, FlowViewTransitionRequestStatusEnum::OK_Complete);
    // An interactive view can't go to the background directly. The message names the transition,
    // the state it was asked in and the status.
    EXPECT_EQ(caller.view.TryBackground().errorMessage, "Transition Background from state Interactive failed (Error_InvalidTransition)\n");
}

// A state that writes its name down when it becomes active.
class Step : public FSBase {
public:
    Step(std::string name, std::string& seen) : m_name(std::move(name)), m_seen(seen) {}
    std::string Name() const override { return m_name; }

protected:
    void StateEntry_Active() override { m_seen += m_name + " "; }
    // Leaves on its first update as the active state, so a queue of steps runs through by itself.
    void StateUpdate_Active() override { Stack()->Pop(); }

private:
    const std::string m_name;
    std::string& m_seen;
};

class Feature : public FlowStateFeatureBase {
public:
    Feature(int priority, engine::Maybe<FlowState> state) : m_priority(priority), m_state(state) {}
    int Priority() const override { return m_priority; }
    FlowStackOperationType OperationType() const override { return FlowStackOperationType::Push; }
    // Hands out the state it was given, which may be none, as a feature that is broken would.
    engine::Maybe<FlowState> GetOrCreateFeatureFlowState() override { return m_state; }

private:
    const int m_priority;
    const engine::Maybe<FlowState> m_state;
};

class Features : public FlowFeatureServiceBase {
public:
    // Leaving has priority 0, below all the features added in the test, so the junction pops
    // itself last.
    Features() { m_exitFeature = std::make_shared<PopFlowFeature>(0); }
    // Empties the queue, which also drops whatever Add has put in.
    void RebuildFeatures() override { m_featureQueue.Clear(); }
    void Add(int priority, engine::Maybe<FlowState> state) { m_featureQueue.Add(std::make_shared<Feature>(priority, state)); }
};

TEST_F(FSBaseTest, JunctionRunsTheFeaturesByPriorityAndLeaves) {
    LogLines log;
    std::string seen;
    Features features;
    features.Add(5, life.New<Step>("five", seen));
    features.Add(10, life.New<Step>("ten", seen));
    features.Add(7, {});  // a broken feature without a state
    features.Add(1, life.New<Step>("one", seen));
    // The junction is pushed before any update, otherwise this step would pop itself first. It
    // becomes active once now and again when the junction has left, hence "below " at both ends.
    stack.Push(life.New<Step>("below", seen));
    stack.Push(life.New<FSFeatureJunction>(features));
    for (int i = 0; i < 9; ++i) stack.Update();
    // Higher priorities run first: 10, then 5, then 1. The feature of priority 7 has no state and
    // is passed over without stopping the rest.
    EXPECT_EQ(seen, "below ten five one below ");
    // A feature's name keeps its namespace, unlike the state's name in the last test.
    EXPECT_EQ(PopFlowFeature(0).Name(), "framework::PopFlowFeature");
    EXPECT_EQ(log.errors.size(), 2u);  // the refused push, and the junction that was stuck for a moment
}

struct TestServices : SceneServices {
    // Stays empty in these tests, so the states here have to work without it.
    engine::Maybe<TransitionService> transitionService;
};

class SeenState : public FSCommonServicedBase<TestServices> {
public:
    SeenState(TestServices& services, FlowView& view) : FSCommonServicedBase(services) {
        m_view = view;
        // Set in the constructor, long before the state is pushed. The context has to last until
        // the signal is sent on leaving.
        AnalyticsBuilder().SetContext("early");
    }

protected:
    bool SendAnalytics() const override { return true; }
    // Adds the outcome once the state is active, to be sent together with the earlier context.
    void StateEntry_Active() override { AnalyticsBuilder().SetOutcome("play"); }
};

class ServicedTestView : public FVServicedBase<TestServices> {
public:
    std::string trace;

protected:
    // Writes down whether the services are really set at the time of the call, not just that the
    // call came.
    void OnServicesAvailable() override { trace += m_services ? "services " : "none "; }
    void StateEntry_Initializing() override {
        trace += "initialising ";
        // The base still has to do the initialising, as this override merely adds to the trace.
        FlowViewBasicPresentation::StateEntry_Initializing();
    }
};

TEST_F(FSBaseTest, ServicedStateTellsOnceHowItWasLeft) {
    struct Ear : engine::Living {
        void On(const analytics::PopupShownSignal& signal) { heard += signal.name + "/" + signal.context + "/" + signal.outcome + " "; }
        std::string heard;
    } ear;
    SignalService signals;
    signals.Subscribe<analytics::PopupShownSignal>(&ear, &Ear::On);
    TestServices services;
    services.signalProvider = signals;
    auto& view = life.New<ServicedTestView>();
    stack.Push(life.New<SeenState>(services, view));
    // The services arrive before the view initialises, so initialising code can use them.
    EXPECT_EQ(view.trace, "services initialising ");
    // Nothing is sent while the state is showing. The signal goes out when it is popped, with
    // name, context and outcome in one.
    EXPECT_EQ(ear.heard, "");
    stack.Pop();
    EXPECT_EQ(ear.heard, "SeenState/early/play ");
}

// Puts together a closable state, a provider that makes the view, and the view's type.
class ScreenWithCounter : public Screen<Closable<FSServicedBase<TestServices>>, NewFlowViewProvider<CountingView>, CountingView> {
public:
    using Screen::Screen;
};

TEST_F(FSBaseTest, ScreenReachesItsOwnViewAndIsClosed) {
    TestServices services;
    auto& screen = life.New<ScreenWithCounter>(services);
    // The view is made on pushing, so a screen that was only created has none.
    EXPECT_FALSE(screen.View());
    stack.Push(screen);
    // View() gives the screen's own view type, so its members can be reached without a cast.
    EXPECT_EQ(screen.View()->foregrounded, 1);

    // The text "Close" is what makes the screen leave. It is handled on the next update, after
    // which the stack is empty.
    screen.ReceiveMessage(std::make_shared<StringFlowMessage>("Close"));
    stack.Update();
    EXPECT_FALSE(stack.Top());
}

template <class Services>
class GenericState : public FSBase {};

// The name is the bare class name, so instances of a template with different arguments share it.
TEST_F(FSBaseTest, AStatesNameHasNoTemplateArguments) { EXPECT_EQ(life.New<GenericState<TestServices>>().Name(), "GenericState"); }

}  // namespace
