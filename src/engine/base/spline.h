#pragma once

#include <glm/vec3.hpp>
#include <vector>

namespace engine {

class Fields;

// A smooth path through points, open or closed. In a template: {"Points": [[0, 0, 0], [4, 0, 2], [0, 0, 5]], "Closed": true}
class Spline {
public:
    Spline() = default;
    Spline(std::vector<glm::vec3> points, bool isClosed) : m_points(std::move(points)), m_isClosed(isClosed) {}

    const std::vector<glm::vec3>& Points() const { return m_points; }
    bool IsEmpty() const { return m_points.empty(); }

    float Length() const;
    // The place after this share of the length, from the first point. A closed path goes round and round, in both
    // directions; an open one stays at its ends. The origin for a path without points.
    glm::vec3 At(float share) const;

    void Describe(Fields& f);

private:
    glm::vec3 Point(int index) const;
    // The place at an index between the points; whole numbers are the points themselves.
    glm::vec3 Between(float index) const;
    const std::vector<float>& Distances() const;

    std::vector<glm::vec3> m_points;
    bool m_isClosed = false;
    // the length of the path from its start to each of many places along it; measured at the first use
    mutable std::vector<float> m_distances;
};

}  // namespace engine
