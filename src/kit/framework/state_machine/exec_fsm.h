#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <typeinfo>
#include <utility>

#include "engine/base/log.h"

namespace framework {

enum class FSMTransitionRequestResult {
    OK_Executed,
    OK_Pending,
    Error_InvalidTransition,
    Error_TransitionInProgress,
    Error_TransitionAlreadyPending
};

// A state machine whose states and transitions call member functions of the object that it works for. What it looks
// like stands in one constant table for the whole class, so a machine costs nothing to make:
//
//     static constexpr Machine::State k_states[] = {{.state = State::Closed}, {.state = State::Open, .entry = &Door::OnOpened}};
//     static constexpr Machine::Transition k_transitions[] = {{Transition::Open, State::Closed, State::Open}};
//
// An action that throws is logged and counts as done, so a machine is never left between two states.
template <class Owner, class StateEnum, class TransitionEnum>
class ExecFSM {
public:
    using Action = void (Owner::*)();

    struct State {
        StateEnum state;
        Action firstEntry = nullptr;  // called before `entry` when the machine enters the state for the first time
        Action entry = nullptr;
        Action update = nullptr;
        Action exit = nullptr;
        // The transition that is carried out when the entry or update action throws. It is for states that somebody waits to see
        // left.
        std::optional<TransitionEnum> whenFailed{};
    };

    struct Transition {
        TransitionEnum transition;
        StateEnum from;
        StateEnum to;
        Action action = nullptr;  // called after the old state's exit and before the new one's entry
    };

    struct Structure {
        std::span<const State> states;
        std::span<const Transition> transitions;
        StateEnum startingState{};
        Action onStateExit = nullptr;
        Action onStateEntry = nullptr;
        // After a transition, or several that follow at once, in which an action has thrown: puts right what it may have left undone.
        Action onFailure = nullptr;
        void (Owner::*onTransitionComplete)(TransitionEnum) = nullptr;
    };

    ExecFSM(Owner& owner, const Structure& structure) : m_owner(owner), m_structure(structure) {}

    // Enters the starting state, once.
    void Start() {
        if (m_isStarted) return;
        Enter(m_structure.startingState);
        m_isStarted = true;
    }

    StateEnum CurrentState() const { return m_currentState; }
    bool IsTransitioning() const { return m_isTransitioning; }
    std::optional<TransitionEnum> Pending() const { return m_pending; }
    bool CanTransition(TransitionEnum transition) const { return Permitted(transition) != nullptr; }

    // Carries the transition out, and after it those that were recorded meanwhile. While another is being carried out it
    // is recorded instead, if it may be latent.
    FSMTransitionRequestResult TryTransition(TransitionEnum transition, bool allowLatent = true, bool allowLatentOverwrite = false) {
        if (m_isTransitioning) {
            return allowLatent ? TryLatentTransition(transition, allowLatentOverwrite)
                               : FSMTransitionRequestResult::Error_TransitionInProgress;
        }
        while (const Transition* permitted = Permitted(transition)) {
            CarryOut(*permitted);
            if (!m_pending) return FSMTransitionRequestResult::OK_Executed;
            transition = *m_pending;
        }
        return FSMTransitionRequestResult::Error_InvalidTransition;
    }

    // Records the transition for the end of the running one, or else of the next update. It is judged by the state of this moment.
    FSMTransitionRequestResult TryLatentTransition(TransitionEnum transition, bool allowOverwrite = false) {
        if (m_pending && !allowOverwrite) return FSMTransitionRequestResult::Error_TransitionAlreadyPending;
        if (!CanTransition(transition)) return FSMTransitionRequestResult::Error_InvalidTransition;
        m_pending = transition;
        return FSMTransitionRequestResult::OK_Pending;
    }

    void Update() {
        if (const State* state = Find(m_currentState)) {
            if (!Run(state->update) && state->whenFailed) RecordFailure(*state);
        }
        if (const auto pending = std::exchange(m_pending, std::nullopt)) TryTransition(*pending);
    }

private:
    const State* Find(StateEnum wanted) const {
        for (const State& state : m_structure.states) {
            if (state.state == wanted) return &state;
        }
        return nullptr;
    }

    const Transition* Permitted(TransitionEnum wanted) const {
        for (const Transition& transition : m_structure.transitions) {
            if (transition.from == m_currentState && transition.transition == wanted) return &transition;
        }
        return nullptr;
    }

    void CarryOut(const Transition& transition) {
        m_isTransitioning = true;
        m_pending.reset();
        if (const State* left = Find(m_currentState)) RunStep(left->exit);
        Run(m_structure.onStateExit);
        RunStep(transition.action);
        Enter(transition.to);
        m_isTransitioning = false;
        if (!m_pending && std::exchange(m_hasFailed, false)) Run(m_structure.onFailure);
        if (m_structure.onTransitionComplete) Run(m_structure.onTransitionComplete, transition.transition);
    }

    void Enter(StateEnum entered) {
        m_currentState = entered;
        const auto bit = std::uint64_t{1} << static_cast<unsigned>(entered);
        const bool isFirst = !(std::exchange(m_visitedStates, m_visitedStates | bit) & bit);
        if (const State* state = Find(entered)) {
            if (isFirst) RunStep(state->firstEntry);
            if (!Run(state->entry)) RecordFailure(*state);
        }
        Run(m_structure.onStateEntry);
    }

    void RunStep(Action action) {
        if (!Run(action)) m_hasFailed = true;
    }

    void RecordFailure(const State& state) {
        m_hasFailed = true;
        if (state.whenFailed) TryLatentTransition(*state.whenFailed);
    }

    template <class... Args>
    bool Run(void (Owner::*action)(Args...), std::type_identity_t<Args>... args) {
        return !action || engine::Guarded(typeid(m_owner), [&] { (m_owner.*action)(args...); });
    }

    Owner& m_owner;
    const Structure& m_structure;
    StateEnum m_currentState{};
    bool m_isStarted = false;
    bool m_isTransitioning = false;
    bool m_hasFailed = false;
    std::optional<TransitionEnum> m_pending;
    std::uint64_t m_visitedStates = 0;
};

}  // namespace framework
