/*
 * Ties the waiting state to its popup: the state's view provider looks for an
 * FMContentGateWaitPopup in the scene, and that component makes the animated view.
 */
#include "services/content/gates/fs_content_gate_wait_popup.h"

#include "engine/data/type_registry.h"
#include "kit/framework/flow/flow_view_presentations.h"

namespace content {

namespace {

// Nothing here reads this object; creating it is what registers the popup's type.
const engine::Registered<FMContentGateWaitPopup> s_popup;

}  // namespace

std::unique_ptr<framework::FlowView> FMContentGateWaitPopup::CreateFlowView() { return std::make_unique<framework::FVAnimated>(*this); }

FSContentGateWaitPopup::FSContentGateWaitPopup(engine::Stage& stage, IContentDLCService& contentDLCService,
                                               VirtualContentDependency dependency, FlowStateCreationDelegate createDelegate,
                                               std::string name)
    : Closable(contentDLCService, std::move(dependency), std::move(createDelegate), std::move(name)) {
    // The gate has already been stepped once by now, in the constructor of FSContentGateWait.
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMContentGateWaitPopup>>(stage);
}

}  // namespace content
