/*
 * Puts new entities on a grid in a fixed order: associate with the grid, set the place, attach.
 * The position setters refuse an attached entity, so the place has to be set before attaching. The
 * hovering variant leaves out the last step, and the creating ones first get the entity from the
 * grid's factory.
 */
#include "match3/core/entities/entity_placement.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

static bool ReportUnless(bool isPlaced, IEntity& entity) {
    if (isPlaced) return true;
    const std::string cell = entity.Position().Coordinates().ToText();
    foundation::LogUtils::ErrorLog(fmt::format("new entity {} failed to attach at {}", entity.ToText(), cell), true);
    return false;
}

bool TryPlaceOnGrid(IEntity& entity, IGrid& grid, GridCoordinates cell) {
    // Associating comes first because the position finds its cell format through the entity's
    // grid. Only the result of attaching counts.
    entity.TryAssociateToGrid(grid);
    entity.Position().TrySetUnattachedCoordinates(cell);
    return entity.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
}

bool PlaceOnGrid(IEntity& entity, IGrid& grid, GridCoordinates cell) { return ReportUnless(TryPlaceOnGrid(entity, grid, cell), entity); }

bool PlaceOnGrid(IEntity& entity, IGrid& grid, NumberVector2 position) {
    entity.TryAssociateToGrid(grid);
    entity.Position().TrySetUnattachedPosition(position);
    return ReportUnless(entity.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision), entity);
}

bool TryPlaceOverGrid(IEntity& entity, IGrid& grid, NumberVector2 position) {
    // No attaching follows that could reveal a failure, so both results are checked, and a failed
    // association leaves the position untouched.
    if (!entity.TryAssociateToGrid(grid) || !entity.Position().TrySetUnattachedPosition(position)) return false;
    if (entity.View()) entity.View()->Update();
    return true;
}

Maybe<IEntity> CreateOnGrid(IGrid& grid, std::string_view entityType, GridCoordinates cell) {
    const Maybe<IEntity> entity = grid.EntityFactory().TryCreateEntity(entityType);
    // The entity is returned even when attaching fails, so a result alone does not mean that it
    // stands on the board.
    if (entity) PlaceOnGrid(*entity, grid, cell);
    return entity;
}

Maybe<IEntity> CreateOnGrid(IGrid& grid, std::string_view entityType, NumberVector2 position) {
    const Maybe<IEntity> entity = grid.EntityFactory().TryCreateEntity(entityType);
    if (entity) PlaceOnGrid(*entity, grid, position);
    return entity;
}

}  // namespace match3
