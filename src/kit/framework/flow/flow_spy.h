#pragma once

#include "engine/base/ordered.h"
#include "kit/framework/flow/flow_service.h"

namespace framework {

// Watches the flow stack of the present scene from outside, without the states knowing. The tutorial does so to keep its message filter on
// whichever state is on top. A spy hears of what happens from now on, not of the present top.
class FlowSpyBase : public FlowServiceListenerBase {
public:
    // What the spy wants to hear of.
    virtual bool ListenToStack() const { return true; }
    virtual bool ListenToStates() const { return true; }
    virtual bool ListenToMessages() const { return true; }

    // Called with the new top: none when the stack is empty, and when the spy leaves the stack.
    virtual void OnFlowStackTopStateChanged(engine::Maybe<FlowState> top) = 0;
    virtual void OnFlowStateFSMStateChanged(FlowState& state, FlowStateFSMStateEnum newState) = 0;
    virtual void OnFlowMessageProcessed(const IFlowMessage& message, FlowState& state, IFlowMessage::ProcessResult result) = 0;

protected:
    void OnRegisteredWithFlowService(FlowService& flowService) override;
    void OnDeregisteringFromFlowService(FlowService& flowService) override;
};

// Holds the app's spies and leads them from scene to scene.
class FlowSpyService : public FlowServiceListenerBase, public IService {
public:
    void AddFlowSpy(FlowSpyBase& spy);
    void RemoveFlowSpy(FlowSpyBase& spy);

protected:
    void OnRegisteredWithFlowService(FlowService& flowService) override;
    void OnDeregisteringFromFlowService(FlowService& flowService) override;

private:
    engine::OrderedSet<FlowSpyBase*> m_flowSpys;
};

}  // namespace framework
