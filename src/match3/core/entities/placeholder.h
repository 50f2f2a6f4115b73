#pragma once

#include <optional>

#include "match3/core/basics/numbers.h"
#include "match3/core/grid/grid.h"

namespace match3 {

// Makes an entity that holds a cell, so that nothing falls into it: for some seconds, or until the entity is destroyed. Returns
// none when the match has no type of entity for that.
Maybe<IEntity> CreatePlaceholder(IGrid& grid, GridCoordinates cell, std::optional<Number> lifetime = std::nullopt);

}  // namespace match3
