#pragma once

#include "engine/base/ordered.h"
#include "match3/core/grid_coordinates.h"
#include "match3/core/shared_states.h"

namespace match3 {

// The board's spreading tiles; the state is shared under this type.
class ISpreadingTileSharedState : public ISharedState {
public:
    // The cells that have one.
    virtual const engine::OrderedSet<GridCoordinates>& OwnerCoordinates() const = 0;
};

}  // namespace match3
