/*
 * Does the vector maths, text output and graph lookup behind the plain number types, with no state
 * but a graph's own points.
 */
#include "match3/core/basics/numbers.h"

#include <fmt/core.h>

namespace match3 {

Number Magnitude(NumberVector2 v) { return std::sqrt(v.x * v.x + v.y * v.y); }
Number Magnitude(NumberVector3 v) { return std::sqrt((v.x * v.x + v.y * v.y) + v.z * v.z); }
NumberVector2 Normalized(NumberVector2 v) { return v / Magnitude(v); }

NumberVector2 Rotate(NumberVector2 v, float angle) {
    const float s = std::sin(angle);
    const float c = std::cos(angle);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

std::string ToText(Number n) { return fmt::format("{}", n); }
std::string ToText(NumberVector2 v) { return fmt::format("({}, {})", v.x, v.y); }
std::string ToText(NumberVector3 v) { return fmt::format("({}, {}, {})", v.x, v.y, v.z); }
std::string NumberRect::ToText() const { return fmt::format("({} -> {})", match3::ToText(Min()), match3::ToText(Max())); }

Number NumberGraph::GetValue(Number t) const {
    if (m_graph.empty()) return 0;
    // The negated comparison also catches a not-a-number t, which gets the first point's y.
    if (m_graph.size() == 1 || !(m_graph[0].x <= t)) return m_graph[0].y;
    std::size_t i = 0;
    while (i + 2 < m_graph.size() && t >= m_graph[i + 1].x) ++i;
    const NumberVector2 from = m_graph[i];
    const NumberVector2 to = m_graph[i + 1];
    // Past this line from.x <= t < to.x, so the division cannot be by zero. With points (0, 0),
    // (2, 10), (2, 20), t = 2 moves i to 1 and returns 20 here.
    if (!(t < to.x)) return to.y;
    return from.y + (to.y - from.y) * ((t - from.x) / (to.x - from.x));
}

}  // namespace match3
