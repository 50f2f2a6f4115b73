#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/app/device_clock.h"
#include "engine/base/date_time.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"

namespace foundation {

// Whether the next step waits for this one. The sequence itself ends when all its steps have.
enum class StepExecutionMode { Blocking, Async };

enum class SequenceState { Pending, Completed, Failed };

// A named piece of a longer operation: of a start-up, of a change of scenes. There are two kinds, which do not mix:
// steps that are tasks (task_sequence.h), and steps that are routines (routine_sequence.h).
class SequencePart : public engine::Living {
public:
    SequencePart(std::string name, StepExecutionMode mode) : m_name(std::move(name)), m_mode(mode) {}

    const std::string& Name() const { return m_name; }
    StepExecutionMode ExecutionMode() const { return m_mode; }
    // The part's state: completed once its work has ended, well or badly.
    SequenceState State() const { return m_state; }

    // Sets the clock that measures durations; without one they are all 0. A sequence hands its clock to its steps.
    virtual void MeasureWith(engine::Maybe<const engine::IDeviceClock> clock) { m_clock = clock; }

    // Raised for this part; on a sequence also for every step within, however deep.
    engine::Listeners<SequencePart&> SequenceStepStarted;
    engine::Listeners<SequencePart&, engine::TimeSpan> SequenceStepEnded;

protected:
    virtual void Start();
    virtual void Complete();
    void SetState(SequenceState state) { m_state = state; }
    engine::TimeSpan Elapsed() const;

    engine::Maybe<const engine::IDeviceClock> m_clock;

private:
    const std::string m_name;
    const StepExecutionMode m_mode;
    SequenceState m_state = SequenceState::Pending;
    std::int64_t m_startTicks = 0;
};

// What the sequences of both kinds have in common: the steps, in order, and word of them.
template <class Step>
class SequenceOf : public Step {
public:
    using Step::Step;

    template <class S>
    S& Add(std::unique_ptr<S> step) {
        S& added = *step;
        added.MeasureWith(this->m_clock);
        added.SequenceStepStarted.Add(this, &SequenceOf::OnSequenceStepStarted);
        added.SequenceStepEnded.Add(this, &SequenceOf::OnSequenceStepEnded);
        m_steps.push_back(std::move(step));
        return added;
    }

    void MeasureWith(engine::Maybe<const engine::IDeviceClock> clock) override {
        Step::MeasureWith(clock);
        for (const auto& step : m_steps) step->MeasureWith(clock);
    }

    // Raised for this sequence only.
    engine::Listeners<SequencePart&> SequenceStarted;
    engine::Listeners<SequencePart&, engine::TimeSpan> SequenceEnded;

protected:
    void Start() override {
        SequenceStarted.Raise(*this);
        Step::Start();
    }
    void Complete() override {
        const engine::TimeSpan elapsed = this->Elapsed();
        Step::Complete();
        SequenceEnded.Raise(*this, elapsed);
    }

    std::vector<std::unique_ptr<Step>> m_steps;

private:
    void OnSequenceStepStarted(SequencePart& step) { this->SequenceStepStarted.Raise(step); }
    void OnSequenceStepEnded(SequencePart& step, engine::TimeSpan elapsed) { this->SequenceStepEnded.Raise(step, elapsed); }
};

}  // namespace foundation
