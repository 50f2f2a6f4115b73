#pragma once

#include <glm/vec2.hpp>

#include "engine/base/list.h"

namespace events {

// The packer's numbering of cells, column by column. Covers are numbered row by row.
struct GridUtils {
    static int GetMasterIndex(glm::ivec2 position, int height) { return position.y + position.x * height; }
    static glm::ivec2 IndexToPosition(int index, int height) { return {index / height, index % height}; }
};

// Scatters rectangles over a grid so that none overlap; the same seed gives the same places.
struct RectanglesPacker {
    // Writes the lowest cell of each shape. False when no attempt found room for all: each then keeps the last place it had.
    static bool TryPack(int width, int height, const engine::List<glm::ivec2>& shapes, engine::List<glm::ivec2>& packedPositions,
                        int nAttempts, int randomSeed);
};

}  // namespace events
