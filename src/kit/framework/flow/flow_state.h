#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "kit/framework/flow/flow_message.h"
#include "kit/framework/flow/flow_message_filters.h"
#include "kit/framework/flow/transition_request.h"

namespace framework {

class FlowStack;
class FlowView;
class IFlowViewProvider;

enum class FlowStateFSMStateEnum {
    Uninitialized,
    Initializing,
    Unattached,  // ready, but on no stack; also when it has left one
    Attaching,
    Attached,  // on the stack and shown, not yet active
    Active,    // the running step: it gets its messages
    Busy,      // active, but waiting for work of its own: gets none
    Backgrounding,
    Backgrounded,  // covered by another state
    Foregrounding,
    Deactivated,  // on its way out or into the background
    Detaching
};

enum class FlowStateFSMTransitionEnum {
    Initialize,
    CompleteInitialization,
    Attach,
    CompleteAttachment,
    Activate,
    EnterBusy,
    ExitBusy,
    Background,
    CompleteBackgrounding,
    Foreground,
    CompleteForegrounding,
    Deactivate,
    Detach,
    CompleteDetachment
};

enum class FlowStateTransitionRequestStatusEnum {
    OK_InProgress,
    OK_Complete,
    Error_InvalidTransition,
    Error_TransitionInProgress,
    Error_AlreadyStacked
};

// One step of the game's flow: a screen, a popup, a wait, a junction that picks the next step. A FlowStack moves it
// through its life cycle by requests; subclasses say in its hooks what happens on the way. Nearly all of them derive from
// FSBase, which completes the steps and drives a view.
//
// A hook that throws is logged, and the life cycle goes on. States are made through the Life of their scene, so one that
// has left the stack stays readable.
class FlowState : public engine::Living {
public:
    using State = FlowStateFSMStateEnum;
    using Transition = FlowStateFSMTransitionEnum;
    using Request = TransitionRequest<State, Transition, FlowStateTransitionRequestStatusEnum>;
    using RequestStatus = Request::Status;
    using ResultDelegate = Request::ResultDelegate;

    FlowState();
    ~FlowState() override;

    // The class's own name, by which analytics know the step.
    virtual std::string Name() const;
    State CurrentState() const { return m_FSM.CurrentState(); }
    bool Initialized() const { return CurrentState() > State::Initializing; }
    engine::Maybe<FlowStack> Stack() const { return m_stack; }
    engine::Maybe<FlowView> View() const { return m_view.Get(); }

    // Whether the next state must wait with its arrival until this one has left.
    virtual bool OccupySpace() const { return true; }
    // Called before the state comes onto the stack, and before the state above it is taken off.
    virtual void OnWillAttach() {}
    virtual void OnWillForeground() {}

    // The steps of the life cycle, made by the stack. The answer tells whether the step is done; the delegate hears when it
    // is. Only one is worked on at a time.
    RequestStatus TryInitialize(const ResultDelegate& onResult = {});
    RequestStatus TryAttach(FlowStack& stack, const ResultDelegate& onResult = {});
    RequestStatus TryActivate(const ResultDelegate& onResult = {});
    RequestStatus TryBackground(const ResultDelegate& onResult = {});
    RequestStatus TryForeground(const ResultDelegate& onResult = {});
    RequestStatus TryDeactivate(const ResultDelegate& onResult = {});
    RequestStatus TryDetach(const ResultDelegate& onResult = {});
    // The state itself becomes busy, and ready again. A busy state stays on top until it is ready.
    RequestStatus TryBusy(const ResultDelegate& onResult = {});
    RequestStatus TryUnbusy(const ResultDelegate& onResult = {});

    // Messages reach an active state in its next update, if the filters let them through. All others are dropped.
    FlowMessageFilterList& MessageFilterList() { return m_messageFilterList; }
    void ReceiveMessage(std::shared_ptr<const IFlowMessage> message);

    // Called once a frame by the stack.
    void Update();

protected:
    using FSM = ExecFSM<FlowState, State, Transition>;

