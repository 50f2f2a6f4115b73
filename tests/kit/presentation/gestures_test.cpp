/*
 * Feeds raw finger, mouse and wheel events to the engine and writes down in words what the drag
 * and pinch gestures report. Send queues an event, runs an engine frame and then lets the input
 * manager do its late update, during which the handlers add to the shared list of words. Changes
 * that come from outside the event stream, such as lost focus or a rival bid, are reported at
 * once, so the tests read the end of that list directly.
 */
#include <fmt/core.h>
#include <gmock/gmock.h>

#include "engine/app/screen.h"
#include "engine/input/input.h"
#include "engine/scene/stage.h"
#include "kit/presentation/input/game_input_manager.h"
#include "test_engine.h"

using engine::InputKind;
using testing::ElementsAre;

namespace presentation {
namespace {

// Hears what the gestures say.
class GesturesTest : public testing::Test, public engine::Living {
protected:
    GesturesTest() {
        DragGesture& drag = *input.GestureManager().TryGetGesture<DragGesture>();
        drag.OnDragBeganEvent.Add(this, &GesturesTest::DragBegan);
        drag.OnDragMovedEvent.Add(this, &GesturesTest::DragMoved);
        drag.OnDragEndedEvent.Add(this, &GesturesTest::DragEnded);
        PinchGesture& pinch = *input.GestureManager().TryGetGesture<PinchGesture>();
        pinch.OnPinchBeganEvent.Add(this, &GesturesTest::PinchBegan);
        pinch.OnPinchMovedEvent.Add(this, &GesturesTest::PinchMoved);
        pinch.OnPinchEndedEvent.Add(this, &GesturesTest::PinchEnded);
    }

    void DragBegan(DragGesture&, const DragGesture::DragInfo&) { heard.push_back("drag"); }
    void DragMoved(DragGesture&, const DragGesture::DragInfo& info) {
        // The displacement counts from where the drag started, not from the last event, so going
        // back towards the start makes it smaller.
        heard.push_back(fmt::format("dragged {}", info.displacementFromStart.x));
    }
    void DragEnded(DragGesture&, const DragGesture::DragInfo& info) { heard.push_back(info.cancelled ? "drag cancelled" : "drag ended"); }
    void PinchBegan(PinchGesture&, const PinchGesture::PinchInfo&) { heard.push_back("pinch"); }
    void PinchMoved(PinchGesture&, const PinchGesture::PinchInfo& info) {
        // One decimal hides small differences in scale; the position is the point midway between
        // the two fingers.
        heard.push_back(fmt::format("pinched {:.1f} at {}", info.scale, info.position.x));
    }
    void PinchEnded(PinchGesture&, const PinchGesture::PinchInfo& info) {
        heard.push_back(info.cancelled ? "pinch cancelled" : "pinch ended");
    }

    // Sends one input event and runs the frame in which it is handled. Returns the gestures that came of it.
    std::vector<std::string> Send(InputKind kind, int finger, float x) {
        // Emptied first, so that the answer holds the words of this event alone. The list itself
        // keeps them until the next Send, and y stays at 100, so distances lie along x.
        heard.clear();
        engine->GetInput().Send({.kind = kind, .number = finger, .position = {x, 100}});
        engine->RunFrame(1 / 60.f);
        input.LateUpdate();
        return heard;
    }

    // The order of these members matters: input and step are initialised from engine, which
    // therefore has to come first.
    TestEngine engine;
    GameInputManager input{*engine};
    // At 96 dots per inch this gives 96 / 32 + 1 = 4. Rounding up keeps it a whole number, so that
    // the formatted displacement has no fraction.
    const float step = std::ceil(engine->GetScreen().DotsPerInch() / 32) + 1;  // the shortest way that counts as a movement
    std::vector<std::string> heard;
};

TEST_F(GesturesTest, OneFingerTapsOrDrags) {
    Send(InputKind::FingerDown, 1, 100);
    // One unit is too short to begin a drag, yet lifting the finger reports an end for both
    // gestures, although neither began.
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 101), ElementsAre());
    EXPECT_THAT(Send(InputKind::FingerUp, 1, 101), ElementsAre("pinch ended", "drag ended"));

