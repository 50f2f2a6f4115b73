#pragma once

#include "services/events/progress/goal.h"

namespace events {

struct SavedDataRewards;

// A reward of an event: locked, then claimable, then claimed for good. All of that is saved under its id, so a reward that is held across a
// content update still tells the truth; once its event is released it can't be claimed.
class Reward {
public:
    // Makes the reward. The event's goals must exist already.
    Reward(const ComponentRewardsModel& model, Event& parentEvent);

    // Whether the comparator is one of those by which a rule can refer to the event's goals.
    static bool IsCondition(std::string_view comparator) { return comparator == k_oneGoal || comparator == k_allGoals; }

    const std::string Id;
    const std::string Type;
    const engine::List<CreditsModel> Credits;
    const std::string RewardViewRel;
    const std::string IapId;
    const std::string AdditionalUnlockCriteria;

    // The goals that the reward's rules name, in the event's order.
    engine::List<GoalPtr> GetGoals() const;
    bool AreAllRulesSatisfied() const;
    // Looks at the goals. True when a sequence may go on to the next reward: this one is claimed, or has become claimable just now.
    bool Update();

    bool IsClaimableInDataStore() const;
    bool IsClaimable() const { return IsClaimableInDataStore() && !IsClaimed(); }
    bool IsClaimed() const;
    // Marks a claimable reward as claimed. Giving the credits is the caller's.
    void Claim();
    // Locks the reward again, even if it was claimed.
    void Reopen();

    // Reports a mistake in this reward's content to the studio.
    void ReportSlip(const std::string& slip) const;

private:
    static constexpr std::string_view k_oneGoal = "isGoalComplete", k_allGoals = "areAllGoalsComplete";

    bool IsSatisfied(const RulesModel& rule) const;
    SavedDataRewards& Saved() const;

    const engine::List<RulesModel> m_rules;
    const engine::Ref<Event> m_parentEvent;
};

using RewardPtr = std::shared_ptr<Reward>;

}  // namespace events
