/*
 * Works out new cells for the pieces that may be shuffled and returns them as a map, without
 * moving anything itself. CollectEntities pools the pieces by match type, together with the cells
 * they occupy. Each round of the main loop then asks FindPlacement for a pattern and an origin for
 * the largest remaining group, and moves pieces from the pool into the placed map. FitsAt reads
 * the same Layout, so each choice depends on those before it.
 */
#include "match3/dynamics/moves/shuffle_solver.h"

#include <algorithm>

#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/moves/swapping.h"

namespace match3 {

ShuffleSolver::ShuffleSolver(IGrid& grid)
    : m_grid(grid), m_singleEntityLookAheadPattern({{0, 0}}), m_singleEntityLookAheadPatternWithoutSurround({{0, 0}}) {
    // Only this pattern knows its neighbours, so it keeps a single piece away from its own type.
    // The other one is the last resort and may go next to anything.
    m_singleEntityLookAheadPattern.RefreshSurroundingPoints();
}

ShuffleArrangement ShuffleSolver::TryGetShuffledEntityPositions(bool includeSpecials) {
    Layout layout = CollectEntities(includeSpecials);
    if (layout.entities.empty()) return {{}, "[ShuffleSolver] Could not retrieve any shuffleable entities within grid."};
    int numEntities = 0;
    for (const auto& [type, entities] : layout.entities) numEntities += static_cast<int>(entities.size());
    // Free cells form a set, so five pieces on four cells count only four and are refused. From
    // here on there are at least as many cells as pieces, and each placement uses up equal numbers
    // of both.
    if (numEntities > layout.freeCells.Count()) return {{}, "[ShuffleSolver] Some of the shuffleable entities share a cell."};

    // Places the most frequent type first, pattern by pattern. The smallest pattern is a single piece, for which there is always
    // room, so the loop ends without ever taking a placement back.
    while (!layout.entities.empty()) {
        // Chosen anew each round: with 7 and 6 pieces and a pattern of 4 points, the first type
        // drops to 3 and the second is next. On a tie the type that comes first in the map wins.
        auto& [type, entities] = *std::max_element(layout.entities.begin(), layout.entities.end(),
                                                   [](const auto& a, const auto& b) { return a.second.size() < b.second.size(); });
        const auto [pattern, origin] = FindPlacement(layout, entities);
        for (const GridCoordinates point : pattern->Points()) {
            layout.placed.Set(origin + point, entities.back());
            layout.freeCells.Remove(origin + point);
            entities.pop_back();
        }
        // The key is copied because type refers into the element being removed. An empty list must
        // not stay, since FindPlacement reads its front.
        if (entities.empty()) layout.entities.Remove(MatchColorEnum(type));
    }
    return {std::move(layout.placed), {}};
}

bool ShuffleSolver::CanBeShuffled(IEntity& entity, bool includeSpecials) const {
    const bool isLeaving = entity.Lifecycle() && entity.Lifecycle()->ShouldEnd();
    return entity.Valid() && !isLeaving && entity.Shuffling() && entity.Shuffling()->Shuffleable() &&
           (entity.Matching() || (includeSpecials && entity.Special())) && m_grid.TryGetLocation(entity.Position().Coordinates());
}

ShuffleSolver::Layout ShuffleSolver::CollectEntities(bool includeSpecials) const {
    Layout layout;
    for (IEntity* entity : m_grid.AttachedEntities()) {
        if (!CanBeShuffled(*entity, includeSpecials)) continue;
        for (const IEntityUnit* unit : entity->Units()) {
            // Only cells of pieces that take part are given out, so no piece is placed on a cell
            // held solely by others. A piece with several units can add several cells.
            if (const std::optional<GridCoordinates> cell = unit->TryGetCoordinates()) layout.freeCells.Add(*cell);
        }
        const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(*entity);
        layout.entities[matchable ? matchable->MatchType() : MatchColorEnum::Wildcard].push_back(entity);
    }
    return layout;
}

ShuffleSolver::PatternPlacement ShuffleSolver::FindPlacement(const Layout& layout, const std::vector<IEntity*>& entities) const {
    for (const LookAheadPattern& pattern : m_grid.LookAheadPatterns().Patterns()) {
        // A pattern is filled completely or not used: with 3 pieces left, one of 4 points is
        // passed over. Without this the caller would take pieces from an empty list.
        if (pattern.Points().size() > entities.size()) continue;
        if (const auto placement = TryPlacePattern(layout, pattern, *entities.front())) return *placement;
    }
    if (const auto placement = TryPlacePattern(layout, m_singleEntityLookAheadPattern, *entities.front())) return *placement;
    // There is still a free cell here, because the caller has checked that cells are no fewer than
    // pieces and has at least one piece left.
    return {&m_singleEntityLookAheadPatternWithoutSurround, layout.freeCells[0]};
}

std::optional<ShuffleSolver::PatternPlacement> ShuffleSolver::TryPlacePattern(const Layout& layout, const LookAheadPattern& pattern,
                                                                              IEntity& specimen) const {
    // Takes the first origin that fits, so the order of the free cells decides between equally
    // good places.
    for (const GridCoordinates origin : layout.freeCells) {
        if (FitsAt(layout, pattern, specimen, origin)) return PatternPlacement{&pattern, origin};
    }
    return {};
}

bool ShuffleSolver::FitsAt(const Layout& layout, const LookAheadPattern& pattern, IEntity& specimen, GridCoordinates origin) const {
    const std::vector<GridCoordinates>& points = pattern.Points();
    if (!std::all_of(points.begin(), points.end(), [&](GridCoordinates point) { return layout.freeCells.Contains(origin + point); })) {
        return false;
    }
    if (pattern.HasSwap() && !CanSwap(layout, specimen, origin + pattern.SwapSource(), pattern.SwapDirection())) return false;

    const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(specimen);
    if (!matchable) return true;
    // Compares only with pieces already placed in this shuffle. Equal types side by side could
    // join into a larger group than the pattern intends. A piece without a matchable has returned
    // above, as it has no type to compare.
    return std::none_of(pattern.SurroundingPoints().begin(), pattern.SurroundingPoints().end(), [&](GridCoordinates point) {
        IEntity* const* const neighbour = layout.placed.Find(origin + point);
        const Maybe<IEntityMatchable> other =
            neighbour ? EntityMatchingUtils::TryGetMatchableFromEntity(**neighbour) : Maybe<IEntityMatchable>();
        return other && other->MatchType() == matchable->MatchType();
    });
}

// Whether a piece like the specimen could be swapped in that direction: the other cell gets a new piece too, or holds nothing that
// is in the way.
bool ShuffleSolver::CanSwap(const Layout& layout, IEntity& specimen, GridCoordinates source, Direction direction) const {
    const Maybe<IGridLocation> location = m_grid.TryGetLocation(source);
    const Maybe<IGridConnection> connection = location ? location->TryGetConnection(direction) : Maybe<IGridConnection>();
    if (!connection || connection->Redirection() || connection->Destination()->Tunnel()) return false;
    const IGridLocation& destination = *connection->Destination();
    // The points of the pattern itself still count as free here, since the caller removes them
    // only after the placement is chosen.
    if (layout.freeCells.Contains(destination.Coordinates())) return true;
    if (!specimen.Swapping() || !specimen.Swapping()->Main()) return false;

    const int collisionFlags = specimen.Supportable() ? specimen.Supportable()->SupportableCollisionFlags() : 0;
    return std::none_of(destination.ContainedUnits().begin(), destination.ContainedUnits().end(), [&](const IEntityUnit* unit) {
        const IEntity& entity = unit->Entity();
        const bool isSwappable = entity.Swapping() && entity.Swapping()->Main();
        // A unit blocks only if its piece cannot swap and shares a collision bit with the
        // specimen: 0b01 against 0b10 gives 0 and leaves the way open, 0b11 against 0b10 blocks. A
        // specimen that is not supportable has flags 0 and collides with nothing.
        return !isSwappable && entity.Support() && (entity.Support()->SupportCollisionFlags() & collisionFlags) != 0;
    });
}

}  // namespace match3
