/*
 * Loads small widgets from template text and calls their behaviours directly, as a pointer or a
 * finished sign-in would. The results are read from the engine: whether the popup still exists,
 * which clip is playing and what is selected. The fixture's Make prepares the clips and the widget
 * together and runs one frame before a test touches them.
 */
#include "kit/presentation/widgets/widget_behaviours.h"

#include <gtest/gtest.h>

#include "engine/animation/clip_player.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/widget_events.h"
#include "services/promo_play/sign_in/zendry_auth_webview_controller.h"
#include "test_engine.h"

namespace presentation {
namespace {

class WidgetBehavioursTest : public testing::Test {
protected:
    engine::SceneObject& Make(const char* data) {
        // The clips last 9 seconds, so one that was started cannot have run out by the time a test
        // asks for it.
        engine->GetAssets().AddSource(std::make_unique<TestFiles>(
            std::map<std::string, std::string>{{"Grow.json", R"({"Type": "Clip", "Data": {"Length": 9}})"},
                                               {"Shrink.json", R"({"Type": "Clip", "Data": {"Length": 9}})"},
                                               {"Made.json", std::string(R"({"Type": "Template", "Data": )") + data + "}"}}));
        engine::SceneObject& made = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Made"));
        engine->RunFrame(0.1f);
        return made;
    }

    TestEngine engine;
};

TEST_F(WidgetBehavioursTest, ASignInPopupClosesHoweverTheSignInEnded) {
    // A Ref is kept in place of a plain reference, because it can still be asked after the popup
    // has been destroyed, and is then false.
    const engine::Ref<engine::SceneObject> popup = Make(R"({"Rect": {}, "Components": [{"Type": "ZendryAuthWebviewController"},
        {"Type": "ZendryAuthDebugPopupController", "Data": {"WebviewController": ":ZendryAuthWebviewController"}}]})");
    // Reports a sign-in that failed; the popup has to close in this case too.
    popup->Find<promo_play::ZendryAuthWebviewController>()->AuthenticationDone(false);
    engine->RunFrame(0.1f);
    EXPECT_FALSE(popup);
}

TEST_F(WidgetBehavioursTest, AButtonPlaysItsClipsOnAnotherObjectWhileItCanBeUsed) {
    // The button's own transition is "None", so it is the separate component that plays the clips,
    // and it does so on the child called Star.
    engine::SceneObject& button = Make(R"({"Rect": {}, "Components": [{"Type": "DeselectOnPointerExit"},
        {"Type": "Button", "Data": {"Transition": "None", "Transitions": {"Normal": "", "Highlighted": "Grow", "Pressed": "Shrink"}}},
        {"Type": "ButtonAnimationTransitions", "Data": {"Animator": "Star:ClipPlayer", "Button": ":Button"}}], "Children": [
        {"Name": "Star", "Components": [{"Type": "ClipPlayer", "Data": {"Clips": ["Grow", "Shrink"]}}]}]})");
    const auto& player = *button.FindChild("Star")->Find<engine::ClipPlayer>();
    auto& transitions = *button.Find<ButtonAnimationTransitions>();
    transitions.OnPointerEnter({});
    EXPECT_TRUE(player.IsPlaying("Grow"));
    // Pressing would normally start Shrink, but a button that cannot be used must not react.
    button.Find<engine::Button>()->SetInteractable(false);
    transitions.OnPointerDown({});
    EXPECT_FALSE(player.IsPlaying("Shrink"));

    // Selected first, as otherwise the check below would hold without the pointer's exit doing
    // anything.
    engine->GetWidgetEvents().Select(button);
    button.Find<DeselectOnPointerExit>()->OnPointerExit({});
    EXPECT_FALSE(engine->GetWidgetEvents().Selected());
}

}  // namespace
}  // namespace presentation