    Send(InputKind::FingerDown, 1, 100);
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 100 + step), ElementsAre("drag", fmt::format("dragged {}", step)));
    // Once the drag has begun, the shortest way no longer applies: 101 is a single unit from the
    // start at 100 and is still reported.
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 101), ElementsAre("dragged 1"));
    // This cancels without a frame, and the finger that is still down drags no more afterwards.
    input.AppLostFocus();
    EXPECT_EQ(heard.back(), "drag cancelled");
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 200), ElementsAre());
}

TEST_F(GesturesTest, TwoFingersPinchAndAThirdIsIgnored) {
    Send(InputKind::FingerDown, 1, 100);
    EXPECT_THAT(Send(InputKind::FingerDown, 2, 200), ElementsAre());
    // The scale is measured from the distance at which the pinch begins, 300 - 100 = 200, and not
    // from the 100 between the fingers when they came down. That is why it starts at 1.0, with the
    // centre at 200.
    EXPECT_THAT(Send(InputKind::FingerMove, 2, 300), ElementsAre("pinch", "pinched 1.0 at 200"));
    // The fingers are now at -100 and 300, so 400 / 200 = 2.0 and the centre is 100.
    EXPECT_THAT(Send(InputKind::FingerMove, 1, -100), ElementsAre("pinched 2.0 at 100"));
    Send(InputKind::FingerDown, 3, 500);
    EXPECT_THAT(Send(InputKind::FingerMove, 3, 900), ElementsAre());
    EXPECT_THAT(Send(InputKind::FingerUp, 2, 300), ElementsAre("pinch ended"));
}

TEST_F(GesturesTest, ATouchThatTheSystemTakesAwayIsForgotten) {
    Send(InputKind::FingerDown, 1, 100);
    Send(InputKind::FingerMove, 1, 200);
    EXPECT_THAT(Send(InputKind::FingerCancel, 1, 200), ElementsAre("drag cancelled"));
    Send(InputKind::FingerDown, 1, 500);
    // The finger that was lifted before must not turn this drag into a pinch.
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 600), ElementsAre("drag", "dragged 100"));
}

TEST_F(GesturesTest, AHigherBidSwitchesThemOff) {
    // The contestant bids false with priority 5, which must win over the bid that keeps the
    // gestures enabled.
    const auto popup = std::make_shared<framework::ArbitrationContestant<int, bool>>(5, false, "Popup");
    Send(InputKind::FingerDown, 1, 100);
    Send(InputKind::FingerMove, 1, 200);
    input.GestureManager().EnabledArbitrator().AddContestant(popup);
    EXPECT_EQ(heard.back(), "drag cancelled");
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 300), ElementsAre());
    input.GestureManager().EnabledArbitrator().RemoveContestant(popup);
    // The finger is lifted and put down again, so that the drag starts afresh at 100.
    Send(InputKind::FingerUp, 1, 300);
    Send(InputKind::FingerDown, 1, 100);
    EXPECT_THAT(Send(InputKind::FingerMove, 1, 200), ElementsAre("drag", "dragged 100"));
}

TEST_F(GesturesTest, TheMouseDragsAndItsWheelPinches) {
    // Gives the pointer a place, because the wheel event below uses its position for the amount of
    // scrolling. Send would put 100 there as y, which is why that event is sent by hand.
    Send(InputKind::MouseMove, 0, 500);
    heard.clear();
    engine->GetInput().Send({.kind = InputKind::Wheel, .position = {0, 1}});
    engine->RunFrame(1 / 60.f);
    input.LateUpdate();
    // A single turn of the wheel makes a whole pinch within one frame, from its beginning to its
    // end, and the centre returns to the pointer at 500.
    EXPECT_THAT(heard, ElementsAre("pinch", "pinched 1.0 at 485", "pinched 1.0 at 500", "pinched 1.1 at 485", "pinched 1.1 at 500",
                                   "pinch ended", "pinch ended"));
    Send(InputKind::MouseDown, 0, 500);
    EXPECT_THAT(Send(InputKind::MouseMove, 0, 600), ElementsAre("drag", "dragged 100"));
    EXPECT_THAT(Send(InputKind::MouseUp, 0, 600), ElementsAre("pinch ended", "drag ended"));
}

}  // namespace
}  // namespace presentation
