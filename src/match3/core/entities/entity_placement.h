#pragma once

#include <string_view>

#include "match3/core/entities/entity.h"

namespace match3 {

// Brings a new entity onto the board, whatever stands there already.
bool TryPlaceOnGrid(IEntity& entity, IGrid& grid, GridCoordinates cell);
// Brings a new entity onto the board, and logs an error when that fails.
bool PlaceOnGrid(IEntity& entity, IGrid& grid, GridCoordinates cell);
bool PlaceOnGrid(IEntity& entity, IGrid& grid, NumberVector2 position);

// Lets a new entity hover over the board, in none of its cells. It is seen there from its first frame on.
bool TryPlaceOverGrid(IEntity& entity, IGrid& grid, NumberVector2 position);

// Makes an entity and places it; none where there is no such type.
Maybe<IEntity> CreateOnGrid(IGrid& grid, std::string_view entityType, GridCoordinates cell);
Maybe<IEntity> CreateOnGrid(IGrid& grid, std::string_view entityType, NumberVector2 position);

}  // namespace match3
