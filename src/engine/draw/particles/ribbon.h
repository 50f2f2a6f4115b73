#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "engine/base/colour.h"

namespace engine {

class DrawList;
class Drawing;
class Material;

struct RibbonPoint {
    glm::vec3 position{0};
    float width = 1;
    Colour colour;
};

// How the picture lies on a band: once by length, once for each unit of length, once by points, or once between each two points.
enum class RibbonTextureMode { Stretch, Tile, DistributePerSegment, RepeatPerSegment };

// A band through points of the world that faces the viewer: from the eye's place, or along `forward` where that isn't 0.
void AddRibbon(DrawList& list, Drawing& drawing, const Material* material, const std::vector<RibbonPoint>& points, const glm::vec3& eye,
               const glm::vec3& forward, RibbonTextureMode textureMode = RibbonTextureMode::DistributePerSegment);

}  // namespace engine
