#pragma once

#include <glm/vec3.hpp>

#include "engine/base/colour.h"

namespace engine {

// The sun of the scene, the ambient light, and the colour of shadows.
struct SceneLight {
    glm::vec3 direction{0.5f, -0.85f, 0.28f};
    Colour colour{0.31f, 0.28f, 0.22f, 1};
    Colour ambient{0.76f, 0.77f, 0.82f, 1};
    float ambientIntensity = 1;
    Colour shadow{0.06f, 0.09f, 0.23f, 0.36f};
    bool isOn = true;  // whether the sun shines and throws shadows

    friend bool operator==(const SceneLight&, const SceneLight&) = default;
};

}  // namespace engine
