#pragma once

#include "engine/base/ref.h"
#include "services/events/content/component_models.h"
#include "services/events/progress/rule_functions.h"

namespace events {

class Event;

// Compares how far the player is with a target. A rule that lacks either, or whose event was released, doesn't hold.
class GoalRule {
public:
    GoalRule(const RuleModel& model, Event& parentEvent);

    std::string Comparator;
    std::string Type;  // what is counted
    std::string FormulaType;
    RuleParameters Parameters;

    bool IsSatisfied() const;
    std::optional<int> TryGetRuleValue() const;
    // How far the player is: by the event's own evaluator, or else what it has collected of the type.
    std::optional<int> TryGetProgress() const;
    std::optional<int> TryGetCustomProgress() const;
    std::optional<int> TryGetDefaultProgress() const;

private:
    engine::Ref<Event> m_parentEvent;
    // The rule's functions, kept once they are found.
    mutable events::Comparator m_ruleComparator = nullptr;
    mutable RuleFormula m_ruleFormula;
    mutable RuleProgress m_ruleCustomProgressEvaluator;
};

// A goal of an event. Once complete it stays so, also when its rules no longer hold; but an event's end may come again.
class Goal {
public:
    Goal(const ComponentGoalsModel& model, Event& parentEvent);

    const std::string Id;
    engine::List<GoalRule> Rules;

    bool AreAllRulesSatisfied() const;
    bool IsCompleted() const;
    void Complete();
    // Takes the completion back, so that the goal can be reached again.
    void Reopen();

private:
    const engine::Ref<Event> m_parentEvent;
};

using GoalPtr = std::shared_ptr<Goal>;

}  // namespace events
