/*
 * Runs a step's work between Start and Complete, and a sequence by stepping its running steps once
 * a frame until all have ended.
 */
#include "kit/foundation/sequences/routine_sequence.h"

namespace foundation::routines {

engine::Routine SequenceStep::Run() {
    Start();
    while (m_work.Step()) co_yield engine::k_nextFrame;
    Complete();
}

engine::Routine Sequence::Run() {
    Start();
    std::vector<engine::Routine> running;
    std::size_t started = 0;
    const auto mayStartNext = [&] {
        if (started == m_steps.size()) return false;
        if (started == 0) return true;
        const BaseSequenceStep& last = *m_steps[started - 1];
        return last.ExecutionMode() == StepExecutionMode::Async || last.State() == SequenceState::Completed;
    };
    for (;;) {
        while (mayStartNext()) {
            BaseSequenceStep& next = *m_steps[started++];
            next.Reset();
            running.push_back(next.Run());
        }
        // A step that completes here lets a waiting one start only in the next frame, since
        // mayStartNext is asked before the stepping.
        std::erase_if(running, [](engine::Routine& step) { return !step.Step(); });
        if (running.empty() && started == m_steps.size()) break;
        co_yield engine::k_nextFrame;
    }
    Complete();
}

}  // namespace foundation::routines
