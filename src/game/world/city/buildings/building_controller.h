#pragma once

#include "game/world/city/buildings/building_ai.h"
#include "game/world/city/buildings/building_view.h"

namespace world {

// Drives one building site: it stands idle, lets new views rise, or celebrates as the landmark of a finished board.
class BuildingController : public engine::Living {
public:
    BuildingController(BuildingMarkerMono& mono, content::ContentAbstractionSystem& cas);

    // Puts up the views with the indices from `startIndex` to `count` at once, both included.
    void Init(int startIndex, int count);
    // Lets those of the views rise that don't stand yet. Ignored while other views are rising.
    void SpawnViews(const engine::List<int>& viewIndices);
    void Restyle();
    void Update() { m_ai.Update(); }

    BuildingMarkerMono& Mono() const { return m_buildingMono; }
    const BuildingView& View() const { return m_view; }
    const BuildingFSM& FSM() const { return m_fsm; }
    BuildingFSM::Signals& SignalManager() { return m_signalManager; }

private:
    void TriggerStateEvents(const BuildingFSMPackage& package);

    BuildingMarkerMono& m_buildingMono;
    BuildingFSM::Signals m_signalManager;
    BuildingFSM m_fsm{m_signalManager};
    BuildingView m_view;
    BuildingAI m_ai{m_fsm, m_signalManager, m_view};  // is told of each state before the site's events are
};

}  // namespace world
