/*
 * Builds coroutines that wait, move objects or combine other routines. Those that count frames
 * yield k_nextFrame and look again when they are next stepped, while RunInSequence and
 * RunInParallel hand their routines to a host component. Completion callbacks run inside the last
 * step.
 */
#include "kit/foundation/scene/routine_utils.h"

#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "kit/foundation/maths/math_extensions.h"

namespace foundation {

namespace {

using engine::k_nextFrame;
using engine::Routine;

// Two parabolas that meet at 0.5: a t of 0.25 gives 0.125, and 0.75 gives 0.875.
float EaseInOut(float t) { return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t); }

template <class Ease>
Routine Move(engine::Ref<engine::SceneObject> object, glm::vec3 target, float duration, Ease ease, RoutineUtils::Callback onFinished) {
    const engine::FrameTime& time = object->GetStage().GetEngine().Time();
    // Read in the first step, not when the routine is made, so a move queued behind another starts
    // where that one ended.
    const glm::vec3 start = object->LocalPosition();
    for (float elapsed = 0; elapsed < duration;) {
        // The limit makes the last share exactly 1: a duration of 0.4 with frames of 0.3 gives
        // 0.75, then 1.
        elapsed = std::min(elapsed + time.Delta(), duration);
        object->SetLocalPosition(start + (target - start) * ease(elapsed / duration));
        // There is no yield after the last move, so onFinished runs in the step that arrives.
        if (elapsed < duration) co_yield k_nextFrame;
    }
    if (onFinished) onFinished();
}

}  // namespace

Routine RoutineUtils::Do(Callback callback) {
    callback();
    co_return;
}

Routine RoutineUtils::RunCallbackAsRoutine(Callback callback) {
    callback();
    co_yield k_nextFrame;
}

Routine RoutineUtils::WaitOn(std::function<bool()> condition, Callback onComplete) {
    while (!condition()) co_yield k_nextFrame;
    if (onComplete) onComplete();
}

Routine RoutineUtils::WaitUsingDeltaTime(const engine::FrameTime& time, float seconds) {
    // Time is taken off after each yield, so the frame that begins the wait doesn't count: 0.5
    // seconds at 0.2 a frame yields three times.
    for (; seconds > 0; seconds -= time.Delta()) co_yield k_nextFrame;
}

// Such a wait is a pause in what the player watches, and a template often says how long. The upper limit keeps a slip there from
// holding him up for good.
Routine RoutineUtils::Wait(const engine::Component& component, float seconds) {
    constexpr float k_longest = 20;
    return WaitUsingDeltaTime(component.GetEngine().Time(), std::min(seconds, k_longest));
}

Routine RoutineUtils::WaitFor(float seconds, Callback action) {
    // Leaves the counting to whatever runs the routine, unlike WaitUsingDeltaTime.
    if (seconds > 0) co_yield engine::WaitSeconds{seconds};
    if (action) action();
}

Routine RoutineUtils::MoveTo(engine::SceneObject& object, glm::vec3 target, float duration, Callback onFinished) {
    return Move(object, target, duration, &EaseInOut, std::move(onFinished));
}

Routine RoutineUtils::MoveTo(engine::SceneObject& object, glm::vec3 target, float duration, engine::Curve curve, Callback onFinished) {
    return Move(object, target, duration, [curve = std::move(curve)](float t) { return curve.Evaluate(t); }, std::move(onFinished));
}

Routine RoutineUtils::NormalisedTimeFunction(const engine::FrameTime& time, float duration, std::function<void(float)> onUpdate,
                                             Callback onComplete) {
    // A duration of zero or less skips onUpdate, avoids the division and completes in the first
    // step.
    for (float share = 0; duration > 0 && share < 1;) {
        share = std::min(share + time.Delta() / duration, 1.f);
        if (onUpdate) onUpdate(share);
        co_yield k_nextFrame;
    }
    if (onComplete) onComplete();
}

Routine RoutineUtils::Together(Routine one, Routine other) {
    while (true) {
        // Both are stepped before either result is tested, so neither holds up the other. Step
        // must go on returning false for a routine that has ended.
        const bool isOneRunning = one.Step();
        const bool isOtherRunning = other.Step();
        if (!isOneRunning && !isOtherRunning) co_return;
        co_yield k_nextFrame;
    }
}

Routine RoutineUtils::RunInSequence(engine::Component& host, std::vector<Routine> routines, Callback onComplete) {
    // Yielding the handle makes the host finish this routine before the loop starts the next.
    for (Routine& routine : routines) co_yield host.StartRoutine(std::move(routine));
    if (onComplete) onComplete();
}

Routine RoutineUtils::RunInParallel(engine::Component& host, std::vector<Routine> routines, Callback onComplete) {
    std::vector<std::shared_ptr<engine::RoutineHandle>> running;
    for (Routine& routine : routines) running.push_back(host.StartRoutine(std::move(routine)));
    while (std::ranges::any_of(running, [](const auto& handle) { return handle->IsRunning(); })) co_yield k_nextFrame;
    if (onComplete) onComplete();
}

}  // namespace foundation
