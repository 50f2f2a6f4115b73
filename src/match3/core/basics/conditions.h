#pragma once

#include <vector>

#include "match3/core/basics/observable.h"

namespace match3 {

// Whether something holds right now. Listeners hear each change of the answer, and only changes.
class EntityConditionBase : public engine::Living {
public:
    virtual bool CurrentState() const = 0;

    Listeners<bool> ConditionChanged;
};

class TrueBoolCondition : public EntityConditionBase {
public:
    bool CurrentState() const override { return true; }
};

class FalseBoolCondition : public EntityConditionBase {
public:
    bool CurrentState() const override { return false; }
};

// A condition whose answer can be turned round. The derived class keeps the raw state.
class EntityInvertableBoolConditionBase : public EntityConditionBase {
public:
    bool CurrentState() const override { return m_currentState != m_invert; }
    bool Invert() const { return m_invert; }
    void SetInvert(bool invert);

protected:
    bool m_currentState = false;

private:
    bool m_invert = false;
};

// Holds while a watched value equals the target; inverted, while it differs. The condition listens for as long as it lives, so it lives as
// long as the value.
template <class T>
class ObservableValueCondition : public EntityConditionBase {
public:
    ObservableValueCondition(Observable<T>& observable, T target, bool invert = false)
        : m_observable(observable), m_target(std::move(target)), m_invert(invert), m_currentState(Evaluate()) {
        observable.ValueChanged.Add(this, &ObservableValueCondition::OnValueChanged);
    }

    bool CurrentState() const override { return m_currentState; }

private:
    bool Evaluate() const { return m_observable.IsEqual(m_target) != m_invert; }

    void OnValueChanged(T) {
        const bool state = Evaluate();
        if (state == m_currentState) return;
        m_currentState = state;
        ConditionChanged.Raise(state);
    }

    Observable<T>& m_observable;
    T m_target;
    bool m_invert;
    bool m_currentState;
};

// Combines conditions into one. The list reads false until it is first evaluated: with automatic evaluation that happens when a condition
// joins, leaves or changes, so a list that never had one stays false.
class ConditionListBase : public EntityConditionBase {
public:
    explicit ConditionListBase(bool autoEvaluate) : m_autoEvaluate(autoEvaluate) {}

    bool CurrentState() const override { return m_currentState; }

    // The condition must live as long as the list.
    void AddCondition(EntityConditionBase& condition);
    void RemoveCondition(EntityConditionBase& condition);

    // Works the answer out anew; true when it changed.
    bool Evaluate();

protected:
    virtual bool Combine(const std::vector<EntityConditionBase*>& conditions) const = 0;

private:
    void OnConditionChanged(bool) { Evaluate(); }

    std::vector<EntityConditionBase*> m_conditions;
    bool m_currentState = false;
    bool m_autoEvaluate;
};

// Holds when all its conditions do; so an empty list, once evaluated, is true.
class AndLogicConditionListBase : public ConditionListBase {
public:
    using ConditionListBase::ConditionListBase;

protected:
    bool Combine(const std::vector<EntityConditionBase*>& conditions) const override;
};

// Holds when at least one of its conditions does.
class OrLogicConditionListBase : public ConditionListBase {
public:
    using ConditionListBase::ConditionListBase;

protected:
    bool Combine(const std::vector<EntityConditionBase*>& conditions) const override;
};

}  // namespace match3
