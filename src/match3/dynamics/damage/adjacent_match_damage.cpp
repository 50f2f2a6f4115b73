/*
 * Spreads a match's damage to the cells around it. The group's pieces become a list of distinct
 * cells, the grid is searched for neighbours of those cells, and the neighbours found are hit with
 * one shared damage object. The lead piece serves as its source and gives the colour.
 */
#include "match3/dynamics/damage/adjacent_match_damage.h"

#include <algorithm>

#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/matching/match_evaluator.h"
#include "match3/dynamics/matching/matching.h"

namespace match3 {

namespace {

// Gives the cells of the group's pieces, with the units of a multi-unit entity taken one by one
// and those without coordinates left out. Duplicates must go, since a cell listed twice would
// double the hits on its neighbours.
std::vector<GridCoordinates> CoordinatesOf(const IEntityMatchGroup& group) {
    std::vector<GridCoordinates> cells;
    const auto add = [&cells](GridCoordinates cell) {
        if (std::ranges::count(cells, cell) == 0) cells.push_back(cell);
    };
    for (const IEntityMatchable* matchable : group.Matchables()) {
        IEntity& entity = matchable->Entity();
        if (!entity.MultiUnit()) {
            add(entity.Position().Coordinates());
            continue;
        }
        for (const IEntityUnit* unit : entity.Units()) {
            if (const std::optional<GridCoordinates> cell = unit->TryGetCoordinates()) add(*cell);
        }
    }
    return cells;
}

}  // namespace

void AdjacentMatchDamageApplicator::ApplyDamageFromAdjacentMatches(IEntityMatchGroup& group, EntityMatchResult& result) {
    if (!result.HasMatch() || group.Matchables().empty()) return;
    // Without a lead the first piece stands in, which the check for an empty group makes possible.
    IEntityMatchable& lead = group.LeadMatchable() ? *group.LeadMatchable() : *group.Matchables().front();
    ApplyAdjacentDamageToLocations(CollectNonUniqueAdjacentLocations(CoordinatesOf(group), m_grid), lead, lead.MatchType(),
                                   DamageReasonEnum::Match);
}

std::vector<IGridLocation*> AdjacentMatchDamageApplicator::CollectNonUniqueAdjacentLocations(
    const std::vector<GridCoordinates>& coordinates, const IGrid& grid) {
    std::vector<IGridLocation*> adjacent;
    grid.ForEachLocation([&](IGridLocation& location) {
        const auto isNext = [&](GridCoordinates cell) { return GridCoordinatesUtils::IsAdjacentTo(location.Coordinates(), cell); };
        // Inserted once per neighbour: for (2,2) and (3,3), location (3,2) goes in twice and is
        // hit twice. The group's own cells are not left out, so the middle of a row of three is
        // listed too.
        adjacent.insert(adjacent.end(), static_cast<std::size_t>(std::ranges::count_if(coordinates, isNext)), &location);
    });
    return adjacent;
}

void AdjacentMatchDamageApplicator::ApplyAdjacentDamageToLocations(const std::vector<IGridLocation*>& locations,
                                                                   IEntityDamageSource& source, MatchColorEnum colour,
                                                                   DamageReasonEnum reason) {
    if (locations.empty()) return;
    auto& damage = source.Entity().Match().New<ColourEntityDamage>(source, DamageScopeEnum::Adjacent, -1, reason, colour);
    for (IGridLocation* location : locations) location->ApplyDamage(damage);
}

}  // namespace match3
