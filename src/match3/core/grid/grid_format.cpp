/*
 * Supplies the geometry of a square grid in which pieces move in eight directions but group in
 * four. Directions are handled as numbers from 0 to 7, clockwise from Up, so turning is addition
 * modulo 8 and an offset is a table lookup. The order of the Direction enum therefore carries
 * meaning for nearly everything here.
 */
#include "match3/core/grid/grid_format.h"

#include <array>

#include "engine/base/numbers.h"

namespace match3 {

namespace {

// Indexed by Direction, so the entries must keep the order of the enum.
constexpr std::array<GridCoordinates, 8> k_directionOffsets = {{{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}}};
constexpr std::array k_allDirections = {Direction::Up,   Direction::UpRight,  Direction::Right, Direction::DownRight,
                                        Direction::Down, Direction::DownLeft, Direction::Left,  Direction::UpLeft};
constexpr std::array k_cardinalDirections = {Direction::Up, Direction::Right, Direction::Down, Direction::Left};

// Takes turns clockwise and never negative, because % would keep a minus sign: one eighth
// counter-clockwise is written as 7. UpLeft turned by 4 gives (7 + 4) % 8 = 3, DownRight.
constexpr Direction Turn(Direction direction, int eighths) { return static_cast<Direction>((static_cast<int>(direction) + eighths) % 8); }

}  // namespace

std::span<const Direction> OrthogonalGridFormat::MovementDirections() const { return k_allDirections; }
std::span<const Direction> OrthogonalGridFormat::GroupingDirections() const { return k_cardinalDirections; }
bool OrthogonalGridFormat::IsCardinalDirection(Direction direction) const { return static_cast<int>(direction) % 2 == 0; }

GridCoordinates OrthogonalGridFormat::GetNeighbourCoordinates(GridCoordinates coordinates, Direction neighbour) const {
    return coordinates + GetDirectionOffset(neighbour);
}

GridCoordinates OrthogonalGridFormat::GetDirectionOffset(Direction direction) const {
    // at() throws for Direction::Count, which has no offset.
    return k_directionOffsets.at(static_cast<std::size_t>(direction));
}

// Knows only single steps: (1,-1) gives DownRight, while (0,0) and (2,0) give nothing.
std::optional<Direction> OrthogonalGridFormat::TryGetOffsetDirection(GridCoordinates offset) const {
    const auto found = std::find(k_directionOffsets.begin(), k_directionOffsets.end(), offset);
    if (found == k_directionOffsets.end()) return std::nullopt;
    return static_cast<Direction>(found - k_directionOffsets.begin());
}

Direction OrthogonalGridFormat::GetInverseDirection(Direction direction) const { return Turn(direction, 4); }
Direction OrthogonalGridFormat::GetPerpendicularDirection(Direction direction) const { return Turn(direction, 2); }

Direction OrthogonalGridFormat::GetCascadeDirection(Direction flow, EntityCascadePolarityEnum polarity) const {
    // For a flow of Down, which is 4, Positive gives 5, DownLeft, and Negative gives 11 % 8 = 3,
    // DownRight.
    return Turn(flow, polarity == EntityCascadePolarityEnum::Positive ? 1 : 7);
}

IGridFormat::Travel OrthogonalGridFormat::GetRelativeTravelDistanceAndRateForDirection(Direction direction) const {
    if (IsCardinalDirection(direction)) return {1, 1};
    // The square root of 2, the length of a diagonal step in cells, and its reciprocal; their
    // product is 1, as for a straight step.
    return {1.4142135f, 0.70710677f};
}

GridCoordinates OrthogonalGridFormat::GetCoordinatesFromPosition(NumberVector2 position) const {
    return {engine::ToInt(position.x), engine::ToInt(position.y)};
}

}  // namespace match3
