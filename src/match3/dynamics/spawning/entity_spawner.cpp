/*
 * Creates pieces one cell upstream of the cell that they feed and sets up their fall. On each
 * update the module first tries to bind the spawner to its location, then runs a state machine
 * that waits for room, asks for one piece and goes back to waiting once that piece is on the grid
 * or cannot enter. A spawn takes a type from the dispenser, builds and places the entity, and
 * leaves its motion to the derived spawner. One kind only overrides speed and delay; the other
 * times each piece against the first of its chain.
 */
#include "match3/dynamics/spawning/entity_spawner.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/movement/arrival.h"
#include "match3/dynamics/movement/gravity_module.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

// The cast gives none for an entity whose dynamics are of another kind, so callers have to check.
Maybe<EntityGravityDynamicsModule> TryGetGravity(const IEntity& entity) {
    return dynamic_cast<EntityGravityDynamicsModule*>(entity.Dynamics().Get());
}

void ShowSpawning(IEntity& entity) {
    const Maybe<EntityGravityDynamicsModule> gravity = TryGetGravity(entity);
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(entity);
    if (!gravity || !mixer || !entity.Lifecycle()) return;
    entity.Lifecycle()->TryRunAnytimeDelegate(entity.Match().New<EntitySpawningAnimationLifecycleDelegate>(
        entity.Match(), *mixer, gravity->Specification().spawningAnimationViewDriver, *gravity->Flow()));
}

}  // namespace

GridCoordinates EntitySpawnerBase::SpawnCoordinates() const { return m_entity.Position().Coordinates(); }

Maybe<IEntity> EntitySpawnerBase::TrySpawn() {
    IGrid& grid = *m_entity.Grid();
    const auto dispensed = m_dispenser.TryDispenseEntityType({grid, *this});
    // No type and a failed creation end the same way: an empty result, after which the state
    // machine returns to waiting and can try again in a later frame.
    const Maybe<IEntity> entity = dispensed ? grid.EntityFactory().TryCreateEntity(dispensed->entityType) : Maybe<IEntity>();
    if (!entity) return {};
    entity->TryAssociateToGrid(grid);
    entity->Position().TrySetUnattachedCoordinates(SpawnCoordinates());
    // The piece still stands at the spawner's coordinates and has yet to flow in, so it is not
    // added to a location here. UpdateSpawning() watches for it to be on the grid.
    entity->TryAttachToGrid(EntityAttachmentModeEnum::DontAddToGridLocation);
    InitialiseSpawnedEntity(*entity, dispensed->metadata);
    ShowSpawning(*entity);
    return entity;
}

void EntityInitialGravitySpawner::InitialiseSpawnedEntity(IEntity& entity, const EntitySelectionMetadata&) {
    const Maybe<EntityGravityDynamicsModule> gravity = TryGetGravity(entity);
    if (!m_initialSpeedOverride || !gravity) return;
    gravity->Speed()->SetFlowSpeed(m_initialSpeedOverride->initialSpeed);
    gravity->Speed()->SetFlowDelay(m_initialSpeedOverride->initialDelay);
}

void EntityContinuousGravitySpawner::Update() {
    if (!m_spawnChainEntity || !m_spawnChainEntity->Valid() || !m_spawnChainEntity->Supportable()) return;
    // Any support means that the last piece has been stopped, so the next one must start a new
    // chain instead of being timed against the old one. UpdateWaiting() calls this before it
    // decides to spawn.
    if (!m_spawnChainEntity->Supportable()->SupportState().IsEqual(ContactTrackerStatusEnum::None)) m_spawnChainEntity = nullptr;
}

void EntityContinuousGravitySpawner::InitialiseSpawnedEntity(IEntity& entity, const EntitySelectionMetadata& metadata) {
    const Maybe<EntityGravityDynamicsModule> gravity = TryGetGravity(entity);
    // A piece without gravity neither joins the chain nor changes its timing.
    if (!gravity) return;
    IEntitySpeed& speed = *gravity->Speed();
    const HighPrecisionNumber now = Entity().Grid()->SessionTime();
    const Number delay = speed.SpeedSettings()->initialDelay;
    if (m_spawnChainEntity) {
        const Number time = speed.CoverDistanceAndGetTimeTaken(m_spawnChainLength);
        // The piece is due at the chain's start plus all delays so far, its own included, plus its
        // travel time over one cell for each piece ahead; the time already gone is taken off. With
        // delays of 0.1, a travel time of 0.3 and 0.4 elapsed, the second piece waits 0.1 + 0.3 +
        // 0.1 - 0.4 = 0.1. A late piece would get a negative delay, hence the 0. The times are
        // subtracted before the cast to keep the precision of their small difference.
        speed.SetFlowDelay(Max(0, m_spawnChainDelayAccumulation + time + delay - static_cast<Number>(now - m_spawnChainStartTime)));
        m_spawnChainDelayAccumulation += delay;
        m_spawnChainLength += 1;
    } else {
        // The first piece sets the reference for its followers. A length of 1 puts the next piece
        // one cell behind it.
        m_spawnChainStartTime = now;
        m_spawnChainDelayAccumulation = delay;
        m_spawnChainLength = 1;
        speed.SetInitialFlowDelay();
    }
    if (metadata.predictedRestingLocation)
        gravity->Flow()->Prediction()->TrySetPrediction(*metadata.predictedRestingLocation, metadata.predictedRestingTime);
    m_spawnChainEntity = entity;
}

