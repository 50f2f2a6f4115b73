#pragma once

#include <string>
#include <variant>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "kit/framework/signals/signal_manager.h"

namespace world {

enum class BuildingStatesEnum { None, Idle, Spawning, Restyle };

// The packages of data that a site's state machine sends with its signals. The last one tells that a state is completed; the
// others, that one is entered.
struct BuildingFSMStateChangedPackage {
    BuildingStatesEnum CurrentState{};
};
struct BuildingFSMViewChangePackage : BuildingFSMStateChangedPackage {
    engine::List<int> ViewIndices;
    float AnimationStaggerDuration = 0;
};
struct BuildingFSMOneShotAnimatePackage : BuildingFSMStateChangedPackage {
    std::string AnimationName;
};
struct BuildingFSMStateCompletedPackage {
    BuildingStatesEnum CurrentState{}, NextState{};
};
using BuildingFSMPackage = std::variant<BuildingFSMStateChangedPackage, BuildingFSMViewChangePackage, BuildingFSMOneShotAnimatePackage,
                                        BuildingFSMStateCompletedPackage>;

// What a building site is doing. It only keeps the state and tells of changes; the site's AI does the work.
class BuildingFSM : public engine::Living {
public:
    using StatesEnum = BuildingStatesEnum;
    enum class ActionsEnum { OnStateEntered, OnStateCompleted };
    using Signals = framework::SignalManager<ActionsEnum, BuildingFSMPackage>;

    explicit BuildingFSM(Signals& signalManager);

    StatesEnum CurrentState() const { return m_currentState; }
    // A request for the current state is dropped.
    void ChangeState(StatesEnum state, const BuildingFSMPackage& package);

private:
    void OnStateCompleted(const BuildingFSMPackage& package);

    Signals& m_signalManager;
    StatesEnum m_currentState = StatesEnum::None;
};

}  // namespace world
