/*
 * Keeps a list of routines and steps each one when its wait is over. Start makes the first step;
 * after that Step goes on with those whose frame, time and awaited routine allow it, and
 * StepAtEndOfFrame with those that wait for the end of the frame. Ending a routine only stops its
 * handle. Its entry stays in the list until Clean, so routines can be stopped or started while a
 * loop over the list is running.
 */
#include "engine/scene/routine_host.h"

#include "engine/app/frame_time.h"
#include "engine/scene/scene_object.h"

namespace engine {

struct RoutineHost::Running {
    Component* component;
    std::shared_ptr<RoutineHandle> handle = std::make_shared<RoutineHandle>();
    // Declared after the handle and so destroyed before it, as the routine is stepped with a raw
    // pointer to that handle.
    Routine routine;

    // What the routine waits for: a frame, a time, another routine or the end of a frame.
    std::int64_t frame = 0;
    double time = 0;
    std::shared_ptr<RoutineHandle> other;
    std::uint64_t endOfFrame = 0;  // the routine's turn among those that wait for the end of the frame; 0 when it doesn't
};

RoutineHost::RoutineHost(const FrameTime& time) : m_time(time) {}
RoutineHost::~RoutineHost() = default;

std::shared_ptr<RoutineHandle> RoutineHost::Start(Component& component, Routine routine) {
    auto made = std::make_unique<Running>();
    Running& running = *made;
    running.component = &component;
    running.routine = std::move(routine);
    if (!component.Object().IsActiveInHierarchy()) {
        running.handle->Stop();
        Guarded(component, "StartRoutine", [] { throw Error("the object is switched off, so the routine does not run"); });
        return running.handle;
    }
    // Listed before the first step, so that StopAllOf finds the routine even when called from
    // inside that step. The reference stays valid when the list grows, because the list holds
    // pointers.
    m_running.push_back(std::move(made));
    StepOnce(running);
    return running.handle;
}

void RoutineHost::StopAllOf(const Component& component) {
    for (const auto& running : m_running) {
        if (running->component == &component) running->handle->Stop();
    }
}

bool RoutineHost::IsDue(const Running& running) const {
    return running.handle->IsRunning() && !running.endOfFrame && running.frame <= m_time.Frame() && running.time <= m_time.Now() &&
           !(running.other && running.other->IsRunning());
}

void RoutineHost::Step() {
    const std::size_t count = m_running.size();  // routines that are started during this loop have made their first step already
    for (std::size_t i = 0; i < count; ++i) {
        if (IsDue(*m_running[i])) StepOnce(*m_running[i]);
    }
}

void RoutineHost::StepAtEndOfFrame() {
    // Collected first, since a step may add to m_running. A routine that waits for the end of the
    // frame again gets a new turn and is not stepped twice here.
    std::vector<Running*> due;
    for (const auto& running : m_running) {
        if (running->endOfFrame) due.push_back(running.get());
    }
    std::sort(due.begin(), due.end(), [](const Running* a, const Running* b) { return a->endOfFrame < b->endOfFrame; });
    for (Running* running : due) {
        if (running->handle->IsRunning()) StepOnce(*running);
    }
}

void RoutineHost::StepOnce(Running& running) {
    running.frame = m_time.Frame() + 1;
    running.time = 0;
    running.other = nullptr;
    running.endOfFrame = 0;
    bool isUnfinished = false;
    // If the step throws, isUnfinished stays false and the routine ends.
    Guarded(*running.component, "Routine", [&] { isUnfinished = running.routine.Step(running.handle.get()); });
    if (!isUnfinished) return running.handle->Stop();
    const Routine::Yielded& wait = running.routine.Current();
    // A wait of 2 seconds begun at time 10 in frame 100 gives time 12 and frame 101; both must be
    // reached.
    if (const auto* seconds = std::get_if<WaitSeconds>(&wait)) running.time = m_time.Now() + seconds->seconds;
    if (const auto* other = std::get_if<std::shared_ptr<RoutineHandle>>(&wait)) running.other = *other;
    if (std::holds_alternative<EndOfFrame>(wait)) running.endOfFrame = ++m_waits;
}

void RoutineHost::Clean() {
    std::vector<std::unique_ptr<Running>> ended;
    for (auto& running : m_running) {
        if (!running->handle->IsRunning()) ended.push_back(std::move(running));
    }
    // The emptied slots go before the routines themselves, which are destroyed when the local list
    // goes out of scope.
    std::erase(m_running, nullptr);
}

}  // namespace engine
