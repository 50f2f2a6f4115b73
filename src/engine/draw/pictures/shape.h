#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/base/colour.h"
#include "engine/scene/rect.h"

namespace engine {

struct AtlasPicture;

// A colour in four bytes: red, green, blue and opacity.
std::uint32_t PackColour(const Colour& colour);

struct Vertex {
    glm::vec3 position{0};
    glm::vec2 uv{0};  // shares of the atlas page
    std::uint32_t colour = 0xFFFFFFFF;
};

// Triangles that are ready to be drawn, in the space of the object that shows them.
struct Shape {
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
    // Which page of the atlas the triangles show, one after the other.
    struct Part {
        int page;
        std::size_t indexCount;
    };
    std::vector<Part> parts;

    void Clear();
    // Adds a rectangle that shows the part `uv` of a picture, in shares from its lower left corner.
    void AddQuad(const Rect& area, const AtlasPicture& picture, const Rect& uv = {{0, 0}, {1, 1}}, std::uint32_t colour = 0xFFFFFFFF);
    // Adds a part with any four corners: lower left, upper left, upper right, lower right.
    void AddQuad(const glm::vec3 (&corners)[4], const AtlasPicture& picture, const Rect& uv = {{0, 0}, {1, 1}},
                 std::uint32_t colour = 0xFFFFFFFF);
};

// Decides how finely a thing's pictures are drawn: exactly for the screen while it rests, and not anew in every frame
// while it grows or shrinks.
class ShapeScale {
public:
    // Called once a frame; true when the pictures must be drawn anew, by Value() pixels to a unit.
    bool Update(float now, float usual);
    float Value() const { return m_value; }

private:
    float m_value = 0;
    float m_last = 0;
    int m_framesAtRest = 0;
};

}  // namespace engine
