#include "match3/core/entities/pending_placeable.h"

#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"

namespace match3 {

bool PendingPlaceable::CanPlaceAtCoordinates(GridCoordinates coordinates) const {
    const Maybe<IGridLocation> location = m_grid.TryGetLocation(coordinates);
    if (!location) return false;
    return std::any_of(location->AllUnits().begin(), location->AllUnits().end(),
                       [](const IEntityUnit* unit) { return unit->Entity().Target() && unit->Entity().Target()->CanTargetEntity(); });
}

}  // namespace match3
