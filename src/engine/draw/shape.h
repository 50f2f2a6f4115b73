#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/base/colour.h"
#include "engine/scene/rect.h"

namespace engine {

struct AtlasPicture;

// Red, green, blue and opacity, a byte each.
std::uint32_t PackColour(const Colour& colour);

struct Vertex {
    glm::vec3 position{0};
    glm::vec2 uv{0};  // shares of the atlas page
    float page = 0;
    std::uint32_t colour = 0xFFFFFFFF;
};

// Triangles that are ready to be drawn, in the space of the object that shows them.
struct Shape {
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    std::uint32_t pages = 0;  // of the atlas, as bits

    void Clear();
    // The part `uv` (shares of the picture, from its lower left corner) over a rectangle.
    void AddQuad(const Rect& area, const AtlasPicture& picture, const Rect& uv = {{0, 0}, {1, 1}}, std::uint32_t colour = 0xFFFFFFFF);
    // Any four corners: lower left, upper left, upper right, lower right.
    void AddQuad(const glm::vec3 (&corners)[4], const AtlasPicture& picture, const Rect& uv = {{0, 0}, {1, 1}},
                 std::uint32_t colour = 0xFFFFFFFF);
};

}  // namespace engine
