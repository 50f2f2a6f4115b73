#include "services/content/gates/fs_content_gate_wait.h"

#include "kit/framework/flow/flow_stack.h"

namespace content {

FSContentGateWait::FSContentGateWait(IContentDLCService& contentDLCService, VirtualContentDependency dependency,
                                     FlowStateCreationDelegate createDelegate, std::string name, bool verboseLogging)
    : m_gateName(name + "_" + dependency.Name),
      m_dependency(std::move(dependency)),
      m_createDelegate(std::move(createDelegate)),
      m_verboseLogging(verboseLogging),
      m_contentGater(contentDLCService) {
    InitGater();
}

void FSContentGateWait::StateEntry_Attaching() {
    m_gateImmediateCompletes = m_contentGater.Resolved();
    if (!m_gateImmediateCompletes) return FSBase::StateEntry_Attaching();
    QueueTransition(Transition::CompleteAttachment);
}

void FSContentGateWait::StateEntry_Active() {
    // The wait was cancelled when another state came above this one, or when it left its stack. Now it begins anew.
    if (std::exchange(m_isCancelled, false)) InitGater();
    m_hasContinued = false;
    if (!m_gateImmediateCompletes) FSBase::StateEntry_Active();
}

void FSContentGateWait::StateUpdate_Active() {
    TryContinueToNextState();
    FSBase::StateUpdate_Active();
}

bool FSContentGateWait::TryContinueToNextState() {
    if (!m_contentGater.Resolved()) {
        m_contentGater.UpdateGate();
        return false;
    }
    // Asks in each frame until the stack has accepted the request: it may be busy.
    if (!m_hasContinued) m_hasContinued = (m_createDelegate ? Stack()->Swap(m_createDelegate()) : Stack()->Pop()).Accepted();
    return true;
}

void FSContentGateWait::StateEntry_Deactivated() {
    FSBase::StateEntry_Deactivated();
    if (m_contentGater.Resolved()) return;
    m_contentGater.Cancel();
    m_isCancelled = true;
}

void FSContentGateWait::StateEntry_Detaching() {
    if (!m_gateImmediateCompletes) return FSBase::StateEntry_Detaching();
    QueueTransition(Transition::CompleteDetachment);
}

}  // namespace content
