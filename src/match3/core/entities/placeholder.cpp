#include "match3/core/entities/placeholder.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_placement.h"
#include "match3/core/entities/entity_position.h"

namespace match3 {

Maybe<IEntity> CreatePlaceholder(IGrid& grid, GridCoordinates cell, std::optional<Number> lifetime) {
    const Maybe<IEntity> placeholder = grid.EntityFactory().TryCreateEntity("Placeholder");
    if (!placeholder) return {};
    if (lifetime) {
        EntityLifetimeModule& module = grid.Match().New<EntityLifetimeModule>(*placeholder);
        module.SetLifetime(*lifetime);
        placeholder->SetLifetime(module);
    }
    PlaceOnGrid(*placeholder, grid, cell);
    return placeholder;
}

}  // namespace match3
