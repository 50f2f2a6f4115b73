// The ways in which a view with a say in the HUD can leave, and what becomes of one whose hooks fail.
#include <gtest/gtest.h>

#include "engine/scene/template.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/framework/scenes/shared_ui_views.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "log_lines.h"
#include "test_engine.h"

namespace framework {
namespace {

// A HUD that moves for as long as the test says.
struct DismissalHud : presentation::ISharedUIService, presentation::IAnimator {
    void AddContestants(const presentation::ArbitrationPreferencesList&) override {}
    void RemoveContestants(const presentation::ArbitrationPreferencesList&) override {}
    // Counts the call and returns empty bids, so views shows how many views have their say but not
    // which. A view that withdraws twice would bring the count below what is expected.
    Bids AddBids(const presentation::ArbitrationPreferencesList&) override {
        ++views;
        return {};
    }
    void RemoveBids(const Bids&) override { --views; }
    // The HUD is its own animator, so setting isMoving decides how long a view that waits for the
    // HUD has to wait.
    const presentation::IAnimator& View() const override { return *this; }
    bool IsPlaying() const override { return isMoving; }

    int views = 0;  // the number of views that bid for the HUD
    bool isMoving = false;
};

class FMLeaving : public FMAnimated {
public:
    using View = FVAnimatedArbitratedUI<FMLeaving, SceneServices>;
    presentation::ArbitrationPreferencesList ArbitrationPreferences() const { return {}; }

protected:
    // Defined further down, because the view it creates derives from View above and needs this
    // class to be complete first.
    std::unique_ptr<FlowView> CreateFlowView() override;
};
// The popup's template names FMLeaving as a component, and the registration lets that name be
// turned into an object.
const engine::Registered<FMLeaving> s_leaving;

// Names the hook of a view or state that throws, before or after it has done its work.
struct FailingHook {
    // Has the form "View::StateEntry_Presenting". The empty default matches no hook. The one
    // instance below is shared by all tests here, so a test that sets it has to reset it.
    const char* name = "";
    bool isAfter = false;

