/*
 * Checks how events from the system become the touches, mouse buttons, keys, focus and links that
 * a game asks for. Events wait after Send until BeginFrame turns them into the state of one frame,
 * so the tests send, begin a frame and then ask. That something went down or up is true for a
 * single frame, while what is held lasts until it is released or taken away. The fixture's engine
 * has no visible window, but its size of 400 by 800 matters where positions are converted.
 */
#include "engine/input/input.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "engine/base/enum_names.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class InputTest : public testing::Test {
protected:
    void Send(InputKind kind, std::int64_t number, glm::vec2 position = {}) {
        input.Send({.kind = kind, .number = number, .position = position});
    }

    // The touches of the next frame, such as "0 Began, 1 Moved".
    std::string NextTouches() {
        // Each call begins a frame, so a second call without new events shows how the touches age.
        input.BeginFrame();
        std::string text;
        for (const Touch& touch : input.Touches())
            text += (text.empty() ? "" : ", ") + std::to_string(touch.finger) + " " + EnumName(touch.phase);
        return text;
    }

    Engine engine{{.dataFolder = testing::TempDir() + "input_test", .isOffscreen = true, .isSilent = true, .width = 400, .height = 800}};
    Input& input = engine.GetInput();
};

TEST_F(InputTest, FingersGetTheLowestFreeNumberAndEndOnce) {
    // The system's finger numbers may exceed 32 bits, as these do, and the game gets small ones
    // instead. Once finger 0 has ended, the third finger takes its number but is listed after
    // finger 1, which is older.
    Send(InputKind::FingerDown, 7'000'000'001, {10, 20});
    Send(InputKind::FingerDown, 7'000'000'002);
    EXPECT_EQ(NextTouches(), "0 Began, 1 Began");
    EXPECT_EQ(input.Touches()[0].position, glm::vec2(10, 20));
    Send(InputKind::FingerMove, 7'000'000'002);
    Send(InputKind::FingerUp, 7'000'000'001);
    EXPECT_EQ(NextTouches(), "0 Ended, 1 Moved");
    Send(InputKind::FingerDown, 7'000'000'003);
    EXPECT_EQ(NextTouches(), "1 Stationary, 0 Began");
    Send(InputKind::FingerCancel, 7'000'000'002);
    Send(InputKind::FingerMove, 99);
    EXPECT_EQ(NextTouches(), "1 Cancelled, 0 Stationary");
    EXPECT_EQ(NextTouches(), "0 Stationary");
}

TEST_F(InputTest, AFingerThatRestsOnTheEdgeIsInNobodysWay) {
    // At x = 1 of 400 the finger rests on the very edge. It keeps its touch, number 0, but the
    // primary pointer follows the finger that taps, and lifting the resting one isn't a primary
    // release.
    Send(InputKind::FingerDown, 5, {1, 400});
    NextTouches();
    for (int taps = 0; taps < 2; ++taps) {
        Send(InputKind::FingerDown, 6, {200, 100});
        EXPECT_EQ(NextTouches(), "0 Stationary, 1 Began");
        EXPECT_TRUE(input.DidPrimaryGoDown());
        EXPECT_EQ(input.PrimaryPosition(), glm::vec2(200, 100));
        Send(InputKind::FingerUp, 6, {200, 100});
        NextTouches();
        EXPECT_TRUE(input.DidPrimaryGoUp());
        NextTouches();
        EXPECT_FALSE(input.IsPrimaryHeld());
    }
    Send(InputKind::FingerUp, 5, {1, 400});
    EXPECT_EQ(NextTouches(), "0 Ended");
    EXPECT_FALSE(input.DidPrimaryGoUp());
}

// A phone call comes while a finger rests on the screen. Some phones first report that the finger has lifted.
TEST_F(InputTest, WhatThePlayerHoldsIsTakenAwayWithTheGame) {
    const InputEvent ways[] = {{.kind = InputKind::Focus, .number = 0}, {.kind = InputKind::Pause, .number = 1}};
    for (const InputEvent& loss : ways) {
        for (const bool isToldBefore : {true, false}) {
            Send(InputKind::FingerDown, 5);
            Send(InputKind::MouseDown, 0);
            EXPECT_EQ(NextTouches(), "0 Began");
            // A lift reported in the same frame as the loss must come out as Cancelled too, or
            // whatever acts on a release would run as the player leaves. The lifts sent after the
            // loss must change nothing.
            if (isToldBefore) Send(InputKind::FingerUp, 5);
            input.Send(loss);
            EXPECT_EQ(NextTouches(), "0 Cancelled");
            EXPECT_FALSE(input.IsPrimaryHeld() || input.DidPrimaryGoUp());
            Send(InputKind::FingerUp, 5);
            Send(InputKind::MouseUp, 0);
            EXPECT_EQ(NextTouches(), "");
            EXPECT_FALSE(input.DidPrimaryGoUp());
        }
    }
}

struct Watcher : Living {
    std::vector<bool> changes;
    void Hear(bool hasFocus) { changes.push_back(hasFocus); }
};

// Phones report the loss of focus and the pause in any order, and some only when the player is back.
TEST_F(InputTest, WhoPutsTheGameAwayHasLookedAwayAtOnce) {
    constexpr InputKind k_focus = InputKind::Focus, k_pause = InputKind::Pause;
    const std::vector<std::pair<InputKind, int>> k_ways[] = {{{k_pause, 1}, {k_focus, 0}, {k_pause, 0}, {k_focus, 1}},
                                                             {{k_focus, 0}, {k_pause, 1}, {k_pause, 0}, {k_focus, 1}},
                                                             {{k_pause, 1}, {k_pause, 0}}};
    for (const auto& way : k_ways) {
        Watcher watcher;
        // Pause and loss of focus are signs of the same thing, so the listener hears one false and
        // one true even where four events come. The check inside the loop demands the false right
        // after the first of them.
        input.FocusChanged().Add(&watcher, &Watcher::Hear);
        for (const auto& [kind, number] : way) {
            input.Send({.kind = kind, .number = number});
            input.BeginFrame();
            EXPECT_FALSE(watcher.changes.empty());
        }
        EXPECT_THAT(watcher.changes, testing::ElementsAre(false, true));
    }
}

TEST_F(InputTest, AQuickTapLastsTwoFrames) {
    Send(InputKind::FingerDown, 5);
    Send(InputKind::FingerUp, 5);
    Send(InputKind::FingerDown, 6);
    Send(InputKind::FingerUp, 6);
    // Both taps arrive before a single frame. The end of a touch waits for the frame after its
    // beginning, so a game that looks once a frame misses neither, and the second tap waits until
    // number 0 is free.
    EXPECT_EQ(NextTouches(), "0 Began");
    EXPECT_EQ(NextTouches(), "0 Ended");
    EXPECT_EQ(NextTouches(), "0 Began");
    EXPECT_EQ(NextTouches(), "0 Ended");
    EXPECT_EQ(NextTouches(), "");

    Send(InputKind::MouseDown, 0);
    Send(InputKind::MouseUp, 0);
    input.BeginFrame();
    EXPECT_TRUE(input.DidMouseGoDown(0) && input.IsMouseHeld(0) && !input.DidMouseGoUp(0));
    input.BeginFrame();
    EXPECT_TRUE(!input.DidMouseGoDown(0) && !input.IsMouseHeld(0) && input.DidMouseGoUp(0));
}

TEST_F(InputTest, AFingerBesideTheMouseGetsANumberOfItsOwn) {
    // The pressed mouse takes up number 0 although it isn't listed among the touches.
    Send(InputKind::MouseDown, 0);
    Send(InputKind::FingerDown, 5);
    EXPECT_EQ(NextTouches(), "1 Began");
}

TEST_F(InputTest, MouseAxesLastOneFrame) {
    Send(InputKind::MouseMove, 0, {100, 100});
    input.BeginFrame();
    Send(InputKind::MouseMove, 0, {130, 90});
    input.Send({.kind = InputKind::Wheel, .position = {0, 1}});
    input.BeginFrame();
    // Mouse axes give the change since the frame before: 130 - 100 = 30 and 90 - 100 = -10. One
    // step of the wheel counts 0.1, and an unknown axis gives 0 rather than an error.
    EXPECT_THAT((std::vector{input.Axis("Mouse X"), input.Axis("Mouse Y"), input.Axis("Mouse ScrollWheel"), input.Axis("?")}),
                ElementsAre(30, -10, 0.1f, 0));
    input.BeginFrame();
    EXPECT_EQ(input.Axis("Mouse X") + input.Axis("Mouse ScrollWheel"), 0);
    EXPECT_THROW(Send(InputKind::MouseDown, 9), Error);
}

TEST_F(InputTest, KeysGoDownOnce) {
    input.Send({.kind = InputKind::KeyDown, .number = 27});
    input.BeginFrame();
    EXPECT_TRUE(input.DidKeyGoDown(Key::Escape));
    // Systems repeat KeyDown while a key is held, and a repeat must not count as another press.
    input.Send({.kind = InputKind::KeyDown, .number = 27, .isRepeat = true});
    input.BeginFrame();
    EXPECT_FALSE(input.DidKeyGoDown(Key::Escape));
}

TEST_F(InputTest, TheWindowsEventsComeInAsItsOwn) {
    // SDL counts y from the top and Input from the bottom, so the mouse is at 800 - 200 = 600.
    // Fingers come as fractions of the window: 0.25 * 400 = 100 and 800 - 0.75 * 800 = 200.
    SDL_Event button{.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_RIGHT, .x = 100, .y = 200}};
    SDL_Event finger{.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 1'234'567, .x = 0.25f, .y = 0.75f}};
    SDL_Event key{.key = {.type = SDL_KEYDOWN, .keysym = {.sym = SDLK_AC_BACK}}};
    SDL_Event focus{.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
    SDL_Event close{.type = SDL_QUIT};
    // SDL takes pushed events only while its event handling runs, which SDL_VideoInit starts, so
    // the frame has to begin before SDL_VideoQuit.
    ASSERT_EQ(SDL_VideoInit("offscreen"), 0);
    for (SDL_Event* event : {&button, &finger, &key, &focus, &close}) ASSERT_EQ(SDL_PushEvent(event), 1);
    input.BeginFrame();
    SDL_VideoQuit();
    EXPECT_TRUE(input.DidMouseGoDown(1));
    EXPECT_EQ(input.MousePosition(), glm::vec2(100, 600));
    ASSERT_EQ(input.Touches().Count(), 1);
    EXPECT_EQ(input.Touches()[0].position, glm::vec2(100, 200));
    EXPECT_TRUE(input.DidKeyGoDown(Key::Escape));
    EXPECT_FALSE(input.HasFocus());
    EXPECT_TRUE(input.WasCloseAsked());
}

TEST_F(InputTest, AKeyIsHeldUntilItGoesUp) {
    const Key key = static_cast<Key>('p');
    Send(InputKind::KeyDown, 'p');
    input.BeginFrame();
    // In the second frame without events the key is still held, but its going down is over.
    input.BeginFrame();
    EXPECT_TRUE(input.IsKeyHeld(key) && !input.DidKeyGoDown(key) && !input.DidKeyGoUp(key));
    Send(InputKind::KeyUp, 'p');
    input.BeginFrame();
    EXPECT_TRUE(input.DidKeyGoUp(key) && !input.IsAnyKeyHeld());
}

TEST(DeepLink, TheLaunchLinkIsKeptAndLaterOnesAreAnnounced) {
    struct Ear : Living {
        // Links are appended, so an announcement of the launch link would show up in the last
        // check: that link can be read but isn't announced.
        void On(const std::string& link) { heard += link; }
        std::string heard;
    } ear;
    Engine engine({.launchLink = "game://shop", .dataFolder = testing::TempDir() + "input_test", .isOffscreen = true, .isSilent = true});
    engine.GetInput().DeepLinkOpened().Add(&ear, &Ear::On);
    engine.RunFrame(0);
    EXPECT_EQ(engine.GetInput().DeepLink(), "game://shop");
    engine.GetInput().Send({.kind = InputKind::DeepLink, .text = "game://event"});
    engine.RunFrame(0);
    EXPECT_EQ(engine.GetInput().DeepLink(), "game://event");
    EXPECT_EQ(ear.heard, "game://event");
}

}  // namespace
}  // namespace engine
