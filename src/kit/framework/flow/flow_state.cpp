#include "kit/framework/flow/flow_state.h"

#include "engine/base/type_name.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/flow_utils.h"

namespace framework {

const FlowState::FSM::Structure& FlowState::LifeCycle() {
    static constexpr FSM::State k_states[] = {
        {.state = State::Uninitialized},
        {State::Initializing, nullptr, &FlowState::StateEntry_Initializing, &FlowState::StateUpdate_Initializing,
         &FlowState::StateExit_Initializing, Transition::CompleteInitialization},
        {State::Unattached, &FlowState::StateFirstEntry_Unattached, &FlowState::StateEntry_Unattached, &FlowState::StateUpdate_Unattached,
         &FlowState::StateExit_Unattached},
        {State::Attaching, &FlowState::StateFirstEntry_Attaching, &FlowState::StateEntry_Attaching, &FlowState::StateUpdate_Attaching,
         &FlowState::StateExit_Attaching, Transition::CompleteAttachment},
        {State::Attached, &FlowState::StateFirstEntry_Attached, &FlowState::StateEntry_Attached, &FlowState::StateUpdate_Attached,
         &FlowState::StateExit_Attached},
        {State::Active, &FlowState::StateFirstEntry_Active, &FlowState::StateEntry_Active, &FlowState::StateUpdate_Active,
         &FlowState::StateExit_Active},
        {State::Busy, &FlowState::StateFirstEntry_Busy, &FlowState::StateEntry_Busy, &FlowState::StateUpdate_Busy,
         &FlowState::StateExit_Busy, Transition::ExitBusy},
        {State::Backgrounding, &FlowState::StateFirstEntry_Backgrounding, &FlowState::StateEntry_Backgrounding,
         &FlowState::StateUpdate_Backgrounding, &FlowState::StateExit_Backgrounding, Transition::CompleteBackgrounding},
        {State::Backgrounded, &FlowState::StateFirstEntry_Backgrounded, &FlowState::StateEntry_Backgrounded,
         &FlowState::StateUpdate_Backgrounded, &FlowState::StateExit_Backgrounded},
        {State::Foregrounding, &FlowState::StateFirstEntry_Foregrounding, &FlowState::StateEntry_Foregrounding,
         &FlowState::StateUpdate_Foregrounding, &FlowState::StateExit_Foregrounding, Transition::CompleteForegrounding},
        {State::Deactivated, &FlowState::StateFirstEntry_Deactivated, &FlowState::StateEntry_Deactivated,
         &FlowState::StateUpdate_Deactivated, &FlowState::StateExit_Deactivated},
        {State::Detaching, &FlowState::StateFirstEntry_Detaching, &FlowState::StateEntry_Detaching, &FlowState::StateUpdate_Detaching,
         &FlowState::StateExit_Detaching, Transition::CompleteDetachment},
    };
    static constexpr FSM::Transition k_transitions[] = {
        {Transition::Initialize, State::Uninitialized, State::Initializing, &FlowState::TransitionAction_Initialize},
        {Transition::CompleteInitialization, State::Initializing, State::Unattached, &FlowState::TransitionAction_CompleteInitialization},
        {Transition::Attach, State::Unattached, State::Attaching, &FlowState::TransitionAction_Attach},
        {Transition::CompleteAttachment, State::Attaching, State::Attached, &FlowState::TransitionAction_CompleteAttachment},
        {Transition::Activate, State::Attached, State::Active, &FlowState::TransitionAction_Activate},
        {Transition::EnterBusy, State::Active, State::Busy, &FlowState::TransitionAction_EnterBusy},
        {Transition::ExitBusy, State::Busy, State::Active, &FlowState::TransitionAction_ExitBusy},
        {Transition::Background, State::Deactivated, State::Backgrounding, &FlowState::TransitionAction_Background},
        {Transition::CompleteBackgrounding, State::Backgrounding, State::Backgrounded, &FlowState::TransitionAction_CompleteBackgrounding},
        {Transition::Foreground, State::Backgrounded, State::Foregrounding, &FlowState::TransitionAction_Foreground},
        {Transition::CompleteForegrounding, State::Foregrounding, State::Attached, &FlowState::TransitionAction_CompleteForegrounding},
        {Transition::Deactivate, State::Active, State::Deactivated, &FlowState::TransitionAction_Deactivate},
        {Transition::Detach, State::Deactivated, State::Detaching, &FlowState::TransitionAction_Detach},
        {Transition::CompleteDetachment, State::Detaching, State::Unattached, &FlowState::TransitionAction_CompleteDetachment},
    };
    static constexpr FSM::Structure k_structure = {
        .states = k_states,
        .transitions = k_transitions,
        .onFailure = &FlowState::OnHookFailed,
        .onTransitionComplete = &FlowState::OnFSMStateEntered,
    };
    return k_structure;
}

FlowState::FlowState() : m_FSM(*this, LifeCycle()) { m_FSM.Start(); }

FlowState::~FlowState() = default;

std::string FlowState::Name() const { return engine::SimpleTypeName(typeid(*this)); }

FlowState::RequestStatus FlowState::TryInitialize(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Initialize, State::Unattached, onResult);
}