    template <class Work>
    void Run(const char* hook, Work work) const {
        // A failure before the work leaves the base hook undone, one after it leaves the work done
        // but the caller without a normal return. The hook fails at each call until the name is
        // reset.
        const bool fails = std::string_view(hook) == name;
        if (fails && !isAfter) throw engine::Error(name);
        work();
        if (fails) throw engine::Error(name);
    }
} s_failingHook;

// The text of Base becomes part of the hook's name, so the aliases View and State in the classes
// below have to keep their names to match the test's parameters. Base::hook() is a qualified call
// and runs the base version instead of coming back to this override.
#define FAILING_HOOK(Base, hook)                                       \
    void hook() override {                                             \
        s_failingHook.Run(#Base "::" #hook, [this] { Base::hook(); }); \
    }

struct FVLeaving : FMLeaving::View {
    using View = FMLeaving::View;
    using View::View;
    // A hook added to this list or to that of FSLeaving is only made to fail once its name also
    // stands in the parameters at the end.
    FAILING_HOOK(View, OnServicesAvailable)
    FAILING_HOOK(View, OnWillForeground)
    FAILING_HOOK(View, StateEntry_Initializing)
    FAILING_HOOK(View, StateEntry_Presenting)
    FAILING_HOOK(View, StateUpdate_Presenting)
    FAILING_HOOK(View, StateExit_Presenting)
    FAILING_HOOK(View, StateEntry_Interactive)
    FAILING_HOOK(View, StateExit_Interactive)
    FAILING_HOOK(View, StateEntry_Backgrounding)
    FAILING_HOOK(View, StateEntry_Foregrounding)
    FAILING_HOOK(View, StateEntry_Dismissing)
    FAILING_HOOK(View, StateUpdate_Dismissing)
    FAILING_HOOK(View, StateExit_Dismissing)
};

std::unique_ptr<FlowView> FMLeaving::CreateFlowView() { return std::make_unique<FVLeaving>(*this); }

struct FSLeaving : FSServicedBase<SceneServices> {
    using State = FSServicedBase<SceneServices>;
    explicit FSLeaving(SceneServices& services) : State(services) {
        // Looks for the view in the stage instead of making one. The states that a test opens one
        // after another thus share the scene's single popup, with whatever an earlier one left in
        // it.
        m_viewProvider = std::make_unique<FindMonoInSceneViewProvider<FMLeaving>>(*services.stage);
    }
    FAILING_HOOK(State, OnWillAttach)
    FAILING_HOOK(State, StateEntry_Initializing)
    FAILING_HOOK(State, OnViewProvided)
    FAILING_HOOK(State, StateEntry_Attaching)
    FAILING_HOOK(State, StateUpdate_Attaching)
    FAILING_HOOK(State, StateFirstEntry_Active)
    FAILING_HOOK(State, StateEntry_Active)
    FAILING_HOOK(State, TransitionAction_Deactivate)
    FAILING_HOOK(State, StateEntry_Backgrounding)
    FAILING_HOOK(State, StateEntry_Foregrounding)
    FAILING_HOOK(State, StateEntry_Detaching)
    FAILING_HOOK(State, StateUpdate_Detaching)
};

// A popup that hides within half a second.
struct PopupScene {
    void Open() { stack.Push(life.New<FSLeaving>(services)); }
    // Runs until the flow has completed all requests.
    void Settle() {
        while (!stack.ReadyForRequest()) RunFrame();
    }
    // A frame lasts a hundredth of a second, so the clip of 0.5 seconds takes about 50 frames.
    void RunFrame() {
        stack.Update();
        engine->RunFrame(0.01f);
    }

    // The files exist in memory only. Show and Hide play the same clip, and the popup starts out
    // inactive, so it is seen only once a flow state brings it up.
    TestEngine engine{{{"Move.json", R"({"Type": "Clip", "Data": {"Length": 0.5}})"},
                       {"Popup.json", R"({"Type": "Template", "Data": {"Active": false, "Components": [{"Type": "ClipPlayer"},
                           {"Type": "AnimationFSMMono", "Data": {"States": {"Show": "Move", "Hide": "Move"}}},
                           {"Type": "FMLeaving", "Data": {"AnimationFSMMono": ":AnimationFSMMono"}}],
                           "Children": [{"Name": "Close", "Components": [{"Type": "FIButton"}]}]}})"}}};
    engine::SceneObject& popup = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Popup"));
    DismissalHud hud;
    engine::Life life;
    // Refers to life, the engine's stage and the HUD, which therefore have to be declared before
    // it. Members are destroyed in reverse order, so the stack goes before the life that its
    // states were made with.
    SceneServices services{.life = life, .stage = engine->GetStage(), .sharedUI = hud};
    FlowStack stack;
};

TEST(Dismissal, TheFlowWaitsForWhatTheModeSays) {
    using View = FMLeaving::View;
    // Each case changes the view of an open popup, pops it and counts the frames until the stack
    // takes requests again. The HUD moves for 100 frames and the popup for about 50, so the count
    // tells which of them the flow has waited for.
    struct Case {
        const char* name;
        void (*choose)(View&);
        int tenthsUntilFlowGoesOn;  // in tenths of a second: the view takes 5 to hide, the HUD 10
        bool isShownThen;
    };
    const Case cases[] = {
        {"Blocking", [](View&) {}, 10, false},
        {"Without the HUD", [](View& view) { view.SetIgnoreSharedUIDismissal(true); }, 5, false},
        {"Fire and forget", [](View& view) { view.SetDismissMode(FlowViewDismissMode::FireAndForget); }, 0, true},
        {"Hidden already", [](View& view) { view.HideImmediately(), view.SetSkipDismissCeremony(true); }, 0, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        PopupScene scene;
        scene.Open();
        scene.Settle();
        ASSERT_TRUE(scene.popup.IsActive() && scene.hud.views == 1);

        one.choose(dynamic_cast<View&>(*scene.stack.Top()->View()));
        // The HUD has to move before the pop, or a view that looks at once would find nothing to
        // wait for.
        scene.hud.isMoving = true;
        scene.stack.Pop();
        int frames = 0;
        // The HUD stops at the hundredth frame. The limit of 200 ends the loop when the flow never
        // goes on, and the count below then doesn't match.
        for (; !scene.stack.ReadyForRequest() && frames < 200; scene.RunFrame()) scene.hud.isMoving = ++frames < 100;
        // The division drops up to nine frames, so 50 to 59 count as 5 and a few frames spent on
        // steps between states don't matter.
        EXPECT_EQ(frames / 10, one.tenthsUntilFlowGoesOn);
        EXPECT_EQ(scene.popup.IsActive(), one.isShownThen);
        // The say in the HUD ends with the flow's wait, even for the view that is still on screen
        // after fire and forget.
        EXPECT_EQ(scene.hud.views, 0);
        scene.hud.isMoving = false;
        // Sixty frames outlast the clip, so a view that the flow didn't wait for has to hide by
        // itself in that time.
        for (int frame = 0; frame < 60; ++frame) scene.RunFrame();
        EXPECT_FALSE(scene.popup.IsActive());
    }
}

TEST(Dismissal, APopupThatFollowsWithTheSameViewHasItsSay) {
    PopupScene scene;
    scene.Open();
    scene.Settle();
    EXPECT_EQ(scene.hud.views, 1);
    // Both states use the same popup, so the bid of the one that leaves and the bid of the one
    // that comes meet in one view. A count of 0 would mean that the old state's leaving had also
    // withdrawn the new bid, 2 that the old bid was still there.
    scene.stack.Swap(scene.life.New<FSLeaving>(scene.services));
    scene.Settle();
    EXPECT_EQ(scene.hud.views, 1);
    scene.stack.Pop();
    scene.Settle();
    EXPECT_EQ(scene.hud.views, 0);
}

TEST(Dismissal, AStateThatFailsAndLeavesBeforeItsViewHasComeUpTakesItAlong) {
    const LogLines log;
    PopupScene scene;
    // The base has done its work on entry before the error comes, so the view may already be on
    // its way up when the state leaves.
    s_failingHook = {"State::StateEntry_Attaching", true};
    scene.Open();
    // Asked for before any frame has run, hence before the view could have finished showing.
    scene.stack.Pop();
    // A fixed number of frames, because Settle would loop forever if the failure kept the stack
    // from getting ready.
    for (int frame = 0; frame < 200; ++frame) scene.RunFrame();
    s_failingHook = {};
    EXPECT_FALSE(scene.stack.Top());
    EXPECT_FALSE(scene.popup.IsActive());
    EXPECT_EQ(scene.hud.views, 0);
    EXPECT_FALSE(log.errors.empty());
}

class FailingHooks : public testing::TestWithParam<const char*> {};

TEST_P(FailingHooks, LeaveNobodyBeforeWhatHeCannotSeeOrUse) {
    // For each hook a popup is opened, covered, uncovered and closed, twice over, while that hook
    // fails. Whether the popup survives is left open. What counts is that the flow goes on and
    // that the view on top, popup or board, can be seen and used.
    for (const bool isAfter : {false, true}) {
        SCOPED_TRACE(isAfter ? "after its work" : "before its work");
        const LogLines log;
        PopupScene scene;
        // The board is a plain state with a view of its own. It stays at the bottom, so there is
        // something to come back to when the popup goes.
        struct FSBoard : FSBase {
            explicit FSBoard() { m_viewProvider = std::make_unique<NewFlowViewProvider<FlowViewBasicPresentation>>(); }
        };
        FlowState& board = scene.life.New<FSBoard>();
        const auto settle = [&] {
            for (int frame = 0; frame < 200; ++frame) scene.RunFrame();
            // ASSERT leaves just this lambda, so after a failure here the test itself still goes
            // on.
            ASSERT_TRUE(scene.stack.ReadyForRequest());
        };
        // Expects that only the view on top is seen, bids for the HUD and takes taps.
        const auto expectToGoOn = [&](const char* when) {
            SCOPED_TRACE(when);
            settle();
            // The failing popup may have been thrown out or may have stayed, and the other checks
            // depend on which it was.
            const bool isPopup = dynamic_cast<FSLeaving*>(scene.stack.Top().Get());
            EXPECT_TRUE(isPopup || scene.stack.Top() == engine::Maybe(board));
            EXPECT_EQ(scene.stack.Top()->View()->CurrentState(), FlowView::State::Interactive);
            EXPECT_EQ(scene.popup.IsActive(), isPopup);
            if (!isPopup) return;
            // Being active isn't enough: a popup whose Show never started, or whose button takes
            // no taps, would leave the player stuck in front of it.
            EXPECT_EQ(scene.popup.Find<presentation::AnimationFSMMono>()->GetCurrentState(), "Show");
            EXPECT_EQ(scene.popup.FindInChildren<FIButton>()->EffectiveState(), FlowInputState::Interactive);
        };
        scene.stack.Push(board);
        settle();

        s_failingHook = {GetParam(), isAfter};
        // The second round uses the same popup object and so fails if the first one left something
        // behind in it.
        for (const char* time : {"first", "second"}) {
            SCOPED_TRACE(time);
            scene.Open();
            expectToGoOn("opened");
            // A plain state on top sends the popup to the background and its pop brings it back,
            // which reaches the hooks for both.
            scene.stack.Push(scene.life.New<FSBase>());
            settle();
            scene.stack.Pop();
            expectToGoOn("uncovered");
            // If the failure has already removed the popup, the board is on top, and another pop
            // would take that away.
            if (scene.stack.Top() != engine::Maybe(board)) scene.stack.Pop();
            expectToGoOn("closed");
            EXPECT_EQ(scene.stack.Top(), engine::Maybe(board));
            EXPECT_EQ(scene.hud.views, 0);
        }
        s_failingHook = {};
        // Shows that the hook was reached and did fail. A misspelled name among the parameters
        // would be noticed here.
        EXPECT_FALSE(log.errors.empty());
        scene.Open();
        expectToGoOn("opened without a failure");
        EXPECT_TRUE(scene.popup.IsActive());
    }
}

// The names have to equal what FAILING_HOOK puts together, "View::" or "State::" and the method.
INSTANTIATE_TEST_SUITE_P(, FailingHooks,
                         testing::Values("View::OnServicesAvailable", "View::OnWillForeground", "View::StateEntry_Initializing",
                                         "View::StateEntry_Presenting", "View::StateUpdate_Presenting", "View::StateExit_Presenting",
                                         "View::StateEntry_Interactive", "View::StateExit_Interactive", "View::StateEntry_Backgrounding",
                                         "View::StateEntry_Foregrounding", "View::StateEntry_Dismissing", "View::StateUpdate_Dismissing",
                                         "View::StateExit_Dismissing", "State::OnWillAttach", "State::StateEntry_Initializing",
                                         "State::OnViewProvided", "State::StateEntry_Attaching", "State::StateUpdate_Attaching",
                                         "State::StateFirstEntry_Active", "State::StateEntry_Active", "State::TransitionAction_Deactivate",
                                         "State::StateEntry_Backgrounding", "State::StateEntry_Foregrounding",
                                         "State::StateEntry_Detaching", "State::StateUpdate_Detaching"));

}  // namespace
}  // namespace framework
