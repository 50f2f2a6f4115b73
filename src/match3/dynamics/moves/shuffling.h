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
    // Lets the piece's picture move to its new cell. The listener is called once, from a later update. Does nothing while the
    // picture is already moving.
    virtual void ShuffleTo(GridCoordinates destination, engine::Listener<IEntity&> onEntityShuffled) = 0;
};

struct ShuffleArrangement {
    engine::OrderedMap<GridCoordinates, IEntity*> places;  // the pieces by the cells where they go
    std::string problem;                                   // why no arrangement was found
};

// Finds a new arrangement of the pieces that leaves a move.
class IShuffleSolver {
public:
    virtual ~IShuffleSolver() = default;
    // Finds a new arrangement of the pieces. The caller reports its problem, if there is one.
    virtual ShuffleArrangement TryGetShuffledEntityPositions(bool includeSpecials) = 0;
};

}  // namespace match3
