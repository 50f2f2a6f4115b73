/*
 * Holds the text form, the data fields and the less trivial arithmetic of cells and bounds.
 */
#include "match3/core/grid/grid_coordinates.h"

#include <fmt/core.h>

#include "engine/data/fields.h"

namespace match3 {

std::string GridCoordinates::ToText() const { return fmt::format("({},{})", x, y); }

void GridCoordinates::Describe(engine::Fields& f) { f("X", x, engine::FieldStyle::Required)("Y", y, engine::FieldStyle::Required); }

GridBounds GridBounds::ExpandToContain(GridCoordinates c) const {
    return {{std::min(min.x, c.x), std::min(min.y, c.y)}, {std::max(max.x, c.x), std::max(max.y, c.y)}};
}

// The far corner is not counted in, hence the + 1: bounds (0,0) to (2,2) grown by cell (2,1) end
// at (3,2).
GridBounds GridBounds::ExpandToContainInclusive(GridCoordinates c) const {
    return {{std::min(min.x, c.x), std::min(min.y, c.y)}, {std::max(max.x, c.x + 1), std::max(max.y, c.y + 1)}};
}

// The distances add up to 0 for the same cell and 2 for a diagonal neighbour.
bool GridCoordinatesUtils::IsAdjacentTo(GridCoordinates a, GridCoordinates b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1; }

}  // namespace match3
