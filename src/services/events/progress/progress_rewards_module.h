#pragma once

#include "services/events/event_module.h"
#include "services/events/progress/reward.h"

namespace events {

// The rewards that stand along one track of collected items, each at the amount that unlocks it. The last is the grand prize.
class ProgressRewardsModule : public EventModule {
public:
    struct ProgressReward {
        RewardPtr Reward;
        int Target = 0;
    };
    // A place on the track, which may lie beyond its rewards.
    struct Place {
        std::optional<ProgressReward> reward;
        int index = 0;
    };

    // The module refers to `rewards`, the event's own list.
    explicit ProgressRewardsModule(const engine::List<RewardPtr>& rewards) : m_rewards(rewards) {}

    void Initialise() override;
    // Reads the rewards anew after a content update.
    void ReinitialiseProgressRewards();

    const engine::List<ProgressReward>& ProgressRewards() const { return m_progressRewards; }
    std::optional<ProgressReward> TryGetRewardByIndex(int index) const;
    engine::List<RewardPtr> GetAllRewards() const;
    int GrandPrizeGoalIndex() const { return m_progressRewards.Count() - 1; }
    RewardPtr GetGrandPrize() const { return m_progressRewards.empty() ? nullptr : m_progressRewards.back().Reward; }

    bool HasAnyClaimableRewards() const { return !GetClaimableIndices().empty(); }
    engine::List<RewardPtr> GetAllClaimableRewards() const;
    engine::List<RewardPtr> GetAllClaimableRewardsExceptGrandPrize() const;
    engine::OrderedSet<int> GetClaimableIndices() const;
    // The amount that unlocked the last claimed reward; 0 when none is claimed.
    int GetLastClaimedRewardProgressRequirement() const;
    // The next reward to claim; the last when all are claimed.
    int GetIndexForNextUnclaimedReward() const;

    // The first reward that isn't reached; or none, behind the last.
    Place GetNextRewardFromProgress(int progress) const;
    // The last reward that is reached; or none, at 0.
    Place GetPreviousRewardFromProgress(int progress) const;
    // How long the way is from the last reward that is reached to the next one.
    int GetNextGoalRequirement(int progress) const;
    // The index of the next reward, but never behind the last.
    int GetCurrentIndexInProgress(int progress) const;

private:
    int CountReached(int progress) const;

    const engine::List<RewardPtr>& m_rewards;
    engine::List<ProgressReward> m_progressRewards;  // sorted by the amounts that unlock them
};

}  // namespace events
