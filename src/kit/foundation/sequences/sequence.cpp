#include "kit/foundation/sequences/sequence.h"

#include "engine/app/device_clock.h"

namespace foundation {

void SequencePart::Start() {
    m_state = SequenceState::Pending;
    SequenceStepStarted.Raise(*this);
    m_startTicks = m_clock ? m_clock->MonotonicTicks() : 0;
}

void SequencePart::Complete() {
    const engine::TimeSpan elapsed = Elapsed();
    m_state = SequenceState::Completed;
    SequenceStepEnded.Raise(*this, elapsed);
}

// The time since the start, for listeners and logs only: no step depends on a clock.
engine::TimeSpan SequencePart::Elapsed() const { return {m_clock ? m_clock->MonotonicTicks() - m_startTicks : 0}; }

}  // namespace foundation
