/*
 * Keeps two sets for the forecasts: the entity types that unfinished objectives ask for, and the
 * cells that hold one of them. A refresh must build the types first, because the scan of the board
 * tests each unit against them. Distances come from the stored cells alone, while a hit is checked
 * against the units that are in a stored cell at that moment. Both sets go stale once the board or
 * the objectives change, until the next refresh.
 */
#include "app/qa/autobot/objective_cache.h"

#include <algorithm>

#include "app/qa/autobot/autobot_settings.h"
#include "app/qa/autobot/move_option_forecast.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/session.h"

namespace qa {

using match3::DamageReasonEnum;
using match3::DamageScopeEnum;
using match3::GridCoordinates;
using match3::IEntityUnit;

// One and the same filter must allow both scope and reason. A filter for direct hits by specials
// and another for adjacent hits by matches don't add up to adjacent hits by specials. A piece
// without damage data or filters is never counted.
static bool WouldDamage(const match3::EntitySpecification& piece, DamageScopeEnum scope, DamageReasonEnum reason) {
    return piece.damage && std::ranges::any_of(piece.damage->damageables, [&](const auto& damageable) {
               const auto& filter = damageable->specificDamageFilter;
               return filter && HasAll(filter->mask, scope) && HasAll(filter->allowedReasons, reason);
           });
}

void ObjectiveCache::RefreshCache(match3::IGrid& grid, match3::IMatchGameSession& session) {
    BuildObjectiveEntitySpecificationsList(session);
    CacheObjectiveLocations(grid);
}

void ObjectiveCache::BuildObjectiveEntitySpecificationsList(match3::IMatchGameSession& session) {
    m_objectiveEntities.Clear();
    for (const auto& [context, objectives] : session.Objectives().TrackedObjectives()) {
        // One unfinished objective keeps the whole context: remaining counts of 0 and 2 keep it, 0
        // and 0 drop it.
        if (std::ranges::none_of(objectives, [](const auto* objective) { return objective->Remaining() >= 1; })) continue;
        // Several associations may name the same context, so the search goes on after the first.
        for (const ObjectiveEntityAssociation& association : m_settings.ObjectiveAssociations) {
            if (association.ObjectiveContext != context) continue;
            for (const std::string& entity : association.Entities) m_objectiveEntities.Add(entity);
        }
    }
}

void ObjectiveCache::CacheObjectiveLocations(match3::IGrid& grid) {
    m_objectiveLocations.Clear();
    grid.ForEachLocation([this](match3::IGridLocation& location) {
        const auto counts = [this](const IEntityUnit* unit) { return IsObjectiveEntity(unit->Entity().EntityType()); };
        if (std::ranges::any_of(location.AllUnits(), counts)) m_objectiveLocations.Add(location.Coordinates());
    });
}

// From (2, 3), objectives at (5, 4) and (1, 1) are 3 + 1 = 4 and 1 + 2 = 3 cells away, so the
// result is 3.
std::optional<int> ObjectiveCache::GetDistanceToNearestObjective(GridCoordinates cell) const {
    std::optional<int> nearest;
    for (const GridCoordinates objective : m_objectiveLocations) {
        const int distance = std::abs(objective.x - cell.x) + std::abs(objective.y - cell.y);
        nearest = std::min(nearest.value_or(distance), distance);
    }
    return nearest;
}

void ObjectiveCache::ForecastObjectivesAffectedByEntityMatchAtLocation(match3::IGrid& grid, GridCoordinates cell, DamageReasonEnum reason,
                                                                       bool adjacentLocationsAffected, MoveOptionForecast& forecast) const {
    ForecastObjectiveIfDamagedByScopeAndReason(grid, cell, DamageScopeEnum::Direct, reason, forecast);
    if (!adjacentLocationsAffected) return;
    // Neighbours are tested for adjacent damage, so a piece that only takes direct hits isn't
    // credited to a match beside it.
    for (const match3::Direction direction : grid.Format().GroupingDirections()) {
        ForecastObjectiveIfDamagedByScopeAndReason(grid, grid.Format().GetNeighbourCoordinates(cell, direction), DamageScopeEnum::Adjacent,
                                                   reason, forecast);
    }
}

void ObjectiveCache::ForecastObjectiveIfDamagedByScopeAndReason(match3::IGrid& grid, GridCoordinates cell, DamageScopeEnum scope,
                                                                DamageReasonEnum reason, MoveOptionForecast& forecast) const {
    // Stored cells come from the grid's own locations, which is why the lookup below is used
    // without a null check.
    if (!IsObjectiveAtLocation(cell)) return;
    for (const IEntityUnit* unit : grid.TryGetLocation(cell)->AllUnits()) {
        const std::string& type = unit->Entity().EntityType();
        if (!IsObjectiveEntity(type)) continue;
        const match3::EntitySpecification* const piece = grid.EntityFactory().TryGetEntitySpecification(type);
        // The cell is added, not the unit, so two objective pieces in one cell count as one.
        if (piece && WouldDamage(*piece, scope, reason)) forecast.affectedObjectives.Add(cell);
    }
}

}  // namespace qa
