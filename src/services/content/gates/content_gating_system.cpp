/*
 * Holds one active gate with two delegates, and runs the matching one when the gate is left.
 * TryOpenGate makes a gate active and steps it; UpdateActiveGate steps it further, until its
 * OnGateOpened leads to PassGate. PassGate and CancelGate share LeaveGate, which empties the
 * members before it calls out.
 */
#include "services/content/gates/content_gating_system.h"

#include "kit/foundation/log_utils.h"

namespace content {

bool ContentGatingSystem::TryOpenGate(const std::string& name, const VirtualContentDependency& dependency, GateDelegate passed,
                                      GateDelegate cancelled) {
    return TryOpenGate(std::make_shared<ContentGate>(name, dependency, m_contentDLCService, false), std::move(passed),
                       std::move(cancelled));
}

bool ContentGatingSystem::TryOpenGate(const std::shared_ptr<ContentGate>& gate, GateDelegate passed, GateDelegate cancelled) {
    if (!gate) return false;
    OnTryOpenGate(gate);
    if (m_activeGate) {
        foundation::LogUtils::ErrorLog(
            fmt::format("Can't set {} as active gate while gate {} is still active", gate->Name(), m_activeGate->Name()));
    }
    SetActiveGate(gate, std::move(passed), std::move(cancelled));
    // The gate must be active by now, as this step may open it and run PassGate at once.
    gate->ProgressGate();
    // If the gate opened in that step, m_activeGate is empty or holds the next gate, set by the
    // delegate. So only a gate that still waits is bumped.
    if (m_activeGate == gate) OnGateBumped(gate);
    return true;
}

void ContentGatingSystem::SetActiveGate(const std::shared_ptr<ContentGate>& gate, GateDelegate passed, GateDelegate cancelled) {
    m_activeGate = gate;
    m_activeGatePassedDelegate = std::move(passed);
    m_activeGateCancelledDelegate = std::move(cancelled);
    gate->OnGateOpened.Add(this, &ContentGatingSystem::PassGate);
}

void ContentGatingSystem::UpdateActiveGate() {
    // The local copy keeps the gate alive, as stepping it may end it.
    if (const auto gate = m_activeGate) gate->ProgressGate();
}

void ContentGatingSystem::PassGate() { LeaveGate(&ContentGatingSystem::m_activeGatePassedDelegate); }

void ContentGatingSystem::CancelGate() { LeaveGate(&ContentGatingSystem::m_activeGateCancelledDelegate); }

void ContentGatingSystem::LeaveGate(GateDelegate ContentGatingSystem::* delegate) {
    const GateDelegate call = std::move(this->*delegate);
    // A copy, as clearing the gate may destroy it.
    const auto dependency = m_activeGate ? m_activeGate->ResolvedContentDependency() : nullptr;
    ClearActiveGate();
    if (call) call(dependency);
}

void ContentGatingSystem::RetryGate() {
    if (m_activeGate) OnGateRetryRequested(m_activeGate);
}

void ContentGatingSystem::ClearActiveGate() {
    if (!m_activeGate) return;
    // The gate is shared and may open later; it must not call PassGate then.
    m_activeGate->OnGateOpened.Remove(this, &ContentGatingSystem::PassGate);
    m_activeGate = nullptr;
    m_activeGatePassedDelegate = nullptr;
    m_activeGateCancelledDelegate = nullptr;
}

}  // namespace content
