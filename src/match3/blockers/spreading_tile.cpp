#include "match3/blockers/spreading_tile.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/spawning/spawn_travel.h"

namespace match3 {

static const engine::Registered<SpreadingTileBehaviourExtraProxySO> s_spreadingTileBehaviour;

void SpreadingTileBehaviourExtraProxySO::Describe(engine::Fields& f) {
    f("TravelRate", travelRate)("TravelAnimation", travelAnimation)("EndTravelAnimation", endTravelAnimation);
    f("SpreadingTileSharedStateExtra", spreadingTileSharedStateExtra)("NeighbourSpreadingDelay", neighbourSpreadingDelay);
    TileableBehaviourExtraProxySO::Describe(f);
}

void SpreadingTileBehaviourModule::Initialise() {
    TileableBehaviourModule::Initialise();
    using Flight = GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate;
    for (IEntityLifecycleDelegate* delegate : Entity().Lifecycle()->LifecycleBeginDelegates()) {
        auto* const flight = dynamic_cast<Flight*>(delegate);
        if (!flight) continue;
        m_wasGenerated = true;
        // Listens to the flight itself and not to its view: the game must go the same way without a picture.
        flight->OnTravelDelegateComplete.Add(this, &SpreadingTileBehaviourModule::OnGeneratedTileArrived);
    }
    CanTile = !m_wasGenerated;
    if (!m_wasGenerated) ObtainSharedState();
}

void SpreadingTileBehaviourModule::ObtainSharedState() {
    const Maybe<IGrid> grid = Entity().Grid();
    if (m_spreadingTileSharedState || !grid) return;
    m_spreadingTileSharedState = grid->SharedStates().TryGetSharedState<SpreadingTileSharedState>([&] {
        return Maybe<SpreadingTileSharedState>(
            grid->Match().New<SpreadingTileSharedState>(*grid, *m_settings.spreadingTileSharedStateExtra));
    });
    m_spreadingTileSharedState->AddOwner(*this);
    m_spreadingTileSharedState->AddOwnerCoordinates(Entity().Position().Coordinates());
}

void SpreadingTileBehaviourModule::NotifyGridPopulated() {
    ObtainSharedState();
    TileableBehaviourModule::NotifyGridPopulated();
    m_settledOnGrid = true;
}

void SpreadingTileBehaviourModule::BeginToSettle() {
    m_isSettling = true;
    m_timeUntilSettled = m_settings.neighbourSpreadingDelay;
    ScheduleUpdateNextFrame();
}

void SpreadingTileBehaviourModule::Update() {
    TileableBehaviourModule::Update();
    if (!m_isSettling) return;
    // keeps the board busy, as other tiles may wait for this one
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    m_timeUntilSettled -= Delta();
    if (m_timeUntilSettled <= 0) Settle();
}

void SpreadingTileBehaviourModule::Settle() {
    m_isSettling = false;
    m_settledOnGrid = true;
    if (m_wasGenerated) ObtainSharedState();
    CanTile = true;
    CalculateOwnAndNeighbourPositions();
    RefreshSelfAndNeighbours();
}

void SpreadingTileBehaviourModule::TryCreateTravelDelegate(GridCoordinates startOffset) {
    IEntityLifecycleModule& lifecycle = *Entity().Lifecycle();
    ObtainSharedState();
    if (lifecycle.Specification()) {
        const GeneratedEntityTravel travel{*lifecycle.Specification(), m_settings.travelAnimation, m_settings.endTravelAnimation,
                                           startOffset, m_settings.travelRate};
        lifecycle.TryAddBeginDelegate(Entity().Match().New<GeneratedEntityLinearTravelSpawnLifecycleDelegate>(travel, false));
        lifecycle.AddLifecycleBeginFlags(EntityLifecycleBeginFlagsEnum::Spawn);
    }
    BeginToSettle();
}

}  // namespace match3
