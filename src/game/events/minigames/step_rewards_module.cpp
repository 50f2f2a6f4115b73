#include "game/events/minigames/step_rewards_module.h"

#include <limits>

#include "services/events/progress/goal.h"

namespace events {

void StepRewardsModule::Initialise() {
    m_stepRewards.clear();
    for (const RewardPtr& reward : m_rewards) {
        if (const auto step = StepOf(*reward)) m_stepRewards.Add({*step, reward});
    }
    std::ranges::stable_sort(m_stepRewards, {}, &StepReward::Index);
}

std::optional<int> StepRewardsModule::StepOf(const Reward& reward) const {
    for (const GoalPtr& goal : reward.GetGoals()) {
        const auto rule = std::ranges::find(goal->Rules, m_ruleType, &GoalRule::Type);
        if (rule != goal->Rules.end()) return rule->TryGetRuleValue().value_or(std::numeric_limits<int>::min());
    }
    return std::nullopt;
}

RewardPtr StepRewardsModule::TryGetRewardForStep(int index) const {
    const auto found = std::ranges::find(m_stepRewards, index, &StepReward::Index);
    return found == m_stepRewards.end() ? nullptr : found->Reward;
}

}  // namespace events
