#pragma once

#include <functional>
#include <stop_token>

#include "engine/base/task.h"
#include "kit/foundation/sequences/sequence.h"

// Steps that are tasks: the sequence goes on by itself once it runs.
namespace foundation::tasks {

class BaseSequenceStep : public SequencePart {
public:
    using SequencePart::SequencePart;

    // Does the work. The token is looked at when a step starts; a step that runs is never cut off.
    virtual engine::Task<> Run(std::stop_token token) = 0;

protected:
    static void ThrowIfCancelled(const std::stop_token& token);
};

// A step whose work may fail: that is logged, and the sequence goes on.
class SequenceStep : public BaseSequenceStep {
public:
    using Work = std::function<engine::Task<>()>;

    SequenceStep(std::string name, StepExecutionMode mode, Work work) : BaseSequenceStep(std::move(name), mode), m_work(std::move(work)) {}

    engine::Task<> Run(std::stop_token token) override;

private:
    const Work m_work;
};

class Sequence : public SequenceOf<BaseSequenceStep> {
public:
    using SequenceOf::SequenceOf;

    using SequenceOf::Add;
    Sequence& Add(std::string name, StepExecutionMode mode, SequenceStep::Work work) {
        Add(std::make_unique<SequenceStep>(std::move(name), mode, std::move(work)));
        return *this;
    }

    engine::Task<> Run(std::stop_token token = {}) override;
};

}  // namespace foundation::tasks
