#pragma once

#include <vector>

#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/dynamics/matching/match_groups.h"

namespace match3 {

class IGrid;
class IGridLocation;

// A match hits the blockers next to it, in the colour of its pieces.
class AdjacentMatchDamageApplicator : public IAdjacentMatchDamageApplicator {
public:
    explicit AdjacentMatchDamageApplicator(IGrid& grid) : m_grid(grid) {}

    void ApplyDamageFromAdjacentMatches(IEntityMatchGroup& group, EntityMatchResult& result) override;

    // The cells next to the given ones, each as often as it has neighbours among them.
    static std::vector<IGridLocation*> CollectNonUniqueAdjacentLocations(const std::vector<GridCoordinates>& coordinates,
                                                                         const IGrid& grid);
    // Hits all these cells with one and the same damage.
    static void ApplyAdjacentDamageToLocations(const std::vector<IGridLocation*>& locations, IEntityDamageSource& source,
                                               MatchColorEnum colour, DamageReasonEnum reason);

private:
    IGrid& m_grid;
};

}  // namespace match3
