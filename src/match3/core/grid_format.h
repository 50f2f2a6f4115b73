#pragma once

#include <optional>
#include <span>

#include "match3/core/grid_coordinates.h"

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
        Number distance;  // cells for a whole step
        Number rate;      // progress for each cell of distance
    };
    virtual Travel GetRelativeTravelDistanceAndRateForDirection(Direction direction) const = 0;

    virtual NumberVector2 GetPositionFromCoordinates(GridCoordinates coordinates) const = 0;
    virtual GridCoordinates GetCoordinatesFromPosition(NumberVector2 position) const = 0;
};

}  // namespace match3
