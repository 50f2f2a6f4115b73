#pragma once

#include <string_view>

#include "match3/core/entities/entity.h"

namespace match3 {

// Makes a token of that type on the board of `source`, and sends it off from the position to its objective; none for an unknown
// type.
Maybe<IEntity> SpawnObjectiveToken(IEntity& source, std::string_view entityType, NumberVector2 position);

}  // namespace match3
