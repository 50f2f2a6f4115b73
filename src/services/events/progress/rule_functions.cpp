#include "services/events/progress/rule_functions.h"

#include "services/events/event_log.h"

namespace events {

static constexpr std::pair<std::string_view, Comparator> k_comparators[] = {
    {"<", [](int progress, int target) { return progress < target; }},  {"<=", [](int progress, int target) { return progress <= target; }},
    {"=", [](int progress, int target) { return progress == target; }}, {">=", [](int progress, int target) { return progress >= target; }},
    {">", [](int progress, int target) { return progress > target; }},
};

void RuleFunctions::AddFormula(const std::string& formulaType, const std::string& eventId, RuleFormula formula) {
    if (m_ruleFormulas[formulaType].TryAdd(eventId, std::move(formula))) return;
    EventLog().ErrorFormat("[EventService] Formula for {}-{} is already added.", formulaType, eventId);
}

void RuleFunctions::AddProgressEvaluator(const std::string& evaluatorType, const std::string& eventId, RuleProgress evaluator) {
    if (m_progressEvaluators[evaluatorType].TryAdd(eventId, std::move(evaluator))) return;
    EventLog().ErrorFormat("[EventService] Progress evaluator for {}-{} is already added.", evaluatorType, eventId);
}

void RuleFunctions::RemoveFormula(std::string_view formulaType, std::string_view eventId) {
    if (auto* const formulas = m_ruleFormulas.Find(formulaType)) formulas->Remove(eventId);
}

void RuleFunctions::RemoveProgressEvaluator(std::string_view evaluatorType, std::string_view eventId) {
    if (auto* const evaluators = m_progressEvaluators.Find(evaluatorType)) evaluators->Remove(eventId);
}

void RuleFunctions::Reset() {
    m_ruleFormulas.Clear();
    m_progressEvaluators.Clear();
}

Comparator RuleFunctions::GetComparator(std::string_view comparatorKey) {
    for (const auto& [key, comparator] : k_comparators) {
        if (key == comparatorKey) return comparator;
    }
    EventLog().ErrorFormat("[EventService] Unsupported comparator {}", comparatorKey);
    return nullptr;
}

RuleFormula RuleFunctions::GetFormula(std::string_view formulaType, std::string_view eventId) const {
    if (const auto* const formulas = m_ruleFormulas.Find(formulaType)) {
        if (const RuleFormula* const formula = formulas->Find(eventId)) return *formula;
        EventLog().ErrorFormat("[EventService] Unsupported rule formula type {} and eventId {}", formulaType, eventId);
        return {};
    }
    if (formulaType == ConstantFunctionType) return Parameter(ConstantFunctionType);
    EventLog().ErrorFormat("[EventService] Unsupported rule formula type {}", formulaType);
    return {};
}

RuleProgress RuleFunctions::GetProgressEvaluator(std::string_view evaluatorType, std::string_view eventId) const {
    const auto* const evaluators = m_progressEvaluators.Find(evaluatorType);
    const RuleProgress* const evaluator = evaluators ? evaluators->Find(eventId) : nullptr;
    return evaluator ? *evaluator : RuleProgress();
}

RuleFormula RuleFunctions::Parameter(std::string name) {
    return [name = std::move(name)](const RuleParameters& parameters) {
        const int* const value = parameters.Find(name);
        return value ? std::optional(*value) : std::nullopt;
    };
}

}  // namespace events
