#pragma once

#include <string>
#include <vector>

#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"

namespace match3 {

class IShuffleSolver;

// What a board is made of besides its cells.
struct GridSettings {
    const IGridFormat& format;
    GridCoordinates size;
    const IEntityMatchEvaluator& matchEvaluator;
    ObjectivesProgress& objectives;
    std::vector<DistributionSet> distributionSets;
    std::string gridDistributionSet;
    std::string spawnerDistributionSet;
    const ILookAheadPatterns& lookAheadPatterns;
};

// What works on a whole board, made for it when it is made itself.
struct GridSystems {
    Maybe<IGridMatchGroups> matchGroups;
    Maybe<IGridMoveOptions> moveOptions;
    Maybe<ILinkedEntityGroupManager> linkedEntityGroupManager;
    Maybe<IAdjacentMatchDamageApplicator> adjacentMatchDamageApplicator;
    Maybe<IShuffleSolver> shuffleSolver;
};

// Makes boards. The game derives its own to add the board's picture.
class GridFactory {
public:
    GridFactory(MatchLife& match, IEntityFactory& entityFactory) : m_match(match), m_entityFactory(entityFactory) {}
    virtual ~GridFactory() = default;

    IEntityFactory& EntityFactory() const { return m_entityFactory; }

    // Makes a board without cells yet.
    IGrid& CreateGrid(GridSettings settings);
    virtual GridSystems CreateSystems(IGrid& grid);
    virtual Maybe<IGridView> CreateGridView(IGrid& grid) = 0;

protected:
    MatchLife& Match() const { return m_match; }

private:
    MatchLife& m_match;
    IEntityFactory& m_entityFactory;
};

}  // namespace match3
