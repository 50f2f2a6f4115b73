#pragma once

#include <glm/vec3.hpp>

#include "engine/base/colour.h"

namespace engine {

// The sun of the scene, the light that comes from everywhere, and the colour of shadows.
struct SceneLight {
    glm::vec3 direction{0.45f, -0.85f, 0.35f};
    Colour colour{0.4f, 0.37f, 0.31f, 1};
    Colour ambient{0.7f, 0.72f, 0.78f, 1};
    float ambientIntensity = 1;
    Colour shadow{0.06f, 0.09f, 0.23f, 0.3f};

    friend bool operator==(const SceneLight&, const SceneLight&) = default;
};

}  // namespace engine
