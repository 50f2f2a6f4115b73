#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

namespace engine {

// The rotation by degrees round x, y and z: first round the object's z axis, then x, then y. Read back, they are within 0 to 360; the one
// round x leans at most 90 degrees up or down.
glm::quat RotationFromDegrees(const glm::vec3& degrees);
glm::vec3 DegreesOf(const glm::quat& rotation);

}  // namespace engine
