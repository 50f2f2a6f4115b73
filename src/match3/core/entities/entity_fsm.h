#pragma once

#include <span>
#include <string>

#include "match3/core/entities/entity_module.h"
#include "match3/core/grid/grid_activity.h"

namespace match3 {

// What happens when a transition enters a state: it chains on at once, or waits for the machine's next pass.
enum class EntityFSMStateTransitionYieldEnum { DoNotYield, YieldAfterEntry, YieldBeforeEntry };

// The part of a state machine that does not depend on its states: one update runs pass after pass until nothing is
// queued, tells the entity how busy the states were, and parks the machine on an error.
class EntityFSMBase : public engine::Living {
public:
    EntityUpdatingModuleBase& Module() const { return m_module; }
    IEntity& Entity() const { return m_module.Entity(); }

    // The owning module hands on its step before each update.
    void SetDelta(Number delta) { m_delta = delta; }
    Number Delta() const { return m_delta; }

    // Runs the machine; false when a pass is running already, which is then followed by one more if asked for.
    bool Update(bool queueAdditionalUpdate);
    bool Updating() const { return m_isUpdating; }
    bool AdditionalUpdateQueued() const { return m_isAdditionalUpdateQueued; }

    // The current state's name, or "<no state>".
    std::string DebugString() const;

protected:
    explicit EntityFSMBase(EntityUpdatingModuleBase& module) : m_module(module) {}

    // The present state's settings. Overridden where they depend on more than the state.
    virtual const char* StateName() const = 0;  // none without a state
    virtual GridActivityLevelEnum ActivityLevel() const = 0;
    virtual GridActivityFlags ActivityFlags() const = 0;
    virtual bool AutoUpdate() const = 0;

private:
    template <class Machine, class R>
    friend class EnumeratedTransitionEntityFSMBase;

    virtual void EnterState() = 0;
    virtual int UpdateState() = 0;  // returns the state's result, 0 for no transition
    virtual bool TryPerformTransition(int result) = 0;
    virtual bool Yields() const = 0;
    virtual void ClearState() = 0;

    void RunPass(GridActivityLevelEnum& level, GridActivityFlags& flags);
    void ParkOnError();

    EntityUpdatingModuleBase& m_module;
    Number m_delta = 0;
    bool m_isUpdating = false;
    bool m_isAdditionalUpdateQueued = false;
    bool m_isStateEntered = false;
};

// A state machine whose states answer each update with a member of R, `NoTransition` (0) or one that stands for one
// transition. States and transitions are constants of the class, their hooks its member functions, so that making a
// machine costs nothing:
//
//     class EntitySpawnerFSM : public EnumeratedTransitionEntityFSMBase<EntitySpawnerFSM, EntitySpawnerFSMTransitionEnum> {
//     public:
//         explicit EntitySpawnerFSM(EntityUpdatingModuleBase& module) : EnumeratedTransitionEntityFSMBase(module, k_transitions) {}
//         void Init() { TryStart(k_waiting); }
//     private:
//         EntitySpawnerFSMTransitionEnum UpdateWaiting();
//         static const State k_waiting, k_spawning;
//         static const Transition k_transitions[2];
//     };
//     // in the source file
//     constexpr EntitySpawnerFSM::State EntitySpawnerFSM::k_waiting = {
//         .name = "Waiting", .onUpdate = &EntitySpawnerFSM::UpdateWaiting, .activityLevel = GridActivityLevelEnum::None};
//     constexpr EntitySpawnerFSM::Transition EntitySpawnerFSM::k_transitions[2] = {
//         {EntitySpawnerFSMTransitionEnum::Spawn, &k_waiting, &k_spawning}, …};
//
// The start state is entered twice, when the machine starts and again in its first update. Virtual hooks work too.
template <class Machine, class R>
class EnumeratedTransitionEntityFSMBase : public EntityFSMBase {
public:
    struct State {
        const char* name = "";
        void (Machine::*onEntry)() = nullptr;
        R (Machine::*onUpdate)() = nullptr;
        void (Machine::*onExit)() = nullptr;
        GridActivityLevelEnum activityLevel = GridActivityLevelEnum::Positive;  // states that don't keep the board busy say None
        GridActivityFlags activityFlags = GridActivityFlags::None;
        bool autoUpdate = false;  // asks for the next frame after each update
        EntityFSMStateTransitionYieldEnum transitionYield = EntityFSMStateTransitionYieldEnum::DoNotYield;
    };
    struct Transition {
        R result;
        const State* fromState;  // only documentation: the result leads to toState from whatever state the machine is in
        const State* toState;
    };

    // The state that the machine is in; none before the start and after an error.
    const State* CurrentState() const { return m_currentState; }

protected:
    EnumeratedTransitionEntityFSMBase(EntityUpdatingModuleBase& module, std::span<const Transition> transitions)
        : EntityFSMBase(module), m_transitions(transitions) {}

    // Starts the machine; an error while it runs.
    void TryStart(const State& state);

    const char* StateName() const override { return m_currentState ? m_currentState->name : nullptr; }
    GridActivityLevelEnum ActivityLevel() const override { return m_currentState->activityLevel; }
    GridActivityFlags ActivityFlags() const override { return m_currentState->activityFlags; }
    bool AutoUpdate() const override { return m_currentState->autoUpdate; }

private:
    void Call(void (Machine::*hook)()) {
        if (hook) (static_cast<Machine*>(this)->*hook)();
    }

    void EnterState() override { Call(m_currentState->onEntry); }
    int UpdateState() override {
        return m_currentState->onUpdate ? static_cast<int>((static_cast<Machine*>(this)->*m_currentState->onUpdate)()) : 0;
    }
    bool TryPerformTransition(int result) override;
    bool Yields() const override { return m_currentState->transitionYield != EntityFSMStateTransitionYieldEnum::DoNotYield; }
    void ClearState() override { m_currentState = nullptr; }

    std::span<const Transition> m_transitions;
    const State* m_currentState = nullptr;
};

[[noreturn]] void ReportMachineRunsAlready();

template <class Machine, class R>
void EnumeratedTransitionEntityFSMBase<Machine, R>::TryStart(const State& state) {
    if (m_currentState) ReportMachineRunsAlready();
    m_currentState = &state;
    EnterState();
}

template <class Machine, class R>
bool EnumeratedTransitionEntityFSMBase<Machine, R>::TryPerformTransition(int result) {
    for (const Transition& transition : m_transitions) {
        if (static_cast<int>(transition.result) != result) continue;
        if (m_currentState) Call(m_currentState->onExit);
        m_currentState = transition.toState;
        m_isStateEntered = m_currentState->transitionYield != EntityFSMStateTransitionYieldEnum::YieldBeforeEntry;
        if (m_isStateEntered) EnterState();
        return true;
    }
    return false;
}

}  // namespace match3
