/*
 * Moves a view through its life cycle with a state machine that is laid down in static tables. A
 * Try method starts one transition and names the resting state beyond it; hooks queue the
 * completions in between, and when that state is reached the caller's delegate is called and the
 * request cleared. One request at a time is held in m_activeRequest. Beside this, the view keeps a
 * list of inputs, which it renews when its parent state changes and tells whether they may be
 * used. Steps that wait for something advance through Update.
 */
#include "kit/framework/flow/flow_view.h"

#include "kit/framework/flow/flow_state.h"

namespace framework {

// The tables are static, so the returned reference stays good and all views share them. The hooks
// are pointers to virtual members: called on a view, they run the override of its subclass.
const FlowView::FSM::Structure& FlowView::LifeCycle() {
    // After the state come its hooks for first entry, entry, update and exit. The six states that
    // are merely passed through also name the transition that completes them.
    static constexpr FSM::State k_states[] = {
        {.state = State::Uninitialized},
        {State::Initializing, nullptr, &FlowView::StateEntry_Initializing, &FlowView::StateUpdate_Initializing,
         &FlowView::StateExit_Initializing, Transition::CompleteInitialization},
        {State::Dismissed, &FlowView::StateFirstEntry_Dismissed, &FlowView::StateEntry_Dismissed, &FlowView::StateUpdate_Dismissed,
         &FlowView::StateExit_Dismissed},
        {State::Presenting, &FlowView::StateFirstEntry_Presenting, &FlowView::StateEntry_Presenting, &FlowView::StateUpdate_Presenting,
         &FlowView::StateExit_Presenting, Transition::CompletePresentation},
        {State::Presented, &FlowView::StateFirstEntry_Presented, &FlowView::StateEntry_Presented, &FlowView::StateUpdate_Presented,
         &FlowView::StateExit_Presented},
        {State::Interactive, &FlowView::StateFirstEntry_Interactive, &FlowView::StateEntry_Interactive, &FlowView::StateUpdate_Interactive,
         &FlowView::StateExit_Interactive},
        {State::Backgrounding, &FlowView::StateFirstEntry_Backgrounding, &FlowView::StateEntry_Backgrounding,
         &FlowView::StateUpdate_Backgrounding, &FlowView::StateExit_Backgrounding, Transition::CompleteBackgrounding},
        {State::Backgrounded, &FlowView::StateFirstEntry_Backgrounded, &FlowView::StateEntry_Backgrounded,
         &FlowView::StateUpdate_Backgrounded, &FlowView::StateExit_Backgrounded},
        {State::Foregrounding, &FlowView::StateFirstEntry_Foregrounding, &FlowView::StateEntry_Foregrounding,
         &FlowView::StateUpdate_Foregrounding, &FlowView::StateExit_Foregrounding, Transition::CompleteForegrounding},
        {State::Dismissing, &FlowView::StateFirstEntry_Dismissing, &FlowView::StateEntry_Dismissing, &FlowView::StateUpdate_Dismissing,
         &FlowView::StateExit_Dismissing, Transition::CompleteDismissal},
        {State::Destroying, &FlowView::StateFirstEntry_Destroying, &FlowView::StateEntry_Destroying, &FlowView::StateUpdate_Destroying,
         &FlowView::StateExit_Destroying, Transition::CompleteDestruction},
    };
    // Presented is the hub: interaction, backgrounding and dismissal start there, so an
    // Interactive view must end its interaction before it can be dismissed. The way from
    // Interactive to Destroyed takes five transitions: EndInteraction, Dismiss, CompleteDismissal,
    // Destroy, CompleteDestruction. Dismissal leads back to Dismissed, from where the view can be
    // presented again.
    static constexpr FSM::Transition k_transitions[] = {
        {Transition::Initialize, State::Uninitialized, State::Initializing, &FlowView::TransitionAction_Initialize},
        {Transition::CompleteInitialization, State::Initializing, State::Dismissed, &FlowView::TransitionAction_CompleteInitialization},
        {Transition::Present, State::Dismissed, State::Presenting, &FlowView::TransitionAction_Present},
        {Transition::CompletePresentation, State::Presenting, State::Presented, &FlowView::TransitionAction_CompletePresentation},
        {Transition::BeginInteraction, State::Presented, State::Interactive, &FlowView::TransitionAction_BeginInteraction},
        {Transition::Background, State::Presented, State::Backgrounding, &FlowView::TransitionAction_Background},
        {Transition::CompleteBackgrounding, State::Backgrounding, State::Backgrounded, &FlowView::TransitionAction_CompleteBackgrounding},
        {Transition::Foreground, State::Backgrounded, State::Foregrounding, &FlowView::TransitionAction_Foreground},
        {Transition::CompleteForegrounding, State::Foregrounding, State::Presented, &FlowView::TransitionAction_CompleteForegrounding},
        {Transition::EndInteraction, State::Interactive, State::Presented, &FlowView::TransitionAction_EndInteraction},
        {Transition::Dismiss, State::Presented, State::Dismissing, &FlowView::TransitionAction_Dismiss},
        {Transition::CompleteDismissal, State::Dismissing, State::Dismissed, &FlowView::TransitionAction_CompleteDismissal},
        {Transition::Destroy, State::Dismissed, State::Destroying, &FlowView::TransitionAction_Destroy},
        {Transition::CompleteDestruction, State::Destroying, State::Destroyed, &FlowView::TransitionAction_CompleteDestruction},
    };
    static constexpr FSM::Structure k_structure = {
        .states = k_states,
        .transitions = k_transitions,
        .onFailure = &FlowView::OnHookFailed,
        .onTransitionComplete = &FlowView::OnFSMStateEntered,
    };
    return k_structure;
}

// The machine is started in the body, when m_activeRequest and the other members declared after
// m_FSM exist, because its callbacks use them. Overrides of a subclass can't be reached from here
// yet.
FlowView::FlowView() : m_FSM(*this, LifeCycle()) { m_FSM.Start(); }

FlowView::~FlowView() = default;

// The target is Dismissed, not Initializing, so the request spans two transitions: Initialize,
// then CompleteInitialization. The delegate is called after the second.
FlowView::RequestStatus FlowView::TryInitialize(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Initialize, State::Dismissed, onResult);
}

