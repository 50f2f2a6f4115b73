#pragma once

#include "services/events/event_module.h"
#include "services/events/progress/reward.h"

namespace events {

class ILeaderboardRewardProvider {
public:
    static constexpr const char* k_positionRuleType = "leaderboard-position";

    virtual ~ILeaderboardRewardProvider() = default;
    // The reward for exactly that place; none when it has none.
    virtual RewardPtr TryGetRewardForRank(int rank) const = 0;
};

// Which reward belongs to which place. Of two for one place the first stays.
class LeaderboardRewardsModule : public EventModule, public ILeaderboardRewardProvider {
public:
    // The module refers to `rewards`, the event's own list.
    explicit LeaderboardRewardsModule(const engine::List<RewardPtr>& rewards) : m_rewards(rewards) {}

    // Sorts the rewards, also after a content update.
    void Initialise() override;
    // Locks the rewards again, as the final places will be decided once more.
    void ForgetEnd() override;

    const engine::OrderedMap<int, RewardPtr>& LeaderboardRewards() const { return m_leaderboardRewards; }
    RewardPtr TryGetRewardForRank(int rank) const override;

private:
    static engine::Maybe<const GoalRule> PlaceIn(const Goal& goal);

    const engine::List<RewardPtr>& m_rewards;
    engine::OrderedMap<int, RewardPtr> m_leaderboardRewards;
};

}  // namespace events
