#include "services/events/leaderboards/leaderboard_rewards_module.h"

#include <algorithm>
#include <limits>

namespace events {

void LeaderboardRewardsModule::Initialise() {
    m_leaderboardRewards.Clear();
    for (const RewardPtr& reward : m_rewards) {
        for (const GoalPtr& goal : reward->GetGoals()) {
            const auto rule = std::ranges::find(goal->Rules, k_positionRuleType, &GoalRule::Type);
            if (rule == goal->Rules.end()) continue;
            m_leaderboardRewards.TryAdd(rule->TryGetRuleValue().value_or(std::numeric_limits<int>::min()), reward);
            break;
        }
    }
}

RewardPtr LeaderboardRewardsModule::TryGetRewardForRank(int rank) const {
    const RewardPtr* const reward = m_leaderboardRewards.Find(rank);
    return reward ? *reward : nullptr;
}

}  // namespace events
