#pragma once

#include <functional>

#include "kit/framework/flow/fs_base.h"
#include "services/content/gates/content_gater.h"

namespace content {

// A step of the game's flow that lasts until the next one's content is on the device. Then it makes way for the next
// state, or just leaves when there is none. Its view, if it has one, is shown only when there is something to wait for.
class FSContentGateWait : public framework::FSBase {
public:
    // Makes the state that needs the content.
    using FlowStateCreationDelegate = std::function<framework::FlowState&()>;

    FSContentGateWait(IContentDLCService& contentDLCService, VirtualContentDependency dependency, FlowStateCreationDelegate createDelegate,
                      std::string name, bool verboseLogging = false);

    // How much of the content is there, from 0 to 1.
    float Progress() const { return m_contentGater.ContentGate()->Progress(); }

protected:
    void StateEntry_Attaching() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Deactivated() override;
    void StateEntry_Detaching() override;

private:
    void InitGater() { m_contentGater.Init(m_gateName, m_dependency, true, m_verboseLogging); }
    bool TryContinueToNextState();

    const std::string m_gateName;
    const VirtualContentDependency m_dependency;
    const FlowStateCreationDelegate m_createDelegate;
    const bool m_verboseLogging;
    ContentGater m_contentGater;
    bool m_gateImmediateCompletes = false;
    bool m_isCancelled = false;
    bool m_hasContinued = false;
};

}  // namespace content
