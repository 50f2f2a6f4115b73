/*
 * Turns marker shapes into line segments and match colours into drawing colours. A shape is a
 * single stroke of points in a unit box; the drawer fits each point to the requested box and
 * passes neighbouring points in pairs to the line callback it was given.
 */
#include "match3/core/basics/debug_draw.h"

#include <span>

namespace match3 {

namespace {

std::span<const NumberVector2> OutlineOf(DebugDrawShapeEnum shape) {
    // The arrays are static because the returned span only refers to them. Repeating the first
    // point closes the outline.
    static constexpr NumberVector2 k_box[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 0}};
    // The outline is closed by the sixth point; the seventh draws the line across from (0.1, 0.7)
    // to (0.9, 0.7) in the same stroke.
    static constexpr NumberVector2 k_diamond[] = {{0.1f, 0.7f}, {0.5f, 0.2f}, {0.9f, 0.7f}, {0.7f, 0.8f},
                                                  {0.3f, 0.8f}, {0.1f, 0.7f}, {0.9f, 0.7f}};
    // The stroke runs up the shaft to the tip, then round the head and back to the tip.
    static constexpr NumberVector2 k_arrow[] = {{0.5f, 0.3f}, {0.5f, 0.7f}, {0.4f, 0.6f}, {0.6f, 0.6f}, {0.5f, 0.7f}};
    static constexpr NumberVector2 k_delta[] = {{0.4f, 0.4f}, {0.5f, 0.6f}, {0.6f, 0.4f}, {0.4f, 0.4f}};
    switch (shape) {
        case DebugDrawShapeEnum::Box: return k_box;
        case DebugDrawShapeEnum::Diamond: return k_diamond;
        case DebugDrawShapeEnum::Arrow: return k_arrow;
        case DebugDrawShapeEnum::Delta: return k_delta;
        // Shapes without an outline give an empty span, for which the drawing loop makes no step.
        default: return {};
    }
}

}  // namespace

void IDebugDrawer::DrawWireShape(DebugDrawShapeEnum shape, Direction direction, NumberVector3 position, NumberVector2 size,
                                 engine::Colour colour, float scale) {
    // Directions are steps of 45 degrees, so the one with value 2 becomes 90.
    DrawWireShape(shape, position, size, DebugDrawUtils::DirectionToAngle(direction), colour, scale);
}

// Each point of the outline lies in the unit box, which is scaled and turned about its centre.
void EditorVectorDebugDrawer::DrawWireShape(DebugDrawShapeEnum shape, NumberVector3 position, NumberVector2 size, float angle,
                                            engine::Colour colour, float scale) {
    const std::span<const NumberVector2> outline = OutlineOf(shape);
    const auto place = [&](NumberVector2 point) {
        // Size and scale are applied before the turn, so a box that is not square keeps its
        // proportions at any angle. With position (2, 3), size (1, 1), angle 0 and scale 0.5,
        // point (1, 0) lies (0.25, -0.25) from the centre and ends up at (2.75, 3.25).
        const NumberVector2 fromCentre = (point - NumberVector2(0.5f)) * size * scale;
        return position + NumberVector3(size * 0.5f + Rotate(fromCentre, glm::radians(angle)), 0);
    };
    for (std::size_t i = 1; i < outline.size(); ++i) m_drawLine(place(outline[i - 1]), place(outline[i]), colour);
}

engine::Colour DebugDrawUtils::GetColorForMatchColorEnum(MatchColorEnum colour) {
    switch (colour) {
        case MatchColorEnum::Red: return {1, 0.3f, 0.3f, 1};
        case MatchColorEnum::Yellow: return {1, 1, 0.5f, 1};
        case MatchColorEnum::Blue: return {0.3f, 0.4f, 1, 1};
        case MatchColorEnum::Green: return {0.3f, 1, 0.3f, 1};
        case MatchColorEnum::Pink: return {1, 0.3f, 0.7f, 1};
        case MatchColorEnum::Orange: return {0.5f, 0.1f, 0.7f, 1};
        case MatchColorEnum::Purple: return {0.7f, 0.5f, 0.2f, 1};
        case MatchColorEnum::Cyan: return {0.3f, 1, 1, 1};
        case MatchColorEnum::Wildcard: break;
    }
    // White serves the wildcard and any value outside the enumeration.
    return {1, 1, 1, 1};
}

}  // namespace match3
