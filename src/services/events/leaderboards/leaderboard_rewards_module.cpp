#include "services/events/leaderboards/leaderboard_rewards_module.h"

#include <algorithm>
#include <limits>

namespace events {

engine::Maybe<const GoalRule> LeaderboardRewardsModule::PlaceIn(const Goal& goal) {
    const auto rule = std::ranges::find(goal.Rules, k_positionRuleType, &GoalRule::Type);
    return rule == goal.Rules.end() ? nullptr : &*rule;
}

void LeaderboardRewardsModule::Initialise() {
    m_leaderboardRewards.Clear();
    for (const RewardPtr& reward : m_rewards) {
        for (const GoalPtr& goal : reward->GetGoals()) {
            const auto rule = PlaceIn(*goal);
            if (!rule) continue;
            m_leaderboardRewards.TryAdd(rule->TryGetRuleValue().value_or(std::numeric_limits<int>::min()), reward);
            break;
        }
    }
}

void LeaderboardRewardsModule::ForgetEnd() {
    for (const RewardPtr& reward : m_rewards) {
        for (const GoalPtr& goal : reward->GetGoals()) {
            if (!PlaceIn(*goal)) continue;
            goal->Reopen();
            reward->Reopen();
        }
    }
}

RewardPtr LeaderboardRewardsModule::TryGetRewardForRank(int rank) const {
    const RewardPtr* const reward = m_leaderboardRewards.Find(rank);
    return reward ? *reward : nullptr;
}

}  // namespace events
