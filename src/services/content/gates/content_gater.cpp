/*
 * Steps a gate and, while it is not open, hands it once to the priority processor.
 */
#include "services/content/gates/content_gater.h"

namespace content {

void ContentGater::Init(const std::string& name, const VirtualContentDependency& dependency, bool allowBump, bool verboseLogging) {
    m_bumpAllowed = allowBump;
    m_bumped = false;
    m_gate = std::make_shared<content::ContentGate>(name, dependency, m_contentDLCService, verboseLogging);
    UpdateGate();
}

void ContentGater::UpdateGate() {
    if (!m_gate) return;
    m_gate->ProgressGate();
    // Looked at after the step, so that a gate which opens at once is not bumped.
    if (!m_bumpAllowed || m_bumped || Resolved()) return;
    m_bumped = true;
    m_contentDLCService.ContentPriorityProcessor().OnGateBumped(m_gate);
}

void ContentGater::Cancel() {
    if (m_gate) m_gate->Cancel();
}

}  // namespace content
