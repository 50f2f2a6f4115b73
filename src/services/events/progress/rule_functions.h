#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/base/ordered.h"

namespace events {

using RuleParameters = engine::OrderedMap<std::string, int>;
using Comparator = bool (*)(int progress, int target);
// A rule's target, and how far the player is; none when that can't be told.
using RuleFormula = std::function<std::optional<int>(const RuleParameters&)>;
using RuleProgress = std::function<std::optional<int>()>;

// What the rules of goals reckon with. Each event adds the functions of its own, and takes them away when it is released.
class RuleFunctions {
public:
    static constexpr const char* ConstantFunctionType = "constant-type";

    // Add a function for the rules of one type in one event. A second one for the same type and event is logged and ignored.
    void AddFormula(const std::string& formulaType, const std::string& eventId, RuleFormula formula);
    void AddProgressEvaluator(const std::string& evaluatorType, const std::string& eventId, RuleProgress evaluator);
    void RemoveFormula(std::string_view formulaType, std::string_view eventId);
    void RemoveProgressEvaluator(std::string_view evaluatorType, std::string_view eventId);
    void Reset();

    // Find a function; empty when there is none, which the first two also log.
    static Comparator GetComparator(std::string_view comparatorKey);
    RuleFormula GetFormula(std::string_view formulaType, std::string_view eventId) const;
    RuleProgress GetProgressEvaluator(std::string_view evaluatorType, std::string_view eventId) const;

    // The formula whose target is the parameter of that name.
    static RuleFormula Parameter(std::string name);

private:
    template <class Function>
    using ByTypeAndEvent = engine::OrderedMap<std::string, engine::OrderedMap<std::string, Function>>;

    ByTypeAndEvent<RuleFormula> m_ruleFormulas;
    ByTypeAndEvent<RuleProgress> m_progressEvaluators;
};

}  // namespace events
