/*
 * Holds the one instance of each shared flow message, a state that closes at a tap, and a runner
 * that calls back over time. The tap sends the state its own close message, which its Closable
 * base answers by popping it.
 */
#include "kit/framework/scenes/shared_states.h"

#include "engine/base/main_loop.h"
#include "engine/input/input.h"

namespace framework {

const std::shared_ptr<const IFlowMessage> FIStringCloseMessage::CloseMessage = std::make_shared<FIStringCloseMessage>();
const std::shared_ptr<const IFlowMessage> PendingGrandPrizeFlowMessage::FlowMessage = std::make_shared<PendingGrandPrizeFlowMessage>();
const std::shared_ptr<const IFlowMessage> PendingRewardCeremonyFlowMessage::FlowMessage =
    std::make_shared<PendingRewardCeremonyFlowMessage>();

void FSAwaitTapInput::StateUpdate_Active() {
    if (m_input.DidPrimaryGoDown()) ReceiveMessage(FIStringCloseMessage::CloseMessage);
    FSBase::StateUpdate_Active();
}

AsyncRunner& AsyncRunner::SetDelay(float seconds) {
    m_delay = seconds;
    return *this;
}

AsyncRunner& AsyncRunner::SetDuration(float seconds) {
    m_duration = seconds;
    return *this;
}

AsyncRunner& AsyncRunner::SetStartCallback(std::function<void()> callback) {
    m_startCallback = std::move(callback);
    return *this;
}

AsyncRunner& AsyncRunner::SetUpdateCallback(std::function<void(float)> callback) {
    m_updateCallback = std::move(callback);
    return *this;
}

AsyncRunner& AsyncRunner::SetCompleteCallback(std::function<void()> callback) {
    m_completeCallback = std::move(callback);
    return *this;
}

// Between two frames of a run this also ends it quietly: both loops read the zeroed times, and no
// callback is left.
void AsyncRunner::Reset() {
    m_startCallback = nullptr;
    m_updateCallback = nullptr;
    m_completeCallback = nullptr;
    m_delay = m_duration = 0;
}

engine::Task<> AsyncRunner::RunAsync() {
    // The starting frame's delta counts: a delay of 0.25 at 0.1 a frame waits three frames, and
    // the excess is dropped.
    for (float elapsed = 0; elapsed < m_delay;) {
        elapsed += m_time.Delta();
        co_await engine::NextFrame();
    }
    if (m_startCallback) m_startCallback();
    // A duration of 1 at 0.4 a frame reports 0, 0.4 and 0.8, then 1 below. Zero skips the loop and
    // its division.
    for (float elapsed = 0; elapsed < m_duration;) {
        if (m_updateCallback) m_updateCallback(elapsed / m_duration);
        elapsed += m_time.Delta();
        co_await engine::NextFrame();
    }
    if (m_updateCallback) m_updateCallback(1);
    if (m_completeCallback) m_completeCallback();
}

}  // namespace framework
