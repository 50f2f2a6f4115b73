/*
 * Decides whether the waiting boost may go into a cell: at least one unit there must belong to an
 * entity that can be targeted.
 */
#include "match3/core/pending_placeable.h"

#include "match3/core/entity_unit.h"
#include "match3/core/grid.h"
#include "match3/core/grid_location.h"
#include "match3/core/target.h"

namespace match3 {

bool PendingPlaceable::CanPlaceAtCoordinates(GridCoordinates coordinates) const {
    const Maybe<IGridLocation> location = m_grid.TryGetLocation(coordinates);
    if (!location) return false;
    // An empty cell gives false; entities without a target module are passed over.
    return std::any_of(location->AllUnits().begin(), location->AllUnits().end(),
                       [](const IEntityUnit* unit) { return unit->Entity().Target() && unit->Entity().Target()->CanTargetEntity(); });
}

}  // namespace match3
