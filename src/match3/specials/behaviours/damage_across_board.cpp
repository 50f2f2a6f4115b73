/*
 * Moves an entity along one row or column of the grid, damages the cells that it enters and can
 * leave a placeholder on each of them until the sweep ends. PositionAtStartPoint must run first,
 * because it limits the path to the board and notes the cell from which visited cells are counted.
 * After that, each call of TryTravelTowardsBoardEnd moves the entity by one frame's time and
 * damages the cells between the last visited one and the new one.
 */
#include "match3/specials/behaviours/damage_across_board.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/placeholder.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"

namespace match3 {

static const engine::Registered<ApplyDamageAcrossBoardBehaviorExtraProxySO> s_damageAcrossBoard;

void ApplyDamageAcrossBoardBehaviorExtraProxySO::Describe(engine::Fields& f) {
    f("SpeedCurve", speedCurve)("TravelDirection", travelDirection)("TravelStartPoint", travelStartPoint);
    f("TravelEndPoint", travelEndPoint)("CreatePlaceholderEntitiesOnDamagedLocations", createPlaceholderEntitiesOnDamagedLocations);
}

ApplyDamageAcrossBoardBehaviourModule::ApplyDamageAcrossBoardBehaviourModule(IEntity& entity,
                                                                             const ApplyDamageAcrossBoardBehaviorExtraProxySO& settings)
    : EntityBehaviourModule(entity),
      m_settings(settings),
      m_traversal(settings.speedCurve, settings.travelStartPoint, settings.travelEndPoint),
      m_damageToApply(*this, DamageScopeEnum::Location, -1, DamageReasonEnum::InGameBoost) {}

void ApplyDamageAcrossBoardBehaviourModule::PositionAtStartPoint() {
    // The constructor's traversal still runs to the settings' own end, so it is replaced by one
    // that ends at the clamped EndPoint.
    m_traversal = {m_settings.speedCurve, m_settings.travelStartPoint, EndPoint()};
    UpdatePosition(m_settings.travelStartPoint);
    // The start cell counts as visited and isn't damaged. To hit the first cell of a line the
    // sweep has to start before it, for example at -1.
    m_lastVisitedCoordinates = Entity().Position().Coordinates();
}

// The settings' end lies beyond the largest board. On a smaller one the sweep stops beside the edge, and takes as long.
float ApplyDamageAcrossBoardBehaviourModule::EndPoint() const {
    const IGrid& grid = *Entity().Grid();
    const bool isAlongRow = grid.Format().GetDirectionOffset(m_settings.travelDirection).x != 0;
    // Both limits lie one cell outside the board: on a board 9 wide, an end of 12 becomes 9, just
    // past column 8, and an end of -5 becomes -1.
    return Clamp(m_settings.travelEndPoint, -1, static_cast<float>(isAlongRow ? grid.Width() : grid.Height()));
}

// Moves the sweep along its axis. Diagonal directions aren't supported: it stays where it is.
void ApplyDamageAcrossBoardBehaviourModule::UpdatePosition(Number positionAlongAxis) {
    NumberVector2 position = Entity().Position().Position();
    switch (m_settings.travelDirection) {
        case Direction::Up:
        case Direction::Down: position.y = positionAlongAxis; break;
        case Direction::Left:
        case Direction::Right: position.x = positionAlongAxis; break;
        default: return;
    }
    Entity().Position().TrySetUnattachedPosition(position);
}

bool ApplyDamageAcrossBoardBehaviourModule::TryTravelTowardsBoardEnd() {
    if (m_travelCompleted) return false;
    float position = 0;
    // The frame that completes the travel still moves the entity and damages the last cells before
    // the placeholders go.
    m_travelCompleted = !m_traversal.TryCalculateNextPosition(Entity().Match().Time().Delta(), position);
    UpdatePosition(position);
    DamageCellsUpTo(Entity().Position().Coordinates());
    if (m_travelCompleted) DestroyPlaceholders();
    return !m_travelCompleted;
}

// A fast sweep enters several cells in a frame, perhaps the last ones on the way off the board.
void ApplyDamageAcrossBoardBehaviourModule::DamageCellsUpTo(GridCoordinates current) {
    const GridCoordinates step = Entity().Grid()->Format().GetDirectionOffset(m_settings.travelDirection);
    const auto isAhead = [&] {
        // Multiplying by the step makes distances ahead positive in either direction and drops the
        // other axis. With step (-1, 0), last cell 5 and current cell 3, this gives 2, so cells 4
        // and 3 are hit.
        const GridCoordinates way = (current - m_lastVisitedCoordinates) * step;
        return way.x + way.y > 0;
    };
    while (isAhead()) {
        m_lastVisitedCoordinates = m_lastVisitedCoordinates + step;
        DamageLocation(m_lastVisitedCoordinates);
    }
}

void ApplyDamageAcrossBoardBehaviourModule::DamageLocation(GridCoordinates cell) {
    IGrid& grid = *Entity().Grid();
    const Maybe<IGridLocation> location = grid.TryGetLocation(cell);
    // Steps beyond the edge find no location and do nothing.
    if (!location) return;
    location->ApplyDamage(m_damageToApply);
    if (!m_settings.createPlaceholderEntitiesOnDamagedLocations) return;
    if (const Maybe<IEntity> placeholder = CreatePlaceholder(grid, cell)) m_placeholderEntities.push_back(placeholder.Get());
}

void ApplyDamageAcrossBoardBehaviourModule::DestroyPlaceholders() {
    // The list is emptied before the first TryDestroy, so a repeated call finds nothing left to
    // destroy.
    for (IEntity* placeholder : std::exchange(m_placeholderEntities, {})) placeholder->TryDestroy();
}

}  // namespace match3
