#include "game/world/city/buildings/building_fsm.h"

namespace world {

BuildingFSM::BuildingFSM(Signals& signalManager) : m_signalManager(signalManager) {
    m_signalManager.AddSignal(ActionsEnum::OnStateCompleted, this, &BuildingFSM::OnStateCompleted);
}

void BuildingFSM::ChangeState(StatesEnum state, const BuildingFSMPackage& package) {
    if (state == m_currentState) return;
    m_currentState = state;
    m_signalManager.FireSignal(ActionsEnum::OnStateEntered, package);
}

void BuildingFSM::OnStateCompleted(const BuildingFSMPackage& package) {
    if (const auto* completed = std::get_if<BuildingFSMStateCompletedPackage>(&package)) {
        ChangeState(completed->NextState, BuildingFSMStateChangedPackage{completed->NextState});
    }
}

}  // namespace world
