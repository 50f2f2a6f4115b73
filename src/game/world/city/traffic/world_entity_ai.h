#pragma once

#include <memory>
#include <optional>

#include "engine/base/living.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/foundation/maths/spline_utils.h"
#include "kit/framework/signals/signal_manager.h"

namespace world {

enum class WorldEntityStatesEnum { Invalid = -1, None, Moving, PlanRoute, ReceiveRoute, ArriveAtDestination, Collision };

// How a path is travelled.
struct WorldEntityAITravelData {
    foundation::SplineUtils::Continuity SplineContinuity = foundation::SplineUtils::Continuity::C1;
    WorldEntityStatesEnum PendingState = WorldEntityStatesEnum::None;  // the state to enter at the path's end
    bool AllowCollisions = false;
    float Speed = 0;
};

struct WorldEntitySignalPackage {
    WorldEntityStatesEnum CurrentState{}, PreviousState{};
    WorldEntityAITravelData StateData;
};

// What an entity is doing. The machine only keeps the state and tells of changes; the entity's AI does the work.
class WorldEntityFSM {
public:
    using StatesEnum = WorldEntityStatesEnum;
    enum class Actions { OnStateEntered };
    using Signals = framework::SignalManager<Actions, WorldEntitySignalPackage>;

    explicit WorldEntityFSM(Signals& signalManager) : m_signalManager(signalManager) {}

    StatesEnum CurrentState() const { return m_currentState; }
    // Enters a state, unless it is the current one. Without `data` the new state gets the data of the one before.
    void GoToState(StatesEnum state, const std::optional<WorldEntityAITravelData>& data = {});
    // Makes the package that tells listeners of the change from `previousState` to the current state.
    const WorldEntitySignalPackage& CreateCurrentStatePackage(const std::optional<WorldEntityAITravelData>& data, StatesEnum previousState);

private:
    StatesEnum m_currentState = StatesEnum::None;
    Signals& m_signalManager;
    WorldEntitySignalPackage m_package;
};

// One thing that an entity does. It leaves by naming the next state, at once or in an update.
class WorldEntityAIState {
public:
    virtual ~WorldEntityAIState() = default;

    virtual void Init(const WorldEntityAITravelData& data) = 0;
    virtual void Update(float) {}
    // Called when the state is left.
    virtual void Reset() { m_nextState = WorldEntityStatesEnum::Invalid; }

    // The state to go to; Invalid while this one stays.
    WorldEntityStatesEnum GetNextState() const { return m_nextState; }
    // The data that the next state gets.
    virtual std::optional<WorldEntityAITravelData> GetPackage() const { return {}; }

protected:
    WorldEntityStatesEnum m_nextState = WorldEntityStatesEnum::Invalid;
};

// Runs the state that the machine is in. States that end when they begin follow each other within one call.
class WorldEntityAI : public engine::Living {
public:
    using States = engine::OrderedMap<WorldEntityStatesEnum, std::unique_ptr<WorldEntityAIState>>;

    WorldEntityAI(WorldEntityFSM& fsm, WorldEntityFSM::Signals& signalManager, States states);

    void Update(float dtSeconds);

private:
    void OnStateChanged(const WorldEntitySignalPackage& package);
    void TryTransitionToNextState(const WorldEntityAIState& state);

    WorldEntityFSM& m_fsm;
    States m_aiStates;
    engine::Maybe<WorldEntityAIState> m_activeState;
};

}  // namespace world
