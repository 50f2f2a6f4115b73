#pragma once

#include <optional>
#include <string>

#include "match3/core/entities/entity_module.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IGrid;
class IGridLocation;

// Makes new pieces and lets them fall onto the board.
class IEntitySpawner {
public:
    virtual ~IEntitySpawner() = default;
    virtual IEntity& Entity() const = 0;
    // The cell that the spawner feeds; none until it has taken up its place.
    virtual Maybe<IGridLocation> PrimaryEntryLocation() const = 0;
    virtual void SetPrimaryEntryLocation(IGridLocation& location) = 0;
    virtual match3::Direction Direction() const = 0;
    virtual void SetSpawnDirection(match3::Direction direction) = 0;
    virtual GridCoordinates SpawnCoordinates() const = 0;
    virtual void Update() = 0;
    // Makes a piece; none when there is nothing to spawn.
    virtual Maybe<IEntity> TrySpawn() = 0;
};

class IEntitySpawningModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual IEntitySpawner& Spawner() const = 0;
};

// What a spawner's choice of a type of piece is based on, and where and when the new piece is expected to come to rest.
struct EntryDistributionSelectionContext {
    IGrid& grid;
    Maybe<IEntitySpawner> spawner;
};
struct EntitySelectionMetadata {
    Maybe<IGridLocation> predictedRestingLocation;
    HighPrecisionNumber predictedRestingTime = 0;
};

// Decides which type of entity comes next.
class IEntityTypeDispenser {
public:
    virtual ~IEntityTypeDispenser() = default;
    struct Dispensed {
        std::string entityType;
        EntitySelectionMetadata metadata;
    };
    virtual std::optional<Dispensed> TryDispenseEntityType(const EntryDistributionSelectionContext& context) = 0;
};

}  // namespace match3
