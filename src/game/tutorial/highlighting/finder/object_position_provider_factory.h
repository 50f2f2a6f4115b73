#pragma once

#include <memory>

#include "game/tutorial/highlighting/finder/object_position_provider.h"

namespace tutorial {

struct ObjectPositionProviderFactory {
    // Chooses by what the object is: the dig's covers, one with a masking rectangle, a widget, a sprite, the puzzle's board, or a point.
    static std::unique_ptr<ObjectPositionProvider> CreateObjectPositionProviderForSceneObject(engine::SceneObject& object);
};

}  // namespace tutorial
