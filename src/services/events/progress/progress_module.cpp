#include "services/events/progress/progress_module.h"

#include "services/events/event.h"

namespace events {

template <class T>
static bool AreEnumerated(const engine::List<std::shared_ptr<T>>& items) {
    int place = 0;
    for (const auto& item : items) {
        if (!item->Id.ends_with(std::to_string(++place))) return false;
    }
    return true;
}

void ProgressModule::Initialise() {
    m_goals.clear();
    m_rewards.clear();
    m_treatGoalsSequentially = m_treatRewardsSequentially = false;
    for (const auto& [rel, model] : m_parentEvent.GetComponentsByType<ComponentGoalsModel>()) {
        m_goals.Add(std::make_shared<Goal>(*model, m_parentEvent));
    }
    for (const auto& [rel, model] : m_parentEvent.GetComponentsByType<ComponentRewardsModel>()) {
        m_rewards.Add(std::make_shared<Reward>(*model, m_parentEvent));
    }
    RestartSequences();
}

void ProgressModule::Update() {
    UpdateGoals();
    UpdateRewards();
}

void ProgressModule::UpdateGoals() {
    if (!CanCompleteGoals()) return;
    if (!m_treatGoalsSequentially) m_nextGoal = 0;
    for (; m_nextGoal < m_goals.Count(); ++m_nextGoal) {
        Goal& goal = *m_goals[m_nextGoal];
        if (goal.IsCompleted()) continue;
        if (goal.AreAllRulesSatisfied()) {
            goal.Complete();
        } else if (m_treatGoalsSequentially) {
            return;
        }
    }
}

void ProgressModule::UpdateRewards() {
    if (!m_treatRewardsSequentially) m_nextReward = 0;
    for (; m_nextReward < m_rewards.Count(); ++m_nextReward) {
        if (!m_rewards[m_nextReward]->Update() && m_treatRewardsSequentially) return;
    }
}

bool ProgressModule::GoalsAreEnumerated() const { return AreEnumerated(m_goals); }

bool ProgressModule::RewardsAreEnumerated() const { return AreEnumerated(m_rewards); }

bool ProgressModule::AreAllGoalsComplete() const { return std::ranges::all_of(m_goals, &Goal::IsCompleted); }

bool ProgressModule::TryEnableSequentialGoalsAndRewards(bool goalsAndRewardsShouldMatch) {
    const bool goals = GoalsAreEnumerated();
    const bool rewards = RewardsAreEnumerated();
    if (goalsAndRewardsShouldMatch && !(goals && rewards && m_goals.size() == m_rewards.size())) return false;
    m_treatGoalsSequentially |= goals;
    m_treatRewardsSequentially |= rewards;
    return goals || rewards;
}

}  // namespace events
