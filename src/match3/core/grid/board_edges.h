#pragma once

#include <memory>
#include <vector>

#include "engine/assets/asset.h"
#include "match3/core/grid/grid_coordinates.h"

namespace engine {
class Sprite;
}

namespace match3 {

class IGrid;

// The pictures that a board's outline is made of. Tile ones lie around the board in the cells next to it, gap ones in
// its holes and corners; TileFill and the inner corners lie on the board's own cells.
enum class BoardEdgeSegmentTypeEnum {
    TileEdgeRightMid,
    TileEdgeRightCornerUp,
    TileEdgeRightStraightUp,
    TileEdgeRightCornerDown,
    TileEdgeRightStraightDown,
    TileEdgeUpMid,
    TileEdgeUpCornerLeft,
    TileEdgeUpStraightLeft,
    TileEdgeUpCornerRight,
    TileEdgeUpStraightRight,
    TileEdgeLeftMid,
    TileEdgeLeftCornerUp,
    TileEdgeLeftStraightUp,
    TileEdgeLeftCornerDown,
    TileEdgeLeftStraightDown,
    TileEdgeDownMid,
    TileEdgeDownCornerLeft,
    TileEdgeDownStraightLeft,
    TileEdgeDownCornerRight,
    TileEdgeDownStraightRight,
    TileCornerUpRight,
    TileCornerUpLeft,
    TileCornerDownLeft,
    TileCornerDownRight,
    GapCornerUpRight,
    GapCornerUpLeft,
    GapCornerDownLeft,
    GapCornerDownRight,
    GapEdgeLeftRightUp,
    GapEdgeLeftRightDown,
    GapEdgeUpDownLeft,
    GapEdgeUpDownRight,
    GapAllEdges,
    TileFill,
    TileInnerCornerUpRight,
    TileInnerCornerUpLeft,
    TileInnerCornerDownLeft,
    TileInnerCornerDownRight,
};

struct BoardEdgeSegment {
    BoardEdgeSegmentTypeEnum segmentType{};
    engine::Shared<engine::Sprite> segmentSprite;
    bool flipSpriteHorizontally = false;
    // For a segment in a cell beside the board: the directions in which that cell must have cells of the board next to it.
    std::vector<Direction> boardEdgeSegmentTypeDirectionRequirements;
    // For a segment in a cell of the board: the directions in which that cell must have gaps next to it.
    std::vector<Direction> innerBoardEdgeSegmentTypeGapDirectionRequirements;
    // For a segment in a cell beside the board: the segments that may already lie in the same cell.
    std::vector<BoardEdgeSegmentTypeEnum> compatibleSegmentTypesOnSameTile;

    void Describe(engine::Fields& f);
};

// How a game draws its boards.
class GridViewSettings : public engine::Asset {
public:
    std::vector<BoardEdgeSegment> segmentSettings;

    void Describe(engine::Fields& f) override;
};

struct PlacedBoardEdgeSegment {
    GridCoordinates coordinates;  // may lie one cell outside the board
    const BoardEdgeSegment* segment;
};

// Works out what to draw, and in which cells.
std::vector<PlacedBoardEdgeSegment> PlaceBoardEdgeSegments(const IGrid& grid, const std::vector<BoardEdgeSegment>& settings);

}  // namespace match3
