#pragma once

#include <glm/vec3.hpp>

#include "engine/base/ref.h"

namespace engine {
class Fields;
class SceneObject;
}  // namespace engine

namespace world {

// Tells the camera where the player's token is.
class WorldPlayerProvider {
public:
    // The place to look at. It stays at one height, so that the camera doesn't hop along.
    glm::vec3 CameraFocusPosition() const;
    glm::vec3 PlayerForward() const;

    void Describe(engine::Fields& f);

private:
    float m_focusY = 0;
    engine::Ref<engine::SceneObject> m_playerTransform;
};

}  // namespace world
