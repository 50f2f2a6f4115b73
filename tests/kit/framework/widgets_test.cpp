/*
 * Tests flow inputs, toggles, animations, level variants and notifications, for the most part on
 * real scene objects inside a test engine. The fixture builds an object from JSON, and the test
 * then moves the engine on one fixed frame at a time, so effects that need a frame show up at a
 * known point. Presses travel from an input widget to the flow stack and reach the active state
 * when the stack is updated, so a test runs the frame first, then updates the stack, then reads
 * what the state heard. Small listeners collect events into a string or a number, which checks
 * their order and count in one comparison.
 */
#include <fmt/core.h>
#include <gmock/gmock.h>

#include "engine/animation/clip_player.h"
#include "engine/assets/assets.h"
#include "engine/base/life.h"
#include "engine/base/main_loop.h"
#include "engine/draw/graphic.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "game/framework/level_variants.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/scenes/shared_states.h"
#include "kit/framework/widgets/notifications.h"
#include "kit/framework/widgets/scene_widgets.h"
#include "kit/framework/widgets/toggles.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/animation/animation_handler.h"
#include "log_lines.h"
#include "rules/account/progress/end_of_content_state_provider.h"
#include "test_engine.h"

using namespace framework;
using testing::Each;

namespace {

// Clip lengths and delays below are chosen to fit this step: a clip of 0.1 seconds lasts five
// frames.
constexpr float k_frame = 0.02f;

// A state that writes down its messages.
class Listening : public FSBase {
public:
    explicit Listening(engine::Stage& stage, std::string view) {
        m_viewProvider = std::make_unique<FindMonoInSceneViewProvider<engine::Component>>(stage, std::move(view));
    }
    // Empties the record as it returns it, so each check sees only the messages that came since
    // the last one.
    std::string TakeHeard() { return std::exchange(m_heard, {}); }

protected:
    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage& message) override {
        // The space after each message is why the expected strings end in one.
        m_heard += message.AsString() + " ";
        return IFlowMessage::ProcessResult::OK_Actioned;
    }

private:
    std::string m_heard;
};

class WidgetsTest : public testing::Test {
protected:
    // Makes an object with these components, and with children for what they refer to, and runs its first frame.
    engine::SceneObject& Make(const std::string& components, const std::string& children = {}) {
        // The texts are pasted into the JSON arrays as they are, so several components or children
        // must be separated by commas. The new source makes the template loadable under the name
        // "Made", which is also the name of the object.
        engine->GetAssets().AddSource(std::make_unique<TestFiles>(
            std::map<std::string, std::string>{{"Made.json", R"({"Type": "Template", "Data": {"Name": "Made", "Components": [)" +
                                                                 components + R"(], "Children": [)" + children + "]}}"}}));
        engine::SceneObject& made = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Made"));
        engine->RunFrame(k_frame);
        return made;
    }

    LogLines log;
    // "Show" moves x from 0 to 5 and then ends, so the position tells how far it has played.
    // "Loop" has no tracks and serves as a clip that does not end.
    TestEngine engine{{{"Show.json", R"({"Type": "Clip", "Data": {"Length": 0.1, "Tracks": [
                           {"Field": "Position.x", "Keys": [{"Time": 0, "Value": 0}, {"Time": 0.1, "Value": 5}]}]}})"},
                       {"Loop.json", R"({"Type": "Clip", "Data": {"Length": 0.1, "Loop": true}})"}}};
    // Members are destroyed in reverse order: the stack goes before the states that life made for
    // it, and both go before the engine.
    engine::Life life;
    FlowStack stack;
};

