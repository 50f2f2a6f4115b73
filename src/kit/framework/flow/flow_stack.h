#pragma once

#include <deque>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/living.h"
#include "engine/base/ref.h"
#include "kit/framework/flow/flow_state.h"
#include "kit/framework/state_machine/exec_fsm.h"

namespace framework {

enum class FlowStackOperationType { Push, Pop, Swap };

enum class FlowStackRequestResponseEnum { AcceptedImmediate, AcceptedPending, Rejected };

struct FlowStackRequest {
    FlowStackOperationType type;
    engine::Maybe<FlowState> state;  // the state that comes onto the stack; none for a pop
};

struct FlowStackRequestResponse {
    FlowStackRequest request;
    FlowStackRequestResponseEnum response;

    bool Accepted() const { return response != FlowStackRequestResponseEnum::Rejected; }
};

enum class FlowStackFSMStateEnum { Ready, Pushing, Popping, Swapping };
enum class FlowStackFSMTransitionEnum { Push, CompletePush, Pop, CompletePop, Swap, CompleteSwap };

// The screens and steps of one scene, one above the other; the top one runs. It brings a state on top, takes the top one
// off, or swaps it for another: one operation at a time, each through the life cycles of the states that come and go.
// Requests made meanwhile wait their turn.
//
// The stack always comes back to Ready by itself. It looks at its states anew in every update and knows the next step from
// wherever they are; a top state that is busy leaves as soon as it is ready.
class FlowStack : public engine::Living {
public:
    static constexpr std::size_t k_queueSize = 10;

    FlowStack();

    FlowStackRequestResponse Push(FlowState& state) { return RequestOperation({FlowStackOperationType::Push, state}); }
    FlowStackRequestResponse Pop() { return RequestOperation({FlowStackOperationType::Pop, {}}); }
    FlowStackRequestResponse Swap(FlowState& state) { return RequestOperation({FlowStackOperationType::Swap, state}); }
    // Asks for an operation. It is rejected and logged when it makes no sense: nothing to pop, or a state that is on a stack already. It is
    // rejected without a word when too many are waiting.
    FlowStackRequestResponse RequestOperation(const FlowStackRequest& request);

    FlowStackFSMStateEnum State() const { return m_FSM.CurrentState(); }
    bool ReadyForRequest() const { return State() == FlowStackFSMStateEnum::Ready; }
    engine::Maybe<FlowState> Top() const { return FromTop(0); }
    engine::Maybe<FlowState> UnderTop() const { return FromTop(1); }

    // Raised after each operation, with the new top or none.
    engine::Listeners<engine::Maybe<FlowState>> FlowStackTopStateChangedEvent;
    // Raised for what happens to the states of this stack.
    engine::Listeners<FlowState&, FlowStateFSMStateEnum> FlowStateFSMChangedEvent;
    engine::Listeners<const IFlowMessage&, FlowState&, IFlowMessage::ProcessResult> FlowMessageProcessedEvent;

    // Called once a frame by the flow service: takes up one waiting request, then updates the states from the top down.
    void Update();

    // The states tell the stack what happens to them.
    void OnFlowStateFSMStateChanged(FlowState& state, FlowStateFSMStateEnum newState);
    void OnFlowMessageProcessed(const IFlowMessage& message, FlowState& state, IFlowMessage::ProcessResult result);

private:
    using FSM = ExecFSM<FlowStack, FlowStackFSMStateEnum, FlowStackFSMTransitionEnum>;

    static const FSM::Structure& Operations();

    engine::Maybe<FlowState> FromTop(std::size_t depth) const;
    void StartTransition(engine::Maybe<FlowState> outgoing, engine::Maybe<FlowState> incoming);
    const char* WhyImpossible(const FlowStackRequest& request) const;

    void StartPush();
    void StartPop();
    void StartSwap();
    void AdvanceTransition();
    bool HasLeft(const FlowState& state) const;
    void StepTowards(FlowState& state, FlowStateFSMStateEnum goal);
    void OnStepResult(const FlowState::RequestStatus& status);
    void CompleteTransition();

    FSM m_FSM;
    engine::List<FlowState*> m_stack;  // the top one last
    std::deque<FlowStackRequest> m_queue;

    // The running operation, from its start until the incoming state is active.
    FlowStackRequest m_activeRequest{};
    bool m_isTransitionOpen = false;
    engine::Maybe<FlowState> m_outgoingFlowState;
    engine::Maybe<FlowState> m_incomingFlowState;
    bool m_isRefusalLogged = false;
};

}  // namespace framework
