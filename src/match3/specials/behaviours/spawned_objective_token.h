#pragma once

#include <string_view>

#include "match3/core/entities/entity.h"

namespace match3 {

// Makes a piece for an objective on the other entity's board and sends it off from that place; none for an unknown type.
Maybe<IEntity> SpawnObjectiveToken(IEntity& source, std::string_view entityType, NumberVector2 position);

}  // namespace match3
