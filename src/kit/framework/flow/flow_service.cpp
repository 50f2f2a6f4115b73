#include "kit/framework/flow/flow_service.h"

namespace framework {

void FlowServiceListenerBase::RegisterWithFlowService(engine::Maybe<FlowService> flowService) {
    if (flowService.Get() == m_flowService.Get()) return;
    DeregisterFromFlowService(m_flowService.Get());
    m_flowService = flowService.Get();
    if (flowService) OnRegisteredWithFlowService(*flowService);
}

void FlowServiceListenerBase::DeregisterFromFlowService(engine::Maybe<FlowService> flowService) {
    if (!flowService || flowService.Get() != m_flowService.Get()) return;
    OnDeregisteringFromFlowService(*flowService);
    m_flowService = nullptr;
}

}  // namespace framework
