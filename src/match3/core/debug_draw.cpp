/*
 * Maps directions to angles and match colours to drawing colours, so that debug drawers need only
 * implement the variant of a wire shape that takes an angle.
 */
#include "match3/core/debug_draw.h"

namespace match3 {

void IDebugDrawer::DrawWireShape(DebugDrawShapeEnum shape, Direction direction, NumberVector3 position, NumberVector2 size,
                                 engine::Colour colour, float scale) {
    DrawWireShape(shape, position, size, DebugDrawUtils::DirectionToAngle(direction), colour, scale);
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
        // Wildcard shares the white below with values outside the enum. Without a default label,
        // compilers can warn about a colour that has no case.
        case MatchColorEnum::Wildcard: break;
    }
    return {1, 1, 1, 1};
}

}  // namespace match3