    // Hands the waiting messages to ProcessMessage, while the state is active and until one is actioned exclusively.
    void ProcessMessages();
    void ClearMessages() { m_messageQueue.clear(); }
    virtual IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage&) { return IFlowMessage::ProcessResult::OK_Ignored; }

    // Asks for a completion, so that it follows the running transition or this update.
    bool QueueTransition(Transition transition) { return m_FSM.TryLatentTransition(transition) == FSMTransitionRequestResult::OK_Pending; }

    virtual void TransitionAction_Initialize() {}
    virtual void StateEntry_Initializing() {}
    virtual void StateUpdate_Initializing() {}
    virtual void StateExit_Initializing() {}
    virtual void TransitionAction_CompleteInitialization() {}
    virtual void StateFirstEntry_Unattached() {}
    virtual void StateEntry_Unattached() {}
    virtual void StateUpdate_Unattached() {}
    virtual void StateExit_Unattached() {}
    virtual void TransitionAction_Attach() {}
    virtual void StateFirstEntry_Attaching() {}
    virtual void StateEntry_Attaching() {}
    virtual void StateUpdate_Attaching() {}
    virtual void StateExit_Attaching() {}
    virtual void TransitionAction_CompleteAttachment() {}
    virtual void StateFirstEntry_Attached() {}
    virtual void StateEntry_Attached() {}
    virtual void StateUpdate_Attached() {}
    virtual void StateExit_Attached() {}
    virtual void TransitionAction_Activate() {}
    virtual void StateFirstEntry_Active() {}
    virtual void StateEntry_Active() {}
    virtual void StateUpdate_Active() {}
    virtual void StateExit_Active() {}
    virtual void TransitionAction_EnterBusy() {}
    virtual void StateFirstEntry_Busy() {}
    virtual void StateEntry_Busy() {}
    virtual void StateUpdate_Busy() {}
    virtual void StateExit_Busy() {}
    virtual void TransitionAction_ExitBusy() {}
    virtual void TransitionAction_Background() {}
    virtual void StateFirstEntry_Backgrounding() {}
    virtual void StateEntry_Backgrounding() {}
    virtual void StateUpdate_Backgrounding() {}
    virtual void StateExit_Backgrounding() {}
    virtual void TransitionAction_CompleteBackgrounding() {}
    virtual void StateFirstEntry_Backgrounded() {}
    virtual void StateEntry_Backgrounded() {}
    virtual void StateUpdate_Backgrounded() {}
    virtual void StateExit_Backgrounded() {}
    virtual void TransitionAction_Foreground() {}
    virtual void StateFirstEntry_Foregrounding() {}
    virtual void StateEntry_Foregrounding() {}
    virtual void StateUpdate_Foregrounding() {}
    virtual void StateExit_Foregrounding() {}
    virtual void TransitionAction_CompleteForegrounding() {}
    virtual void TransitionAction_Deactivate() {}
    virtual void StateFirstEntry_Deactivated() {}
    virtual void StateEntry_Deactivated() {}
    virtual void StateUpdate_Deactivated() {}
    virtual void StateExit_Deactivated() {}
    virtual void TransitionAction_Detach() {}
    virtual void StateFirstEntry_Detaching() {}
    virtual void StateEntry_Detaching() {}
    virtual void StateUpdate_Detaching() {}
    virtual void StateExit_Detaching() {}
    virtual void TransitionAction_CompleteDetachment() {}

    engine::Ref<FlowView> m_view;
    std::unique_ptr<IFlowViewProvider> m_viewProvider;

private:
    static const FSM::Structure& LifeCycle();

    RequestStatus TryTransitionTowardsState(Transition transition, State target, const ResultDelegate& onResult);
    void OnHookFailed();
    void OnFSMStateEntered(Transition transition);

    FSM m_FSM;
    Request m_activeRequest;
    engine::Maybe<FlowStack> m_stack;
    engine::List<std::shared_ptr<const IFlowMessage>> m_messageQueue;
    FlowMessageFilterList m_messageFilterList;
};

}  // namespace framework
