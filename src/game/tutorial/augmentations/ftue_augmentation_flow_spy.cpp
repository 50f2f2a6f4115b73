#include "game/tutorial/augmentations/ftue_augmentation_flow_spy.h"

#include "kit/framework/flow/flow_state.h"

namespace tutorial {

void FTUEAugmentationFlowSpy::OnFlowStackTopStateChanged(engine::Maybe<framework::FlowState> top) {
    if (m_currentFlowState) m_currentFlowState->MessageFilterList().RemoveFilter(k_augmentationFilterKey);
    m_currentFlowState = top.Get();
    if (top) top->MessageFilterList().AddFilter(k_augmentationFilterKey, m_augmentationFilter, k_augmentationFilterPriority);
}

}  // namespace tutorial