FlowState::RequestStatus FlowState::TryAttach(FlowStack& stack, const ResultDelegate& onResult) {
    if (m_stack && m_stack.Get() != &stack) return {FlowStateTransitionRequestStatusEnum::Error_AlreadyStacked, {}};

    m_stack = stack;
    const RequestStatus status = TryTransitionTowardsState(Transition::Attach, State::Attached, onResult);
    if (FlowUtils::IsError(status.status)) m_stack = nullptr;
    return status;
}

FlowState::RequestStatus FlowState::TryActivate(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Activate, State::Active, onResult);
}

FlowState::RequestStatus FlowState::TryBusy(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::EnterBusy, State::Busy, onResult);
}

FlowState::RequestStatus FlowState::TryUnbusy(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::ExitBusy, State::Active, onResult);
}

FlowState::RequestStatus FlowState::TryBackground(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Background, State::Backgrounded, onResult);
}

FlowState::RequestStatus FlowState::TryForeground(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Foreground, State::Attached, onResult);
}

FlowState::RequestStatus FlowState::TryDeactivate(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Deactivate, State::Deactivated, onResult);
}

FlowState::RequestStatus FlowState::TryDetach(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Detach, State::Unattached, onResult);
}

FlowState::RequestStatus FlowState::TryTransitionTowardsState(Transition transition, State target, const ResultDelegate& onResult) {
    return m_activeRequest.Make(m_FSM, transition, target, onResult);
}

// A hook that threw may not have come to the call that moves its view along, so the view is asked for that step here.
void FlowState::OnHookFailed() {
    const auto view = View();
    if (!view) return;
    switch (CurrentState()) {
        case State::Deactivated: view->TryEndInteraction(); break;
        case State::Backgrounded: view->TryBackground(); break;
        case State::Attached: view->TryForeground(); break;
        case State::Unattached:
            if (m_stack) view->DismissAtOnce();
            break;
        default: break;
    }
}

void FlowState::OnFSMStateEntered(Transition transition) {
    const State entered = CurrentState();
    if (m_stack) m_stack->OnFlowStateFSMStateChanged(*this, entered);
    if (!m_activeRequest.IsReachedBy(transition, entered)) return;

    // The request is cleared before its caller hears of the result, so that the caller can make the next one at once.
    const ResultDelegate onResult = m_activeRequest.Delegate();
    m_activeRequest.Clear();
    onResult({FlowStateTransitionRequestStatusEnum::OK_Complete, {}});
}

void FlowState::ReceiveMessage(std::shared_ptr<const IFlowMessage> message) {
    if (m_messageFilterList.Filter(*message)) m_messageQueue.Add(std::move(message));
}

void FlowState::Update() {
    if (const auto view = View()) {
        view->Update();
        // A state whose hook has failed goes on at once, and is active before its view is there.
        const bool isLate = CurrentState() == State::Active && view->CurrentState() == FlowView::State::Presented;
        if (isLate) view->TryBeginInteraction();
    }
    m_FSM.Update();
    ClearMessages();
    m_activeRequest.FailIfOvertaken(m_FSM);
}

void FlowState::ProcessMessages() {
    const std::size_t count = m_messageQueue.size();
    for (std::size_t i = 0; i < count && CurrentState() == State::Active; ++i) {
        const std::shared_ptr<const IFlowMessage> message = m_messageQueue[i];
        auto result = IFlowMessage::ProcessResult::Error;
        engine::Guarded(typeid(*this), [&] { result = ProcessMessage(*message); });
        if (m_stack) m_stack->OnFlowMessageProcessed(*message, *this, result);
        if (result == IFlowMessage::ProcessResult::OK_Ignored)
            foundation::LogUtils::DebugLog(Name() + " doesn't answer \"" + message->AsString() + "\"");
        if (result == IFlowMessage::ProcessResult::OK_ActionedExclusive) return;
    }
}

}  // namespace framework