FlowView::RequestStatus FlowView::TryPresent(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Present, State::Presented, onResult);
}

// A single transition leads to the target, with no completion to wait for, so the caller gets a
// status and no delegate.
FlowView::RequestStatus FlowView::TryBeginInteraction() {
    return TryTransitionTowardsState(Transition::BeginInteraction, State::Interactive, {});
}

FlowView::RequestStatus FlowView::TryEndInteraction() {
    return TryTransitionTowardsState(Transition::EndInteraction, State::Presented, {});
}

FlowView::RequestStatus FlowView::TryPauseInteraction() {
    return TryTransitionTowardsState(Transition::PauseInteraction, State::Presented, {});
}

FlowView::RequestStatus FlowView::TryResumeInteraction() {
    return TryTransitionTowardsState(Transition::ResumeInteraction, State::Interactive, {});
}

FlowView::RequestStatus FlowView::TryBackground(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Background, State::Backgrounded, onResult);
}

FlowView::RequestStatus FlowView::TryForeground(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Foreground, State::Presented, onResult);
}

FlowView::RequestStatus FlowView::TryDismiss(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Dismiss, State::Dismissed, onResult);
}

FlowView::RequestStatus FlowView::TryDestroy(const ResultDelegate& onResult) {
    return TryTransitionTowardsState(Transition::Destroy, State::Destroyed, onResult);
}

// All Try methods end here, so they share the one request and its rule that a second has to wait
// for the first.
FlowView::RequestStatus FlowView::TryTransitionTowardsState(Transition transition, State target, const ResultDelegate& onResult) {
    return m_activeRequest.Make(m_FSM, transition, target, onResult);
}

void FlowView::DismissAtOnce() {
    using enum Transition;
    // The steps stand in the order of the life cycle, and those that don't fit the current state
    // are skipped, so one pass is enough. A Backgrounding view takes CompleteBackgrounding,
    // Foreground, CompleteForegrounding, Dismiss and CompleteDismissal. The check is made anew
    // before each step, since a hook may have queued a completion that has already moved the view
    // on.
    for (const Transition step :
         {CompletePresentation, CompleteBackgrounding, Foreground, CompleteForegrounding, EndInteraction, Dismiss, CompleteDismissal}) {
        if (m_FSM.CanTransition(step)) m_FSM.TryTransition(step);
    }
}

