#pragma once

#include "engine/base/ordered.h"
#include "match3/core/entities/entity_module.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

// Moves a piece's picture to another cell while the board is shuffled.
class IEntityShufflingModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual bool Shuffleable() const = 0;
    // Sends the picture off. The listener is called once, from a later update; while the picture moves already nothing happens.
    virtual void ShuffleTo(GridCoordinates destination, engine::Listener<IEntity&> onEntityShuffled) = 0;
};

// Finds a new arrangement of the pieces that leaves a move.
class IShuffleSolver {
public:
    virtual ~IShuffleSolver() = default;
    // The pieces by the cells where they go; empty when there is no such arrangement, or nothing that could be shuffled. The grid reports
    // that.
    virtual engine::OrderedMap<GridCoordinates, IEntity*> TryGetShuffledEntityPositions(bool includeSpecials) = 0;
};

}  // namespace match3
