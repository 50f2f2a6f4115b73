#pragma once

#include "match3/core/basics/numbers.h"

namespace match3 {

// An entity's place is the lower left corner of its cell; its picture stands in the cell's middle, in the scene.
inline NumberVector2 BoardToScene(NumberVector2 place) { return place + 0.5f; }
inline NumberVector2 SceneToBoard(NumberVector2 point) { return point - 0.5f; }

}  // namespace match3
