#include "services/events/progress/progress_rewards_module.h"

#include <algorithm>
#include <limits>

namespace events {

static std::optional<int> CollectingTargetOf(const Reward& reward) {
    for (const GoalPtr& goal : reward.GetGoals()) {
        for (const GoalRule& rule : goal->Rules) {
            if (rule.Type == "collectible-item") return rule.TryGetRuleValue().value_or(std::numeric_limits<int>::min());
        }
    }
    return std::nullopt;
}

void ProgressRewardsModule::Initialise() {
    for (const RewardPtr& reward : m_rewards) {
        if (const auto target = CollectingTargetOf(*reward)) m_progressRewards.Add({reward, *target});
    }
    std::ranges::stable_sort(m_progressRewards, {}, &ProgressReward::Target);
}

void ProgressRewardsModule::ReinitialiseProgressRewards() {
    m_progressRewards.clear();
    Initialise();
}

std::optional<ProgressRewardsModule::ProgressReward> ProgressRewardsModule::TryGetRewardByIndex(int index) const {
    return index >= 0 && index < m_progressRewards.Count() ? std::optional(m_progressRewards[index]) : std::nullopt;
}

engine::List<RewardPtr> ProgressRewardsModule::GetAllRewards() const {
    engine::List<RewardPtr> rewards;
    for (const ProgressReward& entry : m_progressRewards) rewards.Add(entry.Reward);
    return rewards;
}

engine::List<RewardPtr> ProgressRewardsModule::GetAllClaimableRewards() const {
    engine::List<RewardPtr> rewards = GetAllRewards();
    std::erase_if(rewards, [](const RewardPtr& reward) { return !reward->IsClaimable(); });
    return rewards;
}

engine::List<RewardPtr> ProgressRewardsModule::GetAllClaimableRewardsExceptGrandPrize() const {
    engine::List<RewardPtr> rewards = GetAllClaimableRewards();
    rewards.Remove(GetGrandPrize());
    return rewards;
}

engine::OrderedSet<int> ProgressRewardsModule::GetClaimableIndices() const {
    engine::OrderedSet<int> indices;
    for (int i = 0; i < m_progressRewards.Count(); ++i) {
        if (m_progressRewards[i].Reward->IsClaimable()) indices.Add(i);
    }
    return indices;
}

int ProgressRewardsModule::GetLastClaimedRewardProgressRequirement() const {
    int target = 0;
    for (const ProgressReward& entry : m_progressRewards) {
        if (entry.Reward->IsClaimed()) target = entry.Target;
    }
    return target;
}

int ProgressRewardsModule::GetIndexForNextUnclaimedReward() const {
    for (int i = 0; i < m_progressRewards.Count(); ++i) {
        if (!m_progressRewards[i].Reward->IsClaimed()) return i;
    }
    return GrandPrizeGoalIndex();
}

int ProgressRewardsModule::CountReached(int progress) const {
    return static_cast<int>(std::ranges::upper_bound(m_progressRewards, progress, {}, &ProgressReward::Target) - m_progressRewards.begin());
}

ProgressRewardsModule::Place ProgressRewardsModule::GetNextRewardFromProgress(int progress) const {
    const int index = CountReached(progress);
    return {TryGetRewardByIndex(index), index};
}

ProgressRewardsModule::Place ProgressRewardsModule::GetPreviousRewardFromProgress(int progress) const {
    const int index = CountReached(progress) - 1;
    return {TryGetRewardByIndex(index), std::max(index, 0)};
}

int ProgressRewardsModule::GetNextGoalRequirement(int progress) const {
    const auto targetAt = [](const Place& place) -> std::int64_t { return place.reward ? place.reward->Target : 0; };
    return static_cast<int>(targetAt(GetNextRewardFromProgress(progress)) - targetAt(GetPreviousRewardFromProgress(progress)));
}

int ProgressRewardsModule::GetCurrentIndexInProgress(int progress) const {
    return std::max(std::min(CountReached(progress), GrandPrizeGoalIndex()), 0);
}

}  // namespace events
