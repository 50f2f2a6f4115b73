#pragma once

#include "services/events/event_module.h"
#include "services/events/progress/reward.h"

namespace events {

// Which reward each stage or picture of a minigame pays. Steps count from 1, and the last one's reward is the grand prize.
class StepRewardsModule : public EventModule {
public:
    struct StepReward {
        int Index;
        RewardPtr Reward;
    };

    // The module refers to `rewards`, the event's own list. A reward belongs to the step that its goal's rule of type `ruleType`
    // names.
    StepRewardsModule(const engine::List<RewardPtr>& rewards, std::string ruleType) : m_rewards(rewards), m_ruleType(std::move(ruleType)) {}

    void Initialise() override;
    // Reads the rewards anew after a content update.
    void Reinitialise() { Initialise(); }

    RewardPtr GetGrandPrize() const { return m_stepRewards.empty() ? nullptr : m_stepRewards.back().Reward; }

protected:
    RewardPtr TryGetRewardForStep(int index) const;

private:
    std::optional<int> StepOf(const Reward& reward) const;

    const engine::List<RewardPtr>& m_rewards;
    const std::string m_ruleType;
    engine::List<StepReward> m_stepRewards;  // the rewards of all steps, sorted by step
};

}  // namespace events