// Covers which presses reach a state. An input with a blank name reports the name of its object,
// "Made", while the child reports its own "Dice", even though its object is inactive.
TEST_F(WidgetsTest, InputsWorkWhileTheirStateIsActive) {
    engine::SceneObject& object = Make(
        R"({"Type": "Button"}, {"Type": "FIButton", "Data": {"InputName": "  "}}, {"Type": "FIButtonEscapeShortcut"})",
        R"({"Name": "Roll", "Active": false, "Components": [{"Type": "Button"}, {"Type": "FIButton", "Data": {"InputName": "Dice"}}]})");
    auto& state = life.New<Listening>(engine->GetStage(), "Made");
    FIButton& own = *object.Find<FIButton>();
    FIButton& child = *object.FindChild("Roll")->Find<FIButton>();
    engine::Button& button = *object.Find<engine::Button>();

    stack.Push(state);
    own.ForcePress();
    child.ForcePress();
    // Escape works through the shortcut component as a press of the object's own button, hence the
    // second "Made". The engine has to run a frame to handle the key before the stack is updated.
    engine->GetInput().Send({.kind = engine::InputKind::KeyDown, .number = static_cast<int>(engine::Key::Escape)});
    engine->RunFrame(k_frame);
    stack.Update();
    EXPECT_EQ(state.TakeHeard(), "Made Dice Made ");

    own.SetLocalState(FlowInputState::Grey);
    EXPECT_FALSE(button.IsInteractable());
    // Pressed while grey, and below the child is pressed while another state covers this one. Both
    // presses must be lost, not kept for later: after Pop the state has heard nothing.
    own.ForcePress();
    stack.Push(life.New<FSBase>());
    EXPECT_FALSE(button.IsInteractable());
    own.SetLocalState(FlowInputState::Interactive);
    EXPECT_TRUE(button.IsInteractable());  // the covered button keeps its look, but takes no taps
    EXPECT_FALSE(button.IsEnabled());
    child.ForcePress();
    stack.Pop();
    stack.Update();
    EXPECT_EQ(state.TakeHeard(), "");
    EXPECT_TRUE(button.IsEnabled());
}

// Two views share one button during a change of views. The old view leaves after the new one has
// registered, so deregistering may clear the parent only if it is still the view that leaves.
TEST_F(WidgetsTest, AButtonThatTheNextViewHasTakenOverStaysThatViews) {
    engine::SceneObject& object = Make(R"({"Type": "Button"}, {"Type": "FIButton"})");
    FIButton& shared = *object.Find<FIButton>();
    auto& before = life.New<FVSceneObjectBasicPresentation>(object);
    auto& next = life.New<FVSceneObjectBasicPresentation>(object);
    before.RegisterInputs({&shared});
    next.RegisterInputs({&shared});
    before.DeregisterInputs({&shared});
    EXPECT_EQ(shared.ParentView().Get(), &next);
    next.DeregisterInputs({&shared});
    EXPECT_FALSE(shared.ParentView());
}

TEST_F(WidgetsTest, AGreyButtonIsSeenToBe) {
    engine->GetAssets().AddSource(std::make_unique<engine::FolderSource>("assets"));
    for (const char* kind : {"Kit/Button", "Kit/Tab", "Kit/Parts/TextButton"}) {
        SCOPED_TRACE(kind);
        engine::SceneObject& object = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(kind));
        // Puts a widget without looks for its states into the button.
        engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Hud/ProgressBar"), &object);
        engine->RunFrame(k_frame);
        // Templates that bring their own flow input are tested with it; the others get a plain
        // FIButton.
        FlowInput& input = object.Find<FlowInput>() ? *object.Find<FlowInput>() : object.Add<FIButton>();
        // Looks at the graphics of the whole subtree, including those of the progress bar put in
        // above, so the grey look must also reach widgets that know nothing of button states.
        const auto areGrey = [&] {
            std::vector<bool> are;
            for (const engine::Graphic* part : object.FindAllInChildren<engine::Graphic>()) are.push_back(part->IsGrey());
            return are;
        };
        const auto change = [&](FlowInputState state) {
            input.SetLocalState(state);
            engine->RunFrame(k_frame);
        };
        EXPECT_THAT(areGrey(), Each(false));
        change(FlowInputState::Grey);
        EXPECT_THAT(areGrey(), Each(true));
        // Unresponsive blocks presses without looking grey, so the look and the ability to be
        // pressed are separate things.
        change(FlowInputState::Unresponsive);
        EXPECT_THAT(areGrey(), Each(false));
        // Here the selectable is switched directly, past the flow input, and the look must follow
        // at once, without a frame. The loop ends with true, so the button is usable again for the
        // steps below.
        for (const bool canBeUsed : {false, true}) {
            object.Find<engine::Selectable>()->SetInteractable(canBeUsed);
            EXPECT_THAT(areGrey(), Each(!canBeUsed)) << "the look must follow also while the button takes no presses";
        }

        // The state changes while the object is inactive. The grey look must be there as soon as
        // the object is active again, with no frame run in between.
        object.SetActive(false);
        change(FlowInputState::Grey);
        object.SetActive(true);
        EXPECT_THAT(areGrey(), Each(true));
        change(FlowInputState::Interactive);
        EXPECT_THAT(areGrey(), Each(false));
    }
}

