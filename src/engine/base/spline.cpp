/*
 * Turns points into a smooth path that is walked by length, so that equal shares cover nearly
 * equal distances. At looks its distance up in a table of lengths, which Distances measures once
 * by joining sampled places with straight lines, and Between makes the place from the four points
 * round it. Describe empties the table, as the points may have changed.
 */
#include "engine/base/spline.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "engine/data/fields.h"

namespace engine {

namespace {

constexpr int k_placesPerStretch = 32;

}  // namespace

void Spline::Describe(Fields& f) {
    f("Points", m_points)("Closed", m_isClosed);
    m_distances.clear();
}

float Spline::Length() const { return IsEmpty() ? 0 : Distances().back(); }

glm::vec3 Spline::At(float share) const {
    if (IsEmpty()) return glm::vec3(0);
    const std::vector<float>& distances = Distances();
    // On a closed path a share of -0.25 becomes -0.25 + 1 = 0.75.
    const float distance = distances.back() * (m_isClosed ? share - std::floor(share) : std::clamp(share, 0.f, 1.f));
    // Starting at the second entry keeps next - 1 valid, and as *next is greater than distance,
    // the division below never divides by zero.
    const auto next = std::upper_bound(distances.begin() + 1, distances.end(), distance);
    if (next == distances.end()) return m_isClosed ? m_points.front() : m_points.back();
    const float last = *(next - 1);
    // With 5 at entry 40 and 5.2 at entry 41, a distance of 5.1 gives place 40.5, so index 40.5 /
    // 32, about 1.27.
    const float place = static_cast<float>(next - 1 - distances.begin()) + (distance - last) / (*next - last);
    return Between(place / k_placesPerStretch);
}

// An open path is continued straight beyond its ends.
glm::vec3 Spline::Point(int index) const {
    const int count = static_cast<int>(m_points.size());
    if (m_isClosed) return m_points[static_cast<std::size_t>((index + count) % count)];
    if (index < 0) return 2.f * Point(0) - Point(1);
    if (index >= count) return 2.f * Point(count - 1) - Point(count - 2);
    return m_points[static_cast<std::size_t>(index)];
}

// The place between two points, by a Catmull-Rom spline: the path passes each point in the direction from the one before it to the
// one behind it.
glm::vec3 Spline::Between(float index) const {
    const int first = static_cast<int>(index);
    const float t = index - static_cast<float>(first);
    const glm::vec3 a = Point(first - 1), b = Point(first), c = Point(first + 1), d = Point(first + 2);
    return b + 0.5f * t * (c - a + t * (2.f * a - 5.f * b + 4.f * c - d + t * (3.f * (b - c) + d - a)));
}

const std::vector<float>& Spline::Distances() const {
    if (!m_distances.empty()) return m_distances;
    const int stretches = static_cast<int>(m_points.size()) - (m_isClosed ? 0 : 1);
    glm::vec3 last = m_points.front();
    m_distances.push_back(0);
    for (int place = 1; place <= stretches * k_placesPerStretch; ++place) {
        const glm::vec3 here = Between(static_cast<float>(place) / k_placesPerStretch);
        m_distances.push_back(m_distances.back() + glm::distance(last, here));
        last = here;
    }
    return m_distances;
}

}  // namespace engine
