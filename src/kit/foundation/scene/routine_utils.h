#pragma once

#include <functional>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/base/curve.h"
#include "engine/base/routine.h"
#include "engine/base/task.h"

namespace engine {
class Component;
class FrameTime;
class SceneObject;
}  // namespace engine

namespace foundation {

// Ready-made routines. None runs before a component starts it or its owner steps it. Callbacks may be left out.
class RoutineUtils {
public:
    using Callback = std::function<void()>;

    // Calls the callback in its first step, and ends with it.
    static engine::Routine Do(Callback callback);
    // Calls the callback in its first step, and ends a frame later.
    static engine::Routine RunCallbackAsRoutine(Callback callback);
    // Waits until the condition is true, which may be in the first step.
    static engine::Routine WaitOn(std::function<bool()> condition, Callback onComplete = {});
    // Waits some seconds. It counts the frames' time by itself, so it works wherever it is stepped.
    static engine::Routine WaitUsingDeltaTime(const engine::FrameTime& time, float seconds);
    // Waits some seconds of the component's game time: co_yield RoutineUtils::Wait(m_popup, 0.5f)
    static engine::Routine Wait(const engine::Component& component, float seconds);
    static engine::Routine WaitFor(float seconds, Callback action);
    // Waits for a task, and throws its error.
    template <class T>
    static engine::Routine WaitForTaskToComplete(engine::Task<T> task) {
        while (!task.IsCompleted()) co_yield engine::k_nextFrame;
        task.Result();
    }

    // Moves the object within its parent, gently or along a curve from 0 to 1. Without a duration it stays where it is.
    static engine::Routine MoveTo(engine::SceneObject& object, glm::vec3 target, float duration, Callback onFinished = {});
    static engine::Routine MoveTo(engine::SceneObject& object, glm::vec3 target, float duration, engine::Curve curve,
                                  Callback onFinished = {});
    // Hands each frame the share of the duration that has passed, the last time 1; completes in the frame after.
    static engine::Routine NormalisedTimeFunction(const engine::FrameTime& time, float duration, std::function<void(float)> onUpdate,
                                                  Callback onComplete = {});

    // Runs both routines at once, until both have ended. It works wherever it is stepped.
    static engine::Routine Together(engine::Routine one, engine::Routine other);
    // Run several routines, one after the other or all at once, on the component.
    static engine::Routine RunInSequence(engine::Component& host, std::vector<engine::Routine> routines, Callback onComplete = {});
    static engine::Routine RunInParallel(engine::Component& host, std::vector<engine::Routine> routines, Callback onComplete = {});
    // Runs routines one after the other, and among them callbacks that take a frame each.
    template <class... Items>
    static engine::Routine RunInMixedSequence(engine::Component& host, Items... items) {
        std::vector<engine::Routine> routines;
        (routines.push_back(AsRoutine(std::move(items))), ...);
        return RunInSequence(host, std::move(routines));
    }

private:
    static engine::Routine AsRoutine(engine::Routine routine) { return routine; }
    static engine::Routine AsRoutine(Callback callback) { return RunCallbackAsRoutine(std::move(callback)); }
};

}  // namespace foundation
