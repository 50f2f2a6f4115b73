/*
 * Makes a board and the systems that work on it, all through the match's New. CreateSystems is
 * virtual, so a derived factory can supply other systems.
 */
#include "match3/core/grid/grid_factory.h"

#include "match3/core/entities/linked_groups.h"
#include "match3/core/grid/board.h"
#include "match3/dynamics/damage/adjacent_match_damage.h"
#include "match3/dynamics/matching/match_group.h"
#include "match3/dynamics/moves/grid_move_options.h"
#include "match3/dynamics/moves/shuffle_solver.h"
#include "match3/specials/pieces/special_spawner.h"

namespace match3 {

IGrid& GridFactory::CreateGrid(GridSettings settings) { return m_match.New<Grid>(m_match, *this, std::move(settings)); }

GridSystems GridFactory::CreateSystems(IGrid& grid) {
    GridMatchGroups& matchGroups = m_match.New<GridMatchGroups>(grid);
    // The match groups must exist before this line, since the spawner is hooked to their event.
    // The spawner is not part of the returned GridSystems; it acts when a group is matched.
    matchGroups.OnGroupMatchedEvent.Add(&m_match.New<EntitySpecialSpawner>(grid), &EntitySpecialSpawner::OnEntityMatchGroupMatched);
    return {.matchGroups = matchGroups,
            .moveOptions = m_match.New<GridMoveOptions>(grid),
            .linkedEntityGroupManager = m_match.New<ILinkedEntityGroupManager>(m_match),
            .adjacentMatchDamageApplicator = m_match.New<AdjacentMatchDamageApplicator>(grid),
            .shuffleSolver = m_match.New<ShuffleSolver>(grid)};
}

}  // namespace match3
