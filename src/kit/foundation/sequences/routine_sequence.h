#pragma once

#include "engine/base/routine.h"
#include "kit/foundation/sequences/sequence.h"

// Steps that are routines: whoever owns the sequence steps it once a frame, and with it every step under way.
namespace foundation::routines {

class BaseSequenceStep : public SequencePart {
public:
    using SequencePart::SequencePart;

    virtual engine::Routine Run() = 0;
    void Reset() { SetState(SequenceState::Pending); }
};

// A step that runs the given routine once. It is stepped every frame, whatever it yields: a timed wait does not wait
// here (RoutineUtils::WaitUsingDeltaTime does).
class SequenceStep : public BaseSequenceStep {
public:
    SequenceStep(std::string name, StepExecutionMode mode, engine::Routine work)
        : BaseSequenceStep(std::move(name), mode), m_work(std::move(work)) {}

    engine::Routine Run() override;

private:
    engine::Routine m_work;
};

class Sequence : public SequenceOf<BaseSequenceStep> {
public:
    using SequenceOf::SequenceOf;

    using SequenceOf::Add;
    Sequence& Add(std::string name, StepExecutionMode mode, engine::Routine work) {
        Add(std::make_unique<SequenceStep>(std::move(name), mode, std::move(work)));
        return *this;
    }

    // Runs the steps. The one after a blocking step starts in the frame after that has ended.
    engine::Routine Run() override;
};

}  // namespace foundation::routines
