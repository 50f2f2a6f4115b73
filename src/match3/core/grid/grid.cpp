/*
 * Implements the parts of IGrid that need nothing but its own virtual methods, so that every kind
 * of board shares them.
 */
#include "match3/core/grid/grid.h"

#include "match3/core/grid/grid_location.h"
#include "match3/core/session/session.h"

namespace match3 {

const IGridFormat& IGrid::FormatOf(const Maybe<IGrid>& grid) {
    // Built on the first call and kept until the program ends, so the returned reference stays
    // valid without a grid.
    static const OrthogonalGridFormat s_withoutGrid;
    return grid ? grid->Format() : s_withoutGrid;
}

HighPrecisionNumber IGrid::SessionTime() const { return Session() ? Session()->Time() : 0; }

void IGrid::ForEachCell(const std::function<void(GridCoordinates)>& consumer) const {
    for (int y = 0; y < Height(); ++y) {
        for (int x = 0; x < Width(); ++x) consumer({x, y});
    }
}

void IGrid::ForEachLocation(const std::function<void(IGridLocation&)>& consumer) const {
    for (IGridLocation* location : Locations()) {
        if (location) consumer(*location);
    }
}

// Goes by coordinates, not by connections, so a cell at the far end of a tunnel is not visited.
void IGrid::ForEachNeighbourLocation(GridCoordinates centre, const std::function<void(IGridLocation&)>& consumer) const {
    for (int dy = -1; dy <= 1; ++dy) {
        for (int dx = -1; dx <= 1; ++dx) {
            if (dx == 0 && dy == 0) continue;
            if (const Maybe<IGridLocation> location = TryGetLocation(centre + GridCoordinates{dx, dy})) consumer(*location);
        }
    }
}

}  // namespace match3
