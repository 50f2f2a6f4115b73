#pragma once

#include <memory>

#include "kit/framework/flow/flow_message.h"

namespace world_ui {
class RewardFlowStateBuilder;
}

namespace presentation {

// A reward has been collected: whoever receives this pushes the ceremony that the builder makes.
class FIPendingRewardCeremony : public framework::StringFlowMessage {
public:
    explicit FIPendingRewardCeremony(std::shared_ptr<world_ui::RewardFlowStateBuilder> rewardFlowStateBuilder)
        : StringFlowMessage("FIPendingRewardCeremony"), m_rewardFlowStateBuilder(std::move(rewardFlowStateBuilder)) {}

    const std::shared_ptr<world_ui::RewardFlowStateBuilder>& RewardFlowStateBuilder() const { return m_rewardFlowStateBuilder; }

private:
    const std::shared_ptr<world_ui::RewardFlowStateBuilder> m_rewardFlowStateBuilder;
};

}  // namespace presentation
