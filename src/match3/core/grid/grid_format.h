#pragma once

#include <optional>
#include <span>

#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

// The geometry of a board: directions, neighbours, and how cells lie in board space.
class IGridFormat {
public:
    virtual ~IGridFormat() = default;

    virtual std::span<const Direction> MovementDirections() const = 0;  // all neighbours
    virtual std::span<const Direction> GroupingDirections() const = 0;  // neighbours that belong together in matches
    virtual bool IsCardinalDirection(Direction direction) const = 0;
    virtual Direction DefaultFlowDirection() const = 0;

    virtual GridCoordinates GetNeighbourCoordinates(GridCoordinates coordinates, Direction neighbour) const = 0;
    virtual GridCoordinates GetDirectionOffset(Direction direction) const = 0;
    virtual std::optional<Direction> TryGetOffsetDirection(GridCoordinates offset) const = 0;

    virtual Direction GetInverseDirection(Direction direction) const = 0;
    virtual Direction GetPerpendicularDirection(Direction direction) const = 0;  // a quarter turn clockwise
    virtual Direction GetCascadeDirection(Direction flow, EntityCascadePolarityEnum polarity) const = 0;

    struct Travel {
        Number distance;  // the length of a whole step in that direction, in cells
        Number rate;      // the step's progress for each cell of distance
    };
    virtual Travel GetRelativeTravelDistanceAndRateForDirection(Direction direction) const = 0;

    virtual NumberVector2 GetPositionFromCoordinates(GridCoordinates coordinates) const = 0;
    virtual GridCoordinates GetCoordinatesFromPosition(NumberVector2 position) const = 0;
};

// Square cells with eight neighbours; pieces fall down.
class OrthogonalGridFormat : public IGridFormat {
public:
    std::span<const Direction> MovementDirections() const override;
    std::span<const Direction> GroupingDirections() const override;
    bool IsCardinalDirection(Direction direction) const override;
    Direction DefaultFlowDirection() const override { return Direction::Down; }
    GridCoordinates GetNeighbourCoordinates(GridCoordinates coordinates, Direction neighbour) const override;
    GridCoordinates GetDirectionOffset(Direction direction) const override;
    std::optional<Direction> TryGetOffsetDirection(GridCoordinates offset) const override;
    Direction GetInverseDirection(Direction direction) const override;
    Direction GetPerpendicularDirection(Direction direction) const override;
    Direction GetCascadeDirection(Direction flow, EntityCascadePolarityEnum polarity) const override;
    Travel GetRelativeTravelDistanceAndRateForDirection(Direction direction) const override;
    NumberVector2 GetPositionFromCoordinates(GridCoordinates coordinates) const override { return coordinates; }
    GridCoordinates GetCoordinatesFromPosition(NumberVector2 position) const override;
};

}  // namespace match3
