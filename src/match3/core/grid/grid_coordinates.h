#pragma once

#include <cstddef>
#include <functional>
#include <string>

#include "match3/core/basics/numbers.h"

namespace engine {
class Fields;
}

namespace match3 {

// A cell of the board, an offset between cells, or a size: x to the right, y upwards, (0, 0) the bottom left cell.
// Cell (x, y) covers the board from (x, y) to (x + 1, y + 1), and its position is that lower-left corner.
struct GridCoordinates {
    int x = 0;
    int y = 0;

    friend bool operator==(GridCoordinates, GridCoordinates) = default;
    friend GridCoordinates operator+(GridCoordinates a, GridCoordinates b) { return {a.x + b.x, a.y + b.y}; }
    friend GridCoordinates operator-(GridCoordinates a, GridCoordinates b) { return {a.x - b.x, a.y - b.y}; }
    friend GridCoordinates operator*(GridCoordinates a, GridCoordinates b) { return {a.x * b.x, a.y * b.y}; }

    int AreaFromOrigin() const { return x * y; }
    bool IsZero() const { return x == 0 && y == 0; }
    bool PureNegative() const { return x < 0 && y < 0; }
    bool PurePositiveOrZero() const { return x >= 0 && y >= 0; }
    bool InBounds(GridCoordinates size) const { return PurePositiveOrZero() && x < size.x && y < size.y; }
    bool InBoundsInclusive(GridCoordinates size) const { return PurePositiveOrZero() && x <= size.x && y <= size.y; }

    operator NumberVector2() const { return {static_cast<Number>(x), static_cast<Number>(y)}; }
    std::string ToText() const;  // "(3,7)"

    void Describe(engine::Fields& f);  // "X", "Y"
};

// The cells between two corners. Some operations count the far corner in, some do not: the names say which.
struct GridBounds {
    GridCoordinates min;
    GridCoordinates max;

    friend bool operator==(const GridBounds&, const GridBounds&) = default;
    friend GridBounds operator+(const GridBounds& b, GridCoordinates offset) { return {b.min + offset, b.max + offset}; }
    friend GridBounds operator-(const GridBounds& b, GridCoordinates offset) { return {b.min - offset, b.max - offset}; }

    GridCoordinates Size() const { return max - min; }
    GridCoordinates SizeInclusive() const { return max - min + GridCoordinates{1, 1}; }
    int Area() const { return Size().AreaFromOrigin(); }
    int AreaInclusive() const { return SizeInclusive().AreaFromOrigin(); }
    bool Contains(GridCoordinates c) const { return (c - min).InBounds(Size()); }
    bool ContainsInclusive(GridCoordinates c) const { return (c - min).InBoundsInclusive(Size()); }

    // The bounds, grown so that ContainsInclusive(c) holds.
    GridBounds ExpandToContain(GridCoordinates c) const;
    // The bounds, grown so that Contains(c) holds.
    GridBounds ExpandToContainInclusive(GridCoordinates c) const;

    operator NumberRect() const { return {min, Size()}; }
};

// The eight directions, clockwise; the even ones are the four straight ones.
enum class Direction { Up, UpRight, Right, DownRight, Down, DownLeft, Left, UpLeft, Count };

// Which of the two diagonals next to the flow a piece slides along: an eighth turn clockwise or counter-clockwise.
// Where pieces fall down, that is down-left and down-right.
enum class EntityCascadePolarityEnum { Positive, Negative };

class GridCoordinatesUtils {
public:
    // Whether the cells are neighbours along a row or a column.
    static bool IsAdjacentTo(GridCoordinates a, GridCoordinates b);
};

}  // namespace match3

template <>
struct std::hash<match3::GridCoordinates> {
    std::size_t operator()(match3::GridCoordinates c) const {
        return std::hash<long long>()(static_cast<long long>(c.x) * 0x9e3779b1ll + c.y);
    }
};
