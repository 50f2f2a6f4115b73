/*
 * Works out how strongly the board should help or hinder, by pulling values on demand. A regulator
 * asks its inputs, or the regulator it follows, each time it is evaluated, and cacheable inputs
 * decide at that moment whether to calculate anew. Several results are also stored in members for
 * the debug text, which reports them without evaluating again. Regulators and inputs are held by
 * plain pointer or reference and are not owned, so they must outlive whatever uses them.
 */
#include "match3/dynamics/spawning/regulator.h"

#include <algorithm>
#include <fmt/core.h>
#include <limits>

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/class_name.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/moves_tracker.h"

namespace match3 {

void MGRAdditive::RemoveInput(IMatchGameRegulatorInput& input) {
    const auto found = std::find(m_inputs.begin(), m_inputs.end(), &input);
    // Removes one occurrence only: an input that was added twice still counts once afterwards. An
    // unknown input is ignored.
    if (found != m_inputs.end()) m_inputs.erase(found);
}

Number MGRAdditive::Evaluate() {
    Number sum = m_baseValue;
    for (IMatchGameRegulatorInput* input : m_inputs) sum += input->GetValue();
    // Only the final sum is limited, so large inputs can cancel out: base 0 with 3 and -2.5 gives
    // 0.5 within -1 to 1, whereas limiting after each step would give -1.
    return m_output = Clamp(sum, m_minValue, m_maxValue);
}

std::string MGRAdditive::ToText() const {
    std::string text = fmt::format("Base: {}\n", m_baseValue);
    for (std::size_t i = 0; i < m_inputs.size(); ++i) text += fmt::format("[{}] {}: {}\n", i, m_inputs[i]->Name(), m_inputs[i]->ToText());
    return text + fmt::format("Clamp: {} -> {}\nFinal Value: {}", m_minValue, m_maxValue, m_output);
}

Number MGRGraphBase::Evaluate() {
    m_graphInput = m_input.GetValue();
    return m_output = m_graph.GetValue(m_graphInput);
}

std::string MGRGraphBase::ToText() const { return fmt::format("Input: {} Output: {}", m_graphInput, m_output); }

void MGRSwitchable::AddRegulator(std::string_view key, IMatchGameRegulator& regulator) {
    if (!m_regulators.TryAdd(key, &regulator)) foundation::LogUtils::ErrorLog(fmt::format("There is a regulator {} already", key));
}

bool MGRSwitchable::TrySetRegulatorWithKey(std::string_view key) {
    IMatchGameRegulator* const* const regulator = m_regulators.Find(key);
    // An unknown key leaves the active regulator and its key as they were.
    if (!regulator) return false;
    m_activeKey = key;
    // The stored pointer itself is copied, not its place in the map, so the active regulator
    // survives the removal of its entry.
    m_activeRegulator = *regulator;
    return true;
}

std::string MGRSwitchable::ToText() const {
    return fmt::format("MGRSwitchable: Active Key: {} {} {}", m_activeKey, m_activeRegulator ? ClassName(*m_activeRegulator) : "null",
                       m_activeRegulator ? m_activeRegulator->ToText() : "");
}

std::string MGRIConstant::ToText() const { return fmt::format("Value: {}", m_value); }

Number MGRICacheableBase::GetValue() {
    // The value is 0 until the first calculation, so a class that answers no here has to call
    // Recalculate() itself, as MGRIMin does on construction.
    if (ShouldRecalculate()) Recalculate();
    return m_value;
}

std::string MGRICacheableBase::ToText() const { return fmt::format("Value: {}", m_value); }

MGRIMin::MGRIMin(std::string name, std::vector<IMatchGameRegulatorInput*> inputs, bool shouldRecalculate)
    : MGRICacheableBase(std::move(name)), m_inputs(std::move(inputs)), m_shouldRecalculate(shouldRecalculate) {
    // Done here because the base constructor could not reach this class's Calculate(). Without
    // shouldRecalculate the value then stays fixed until Recalculate() is called.
    Recalculate();
}

Number MGRIMin::Calculate() {
    // An empty list leaves this largest value as the result.
    Number smallest = std::numeric_limits<Number>::max();
    for (IMatchGameRegulatorInput* input : m_inputs) smallest = Min(input->GetValue(), smallest);
    return smallest;
}

std::string MGRIMin::ToText() const {
    std::string text;
    for (std::size_t i = 0; i < m_inputs.size(); ++i)
        text += fmt::format("{}({}) {} {}", i == 0 ? "" : "; ", i, m_inputs[i]->Name(), m_inputs[i]->ToText());
    return text + "; Min " + MGRICacheableBase::ToText();
}

Number MGRIProgressAgainstRemainingMoves::Calculate() {
    m_progressCache = m_objectivesProgress.GetNormalizedProgressForAllObjectives();
    m_consumptionCache = 1 - m_movesTracker.NormalizedMovesRemaining();
    // With a quarter of the objectives done and half of the moves left, this is 0.5 - 0.25 = 0.25.
    return m_consumptionCache - m_progressCache;
}

std::string MGRIProgressAgainstRemainingMoves::ToText() const {
    return fmt::format("Progress: {}  Consumption: {}  (Delta: {}) {}", m_progressCache, m_consumptionCache,
                       m_consumptionCache - m_progressCache, MGRICacheableBase::ToText());
}

int MGRIDifficultyBreakerBase::Steps() const { return std::max(0, SequenceIndex() - m_startFromIndex); }

Number MGRIDifficultyBreakerBase::Calculate() {
    // With base 0, a delta of -0.1 and a minimum of -0.3, two steps give -0.2 and five steps stop
    // at -0.3. Up to the starting index there are 0 steps, so the base value holds.
    return Clamp(m_baseValue + m_deltaPerIndex * static_cast<Number>(Steps()), m_minValue, m_maxValue);
}

std::string MGRIDifficultyBreakerBase::ToText() const {
    // The index and steps are read afresh while the value at the end is the cached one, so the two
    // can differ until the next calculation.
    return fmt::format("Sequence Index: {} Start From: {} => Base {} + Multiplier {} * Delta {} Clamp: {} -> {} {}", SequenceIndex(),
                       m_startFromIndex, m_baseValue, Steps(), m_deltaPerIndex, m_minValue, m_maxValue, MGRICacheableBase::ToText());
}

}  // namespace match3