TEST_F(WidgetsTest, ATapAnywhereEndsTheStateThatWaitsForIt) {
    stack.Push(life.New<FSAwaitTapInput>(engine->GetInput()));
    // The key press comes first and must not end the state, which the check at the start of the
    // second round proves. Only the finger does, so the stack is empty after the loop.
    for (const engine::InputKind kind : {engine::InputKind::KeyDown, engine::InputKind::FingerDown}) {
        EXPECT_TRUE(stack.Top());
        engine->GetInput().Send({.kind = kind, .number = 5});
        engine->RunFrame(k_frame);
        stack.Update();
        stack.Update();
    }
    EXPECT_FALSE(stack.Top());
}

class Operator : public engine::Living {
public:
    engine::Task<bool> Run() {
        ++runs;
        // Waiting a frame before the outcome keeps the toggle busy for a while, so a second press
        // can arrive in between and the failure comes after the call has returned.
        co_await engine::NextFrame();
        if (fails) throw engine::Error("No connection");
        co_return true;
    }
    bool fails = true;
    int runs = 0;
};

// The first round fails and must leave the toggle off but usable; the second succeeds and turns it
// on. In both, the busy marker has to disappear and the button has to work again.
TEST_F(WidgetsTest, AsyncToggleSurvivesAFailedOperation) {
    engine::SceneObject& object =
        Make(R"({"Type": "Button"}, {"Type": "FIAsyncToggle", "Data": {"ActiveMarker": "On", "BusyMarker": "Busy"}})",
             R"({"Name": "On", "Active": false}, {"Name": "Busy", "Active": false})");
    FIAsyncToggle& toggle = *object.Find<FIAsyncToggle>();
    Operator connection;
    toggle.Init([&] { return connection.Run(); }, {});
    for (const bool fails : {true, false}) {
        connection.fails = fails;
        toggle.ForcePress();
        toggle.ForcePress();  // does nothing, because the first press is still being worked on
        EXPECT_TRUE(object.FindChild("Busy")->IsActive());
        for (int i = 0; i < 3; ++i) engine->RunFrame(k_frame);
        EXPECT_FALSE(object.FindChild("Busy")->IsActive());
        EXPECT_TRUE(object.Find<engine::Button>()->IsInteractable());
        EXPECT_EQ(toggle.IsActive(), !fails);
    }
    // Switching off has no operation, as the second argument of Init is empty, so it takes effect
    // at once. Two runs in total confirm that the repeated presses started nothing, and the one
    // failure was logged once.
    toggle.ForcePress();
    EXPECT_FALSE(toggle.IsActive());
    EXPECT_EQ(connection.runs, 2);
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(WidgetsTest, NamedAnimationsTellOfTheirStates) {
    struct Ear : engine::Living {
        void On(const std::string& previous, const std::string& next) { heard += previous + ">" + next + " "; }
        std::string heard;
    } ear;
    engine::SceneObject& object =
        Make(R"({"Type": "ClipPlayer"}, {"Type": "AnimationFSMMono", "Data": {"States": {"Show": "Show", "Idle": "Loop"}}})");
    auto& animation = *object.Find<presentation::AnimationFSMMono>();
    animation.StateChanged.Add(&ear, &Ear::On);
    // A name without a clip changes nothing and raises no event: the record checked below begins
    // with the change to "Show".
    animation.GoToState("Nonsense");
    animation.GoToState("Show");
    EXPECT_TRUE(animation.IsPlaying());
    // Seven frames outlast the five of the clip. Playing stops, but the state stays "Show" until
    // another one is chosen.
    for (int i = 0; i < 7; ++i) engine->RunFrame(k_frame);
    EXPECT_FALSE(animation.IsPlaying());
    EXPECT_EQ(animation.GetCurrentState(), "Show");
    animation.GoToState("Idle");
    EXPECT_TRUE(animation.IsPlaying());
    EXPECT_FALSE(animation.IsPlayingToEnd());
    // Puts x back to 0, so the 5 found below can only come from the skip, which applies the clip's
    // last values without running a frame.
    object.SetLocalPosition({});
    animation.SkipToStateEnd("Show");
    EXPECT_FALSE(animation.IsPlaying());
    EXPECT_FLOAT_EQ(object.LocalPosition().x, 5);
    // An empty name means no state. The two GoToState calls account for the first two entries; the
    // skip alone gives the other three, as it enters "Show", leaves it and enters it again.
    EXPECT_EQ(ear.heard, ">Show Show>Idle Idle>Show Show> >Show ");

    // Starts "Show" halfway at speed 0: half of the way from 0 to 5 is 2.5, and the frame that
    // follows does not move it on.
    const auto held = animation.TryGoToState("Show", 0, 0.5f);
    engine->RunFrame(k_frame);
    EXPECT_FLOAT_EQ(object.LocalPosition().x, 2.5f);
    EXPECT_TRUE(held);
    EXPECT_FALSE(animation.TryGoToState("Nonsense"));
}

TEST_F(WidgetsTest, OperationsOverTimeReportTheirProgress) {
    std::string heard;
    const auto note = [&](float progress) { heard += fmt::format("{:.1f} ", progress); };
    AsyncRunner runner(engine->Time());
    // One frame of delay and two of duration. Nothing is heard until the delay is over; then each
    // frame adds 0.02 / 0.04, which gives 0.0, 0.5 and 1.0.
    runner.SetDelay(k_frame).SetDuration(k_frame * 2).SetStartCallback([&] { heard += "start "; }).SetUpdateCallback(note);
    runner.SetCompleteCallback([&] { heard += "end"; });
    const engine::Task<> run = runner.RunAsync();
    EXPECT_EQ(heard, "");
    for (int i = 0; i < 4; ++i) engine->RunFrame(k_frame);
    EXPECT_EQ(std::exchange(heard, {}), "start 0.0 0.5 1.0 end");
    EXPECT_TRUE(run.IsCompleted());

    engine::SceneObject& object = Make(R"({"Type": "ClipPlayer", "Data": {"Clips": ["Show"]}})");
    presentation::AnimationHandler handler(*object.Find<engine::ClipPlayer>());
    // A ratio of 2 stretches the clip from 0.1 to 0.2 seconds, or ten frames. It must still be
    // playing after 8 frames, when it would have ended at its normal length, and be done after 14.
    handler.SetAnimationState("Show").SetDurationRatio(2).SetCompleteCallback([&] { heard += "end"; });
    const engine::Task<> play = handler.PlayAsync();
    for (int i = 0; i < 8; ++i) engine->RunFrame(k_frame);
    EXPECT_EQ(heard, "");
    for (int i = 0; i < 6; ++i) engine->RunFrame(k_frame);
    EXPECT_EQ(heard, "end");
}

class EndOfContent : public account::IEndOfContentStateProvider {
public:
    bool IsInEndOfContent() const override { return isIn; }
    bool IsPlayerParticipatingInEndOfContent() const override { return false; }
    bool IsAtStartOfEndOfContent() const override { return false; }
    bool isIn = false;
};

// Gives the field an owner that a template can create. Describe ties the field to the "Field"
// entry of the JSON, and the registration below makes the type known by name.
class Variants : public engine::Component {
public:
    MatchGameLevelVariantField<MatchGameLevelVariantEnablerMono> field;
    void Describe(engine::Fields& f) override { f("Field", field); }
};
const engine::Registered<Variants> s_variants;

TEST_F(WidgetsTest, LastFittingVariantIsActive) {
    engine::SceneObject& object =
        Make(R"({"Type": "Variants", "Data": {"Field": {"Variants": ["Easy", "Hard", "End"]}}})",
             R"({"Name": "Easy", "Components": [{"Type": "MatchGameLevelVariantEnablerMono", "Data": {"SupportedDifficulties": 3}}]},
                {"Name": "Hard", "Components": [{"Type": "MatchGameLevelVariantEnablerMono", "Data": {"SupportedDifficulties": 14, "DestroyOnRejection": true}}]},
                {"Name": "End", "Components": [{"Type": "MatchLevelButtonMono", "Data": {"SupportedDifficulties": 15, "IsEndOfContentVariant": true,
                    "InventoryStreamDestinationMono": ""}}]})");
    auto& field = object.Find<Variants>()->field;
    EndOfContent endOfContent;
    // Runs a frame after the choice, so that a rejected variant that is to be destroyed is gone
    // before the children are looked up.
    const auto select = [&](match_scene::LevelDifficultyEnum difficulty) {
        const auto active = field.SelectActiveVariant({difficulty}, endOfContent);
        engine->RunFrame(k_frame);
        return active ? active->Object().Name() : "none";
    };
    // Both "Easy" and "Hard" accept Regular, and the later one in the list is returned while
    // "Easy" stays active too. "End" comes last but is out, because the player is not in the end
    // of content.
    EXPECT_EQ(select(match_scene::LevelDifficultyEnum::Regular), "Hard");
    EXPECT_TRUE(object.FindChild("Easy")->IsActive());
    EXPECT_FALSE(object.FindChild("End")->IsActive());
    EXPECT_EQ(select(match_scene::LevelDifficultyEnum::Relief), "Easy");
    // "Hard" asks to be destroyed when rejected, so this choice is final for the object and has to
    // be tested last.
    EXPECT_FALSE(object.FindChild("Hard"));
}

TEST(NotificationTest, CountsTheProvidersThatHaveSomething) {
    struct Provider : INotificationProvider {
        explicit Provider(bool has) : has(has) {}
        bool ShouldNotify() const override { return has; }
        bool has;
    } first(true), second(false), third(true);
    struct Ear : engine::Living {
        void On(int count) { heard = count; }
        int heard = -1;
    } ear;
    NotificationEvaluator evaluator({&first, &second, &third});
    evaluator.NotificationsCountChanged.Add(&ear, &Ear::On);
    // The evaluator starts with two providers that have something. Changing the flag is not enough
    // to be heard: the provider has to raise its event, and then the count of 3 is passed on.
    second.has = true;
    second.NotificationRuleChanged.Raise();
    EXPECT_EQ(ear.heard, 3);
    // After the removal the count is back to 2, but no event tells of it, not even when the
    // removed provider raises its own. The listener therefore still holds 3.
    evaluator.RemoveProvider(second);
    second.NotificationRuleChanged.Raise();
    EXPECT_EQ(evaluator.GetPendingNotificationsCount(), 2);
    EXPECT_EQ(ear.heard, 3);
}

}  // namespace