constexpr EntitySpawnerFSM::State EntitySpawnerFSM::k_waiting = {
    .name = "Waiting", .onUpdate = &EntitySpawnerFSM::UpdateWaiting, .activityLevel = GridActivityLevelEnum::None, .autoUpdate = true};
constexpr EntitySpawnerFSM::State EntitySpawnerFSM::k_spawning = {
    .name = "Spawning", .onEntry = &EntitySpawnerFSM::EnterSpawning, .onUpdate = &EntitySpawnerFSM::UpdateSpawning, .autoUpdate = true};
constexpr EntitySpawnerFSM::Transition EntitySpawnerFSM::k_transitions[2] = {{Result::Spawn, &k_waiting, &k_spawning},
                                                                             {Result::Wait, &k_spawning, &k_waiting}};

// Whether a new piece would fall on from the spawner's place: nothing in the cell that the spawner feeds would hold it up.
bool EntitySpawnerFSM::CheckThereIsRoom() {
    const Maybe<IEntitySupportable> supportable = Entity().Supportable();
    if (!supportable) return false;
    // Support is established again before the state is read, as the cell below may have changed
    // since the last check.
    supportable->EstablishSupport();
    return supportable->SupportState().IsEqual(ContactTrackerStatusEnum::None);
}

EntitySpawnerFSM::Result EntitySpawnerFSM::UpdateWaiting() {
    m_spawner.Update();
    // The last attempt starts at 0, so nothing is spawned in a frame numbered 0 either.
    const bool hasTried = m_lastAttempt == Entity().Grid()->Frame();
    return CheckThereIsRoom() && !hasTried ? Result::Spawn : Result::NoTransition;
}

void EntitySpawnerFSM::EnterSpawning() {
    // Recorded whether or not the spawn succeeds, so that a failure cannot lead to a second try in
    // the same frame.
    m_lastAttempt = Entity().Grid()->Frame();
    m_spawnedEntity = m_spawner.TrySpawn();
}

EntitySpawnerFSM::Result EntitySpawnerFSM::UpdateSpawning() {
    // Spawning ends when the piece is on the grid, but also when it was not created, is no longer
    // valid or the way in is blocked.
    const bool isEntering = CheckThereIsRoom() && m_spawnedEntity && m_spawnedEntity->Valid() &&
                            m_spawnedEntity->TryGetEntityOnGridState() != EntityOnGridStateEnum::On;
    return isEntering ? Result::NoTransition : Result::Wait;
}

void EntitySpawningModule::Update() {
    // Tried on every update until it succeeds. The state machine runs regardless, with the
    // direction given at construction until then.
    if (!m_isInitialisedFromLocation) m_isInitialisedFromLocation = TryInitSpawnerFromLocation();
    m_fsm.Update(false);
}

bool EntitySpawningModule::TryInitSpawnerFromLocation() {
    const Maybe<IEntityUnit> unit = Entity().PrimaryUnit();
    if (Entity().AttachedToGrid() || !unit) return false;
    IGrid& grid = *Entity().Grid();
    const Maybe<IGridLocation> location =
        unit->Location() ? unit->Location() : grid.TryGetLocation(Entity().Position().Coordinates() + unit->Offset());
    if (!location) return false;
    location->TryAddSpawner(m_spawner);
    m_spawner.SetSpawnDirection(location->Flow());
    m_spawner.SetPrimaryEntryLocation(*location);
    const IGridFormat& format = grid.Format();
    // Moves the spawner one cell against the flow, which is the cell above for a downward flow.
    // The location must be looked up before this, since the lookup can depend on the position;
    // running it all again could shift the spawner further, which the flag in Update() prevents.
    Entity().Position().TrySetUnattachedCoordinates(
        format.GetNeighbourCoordinates(location->Coordinates(), format.GetInverseDirection(location->Flow())));
    return true;
}

}  // namespace match3
