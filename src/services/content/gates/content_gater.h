#pragma once

#include "services/content/gates/content_gate.h"

namespace content {

// Drives one gate for whoever waits at it, and asks once for its content to be downloaded first.
class ContentGater {
public:
    explicit ContentGater(IContentDLCService& contentDLCService) : m_contentDLCService(contentDLCService) {}

    // Steps the gate for the first time, so that it may be resolved at once.
    void Init(const std::string& name, const VirtualContentDependency& dependency, bool allowBump, bool verboseLogging = false);
    // Steps the gate; call it once a frame.
    void UpdateGate();
    bool Resolved() const { return m_gate && m_gate->State() == ContentGateState::Open; }
    void Cancel();

    void SetBumpAllowed(bool allowed) { m_bumpAllowed = allowed; }
    bool BumpAllowed() const { return m_bumpAllowed; }
    bool Bumped() const { return m_bumped; }
    engine::Maybe<content::ContentGate> ContentGate() const { return m_gate.get(); }

private:
    IContentDLCService& m_contentDLCService;
    std::shared_ptr<content::ContentGate> m_gate;
    bool m_bumpAllowed = false;
    bool m_bumped = false;
};

}  // namespace content
