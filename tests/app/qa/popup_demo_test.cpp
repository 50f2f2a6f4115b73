#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/draw/drawing.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/roots/scene_mono.h"
#include "log_lines.h"
#include "temp_folder.h"

using engine::InputKind;

namespace {

// Plays the scene "PopupDemo" as a player would: a screen, a popup, and another one above it.
class PopupDemoTest : public testing::Test {
protected:
    PopupDemoTest() {
        engine.GetStage().LoadScene("PopupDemo");
        Frames(2);
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) engine.RunFrame(1 / 60.f);
    }

    engine::SceneObject& Object(const char* path) { return *engine.GetStage().Roots().back()->FindChild(path); }

    void Tap(const char* path) {
        const engine::SceneObject& button = Object(path);
        const glm::vec2 place(button.ToWorld(glm::vec3(button.LocalRect().Centre(), 0)));
        for (const InputKind kind : {InputKind::FingerDown, InputKind::FingerUp}) {
            engine.GetInput().Send({.kind = kind, .number = 1, .position = place});
            Frames(1);
        }
    }
    void PressBackKey() {
        engine.GetInput().Send({.kind = InputKind::KeyDown, .number = static_cast<int>(engine::Key::Escape)});
        Frames(1);
    }

    // The state on top, and whether the currency and the bottom bar are in their places, as in "Question 1 1".
    std::string Look() {
        const auto top = framework::SceneMono::Instance()->GetFlowStack().Top();
        const auto isInPlace = [&](const char* element) {
            return std::abs(Object(element).Placement().anchoredPosition.y) < 61 ? " 1" : " 0";
        };
        return (top ? top->Name() : "none") + isInPlace("HUD/Currency") + isInPlace("HUD/BottomBar");
    }

    LogLines log;
    TempFolder folder;
    engine::Engine engine{
        {.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true, .width = 540, .height = 960}};
};

constexpr int k_second = 60;

TEST_F(PopupDemoTest, PopupsTakeAnswersAndTheHudMakesWay) {
    EXPECT_EQ(Look(), "FSDemoScreen 1 1");
    Tap("Screen/Open");
    Frames(3);
    EXPECT_EQ(Look(), "FSDemoScreen 1 1");  // the popup is on its way
    EXPECT_TRUE(Object("Popups/Question").IsActive());
    Tap("Screen/Open");  // a covered button does nothing
    Frames(k_second);
    EXPECT_EQ(Look(), "Question 0 0");

    Tap("Popups/Question/Panel/OK");
    Frames(k_second);
    EXPECT_EQ(Look(), "Answer 0 0");
    PressBackKey();
    Frames(k_second);
    EXPECT_EQ(Look(), "Question 0 0");  // the question is back, and still hides these parts of the HUD
    EXPECT_FALSE(Object("Popups/Answer").IsActive());

    Tap("Popups/Question/Panel/Close");
    Frames(k_second);
    EXPECT_EQ(Look(), "FSDemoScreen 1 1");
    EXPECT_FALSE(Object("Popups/Question").IsActive());
    PressBackKey();
    Frames(k_second);
    EXPECT_EQ(Look(), "FSDemoScreen 1 1");

    Tap("Screen/Open");
    Frames(k_second);
    EXPECT_EQ(Look(), "Question 0 0");
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

}  // namespace
