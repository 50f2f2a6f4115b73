#include "services/events/progress/reward.h"

#include "services/events/event.h"
#include "services/events/event_log.h"

namespace events {

Reward::Reward(const ComponentRewardsModel& model, Event& parentEvent)
    : Id(model.rel),
      Type(model.type),
      Credits(model.data.credits),
      RewardViewRel(model.data.rewardViewRel),
      IapId(model.data.iapId),
      AdditionalUnlockCriteria(model.data.additionalUnlockCriteria),
      m_rules(model.data.rules),
      m_parentEvent(parentEvent) {
    for (const RulesModel& rule : m_rules) {
        const bool isKnown = std::ranges::any_of(parentEvent.Goals(), [&](const GoalPtr& goal) { return goal->Id == rule.goalRel; });
        if (rule.comparator == k_oneGoal && !isKnown) ReportSlip("goal-rel: there is no goal \"" + rule.goalRel + "\"");
    }
}

void Reward::ReportSlip(const std::string& slip) const {
    if (m_parentEvent) m_parentEvent->ReportSlip(Id + ": " + slip);
}

SavedDataRewards& Reward::Saved() const { return m_parentEvent->GetSavedDataOfType<SavedDataRewards>(); }

engine::List<GoalPtr> Reward::GetGoals() const {
    engine::List<GoalPtr> goals;
    if (!m_parentEvent) return goals;
    for (const GoalPtr& goal : m_parentEvent->Goals()) {
        if (std::ranges::find(m_rules, goal->Id, &RulesModel::goalRel) != m_rules.end()) goals.Add(goal);
    }
    return goals;
}

bool Reward::AreAllRulesSatisfied() const {
    return m_parentEvent && std::ranges::all_of(m_rules, [this](const RulesModel& rule) { return IsSatisfied(rule); });
}

bool Reward::IsSatisfied(const RulesModel& rule) const {
    if (rule.comparator == k_allGoals) return m_parentEvent->AreAllGoalsComplete();
    if (rule.comparator == k_oneGoal) {
        return std::ranges::any_of(m_parentEvent->Goals(),
                                   [&](const GoalPtr& goal) { return goal->Id == rule.goalRel && goal->IsCompleted(); });
    }
    EventLog().ErrorFormat("[EventService] A reward rule for event '{}' contains a comparator not valid: '{}'", m_parentEvent->Id(),
                           rule.comparator);
    return false;
}

bool Reward::Update() {
    if (IsClaimed()) return true;
    if (IsClaimableInDataStore() || !AreAllRulesSatisfied()) return false;
    Saved().Claimable.Add(Id);
    m_parentEvent->Inbox().AddNotification({Id, Notification::BuiltInTypes::RewardClaimable});
    return true;
}

bool Reward::IsClaimableInDataStore() const { return m_parentEvent && Saved().Claimable.Contains(Id); }

bool Reward::IsClaimed() const { return m_parentEvent && Saved().Claimed.Contains(Id); }

void Reward::Claim() {
    if (!IsClaimable()) return;
    Saved().Claimable.Remove(Id);
    Saved().Claimed.Add(Id);
    m_parentEvent->Inbox().AddNotification({Id, Notification::BuiltInTypes::RewardClaimed});
}

void Reward::Reopen() {
    if (!m_parentEvent) return;
    Saved().Claimable.Remove(Id);
    Saved().Claimed.Remove(Id);
}

}  // namespace events
