#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/routine.h"

namespace engine {

class Component;
class FrameTime;

// Steps the routines that components have started, in the order they were started.
class RoutineHost {
public:
    explicit RoutineHost(const FrameTime& time);
    ~RoutineHost();

    // Starts a routine, and makes its first step inside the call.
    std::shared_ptr<RoutineHandle> Start(Component& component, Routine routine);
    void StopAllOf(const Component& component);

    void Step();
    // Goes on with the routines that wait for the end of the frame, in the order in which they began to wait.
    void StepAtEndOfFrame();
    // Destroys the routines that have ended, while the objects they may refer to are still there.
    void Clean();

private:
    struct Running;

    bool IsDue(const Running& running) const;
    void StepOnce(Running& running);

    const FrameTime& m_time;
    std::vector<std::unique_ptr<Running>> m_running;
    std::uint64_t m_waits = 0;
};

}  // namespace engine
