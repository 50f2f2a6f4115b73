#include "engine/draw/pictures/fill.h"

#include <glm/gtc/constants.hpp>
#include <glm/trigonometric.hpp>

namespace engine {

namespace {

// A cut along a line: points with dot(normal, point) >= distance stay.
struct HalfPlane {
    glm::vec2 normal;
    float distance;
};

Vertex Between(const Vertex& a, const Vertex& b, float share) {
    return {glm::mix(a.position, b.position, share), glm::mix(a.uv, b.uv, share), a.colour};
}

std::vector<Vertex> CutPolygon(const std::vector<Vertex>& polygon, const HalfPlane& cut) {
    std::vector<Vertex> kept;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vertex& here = polygon[i];
        const Vertex& next = polygon[(i + 1) % polygon.size()];
        const float from = glm::dot(cut.normal, glm::vec2(here.position)) - cut.distance;
        const float to = glm::dot(cut.normal, glm::vec2(next.position)) - cut.distance;
        if (from >= 0) kept.push_back(here);
        if ((from >= 0) != (to >= 0)) kept.push_back(Between(here, next, from / (from - to)));
    }
    return kept;
}

// Adds what is left of every triangle after all cuts.
void AddCut(Shape& to, const Shape& from, std::initializer_list<HalfPlane> cuts) {
    for (std::size_t i = 0; i + 2 < from.indices.size(); i += 3) {
        std::vector<Vertex> polygon;
        for (std::size_t corner = 0; corner < 3; ++corner) polygon.push_back(from.vertices[from.indices[i + corner]]);
        for (const HalfPlane& cut : cuts) polygon = CutPolygon(polygon, cut);
        const auto first = static_cast<std::uint32_t>(to.vertices.size());
        to.vertices.insert(to.vertices.end(), polygon.begin(), polygon.end());
        for (std::uint32_t corner = 2; corner < polygon.size(); ++corner) {
            to.indices.insert(to.indices.end(), {first, first + corner - 1, first + corner});
        }
    }
}

// The half of the plane that lies clockwise of the ray from the centre; the angle is a share of the circle from the top.
HalfPlane ClockwiseOf(glm::vec2 centre, float angle) {
    const float radians = angle * glm::two_pi<float>();
    const glm::vec2 normal(std::cos(radians), -std::sin(radians));
    return {normal, glm::dot(normal, centre)};
}

HalfPlane Reverse(const HalfPlane& cut) { return {-cut.normal, -cut.distance}; }

}  // namespace

void CutToFill(Shape& shape, const Rect& area, FillMethod fill, float amount) {
    if (shape.parts.empty()) return;
    Shape part;
    const glm::vec2 reach = area.Size() * amount;
    switch (fill) {
        case FillMethod::None: return;
        case FillMethod::Left: AddCut(part, shape, {{{-1, 0}, -(area.min.x + reach.x)}}); break;
        case FillMethod::Right: AddCut(part, shape, {{{1, 0}, area.max.x - reach.x}}); break;
        case FillMethod::Bottom: AddCut(part, shape, {{{0, -1}, -(area.min.y + reach.y)}}); break;
        case FillMethod::Top: AddCut(part, shape, {{{0, 1}, area.max.y - reach.y}}); break;
        case FillMethod::Clockwise:
        case FillMethod::CounterClockwise: {
            const float from = fill == FillMethod::Clockwise ? 0 : 1 - amount;
            const HalfPlane begin = ClockwiseOf(area.Centre(), from);
            const HalfPlane middle = ClockwiseOf(area.Centre(), from + 0.5f);
            const HalfPlane end = Reverse(ClockwiseOf(area.Centre(), from + amount));
            if (amount <= 0.5f) {
                AddCut(part, shape, {begin, end});
            } else {
                AddCut(part, shape, {begin});
                AddCut(part, shape, {middle, end});
            }
            break;
        }
    }
    // the shape shows only one picture, so all its triangles are one part
    part.parts = {{shape.parts.front().page, part.indices.size()}};
    shape = std::move(part);
}

}  // namespace engine
