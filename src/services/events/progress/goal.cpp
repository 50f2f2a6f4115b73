#include "services/events/progress/goal.h"

#include "services/events/content/built_in_proxies.h"
#include "services/events/event.h"
#include "services/events/event_log.h"

namespace events {

GoalRule::GoalRule(const RuleModel& model, Event& parentEvent)
    : Comparator(model.comparator), Type(model.type), FormulaType(model.formulaType), m_parentEvent(parentEvent) {
    if (FormulaType != RuleFunctions::ConstantFunctionType) {
        for (const FormulaValuesModel& value : model.values) Parameters.TryAdd(value.id, value.value);
    } else if (model.values.size() == 1) {
        Parameters.Set(FormulaType, model.values[0].value);
    } else {
        EventLog().ErrorFormat("[EventService] Goal Rule Data for rule type '{}' is malformed, expected one value", FormulaType);
    }
}

bool GoalRule::IsSatisfied() const {
    const std::optional<int> target = TryGetRuleValue();
    const std::optional<int> progress = target ? TryGetProgress() : std::nullopt;
    if (!progress) return false;
    if (!m_ruleComparator) m_ruleComparator = RuleFunctions::GetComparator(Comparator);
    return m_ruleComparator && m_ruleComparator(*progress, *target);
}

std::optional<int> GoalRule::TryGetRuleValue() const {
    if (!m_parentEvent) return std::nullopt;
    if (!m_ruleFormula) m_ruleFormula = m_parentEvent->Rules().GetFormula(FormulaType, m_parentEvent->Id());
    const std::optional<int> value = m_ruleFormula ? m_ruleFormula(Parameters) : std::nullopt;
    if (!value)
        m_parentEvent->ReportSlip(fmt::format("formula-type: \"{}\" {}", FormulaType, m_ruleFormula ? "lacks its value" : "is unknown"));
    return value;
}

std::optional<int> GoalRule::TryGetProgress() const {
    const std::optional<int> custom = TryGetCustomProgress();
    return m_ruleCustomProgressEvaluator ? custom : TryGetDefaultProgress();
}

std::optional<int> GoalRule::TryGetCustomProgress() const {
    if (!m_parentEvent) return std::nullopt;
    if (!m_ruleCustomProgressEvaluator) {
        m_ruleCustomProgressEvaluator = m_parentEvent->Rules().GetProgressEvaluator(FormulaType, m_parentEvent->Id());
    }
    return m_ruleCustomProgressEvaluator ? m_ruleCustomProgressEvaluator() : std::nullopt;
}

std::optional<int> GoalRule::TryGetDefaultProgress() const {
    if (!m_parentEvent) return std::nullopt;
    const auto items = m_parentEvent->GetComponentProxyByType<ComponentProxyCollectableItems>();
    return items ? items->TryGetCollectedItemValue(Type) : std::nullopt;
}

Goal::Goal(const ComponentGoalsModel& model, Event& parentEvent) : Id(model.rel), m_parentEvent(parentEvent) {
    for (const RuleModel& rule : model.data.rules) Rules.emplace_back(rule, parentEvent);
}

bool Goal::AreAllRulesSatisfied() const { return std::ranges::all_of(Rules, &GoalRule::IsSatisfied); }

bool Goal::IsCompleted() const {
    return m_parentEvent && m_parentEvent->GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals.Contains(Id);
}

void Goal::Complete() {
    if (!m_parentEvent || IsCompleted()) return;
    m_parentEvent->Inbox().AddNotification({Id, Notification::BuiltInTypes::GoalComplete});
    m_parentEvent->GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals.Add(Id);
}

void Goal::Reopen() {
    if (m_parentEvent) m_parentEvent->GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals.Remove(Id);
}

}  // namespace events
