/*
 * Runs the steps in their order as coroutines: a blocking step is awaited before the next one is
 * begun, an async one is put aside and awaited after the last. Cancellation is looked at only
 * where a run begins; the exception then leaves Run before Start has raised any event.
 */
#include "kit/foundation/sequences/task_sequence.h"

#include "engine/base/log.h"

namespace foundation::tasks {

void BaseSequenceStep::ThrowIfCancelled(const std::stop_token& token) {
    if (token.stop_requested()) throw engine::Cancelled("The sequence was cancelled");
}

engine::Task<> SequenceStep::Run(std::stop_token token) {
    ThrowIfCancelled(token);
    Start();
    try {
        co_await m_work();
    } catch (const engine::Cancelled&) {
        SetState(SequenceState::Failed);
    } catch (...) {
        engine::LogCurrentError("Step " + Name());
        SetState(SequenceState::Failed);
    }
    Complete();
}

engine::Task<> Sequence::Run(std::stop_token token) {
    ThrowIfCancelled(token);
    Start();
    std::vector<engine::Task<>> running;
    for (std::size_t i = 0; i < m_steps.size(); ++i) {
        const engine::Task<> step = m_steps[i]->Run(token);
        if (m_steps[i]->ExecutionMode() == StepExecutionMode::Async) {
            running.push_back(step);
        } else {
            co_await step;
        }
    }
    // Complete has to come after these, or the sequence would report its end while async steps
    // still run.
    for (const engine::Task<>& step : running) co_await step;
    Complete();
}

}  // namespace foundation::tasks
