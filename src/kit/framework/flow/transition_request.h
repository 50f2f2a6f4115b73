#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/base/enum_names.h"
#include "engine/base/listeners.h"
#include "kit/framework/state_machine/exec_fsm.h"

namespace framework {

// How a request to a flow state or view stands. The error text has one line for each thing that went wrong.
template <class StatusEnum>
struct TransitionRequestStatus {
    StatusEnum status = StatusEnum::OK_InProgress;
    std::string errorMessage;
};

// The one request that a flow state or view is working on: a first transition and the state in which it is done.
template <class StateEnum, class TransitionEnum, class StatusEnum>
class TransitionRequest {
public:
    using Status = TransitionRequestStatus<StatusEnum>;
    using ResultDelegate = engine::Callback<const Status&>;

    // Makes the request. The status tells whether it is done already; the delegate hears when it is, or at once that it is
    // refused: while another is being worked on, or when the machine has no such transition now.
    template <class FSM>
    Status Make(FSM& fsm, TransitionEnum transition, StateEnum target, const ResultDelegate& onResult) {
        if (m_active) return Refuse(StatusEnum::Error_TransitionInProgress, {}, onResult);

        m_active = Active{transition, target, onResult};
        const bool startsNow = !fsm.IsTransitioning() && fsm.CanTransition(transition);
        const StateEnum from = fsm.CurrentState();
        const FSMTransitionRequestResult result = fsm.TryTransition(transition);
        if (!startsNow && result != FSMTransitionRequestResult::OK_Pending) {
            m_active.reset();
            return Refuse(StatusEnum::Error_InvalidTransition, ProblemText(transition, from, result), onResult);
        }
        return {fsm.CurrentState() == target ? StatusEnum::OK_Complete : StatusEnum::OK_InProgress, {}};
    }

    // Called for each transition that the state machine completes. Returns whether it reached the request's target.
    bool IsReachedBy(TransitionEnum transition, StateEnum entered) {
        if (!m_active) return false;
        if (transition == m_active->transition) m_active->isStarted = true;
        return entered == m_active->target;
    }

    // Gives the request up when its first transition, which was recorded, has been overtaken by another one. The request then fails, and
    // the next one is free.
    template <class FSM>
    void FailIfOvertaken(const FSM& fsm) {
        if (!m_active || m_active->isStarted || fsm.IsTransitioning() || fsm.Pending() == m_active->transition) return;
        const Active failed = *std::exchange(m_active, std::nullopt);
        Refuse(StatusEnum::Error_InvalidTransition,
               ProblemText(failed.transition, fsm.CurrentState(), FSMTransitionRequestResult::Error_InvalidTransition), failed.onResult);
    }

    const ResultDelegate& Delegate() const { return m_active->onResult; }
    void Clear() { m_active.reset(); }

private:
    struct Active {
        TransitionEnum transition;
        StateEnum target;
        ResultDelegate onResult;
        bool isStarted = false;
    };

    static Status Refuse(StatusEnum error, std::string problem, const ResultDelegate& onResult) {
        const Status status{error, std::move(problem)};
        onResult(status);
        return status;
    }

    static std::string ProblemText(TransitionEnum transition, StateEnum from, FSMTransitionRequestResult result) {
        return "Transition " + engine::EnumName(transition) + " from state " + engine::EnumName(from) + " failed (" +
               engine::EnumName(result) + ")\n";
    }

    std::optional<Active> m_active;
};

}  // namespace framework
