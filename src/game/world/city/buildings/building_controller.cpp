#include "game/world/city/buildings/building_controller.h"

#include "game/world/city/buildings/building_state_events.h"

namespace world {

BuildingController::BuildingController(BuildingMarkerMono& mono, content::ContentAbstractionSystem& cas)
    : m_buildingMono(mono), m_view(mono, cas) {
    m_signalManager.AddSignal(BuildingFSM::ActionsEnum::OnStateEntered, this, &BuildingController::TriggerStateEvents);
}

void BuildingController::Init(int startIndex, int count) {
    for (int viewIndex = startIndex; viewIndex <= count; ++viewIndex) m_view.AddViewImmediately(viewIndex);
    m_fsm.ChangeState(BuildingFSM::StatesEnum::Idle, BuildingFSMStateChangedPackage{BuildingFSM::StatesEnum::Idle});
}

void BuildingController::SpawnViews(const engine::List<int>& viewIndices) {
    if (std::ranges::all_of(viewIndices, [this](int viewIndex) { return m_view.HasActiveView(viewIndex); })) return;
    constexpr auto k_state = BuildingFSM::StatesEnum::Spawning;
    m_fsm.ChangeState(k_state, BuildingFSMViewChangePackage{{k_state}, viewIndices, m_buildingMono.AnimationStaggerDuration});
}

void BuildingController::Restyle() {
    constexpr auto k_state = BuildingFSM::StatesEnum::Restyle;
    m_fsm.ChangeState(k_state, BuildingFSMOneShotAnimatePackage{{k_state}, BuildingView::k_restyleAnimationName});
}

void BuildingController::TriggerStateEvents(const BuildingFSMPackage&) {
    for (const auto& event : m_buildingMono.StateChangeEvents) {
        if (event) event->TriggerEvent(*this);
    }
}

}  // namespace world
