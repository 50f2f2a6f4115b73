#pragma once

#include "engine/input/collider.h"

namespace foundation {

class Collider2DUtils {
public:
    // What a flat collider covers of the world's x and y.
    static engine::Rect GetRectBounds(const engine::Collider& collider) {
        const engine::Bounds bounds = collider.WorldBounds();
        return {glm::vec2(bounds.min), glm::vec2(bounds.max)};
    }
};

}  // namespace foundation
