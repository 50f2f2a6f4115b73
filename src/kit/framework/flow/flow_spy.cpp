#include "kit/framework/flow/flow_spy.h"

namespace framework {

void FlowSpyBase::OnRegisteredWithFlowService(FlowService& flowService) {
    FlowStack& stack = flowService.Stack();
    if (ListenToStack()) stack.FlowStackTopStateChangedEvent.Add(this, &FlowSpyBase::OnFlowStackTopStateChanged);
    if (ListenToStates()) stack.FlowStateFSMChangedEvent.Add(this, &FlowSpyBase::OnFlowStateFSMStateChanged);
    if (ListenToMessages()) stack.FlowMessageProcessedEvent.Add(this, &FlowSpyBase::OnFlowMessageProcessed);
}

void FlowSpyBase::OnDeregisteringFromFlowService(FlowService& flowService) {
    FlowStack& stack = flowService.Stack();
    if (ListenToStack()) {
        engine::Guarded(typeid(*this), [this] { OnFlowStackTopStateChanged({}); });
        stack.FlowStackTopStateChangedEvent.Remove(this, &FlowSpyBase::OnFlowStackTopStateChanged);
    }
    stack.FlowStateFSMChangedEvent.Remove(this, &FlowSpyBase::OnFlowStateFSMStateChanged);
    stack.FlowMessageProcessedEvent.Remove(this, &FlowSpyBase::OnFlowMessageProcessed);
}

void FlowSpyService::AddFlowSpy(FlowSpyBase& spy) {
    if (m_flowSpys.Add(&spy)) spy.RegisterWithFlowService(m_flowService.Get());
}

void FlowSpyService::RemoveFlowSpy(FlowSpyBase& spy) {
    if (m_flowSpys.Remove(&spy)) spy.DeregisterFromFlowService(m_flowService.Get());
}

void FlowSpyService::OnRegisteredWithFlowService(FlowService& flowService) {
    for (FlowSpyBase* spy : m_flowSpys) spy->RegisterWithFlowService(flowService);
}

void FlowSpyService::OnDeregisteringFromFlowService(FlowService& flowService) {
    for (FlowSpyBase* spy : m_flowSpys) spy->DeregisterFromFlowService(flowService);
}

}  // namespace framework
