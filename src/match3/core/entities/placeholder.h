#pragma once

#include <optional>

#include "match3/core/basics/numbers.h"
#include "match3/core/grid/grid.h"

namespace match3 {

// Holds a cell, so that nothing falls into it: for some seconds, or until the placeholder is destroyed. None where there is no such type of
// entity.
Maybe<IEntity> CreatePlaceholder(IGrid& grid, GridCoordinates cell, std::optional<Number> lifetime = std::nullopt);

}  // namespace match3
