/*
 * Builds a band of triangles along a row of points, turned towards the viewer, and writes it
 * straight into room reserved in the draw list. Every point gives two vertices, one on either
 * side, and neighbouring pairs are joined by two triangles.
 */
#include "engine/draw/ribbon.h"

#include "engine/draw/atlas.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"

namespace engine {

void AddRibbon(DrawList& list, Drawing& drawing, const Material* material, const std::vector<RibbonPoint>& points, const glm::vec3& eye,
               const glm::vec3& forward) {
    // The division by count - 1 below relies on this too.
    if (points.size() < 2) return;
    const Sprite* sprite = material ? material->Picture().get() : nullptr;
    const AtlasPicture picture = sprite ? sprite->At(1) : drawing.GetAtlas().White();
    const bool isAdditive = material && material->Blend() == BlendMode::Additive;
    const int count = static_cast<int>(points.size());
    const DrawList::Room room = list.Reserve(count * 2, (count - 1) * 6, picture.page);
    glm::vec3 side(0);
    for (int i = 0; i < count; ++i) {
        const RibbonPoint& point = points[static_cast<std::size_t>(i)];
        // The direction runs from the previous point to the next; at the ends the point itself
        // stands in for the missing neighbour.
        const glm::vec3 along = points[static_cast<std::size_t>(std::min(i + 1, count - 1))].position -
                                points[static_cast<std::size_t>(std::max(i - 1, 0))].position;
        // A zero `forward` means that the view direction differs by point and is taken from the
        // eye.
        const glm::vec3 across = glm::cross(along, forward == glm::vec3(0) ? point.position - eye : forward);
        // Where the band points along the view or points coincide, the last side is kept, as
        // normalizing would fail.
        if (glm::length(across) > 1e-9f) side = glm::normalize(across);
        const Colour& colour = point.colour;
        const std::uint32_t packed = PackColour({colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, isAdditive ? 0 : colour.a});
        const float share = static_cast<float>(i) / static_cast<float>(count - 1);
        room.vertices[2 * i] = {point.position - side * (point.width / 2), picture.At({share, 0}), packed};
        room.vertices[2 * i + 1] = {point.position + side * (point.width / 2), picture.At({share, 1}), packed};
    }
    std::uint32_t* index = room.indices;
    for (int i = 0; i + 1 < count; ++i) {
        // For i = 1 the corners are 2, 4, 3 and 3, 4, 5.
        for (const int corner : {0, 2, 1, 1, 2, 3}) *index++ = room.firstVertex + static_cast<std::uint32_t>(2 * i + corner);
    }
}

}  // namespace engine
