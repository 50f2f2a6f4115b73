/*
 * Decides cell by cell which outline pictures a board needs. PlaceBoardEdgeSegments scans the grid
 * and a ring one cell wide around it, and gets the cell's segment types from TypesOnBoardCell or
 * TypesOnGapCell, which both test neighbours through AreNeighbours. It then looks these types up
 * in the settings to find the segments to place. The order of the settings matters: in a gap, an
 * earlier segment can shut out a later one.
 */
#include "match3/core/grid/board_edges.h"

#include "engine/base/ordered.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/pictures/sprite.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"

namespace match3 {

static const engine::Registered<GridViewSettings> s_settings;

namespace {

using Types = std::vector<BoardEdgeSegmentTypeEnum>;

// Holes, invisible locations and places beyond the edges all count as gaps.
bool IsBoardCell(const IGrid& grid, GridCoordinates coordinates) {
    const Maybe<IGridLocation> location = grid.TryGetLocation(coordinates);
    return location && !location->Invisible();
}

// Whether the neighbours in all these directions are cells of the board, or all of them gaps, as `boardCells` says. False without
// directions.
bool AreNeighbours(const IGrid& grid, GridCoordinates cell, const std::vector<Direction>& directions, bool boardCells) {
    return !directions.empty() && std::all_of(directions.begin(), directions.end(), [&](Direction direction) {
        return IsBoardCell(grid, grid.Format().GetNeighbourCoordinates(cell, direction)) == boardCells;
    });
}

Types TypesOnBoardCell(const IGrid& grid, GridCoordinates cell, const std::vector<BoardEdgeSegment>& settings) {
    // Needs no neighbour test, but is placed only if the settings hold a segment of this type.
    Types types = {BoardEdgeSegmentTypeEnum::TileFill};
    for (const BoardEdgeSegment& segment : settings) {
        if (AreNeighbours(grid, cell, segment.innerBoardEdgeSegmentTypeGapDirectionRequirements, false))
            types.push_back(segment.segmentType);
    }
    return types;
}

Types TypesOnGapCell(const IGrid& grid, GridCoordinates cell, const std::vector<BoardEdgeSegment>& settings) {
    Types types;
    for (const BoardEdgeSegment& segment : settings) {
        const auto& compatible = segment.compatibleSegmentTypesOnSameTile;
        // The first segment meets an empty list and passes. A later one must name every type
        // already present, and only its own list is asked: with A placed before B, B must list A,
        // while A need not list B.
        const bool fits = std::all_of(types.begin(), types.end(), [&compatible](BoardEdgeSegmentTypeEnum present) {
            return std::find(compatible.begin(), compatible.end(), present) != compatible.end();
        });
        if (fits && AreNeighbours(grid, cell, segment.boardEdgeSegmentTypeDirectionRequirements, true))
            types.push_back(segment.segmentType);
    }
    return types;
}

}  // namespace

void BoardEdgeSegment::Describe(engine::Fields& f) {
    const auto byName = engine::FieldStyle::ByName;
    f("SegmentType", segmentType, byName)("SegmentSprite", segmentSprite)("FlipSpriteHorizontally", flipSpriteHorizontally);
    f("BoardEdgeSegmentTypeDirectionRequirements", boardEdgeSegmentTypeDirectionRequirements, byName);
    f("InnerBoardEdgeSegmentTypeGapDirectionRequirements", innerBoardEdgeSegmentTypeGapDirectionRequirements, byName);
    f("CompatibleSegmentTypesOnSameTile", compatibleSegmentTypesOnSameTile, byName);
}

void GridViewSettings::Describe(engine::Fields& f) { f("SegmentSettings", segmentSettings); }

std::vector<PlacedBoardEdgeSegment> PlaceBoardEdgeSegments(const IGrid& grid, const std::vector<BoardEdgeSegment>& settings) {
    std::vector<PlacedBoardEdgeSegment> placed;
    // Both loops run from -1 up to and including the size, so a 3 by 2 board is scanned as 5 by 4
    // cells.
    for (int y = -1; y <= grid.Height(); ++y) {
        for (int x = -1; x <= grid.Width(); ++x) {
            const GridCoordinates cell{x, y};
            const Types types = IsBoardCell(grid, cell) ? TypesOnBoardCell(grid, cell, settings) : TypesOnGapCell(grid, cell, settings);
            for (const BoardEdgeSegment& segment : settings) {
                // The pointer leads into `settings`, so that vector must outlive the result and
                // stay unchanged. The lookup goes by type alone: two segments of one type are both
                // placed.
                if (std::find(types.begin(), types.end(), segment.segmentType) != types.end()) placed.push_back({cell, &segment});
            }
        }
    }
    return placed;
}

}  // namespace match3
