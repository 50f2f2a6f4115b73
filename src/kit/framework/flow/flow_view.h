#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "kit/framework/flow/i_flow_input.h"
#include "kit/framework/flow/transition_request.h"

namespace framework {

class FlowState;
class IFlowMessage;

enum class FlowViewFSMStateEnum {
    Uninitialized,
    Initializing,
    Dismissed,  // ready, not to be seen
    Presenting,
    Presented,    // seen, not yet to be used
    Interactive,  // its inputs work
    Backgrounding,
    Backgrounded,
    Foregrounding,
    Hiding,
    Hidden,
    Reappearing,
    ReadyToDismiss,
    Dismissing,
    Destroying,
    Destroyed
};

enum class FlowViewFSMTransitionEnum {
    Initialize,
    CompleteInitialization,
    Present,
    CompletePresentation,
    BeginInteraction,
    PauseInteraction,
    ResumeInteraction,
    Background,
    CompleteBackgrounding,
    Foreground,
    CompleteForegrounding,
    Hide,
    CompleteHiding,
    Reappear,
    CompleteReappearing,
    EndInteraction,
    Dismiss,
    CompleteDismissal,
    Destroy,
    CompleteDestruction
};

enum class FlowViewTransitionRequestStatusEnum { OK_InProgress, OK_Complete, Error_InvalidTransition, Error_TransitionInProgress };

// What the player sees of a flow state, moved along with it. Its inputs reach the state as messages only. The
// presentations that derive from it complete the steps: at once, or when an animation has ended.
class FlowView : public engine::Living {
public:
    using State = FlowViewFSMStateEnum;
    using Transition = FlowViewFSMTransitionEnum;
    using Request = TransitionRequest<State, Transition, FlowViewTransitionRequestStatusEnum>;
    using RequestStatus = Request::Status;
    using ResultDelegate = Request::ResultDelegate;

    ~FlowView() override;

    State CurrentState() const { return m_FSM.CurrentState(); }
    bool Initialized() const { return CurrentState() > State::Initializing; }

    // The steps of the life cycle, made by the view's state. A request made inside the delegate of the one before is
    // refused: a view is free again only after it has called.
    RequestStatus TryInitialize(const ResultDelegate& onResult = {});
    RequestStatus TryPresent(const ResultDelegate& onResult = {});
    RequestStatus TryBeginInteraction();
    RequestStatus TryEndInteraction();
    RequestStatus TryPauseInteraction();
    RequestStatus TryResumeInteraction();
    RequestStatus TryBackground(const ResultDelegate& onResult = {});
    RequestStatus TryForeground(const ResultDelegate& onResult = {});
    RequestStatus TryDismiss(const ResultDelegate& onResult = {});
    RequestStatus TryDestroy(const ResultDelegate& onResult = {});

    // Takes the view to Dismissed, from wherever it is and without waiting for anything: when nobody will update it any more.
    void DismissAtOnce();

    // Called when the view is about to be seen, for the first time or again.
    virtual void OnWillForeground() {}
    // Called when the view isn't seen after all, because its state has failed before.
    virtual void OnWontBeSeen() {}

    // The state that the view belongs to. A new one makes the view look for its inputs anew.
    engine::Maybe<FlowState> ParentFlowState() const { return m_parentFlowState.Get(); }
    void SetParentFlowState(engine::Maybe<FlowState> state);
    void SendMessageToParentFlowState(std::shared_ptr<const IFlowMessage> message);

    // Whether the player can use the view's inputs. The view tells all of them.
    FlowInputState InputState() const { return m_inputState; }
    void SetInputState(FlowInputState state);
    void RegisterInputs(const engine::List<IFlowInput*>& inputs);
    // Lets inputs go. One that serves another view by now, as shared buttons do, goes on serving that.
    void DeregisterInputs(const engine::List<IFlowInput*>& inputs);

    // Called once a frame by the view's state.
    void Update();

protected:
    using FSM = ExecFSM<FlowView, State, Transition>;

    FlowView();

    // Shows or hides the view at once, whatever has been done of it already: a hook that was to do so has failed.
    virtual void SetSeen(bool /*isSeen*/) {}

    virtual engine::List<IFlowInput*> FindEmbeddedInputs() { return {}; }
    virtual void OnParentFlowStateChanged();
    virtual void OnInputStateChanged();

    // Asks for a completion, so that it follows the running transition or this update.
    void QueueTransition(Transition transition) { m_FSM.TryLatentTransition(transition); }

    virtual void TransitionAction_Initialize() {}
    virtual void StateEntry_Initializing() {}
    virtual void StateUpdate_Initializing() {}
    virtual void StateExit_Initializing() {}
    virtual void TransitionAction_CompleteInitialization() {}
    virtual void StateFirstEntry_Dismissed() {}
    virtual void StateEntry_Dismissed() {}
    virtual void StateUpdate_Dismissed() {}
    virtual void StateExit_Dismissed() {}
    virtual void TransitionAction_Present() {}
    virtual void StateFirstEntry_Presenting() {}
    virtual void StateEntry_Presenting() {}
    virtual void StateUpdate_Presenting() {}
    virtual void StateExit_Presenting() {}
    virtual void TransitionAction_CompletePresentation() {}
    virtual void StateFirstEntry_Presented() {}
    virtual void StateEntry_Presented() {}
    virtual void StateUpdate_Presented() {}
    virtual void StateExit_Presented() {}
    virtual void TransitionAction_BeginInteraction() {}
    virtual void StateFirstEntry_Interactive() {}
    virtual void StateEntry_Interactive() {}
    virtual void StateUpdate_Interactive() {}
    virtual void StateExit_Interactive() {}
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
    virtual void TransitionAction_EndInteraction() {}
    virtual void TransitionAction_Dismiss() {}
    virtual void StateFirstEntry_Dismissing() {}
    virtual void StateEntry_Dismissing() {}
    virtual void StateUpdate_Dismissing() {}
    virtual void StateExit_Dismissing() {}
    virtual void TransitionAction_CompleteDismissal() {}
    virtual void TransitionAction_Destroy() {}
    virtual void StateFirstEntry_Destroying() {}
    virtual void StateEntry_Destroying() {}
    virtual void StateUpdate_Destroying() {}
    virtual void StateExit_Destroying() {}
    virtual void TransitionAction_CompleteDestruction() {}

private:
    static const FSM::Structure& LifeCycle();

    RequestStatus TryTransitionTowardsState(Transition transition, State target, const ResultDelegate& onResult);
    void OnHookFailed();
    void OnFSMStateEntered(Transition transition);
    void DeregisterAllInputs();

    FSM m_FSM;
    Request m_activeRequest;
    engine::Ref<FlowState> m_parentFlowState;
    FlowInputState m_inputState = FlowInputState::Unresponsive;
    engine::List<engine::Ref<IFlowInput>> m_inputs;
};

}  // namespace framework
