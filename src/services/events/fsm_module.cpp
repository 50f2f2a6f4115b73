#include "services/events/fsm_module.h"

#include "services/events/event_log.h"
#include "services/events/inbox_module.h"

namespace events {

// Stops rules that lead in a circle, which would freeze the game.
static constexpr int k_mostTransitionsInAnUpdate = 64;

void FSMModule::AddState(FSMState state) {
    const std::string id = state.Id;
    if (id.empty()) {
        EventLog().ErrorFormat("[EventService - FSM '{}'] State id is null or empty '{}'", m_id, id);
    } else if (!m_states.TryAdd(id, std::move(state))) {
        EventLog().ErrorFormat("[EventService - FSM '{}'] State with '{}' has been already added to the FSM", m_id, id);
    }
}

void FSMModule::AddInitialState(FSMState state) {
    if (!m_initialStateId.empty()) {
        EventLog().ErrorFormat(
            "[EventService - FSM '{}'] Failed to assign state '{}' as initial state of the FSM. State '{}' is the initial state already "
            "in use.",
            m_id, state.Id, m_initialStateId);
        return;
    }
    m_initialStateId = state.Id;
    AddState(std::move(state));
}

bool FSMModule::IsValid() const {
    if (m_states.empty()) {
        EventLog().ErrorFormat("[EventService - FSM '{}'] FSM is malformed, no states added to the FSM!", m_id);
        return false;
    }
    if (m_initialStateId.empty()) {
        EventLog().ErrorFormat("[EventService - FSM '{}'] FSM is malformed, initial state not assigned!", m_id);
        return false;
    }
    return true;
}

void FSMModule::Initialise() {
    if (IsValid() && !CurrentState()) TransitionToState(m_states.At(m_initialStateId));
}

void FSMModule::Update() {
    if (!CurrentState()) return;
    for (int taken = 0; taken < k_mostTransitionsInAnUpdate; ++taken) {
        const auto next = GetNextState(*CurrentState());
        if (!next) break;
        TransitionToState(*next);
    }
    if (const auto& onUpdate = CurrentState()->Callbacks.onUpdate) onUpdate();
}

engine::Maybe<const FSMState> FSMModule::GetNextState(const FSMState& state) const {
    for (const FSMTransition& transition : state.Transitions) {
        if (transition.TransitionRule()) return m_states.At(transition.DestinationStateId);
    }
    return {};
}

void FSMModule::TransitionToState(const FSMState& next) {
    TryTriggerNotifications(next);
    if (const auto current = CurrentState(); current && current->Callbacks.onExit) current->Callbacks.onExit();
    m_currentStateId = next.Id;
    if (next.Callbacks.onEnter) next.Callbacks.onEnter();
}

void FSMModule::TryTriggerNotifications(const FSMState& next) {
    if (const auto current = CurrentState(); current && current->Category == next.Category) return;
    m_inboxModule.AddNotification({next.Id, Notification::BuiltInTypes::GetTypeFromEventStateCategory(next.Category)});
}

}  // namespace events
