#pragma once

#include "engine/draw/image.h"

namespace engine {

// Lays a sprite over an area. A pixel of the sprite is `unit` wide in the area's space, a unit of that space takes
// `pixelsPerUnit` pixels on the screen; 0 where that differs from place to place, in perspective.
void AddSprite(Shape& shape, const Sprite& sprite, const Rect& area, ImageLayout layout, float unit, float pixelsPerUnit);

}  // namespace engine
