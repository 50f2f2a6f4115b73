#pragma once

#include <functional>

#include "services/content/gates/content_gate.h"

namespace content {

// Keeps the one gate through which the player moves on in the game's map. Whoever owns the system steps it once a frame.
class ContentGatingSystem : public engine::Living {
public:
    // Gets the packs that the gate waited for; none when it never knew them.
    using GateDelegate = std::function<void(const std::shared_ptr<const ContentDependency>&)>;

    engine::Listeners<const std::shared_ptr<ContentGate>&> OnTryOpenGate;
    engine::Listeners<const std::shared_ptr<ContentGate>&> OnGateBumped;
    engine::Listeners<const std::shared_ptr<ContentGate>&> OnGateRetryRequested;

    explicit ContentGatingSystem(IContentDLCService& contentDLCService) : m_contentDLCService(contentDLCService) {}

    // Opens a gate. A second one while one is active is an error.
    bool TryOpenGate(const std::string& name, const VirtualContentDependency& dependency, GateDelegate passed, GateDelegate cancelled);
    bool TryOpenGate(const std::shared_ptr<ContentGate>& gate, GateDelegate passed, GateDelegate cancelled);
    void UpdateActiveGate();
    void CancelGate();
    void RetryGate();

    const std::shared_ptr<ContentGate>& ActiveGate() const { return m_activeGate; }
    bool GateIsActive() const { return m_activeGate != nullptr; }
    bool CanCancelActiveGate() const { return m_activeGateCancelledDelegate != nullptr; }

private:
    void SetActiveGate(const std::shared_ptr<ContentGate>& gate, GateDelegate passed, GateDelegate cancelled);
    void PassGate();
    // Ends the gate. It is forgotten first, so that the delegate may open the next one.
    void LeaveGate(GateDelegate ContentGatingSystem::* delegate);
    void ClearActiveGate();

    IContentDLCService& m_contentDLCService;
    std::shared_ptr<ContentGate> m_activeGate;
    GateDelegate m_activeGatePassedDelegate;
    GateDelegate m_activeGateCancelledDelegate;
};

}  // namespace content
