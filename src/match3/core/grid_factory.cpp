#include "match3/core/grid_factory.h"

#include "match3/core/board.h"

namespace match3 {

IGrid& GridFactory::CreateGrid(GridSettings settings) { return m_match.New<Grid>(m_match, *this, std::move(settings)); }

GridSystems GridFactory::CreateSystems(IGrid&) { return {}; }

}  // namespace match3
