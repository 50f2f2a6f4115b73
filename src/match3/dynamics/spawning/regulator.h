#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/base.h"
#include "match3/core/basics/numbers.h"

namespace match3 {

class IMovesTracker;
class ObjectivesProgress;

// How hard the board makes it: spawners favour colours that match (below 0) or avoid them (above 0).
class IMatchGameRegulator {
public:
    virtual ~IMatchGameRegulator() = default;
    virtual Number Evaluate() = 0;
    Number Output() { return Evaluate(); }
    virtual std::string ToText() const { return {}; }  // for the debug overlay
};

// One of the things that a regulator takes into account.
class IMatchGameRegulatorInput {
public:
    virtual ~IMatchGameRegulatorInput() = default;
    virtual const std::string& Name() const = 0;
    virtual Number GetValue() = 0;
    virtual std::string ToText() const = 0;
};

// A base value and the sum of the inputs, kept within limits.
class MGRAdditive : public IMatchGameRegulator {
public:
    MGRAdditive(Number baseValue, Number minValue, Number maxValue, std::vector<IMatchGameRegulatorInput*> inputs = {})
        : m_baseValue(baseValue), m_minValue(minValue), m_maxValue(maxValue), m_inputs(std::move(inputs)) {}

    void AddInput(IMatchGameRegulatorInput& input) { m_inputs.push_back(&input); }
    void RemoveInput(IMatchGameRegulatorInput& input);
    Number Evaluate() override;
    std::string ToText() const override;

private:
    Number m_baseValue;
    Number m_minValue;
    Number m_maxValue;
    std::vector<IMatchGameRegulatorInput*> m_inputs;
    Number m_output = 0;
};

// Bends its input along a graph; it can itself be the input of another one.
class MGRGraphBase : public IMatchGameRegulator, public IMatchGameRegulatorInput {
public:
    MGRGraphBase(std::string name, IMatchGameRegulatorInput& input, NumberGraph graph)
        : m_name(std::move(name)), m_input(input), m_graph(std::move(graph)) {}

    const std::string& Name() const override { return m_name; }
    const NumberGraph& Graph() const { return m_graph; }
    Number InputValue() const { return m_graphInput; }  // the input at the last Evaluate()
    Number GetValue() override { return Evaluate(); }
    Number Evaluate() override;
    std::string ToText() const override;

private:
    std::string m_name;
    IMatchGameRegulatorInput& m_input;
    NumberGraph m_graph;
    Number m_graphInput = 0;
    Number m_output = 0;
};

// Follows one of several regulators, or none at first.
class MGRSwitchable : public IMatchGameRegulator {
public:
    // Adds a regulator; a key can be taken once.
    void AddRegulator(std::string_view key, IMatchGameRegulator& regulator);
    // Removes a regulator from the list. If it is the active one, it stays active.
    void RemoveRegulator(std::string_view key) { m_regulators.Remove(std::string(key)); }
    bool TrySetRegulatorWithKey(std::string_view key);
    const std::string& ActiveKey() const { return m_activeKey; }
    Maybe<IMatchGameRegulator> ActiveRegulator() const { return m_activeRegulator; }
    Number Evaluate() override { return m_activeRegulator ? m_activeRegulator->Evaluate() : 0; }
    std::string ToText() const override;

private:
    engine::OrderedMap<std::string, IMatchGameRegulator*> m_regulators;
    std::string m_activeKey;
    Maybe<IMatchGameRegulator> m_activeRegulator;
};

class MGRIConstant : public IMatchGameRegulatorInput {
public:
    MGRIConstant(std::string name, Number value) : m_name(std::move(name)), m_value(value) {}

    const std::string& Name() const override { return m_name; }
    Number GetValue() override { return m_value; }
    std::string ToText() const override;

private:
    std::string m_name;
    Number m_value;
};

// Base of the inputs that cache their value until it has to be calculated anew.
class MGRICacheableBase : public IMatchGameRegulatorInput {
public:
    const std::string& Name() const override { return m_name; }
    Number GetValue() override;
    std::string ToText() const override;
    void Recalculate() { m_value = Calculate(); }

protected:
    explicit MGRICacheableBase(std::string name) : m_name(std::move(name)) {}
    virtual bool ShouldRecalculate() const = 0;  // asked each time the value is read
    virtual Number Calculate() = 0;

private:
    std::string m_name;
    Number m_value = 0;
};

class MGRIMin : public MGRICacheableBase {
public:
    MGRIMin(std::string name, std::vector<IMatchGameRegulatorInput*> inputs, bool shouldRecalculate);
    std::string ToText() const override;

private:
    bool ShouldRecalculate() const override { return m_shouldRecalculate; }
    Number Calculate() override;

    std::vector<IMatchGameRegulatorInput*> m_inputs;
    bool m_shouldRecalculate;
};

// An input that is above 0 when the moves run out faster than the objectives are reached.
class MGRIProgressAgainstRemainingMoves : public MGRICacheableBase {
public:
    MGRIProgressAgainstRemainingMoves(std::string name, ObjectivesProgress& objectivesProgress, IMovesTracker& movesTracker)
        : MGRICacheableBase(std::move(name)), m_objectivesProgress(objectivesProgress), m_movesTracker(movesTracker) {}
    std::string ToText() const override;

private:
    bool ShouldRecalculate() const override { return true; }
    Number Calculate() override;

    ObjectivesProgress& m_objectivesProgress;
    IMovesTracker& m_movesTracker;
    Number m_progressCache = 0;
    Number m_consumptionCache = 0;
};

// Changes by one step for each count, such as a failed attempt, beyond the count from which it starts.
class MGRIDifficultyBreakerBase : public MGRICacheableBase {
public:
    MGRIDifficultyBreakerBase(std::string name, Number baseValue, Number minValue, Number maxValue, Number deltaPerIndex,
                              int startFromIndex)
        : MGRICacheableBase(std::move(name)),
          m_startFromIndex(startFromIndex),
          m_deltaPerIndex(deltaPerIndex),
          m_baseValue(baseValue),
          m_minValue(minValue),
          m_maxValue(maxValue) {}
    std::string ToText() const override;

protected:
    virtual int SequenceIndex() const = 0;

private:
    Number Calculate() override;
    int Steps() const;

    int m_startFromIndex;
    Number m_deltaPerIndex;
    Number m_baseValue;
    Number m_minValue;
    Number m_maxValue;
};

}  // namespace match3
