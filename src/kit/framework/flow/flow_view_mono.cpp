/*
 * Creates a component's view on first use and collects the inputs below its object.
 */
#include "kit/framework/flow/flow_view_mono.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"
#include "kit/framework/flow/flow_view.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace framework {

FlowViewMono::FlowViewMono() = default;

// Defined here, where FlowView is a complete type, as the unique_ptr needs that to delete it.
FlowViewMono::~FlowViewMono() = default;

FlowView& FlowViewMono::GetFlowView() {
    if (!m_flowView) m_flowView = CreateFlowView();
    return *m_flowView;
}

engine::List<IFlowInput*> FlowViewMono::GetEmbeddedInputs() const { return Object().FindAllInChildren<IFlowInput>(); }

void FMAnimated::Describe(engine::Fields& f) { f("AnimationFSMMono", m_animationFSMMono); }

}  // namespace framework
