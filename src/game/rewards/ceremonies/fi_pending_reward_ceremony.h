#pragma once

#include <memory>

#include "kit/framework/flow/flow_message.h"

namespace rewards {

class RewardFlowStateBuilder;

// Says that a reward has been collected: whoever receives this pushes the ceremony that the builder makes.
class FIPendingRewardCeremony : public framework::StringFlowMessage {
public:
    explicit FIPendingRewardCeremony(std::shared_ptr<rewards::RewardFlowStateBuilder> rewardFlowStateBuilder)
        : StringFlowMessage("FIPendingRewardCeremony"), m_rewardFlowStateBuilder(std::move(rewardFlowStateBuilder)) {}

    const std::shared_ptr<rewards::RewardFlowStateBuilder>& RewardFlowStateBuilder() const { return m_rewardFlowStateBuilder; }

private:
    const std::shared_ptr<rewards::RewardFlowStateBuilder> m_rewardFlowStateBuilder;
};

}  // namespace rewards
