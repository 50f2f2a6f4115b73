#pragma once

#include <memory>

#include "kit/framework/flow/flow_message_filters.h"
#include "kit/framework/flow/flow_spy.h"

namespace tutorial {

// Keeps the tutorial's message filters on whichever flow state is on top.
class FTUEAugmentationFlowSpy : public framework::FlowSpyBase {
public:
    framework::FlowMessageFilterList& AugmentationFilter() { return *m_augmentationFilter; }

    bool ListenToStates() const override { return false; }
    bool ListenToMessages() const override { return false; }
    void OnFlowStackTopStateChanged(engine::Maybe<framework::FlowState> top) override;
    void OnFlowStateFSMStateChanged(framework::FlowState&, framework::FlowStateFSMStateEnum) override {}
    void OnFlowMessageProcessed(const framework::IFlowMessage&, framework::FlowState&, framework::IFlowMessage::ProcessResult) override {}

private:
    static constexpr const char* k_augmentationFilterKey = "FTUEAugmentation";
    static constexpr int k_augmentationFilterPriority = 1;

    const std::shared_ptr<framework::FlowMessageFilterList> m_augmentationFilter = std::make_shared<framework::FlowMessageFilterList>();
    engine::Ref<framework::FlowState> m_currentFlowState;
};

}  // namespace tutorial
