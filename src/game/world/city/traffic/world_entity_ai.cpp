/*
 * Keeps an entity's current state and runs the state object that belongs to it. The machine fires
 * a signal on each change; the AI answers by resetting the old object and starting the new one. If
 * that one already names a successor, the AI asks the machine for the next change from within the
 * signal, so the calls nest until a state stays.
 */
#include "game/world/city/traffic/world_entity_ai.h"

namespace world {

void WorldEntityFSM::GoToState(StatesEnum state, const std::optional<WorldEntityAITravelData>& data) {
    if (state == m_currentState) return;
    // The state is changed before the signal is fired, because a listener may call this method
    // again from within it.
    const StatesEnum previousState = std::exchange(m_currentState, state);
    m_signalManager.FireSignal(Actions::OnStateEntered, CreateCurrentStatePackage(data, previousState));
}

const WorldEntitySignalPackage& WorldEntityFSM::CreateCurrentStatePackage(const std::optional<WorldEntityAITravelData>& data,
                                                                          StatesEnum previousState) {
    m_package = {m_currentState, previousState, data.value_or(m_package.StateData)};
    return m_package;
}

WorldEntityAI::WorldEntityAI(WorldEntityFSM& fsm, WorldEntityFSM::Signals& signalManager, States states)
    : m_fsm(fsm), m_aiStates(std::move(states)) {
    signalManager.AddSignal(WorldEntityFSM::Actions::OnStateEntered, this, &WorldEntityAI::OnStateChanged);
}

void WorldEntityAI::Update(float dtSeconds) {
    if (!m_activeState) return;
    m_activeState->Update(dtSeconds);
    TryTransitionToNextState(*m_activeState);
}

void WorldEntityAI::OnStateChanged(const WorldEntitySignalPackage& package) {
    if (m_activeState) m_activeState->Reset();
    const auto* state = m_aiStates.Find(package.CurrentState);
    // A state without an object leaves the AI idle until the next change.
    m_activeState = state ? state->get() : nullptr;
    if (!m_activeState) return;
    m_activeState->Init(package.StateData);
    TryTransitionToNextState(*m_activeState);
}

void WorldEntityAI::TryTransitionToNextState(const WorldEntityAIState& state) {
    if (state.GetNextState() != WorldEntityStatesEnum::Invalid) m_fsm.GoToState(state.GetNextState(), state.GetPackage());
}

}  // namespace world
