#pragma once

#include <optional>
#include <string>

#include "engine/base/ordered.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/damage/damage.h"

namespace match3 {
class IGrid;
class IMatchGameSession;
}  // namespace match3

namespace qa {

class AutobotSettings;
struct MoveOptionForecast;

// Knows which cells of the board hold something that the level still asks for, and what would hit it.
class ObjectiveCache {
public:
    explicit ObjectiveCache(const AutobotSettings& settings) : m_settings(settings) {}

    // Looks at the board as it is now.
    void RefreshCache(match3::IGrid& grid, match3::IMatchGameSession& session);

    bool IsObjectiveEntity(const std::string& entityType) const { return m_objectiveEntities.Contains(entityType); }
    bool IsObjectiveAtLocation(match3::GridCoordinates cell) const { return m_objectiveLocations.Contains(cell); }
    // The distance from a cell to the nearest objective, in cells along rows and columns; none when the board holds no objective.
    std::optional<int> GetDistanceToNearestObjective(match3::GridCoordinates cell) const;

    // Adds a cell to the forecast if a hit there would count towards an objective; with `adjacentLocationsAffected` its neighbours,
    // too.
    void ForecastObjectivesAffectedByEntityMatchAtLocation(match3::IGrid& grid, match3::GridCoordinates cell,
                                                           match3::DamageReasonEnum reason, bool adjacentLocationsAffected,
                                                           MoveOptionForecast& forecast) const;

private:
    void BuildObjectiveEntitySpecificationsList(match3::IMatchGameSession& session);
    void CacheObjectiveLocations(match3::IGrid& grid);
    void ForecastObjectiveIfDamagedByScopeAndReason(match3::IGrid& grid, match3::GridCoordinates cell, match3::DamageScopeEnum scope,
                                                    match3::DamageReasonEnum reason, MoveOptionForecast& forecast) const;

    const AutobotSettings& m_settings;
    engine::OrderedSet<std::string> m_objectiveEntities;
    engine::OrderedSet<match3::GridCoordinates> m_objectiveLocations;
};

}  // namespace qa
