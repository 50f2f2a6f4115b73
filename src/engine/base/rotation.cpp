/*
 * Converts between angles in degrees and quaternions, with z applied first, then x, then y. Angles
 * come back within [0, 360) and may differ from those put in: x = 100 returns as 80, with y and z
 * at 180.
 */
#include "engine/base/rotation.h"

#include <cmath>

namespace engine {

namespace {

float Within360(float degrees) {
    // fmod keeps the sign: -90 stays -90 and becomes 270 below.
    const float rest = std::fmod(degrees, 360.f);
    const float positive = rest < 0 ? rest + 360 : rest;
    // A tiny negative rest plus 360 rounds to 360 itself.
    return positive < 360 ? positive : 0;
}

}  // namespace

glm::quat RotationFromDegrees(const glm::vec3& degrees) {
    const glm::vec3 half = glm::radians(degrees) * 0.5f;
    const glm::quat x(std::cos(half.x), std::sin(half.x), 0, 0);
    const glm::quat y(std::cos(half.y), 0, std::sin(half.y), 0);
    const glm::quat z(std::cos(half.z), 0, 0, std::sin(half.z));
    return y * x * z;
}

glm::vec3 DegreesOf(const glm::quat& rotation) {
    const glm::mat3 m = glm::mat3_cast(rotation);
    // Rounding may exceed 1, where asin has no answer.
    const float sine = glm::clamp(-m[2][1], -1.f, 1.f);
    glm::vec3 radians;
    if (std::abs(sine) < 0.99999f) {
        radians = {std::asin(sine), std::atan2(m[2][0], m[2][2]), std::atan2(m[0][1], m[1][1])};
    } else {  // looking straight up or down: y and z turn round the same axis
        radians = {std::asin(sine), std::atan2(-m[0][2], m[0][0]), 0};
    }
    const glm::vec3 degrees = glm::degrees(radians);
    return {Within360(degrees.x), Within360(degrees.y), Within360(degrees.z)};
}

}  // namespace engine
