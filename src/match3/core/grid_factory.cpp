#include "match3/core/grid_factory.h"

#include "match3/core/board.h"
#include "match3/dynamics/adjacent_match_damage.h"

namespace match3 {

IGrid& GridFactory::CreateGrid(GridSettings settings) { return m_match.New<Grid>(m_match, *this, std::move(settings)); }

GridSystems GridFactory::CreateSystems(IGrid& grid) {
    GridSystems systems;
    systems.adjacentMatchDamageApplicator = m_match.New<AdjacentMatchDamageApplicator>(grid);
    return systems;
}

}  // namespace match3
