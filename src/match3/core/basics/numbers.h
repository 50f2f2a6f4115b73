#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

namespace match3 {

// Positions, speeds, progress and weights; session time adds up in the longer one. Comparisons are exact everywhere.
using Number = float;
using HighPrecisionNumber = double;

// Points and offsets in board space, one unit to a cell, y upwards. Write `NumberVector2 offset{}` for zero.
using NumberVector2 = glm::vec2;
using NumberVector3 = glm::vec3;

// The smaller and the larger number. Of equal ones Min gives the second and Max the first.
constexpr Number Min(Number a, Number b) { return a < b ? a : b; }
constexpr Number Max(Number a, Number b) { return a >= b ? a : b; }
// Keeps a value within limits. The lower limit wins when they are crossed.
constexpr Number Clamp(Number value, Number min, Number max) { return value < min ? min : value > max ? max : value; }
constexpr Number Lerp(Number a, Number b, Number t) { return a + (b - a) * t; }

constexpr bool IsZero(NumberVector2 v) { return v.x == 0 && v.y == 0; }
Number Magnitude(NumberVector2 v);
Number Magnitude(NumberVector3 v);
// The vector with length 1; not-a-number for the zero vector.
NumberVector2 Normalized(NumberVector2 v);
constexpr NumberVector2 Lerp(NumberVector2 a, NumberVector2 b, Number t) { return b * t + a * (1 - t); }
constexpr NumberVector3 Lerp(NumberVector3 a, NumberVector3 b, Number t) { return b * t + a * (1 - t); }
// Turns a vector counter-clockwise; the angle is in radians.
NumberVector2 Rotate(NumberVector2 v, float angle);

// The shortest text that reads back to the same number; vectors as "(1, 2.5)".
std::string ToText(Number n);
std::string ToText(NumberVector2 v);
std::string ToText(NumberVector3 v);

// An axis-aligned rectangle of the board.
struct NumberRect {
    NumberVector2 origin{};
    NumberVector2 size{};

    NumberVector2 Min() const { return origin; }
    NumberVector2 Max() const { return origin + size; }
    std::string ToText() const;
};

// A piecewise-linear function through points of ascending x, level beyond both ends; 0 without points.
class NumberGraph {
public:
    NumberGraph() = default;
    explicit NumberGraph(std::vector<NumberVector2> points) : m_graph(std::move(points)) {}

    Number GetValue(Number t) const;

private:
    std::vector<NumberVector2> m_graph;
};

}  // namespace match3
