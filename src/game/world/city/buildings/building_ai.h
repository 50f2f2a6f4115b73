#pragma once

#include <memory>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "game/world/city/buildings/building_fsm.h"

namespace world {

class BaseBuildingState;
class BuildingView;

// Plays on a site's views what its state asks for, and tells the state machine when that is done.
class BuildingAI : public engine::Living {
public:
    BuildingAI(const BuildingFSM& fsm, BuildingFSM::Signals& signalManager, BuildingView& view);
    ~BuildingAI() override;

    void Update();

private:
    void OnStateChanged(const BuildingFSMPackage& package);
    void CheckStateComplete();

    const BuildingFSM& m_fsm;
    BuildingFSM::Signals& m_signalManager;
    engine::OrderedMap<BuildingFSM::StatesEnum, std::unique_ptr<BaseBuildingState>> m_states;
    engine::Maybe<BaseBuildingState> m_currentStateAction;
};

}  // namespace world
