#pragma once

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_fsm.h"
#include "match3/dynamics/movement/dynamics_specification.h"
#include "match3/dynamics/spawning/spawning.h"

namespace match3 {

// Places new pieces one cell upstream of the cell that it feeds, so that they flow in.
class EntitySpawnerBase : public IEntitySpawner {
public:
    EntitySpawnerBase(IEntity& entity, match3::Direction direction, IEntityTypeDispenser& dispenser)
        : m_entity(entity), m_direction(direction), m_dispenser(dispenser) {}

    IEntity& Entity() const override { return m_entity; }
    Maybe<IGridLocation> PrimaryEntryLocation() const override { return m_primaryEntryLocation; }
    void SetPrimaryEntryLocation(IGridLocation& location) override { m_primaryEntryLocation = location; }
    match3::Direction Direction() const override { return m_direction; }
    void SetSpawnDirection(match3::Direction direction) override { m_direction = direction; }
    GridCoordinates SpawnCoordinates() const override;
    void Update() override {}
    Maybe<IEntity> TrySpawn() override;

protected:
    virtual void InitialiseSpawnedEntity(IEntity& entity, const EntitySelectionMetadata& metadata) = 0;

private:
    IEntity& m_entity;
    Maybe<IGridLocation> m_primaryEntryLocation;
    match3::Direction m_direction;
    IEntityTypeDispenser& m_dispenser;
};

// A spawner whose pieces fall independently of each other.
class EntityInitialGravitySpawner : public EntitySpawnerBase {
public:
    // Without an override, new pieces start at the speed that they have by themselves.
    EntityInitialGravitySpawner(IEntity& entity, match3::Direction direction, IEntityTypeDispenser& dispenser,
                                std::shared_ptr<const EntitySpeedSettings> initialSpeedOverride)
        : EntitySpawnerBase(entity, direction, dispenser), m_initialSpeedOverride(std::move(initialSpeedOverride)) {}

private:
    void InitialiseSpawnedEntity(IEntity& entity, const EntitySelectionMetadata& metadata) override;

    std::shared_ptr<const EntitySpeedSettings> m_initialSpeedOverride;
};

// A spawner that links pieces which follow each other into a chain, in which each moves as if it had started with the first.
class EntityContinuousGravitySpawner : public EntitySpawnerBase {
public:
    using EntitySpawnerBase::EntitySpawnerBase;

    // Ends the chain when its last piece has come to rest.
    void Update() override;

private:
    void InitialiseSpawnedEntity(IEntity& entity, const EntitySelectionMetadata& metadata) override;

    Maybe<IEntity> m_spawnChainEntity;
    HighPrecisionNumber m_spawnChainStartTime = 0;
    Number m_spawnChainDelayAccumulation = 0;
    Number m_spawnChainLength = 0;
};

enum class EntitySpawnerFSMTransitionEnum { NoTransition, Initialize, Spawn, Wait };

// Spawns a piece whenever there is room for it, and waits until it has entered the board.
class EntitySpawnerFSM : public EnumeratedTransitionEntityFSMBase<EntitySpawnerFSM, EntitySpawnerFSMTransitionEnum> {
public:
    EntitySpawnerFSM(EntityUpdatingModuleBase& module, IEntitySpawner& spawner)
        : EnumeratedTransitionEntityFSMBase(module, k_transitions), m_spawner(spawner) {}
    void Init() { TryStart(k_waiting); }

private:
    using Result = EntitySpawnerFSMTransitionEnum;

    Result UpdateWaiting();
    void EnterSpawning();
    Result UpdateSpawning();
    bool CheckThereIsRoom();

    static const State k_waiting, k_spawning;
    static const Transition k_transitions[2];

    IEntitySpawner& m_spawner;
    Maybe<IEntity> m_spawnedEntity;
    // the grid frame in which a piece was last asked for: only one attempt is made a frame, as a failing one would be repeated
    // forever
    std::uint64_t m_lastAttempt = 0;
};

class EntitySpawningModule : public IEntitySpawningModule {
public:
    EntitySpawningModule(IEntity& entity, IEntitySpawner& spawner)
        : IEntitySpawningModule(entity), m_spawner(spawner), m_fsm(*this, spawner) {}

    IEntitySpawner& Spawner() const override { return m_spawner; }
    void Initialise() override { m_fsm.Init(); }
    void Update() override;
    std::string DebugString() const override { return IEntitySpawningModule::DebugString() + " " + m_fsm.DebugString(); }

private:
    // Takes the spawner's place above the cell where the level put it.
    bool TryInitSpawnerFromLocation();

    IEntitySpawner& m_spawner;
    EntitySpawnerFSM m_fsm;
    bool m_isInitialisedFromLocation = false;
};

}  // namespace match3
