#pragma once

#include <functional>

#include "services/events/leaderboards/leaderboard_rewards_module.h"

namespace events {

// Which reward a place earns in the present race. A reward's goals name its place and the races that it is for; races after the
// last that the content names pay as that one does. Of two for one place and race the first counts.
class RaceRewardsModule : public EventModule, public ILeaderboardRewardProvider {
public:
    // The module refers to `rewards`, the event's own list.
    RaceRewardsModule(const engine::List<RewardPtr>& rewards, std::function<int()> raceIndex)
        : m_rewards(rewards), m_raceIndex(std::move(raceIndex)) {}

    // Sorts the rewards, also after a content update.
    void Initialise() override;
    RewardPtr TryGetRewardForRank(int rank) const override;

private:
    struct RaceReward {
        RewardPtr reward;
        int position = -1;
        int firstRace = 1;
        std::optional<int> lastRace;  // none when the reward is for firstRace alone

        void TakeRulesOf(const Goal& goal);
        int LastRace() const { return lastRace.value_or(firstRace); }
    };

    const engine::List<RewardPtr>& m_rewards;
    const std::function<int()> m_raceIndex;
    engine::List<RaceReward> m_raceRewards;
    int m_highestRaceIndex = 0;
};

}  // namespace events