// Called after a transition in which a hook has thrown: shows or hides the view and sets its inputs all the same, so that the
// player can go on.
void FlowView::OnHookFailed() {
    const State state = CurrentState();
    const bool isSeen = state == State::Presented || state == State::Interactive;
    // In a state that is passed through, such as Presenting, the picture is left as it is; the
    // inputs are still switched off below.
    if (isSeen || state == State::Dismissed) engine::Guarded(typeid(*this), [&] { SetSeen(isSeen); });
    if (state == State::Dismissed) OnWontBeSeen();
    SetInputState(state == State::Interactive ? FlowInputState::Interactive : FlowInputState::Unresponsive);
    // Comes after SetInputState, because the inputs found now are given the value of m_inputState
    // when they are registered.
    if (isSeen) OnParentFlowStateChanged();
}

void FlowView::OnFSMStateEntered(Transition transition) {
    // Transitions on the way don't count: for TryPresent, entering Presenting leaves the request
    // open, and entering Presented ends it.
    if (!m_activeRequest.IsReachedBy(transition, CurrentState())) return;
    // The delegate is copied and the request cleared only after the call, so a request made from
    // inside still meets the old one.
    const ResultDelegate onResult = m_activeRequest.Delegate();
    engine::Guarded(typeid(*this), [&] { onResult({FlowViewTransitionRequestStatusEnum::OK_Complete, {}}); });
    m_activeRequest.Clear();
}

void FlowView::SetParentFlowState(engine::Maybe<FlowState> state) {
    if (state == ParentFlowState()) return;
    // Stored before the call below, which reads it to decide whether to look for inputs. Without a
    // state, the old inputs are let go and no new ones are taken.
    m_parentFlowState = state.Get();
    OnParentFlowStateChanged();
}

void FlowView::OnParentFlowStateChanged() {
    // Letting go of the old inputs first keeps one that is found again from being listed twice.
    DeregisterAllInputs();
    if (ParentFlowState()) RegisterInputs(FindEmbeddedInputs());
}

void FlowView::RegisterInputs(const engine::List<IFlowInput*>& inputs) {
    for (IFlowInput* input : inputs) {
        input->Integrate();
        input->SetParentView(*this);
        // A new input gets the current state at once; otherwise it would learn of it only at the
        // next change.
        input->SetParentState(m_inputState);
        m_inputs.Add(input);
    }
}

void FlowView::DeregisterInputs(const engine::List<IFlowInput*>& inputs) {
    for (IFlowInput* input : inputs) {
        // The input may have been registered by another view since. Then its parent stays, and it
        // just leaves this view's list.
        if (input->ParentView().Get() == this) input->SetParentView(nullptr);
        m_inputs.Remove(input);
    }
}

void FlowView::DeregisterAllInputs() {
    // Walks over a copy, because DeregisterInputs removes from m_inputs. Entries that no longer
    // refer to an input are skipped here and dropped by the clear below.
    for (const auto& input : engine::List<engine::Ref<IFlowInput>>(m_inputs)) {
        if (input) DeregisterInputs({input.Get()});
    }
    m_inputs.clear();
}

void FlowView::SetInputState(FlowInputState state) {
    if (state == m_inputState) return;
    // Set before the inputs are told, as OnInputStateChanged passes on the member. An unchanged
    // state is not sent again.
    m_inputState = state;
    OnInputStateChanged();
}

void FlowView::OnInputStateChanged() {
    // The copy keeps the loop valid if an input registers or deregisters others in response. Each
    // call is guarded by itself, so that a failing input doesn't stop the rest.
    for (const auto& input : engine::List<engine::Ref<IFlowInput>>(m_inputs)) {
        if (input) engine::Guarded(typeid(*this), [&] { input->SetParentState(m_inputState); });
    }
}

void FlowView::SendMessageToParentFlowState(std::shared_ptr<const IFlowMessage> message) {
    // Without a parent state the message is dropped.
    if (const auto state = ParentFlowState()) state->ReceiveMessage(std::move(message));
}

void FlowView::Update() {
    m_FSM.Update();
    // Comes after the machine's update, so that a request completed in this frame has been
    // answered and cleared before it is checked.
    m_activeRequest.FailIfOvertaken(m_FSM);
}

}  // namespace framework
