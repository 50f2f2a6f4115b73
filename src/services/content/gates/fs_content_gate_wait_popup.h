#pragma once

#include "kit/framework/flow/flow_view_mono.h"
#include "kit/framework/scenes/screen.h"
#include "services/content/gates/fs_content_gate_wait.h"

namespace engine {
class Stage;
}

namespace content {

// The popup that asks the player for patience.
class FMContentGateWaitPopup : public framework::FMAnimated {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Waits for content behind the popup that asks the player for patience. The player can close the popup, and so give up the content.
class FSContentGateWaitPopup : public framework::Closable<FSContentGateWait> {
public:
    FSContentGateWaitPopup(engine::Stage& stage, IContentDLCService& contentDLCService, VirtualContentDependency dependency,
                           FlowStateCreationDelegate createDelegate, std::string name);
};

}  // namespace content
