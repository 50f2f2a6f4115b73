/*
 * Keeps the answers of invertible and combined conditions current and announces their changes. A
 * list with automatic evaluation subscribes to its members, so a change in one of them leads
 * through Evaluate and Combine to the list's own event, and so on into any list that contains it.
 */
#include "match3/core/basics/conditions.h"

namespace match3 {

namespace {

bool Holds(const EntityConditionBase* condition) { return condition->CurrentState(); }

}  // namespace

void EntityInvertableBoolConditionBase::SetInvert(bool invert) {
    if (invert == m_invert) return;
    m_invert = invert;
    // Turning the inversion round always flips the visible answer, so this raise is never a false
    // alarm.
    ConditionChanged.Raise(CurrentState());
}

void ConditionListBase::AddCondition(EntityConditionBase& condition) {
    m_conditions.push_back(&condition);
    // Without automatic evaluation nothing is subscribed, and the answer stays as it is until
    // someone calls Evaluate.
    if (!m_autoEvaluate) return;
    condition.ConditionChanged.Add(this, &ConditionListBase::OnConditionChanged);
    Evaluate();
}

void ConditionListBase::RemoveCondition(EntityConditionBase& condition) {
    const auto found = std::find(m_conditions.begin(), m_conditions.end(), &condition);
    if (found != m_conditions.end()) m_conditions.erase(found);
    if (!m_autoEvaluate) return;
    condition.ConditionChanged.Remove(this, &ConditionListBase::OnConditionChanged);
    Evaluate();
}

bool ConditionListBase::Evaluate() {
    const bool state = Combine(m_conditions);
    if (state == m_currentState) return false;
    // Stored before the event, so that listeners who ask CurrentState already get the new answer.
    m_currentState = state;
    ConditionChanged.Raise(state);
    return true;
}

bool AndLogicConditionListBase::Combine(const std::vector<EntityConditionBase*>& conditions) const {
    return std::all_of(conditions.begin(), conditions.end(), Holds);
}

bool OrLogicConditionListBase::Combine(const std::vector<EntityConditionBase*>& conditions) const {
    return std::any_of(conditions.begin(), conditions.end(), Holds);
}

}  // namespace match3
