/*
 * Moves the tutorial's hand and plays its gestures as routines, with the current one kept in
 * m_routine. A gesture asked for while the pointer isn't reset first runs the dismissal, which
 * calls the same function again once its clip has ended. Clips and movement meet in
 * m_lastEndedClip, by which Play knows that its animation is over.
 */
#include "game/tutorial/highlighting/guides/ftue_pointer_mono.h"

#include "engine/animation/animator.h"
#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "game/tutorial/highlighting/finder/object_position_provider.h"
#include "game/tutorial/highlighting/finder/object_request.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "game/tutorial/highlighting/highlighting_ui_utils.h"

namespace tutorial {

static const engine::Registered<FTUEPointerMono> s_ftuePointer;

DynamicScreenPositionProvider::DynamicScreenPositionProvider(std::shared_ptr<ObjectRequest> request, engine::Camera& camera)
    : m_request(std::move(request)), m_camera(camera) {}

glm::vec2 DynamicScreenPositionProvider::GetPosition() {
    // Asks the request without verifying it: that might unresolve it, and so dismiss the hand in the midst of its own routine.
    if (m_camera && m_request->SceneObject()) {
        m_lastPosition = ObjectPositionProvider::ViewportToScreen(*m_camera, m_request->PositionProvider()->GetViewportPosition(*m_camera));
    }
    // When the camera or the object is gone, the hand keeps to the last known pixel.
    return m_lastPosition;
}

void FTUEPointerMono::ShowExamplePinch(Target target, TutorialPinchDirection direction) {
    ShowAt(std::move(target), direction == TutorialPinchDirection::In ? "PinchIn" : "PinchOut");
}

void FTUEPointerMono::ShowAt(Target target, std::string trigger) {
    // The lambda copies its arguments, since it runs only after this call has returned.
    if (!IsPointerReset()) return Dismiss([=, this] { ShowAt(target, trigger); });
    m_routine = StartRoutine(StayOn(std::move(target)));
    TriggerAnimation(trigger);
}

void FTUEPointerMono::ShowExampleDrag(Target from, Target to, std::function<void()> onLoop) {
    if (!IsPointerReset()) return Dismiss([=, this] { ShowExampleDrag(from, to, onLoop); });
    m_routine = StartRoutine(DragLoop(std::move(from), std::move(to), std::move(onLoop)));
}

void FTUEPointerMono::Dismiss(std::function<void()> onDismissAnimationComplete) {
    // A drag left running would go on moving the hand and triggering clips during the dismissal.
    // Stopping an earlier dismissal also drops its callback, so the latest call counts.
    if (m_routine) m_routine->Stop();
    m_routine = StartRoutine(Dismissal(std::move(onDismissAnimationComplete)));
}

void FTUEPointerMono::CalculateLayout() {
    HighlightingUIUtils::ScaleUIObjectToMatchAnotherUniform(*m_pinchContainer, Object());
    HighlightingUIUtils::ScaleUIObjectToMatchAnotherUniform(*m_doubleTapContainer, Object());
}

void FTUEPointerMono::SetPosition(glm::vec2 pixel) {
    HighlightingUIUtils::PlaceAt(Object(), Object().FindInParents<HighlightingCanvasMono>()->FromScreen(pixel));
}

void FTUEPointerMono::TriggerAnimation(const std::string& trigger) {
    // Without this, playing the same clip twice in a row would end at once on the name left from
    // the first time.
    m_lastEndedClip.clear();
    engine::Animator& animator = *Object().Find<engine::Animator>();
    animator.ResetAllTriggers();  // when two clips are asked for in one frame, the later one counts
    animator.SetTrigger(trigger);
}

engine::Routine FTUEPointerMono::Play(std::string animation) {
    TriggerAnimation(animation);
    while (m_lastEndedClip != animation) co_yield engine::k_nextFrame;
}

// Places the hand once and again after the screen changes its size. A target that moves on an
// unchanged screen isn't followed.
engine::Routine FTUEPointerMono::StayOn(Target target) {
    const engine::Screen& screen = GetEngine().GetScreen();
    while (true) {
        SetPosition(target.GetPosition());
        const glm::ivec2 size = screen.Size();
        while (screen.Size() == size) co_yield engine::k_nextFrame;
        co_yield engine::k_nextFrame;  // gives the layout a frame to follow the screen's new size
    }
}

engine::Routine FTUEPointerMono::DragLoop(Target from, Target to, std::function<void()> onLoop) {
    // The last key's time is the length of the drag in seconds. An empty curve has no last key;
    // its length of 0 skips the movement, and the hand goes from entry straight to exit.
    const float duration = m_dragCurve.IsEmpty() ? 0 : m_dragCurve.Keys().back().time;
    while (true) {
        // The clip is stepped by hand instead of being yielded as a whole, so that the position
        // can be set in each frame while it plays.
        for (engine::Routine entry = Play("DragEnter"); entry.Step(); co_yield engine::k_nextFrame) SetPosition(from.GetPosition());
        // Measured once a round: during the movement a shift of the start is followed at once, but
        // a shift of the end only from the exit on.
        const glm::vec2 way = to.GetPosition() - from.GetPosition();
        for (float time = 0; time < duration; time += GetEngine().Time().Delta()) {
            // The curve gives the share of the way: from (100, 200) to (300, 200), a value of 0.5
            // puts the hand at (200, 200).
            SetPosition(from.GetPosition() + m_dragCurve.Evaluate(time) * way);
            co_yield engine::k_nextFrame;
        }
        for (engine::Routine exit = Play("DragExit"); exit.Step(); co_yield engine::k_nextFrame) SetPosition(to.GetPosition());
        // Called after each full round, before the next entry begins.
        if (onLoop) onLoop();
    }
}

engine::Routine FTUEPointerMono::Dismissal(std::function<void()> onComplete) {
    // Waits for the whole clip, so a gesture that was put off starts only when the hand has gone.
    co_yield Play("Dismiss");
    if (onComplete) onComplete();
}

void FTUEPointerMono::Describe(engine::Fields& f) {
    f("DragCurve", m_dragCurve)("PinchContainer", m_pinchContainer)("DoubleTapContainer", m_doubleTapContainer);
    f("OnAnimationEnd", &FTUEPointerMono::OnAnimationEnd);
}

}  // namespace tutorial
