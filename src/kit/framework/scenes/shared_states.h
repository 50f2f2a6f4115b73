#pragma once

#include <functional>
#include <memory>

#include "engine/app/frame_time.h"
#include "engine/base/task.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/scenes/screen.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/presentation/flow/flow_spy_repeater.h"

namespace engine {
class Input;
}

namespace framework {

// Closes the state that receives it.
class FIStringCloseMessage : public StringFlowMessage {
public:
    FIStringCloseMessage() : StringFlowMessage("Close") {}
    static const std::shared_ptr<const IFlowMessage> CloseMessage;
};

class PendingGrandPrizeFlowMessage : public StringFlowMessage {
public:
    PendingGrandPrizeFlowMessage() : StringFlowMessage("GrandPrize") {}
    static const std::shared_ptr<const IFlowMessage> FlowMessage;
};

class PendingRewardCeremonyFlowMessage : public StringFlowMessage {
public:
    PendingRewardCeremonyFlowMessage() : StringFlowMessage("PendingRewardCeremonies") {}
    static const std::shared_ptr<const IFlowMessage> FlowMessage;
};

// A screen that can hide while something lies over it.
class IFlowStateHideRequestListener {
public:
    virtual ~IFlowStateHideRequestListener() = default;
    virtual void Hide() = 0;
    virtual void HideSharedUI() = 0;
};

// What follows an answer: another state on top or in the popup's place, or just the popup's end.
struct FollowUp {
    using CreateMethod = std::function<FlowState&()>;

    FlowStackOperationType operation = FlowStackOperationType::Pop;
    CreateMethod createState;
};

// Asks the player to confirm something, with "OK" and "Close". The screen below hides once the state that follows "OK" has
// arrived.
template <class M>
class FSConfirmPopup : public FSServicedBase<M> {
public:
    explicit FSConfirmPopup(M& services, engine::Maybe<IFlowStateHideRequestListener> rootFlowState = {}, FollowUp confirmation = {},
                            FollowUp cancellation = {})
        : FSServicedBase<M>(services),
          m_rootFlowState(rootFlowState),
          m_confirmation(std::move(confirmation)),
          m_cancellation(std::move(cancellation)) {}

protected:
    virtual void OnConfirmMessageReceived() {}
    virtual void OnCancelMessageReceived() {}
    virtual void OnNextFlowStateActive() {
        if (m_rootFlowState) m_rootFlowState->Hide();
    }

    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage& message) override {
        const std::string text = message.AsString();
        if (text == "OK") {
            OnConfirmMessageReceived();
            m_nextFlowState = Follow(m_confirmation);
            if (m_nextFlowState) {
                this->m_services.flowSpyRepeater->FlowStateFSMChangedEvent.Add(this, &FSConfirmPopup::OnFlowStateChanged);
                MoveOn(m_confirmation, m_nextFlowState);
            }
            return IFlowMessage::ProcessResult::OK_ActionedExclusive;
        }
        if (text == "Close") {
            OnCancelMessageReceived();
            if (const auto next = Follow(m_cancellation)) MoveOn(m_cancellation, next);
            return IFlowMessage::ProcessResult::OK_ActionedExclusive;
        }
        return FSServicedBase<M>::ProcessMessage(message);
    }

private:
    // Shows the state that follows the player's answer; without one the popup is popped.
    engine::Maybe<FlowState> Follow(const FollowUp& followUp) {
        if (followUp.operation != FlowStackOperationType::Pop && followUp.createState) return followUp.createState();
        this->Stack()->Pop();
        return {};
    }
    void MoveOn(const FollowUp& followUp, engine::Maybe<FlowState> next) { this->Stack()->RequestOperation({followUp.operation, next}); }

    void OnFlowStateChanged(FlowState& state, FlowStateFSMStateEnum newState) {
        if (&state != m_nextFlowState.Get() || newState != FlowStateFSMStateEnum::Active) return;
        this->m_services.flowSpyRepeater->FlowStateFSMChangedEvent.Remove(this, &FSConfirmPopup::OnFlowStateChanged);
        OnNextFlowStateActive();
    }

    const engine::Maybe<IFlowStateHideRequestListener> m_rootFlowState;
    const FollowUp m_confirmation;
    const FollowUp m_cancellation;
    engine::Maybe<FlowState> m_nextFlowState;
};

// A state that closes itself at the first tap, wherever it is. This game's screens close by their buttons, and none opens it.
class FSAwaitTapInput : public Closable<FSBase> {
public:
    explicit FSAwaitTapInput(const engine::Input& input) : m_input(input) {}

protected:
    void StateUpdate_Active() override;

private:
    const engine::Input& m_input;
};

// Calls back over a time: after a delay at the start, then each frame with the progress from 0 to exactly 1, then at the end.
// In scaled game time.
class AsyncRunner : public engine::Living {
public:
    explicit AsyncRunner(const engine::FrameTime& time) : m_time(time) {}

    AsyncRunner& SetDelay(float seconds);
    AsyncRunner& SetDuration(float seconds);
    AsyncRunner& SetStartCallback(std::function<void()> callback);
    AsyncRunner& SetUpdateCallback(std::function<void(float progress)> callback);
    AsyncRunner& SetCompleteCallback(std::function<void()> callback);
    void Reset();

    engine::Task<> RunAsync();

private:
    const engine::FrameTime& m_time;
    std::function<void()> m_startCallback;
    std::function<void(float)> m_updateCallback;
    std::function<void()> m_completeCallback;
    float m_delay = 0;
    float m_duration = 0;
};

}  // namespace framework
