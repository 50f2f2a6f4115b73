#pragma once

#include <string_view>

#include "match3/core/entities/entity.h"

namespace match3 {

// The behaviour of pieces that blockers give out for an objective. Whoever makes one tells it when it is in its place.
class ISpawnedObjectiveToken {
public:
    virtual ~ISpawnedObjectiveToken() = default;
    virtual void SetupForCollection() = 0;
};

// Makes a piece for an objective on the other entity's board and sends it off from that place; none for an unknown type.
Maybe<IEntity> SpawnObjectiveToken(IEntity& source, std::string_view entityType, NumberVector2 position);

}  // namespace match3
