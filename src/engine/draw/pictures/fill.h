#pragma once

#include "engine/draw/image.h"

namespace engine {

// Leaves of a flat shape the part that a fill shows: `amount` of the area, more than 0 and less than 1.
void CutToFill(Shape& shape, const Rect& area, FillMethod fill, float amount);

}  // namespace engine
