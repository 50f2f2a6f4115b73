#pragma once

#include <string>

#include "engine/base/listeners.h"
#include "engine/base/routine.h"
#include "engine/data/described.h"

namespace engine {
class Engine;
}

namespace qa {

enum class AutoplayTaskResult { Complete, Failed, Cancelled, Timeout, Skipped };

// One step of a run in which the game plays itself: press this button, wait for that screen. Test cases name tasks by their
// types and fill their members.
class AutoplayTask : public engine::Living, public engine::Described {
public:
    // How many seconds of the game's time the runner waits for the task; for ever when it is 0.
    float Timeout() const { return m_timeout; }

    // Does the task, frame by frame, and completes it.
    virtual engine::Routine Execute(engine::Engine& engine) = 0;
    // What the task does, as one line for the report.
    virtual std::string GetDescription() const = 0;

    void CompleteTask(AutoplayTaskResult result) { OnCompleteTask.Raise(result); }
    engine::Listeners<AutoplayTaskResult> OnCompleteTask;

    void Describe(engine::Fields& f) override;

private:
    float m_timeout = 0;
};

}  // namespace qa
