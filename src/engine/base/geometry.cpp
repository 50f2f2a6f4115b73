#include "engine/base/geometry.h"

#include <algorithm>
#include <cmath>

namespace engine {

glm::quat LookRotation(const glm::vec3& forward, const glm::vec3& up) {
    if (glm::length(forward) == 0) return {1, 0, 0, 0};
    const glm::vec3 z = glm::normalize(forward);
    glm::vec3 x = glm::cross(up, z);
    if (glm::length(x) < 1e-5f) x = glm::cross(std::abs(z.y) < 0.9f ? glm::vec3(0, 1, 0) : glm::vec3(0, 0, -1), z);
    x = glm::normalize(x);
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

glm::vec3 SmoothDamp(const glm::vec3& current, const glm::vec3& target, glm::vec3& velocity, float smoothTime, float seconds) {
    const float stiffness = 2 / std::max(smoothTime, 1e-4f);
    const float decay = std::exp(-stiffness * seconds);
    const glm::vec3 away = current - target;
    const glm::vec3 drift = (velocity + stiffness * away) * seconds;
    const glm::vec3 left = (away + drift) * decay;
    const bool hasPassed = glm::dot(away, left) < 0;
    velocity = hasPassed ? glm::vec3(0) : (velocity - stiffness * drift) * decay;
    return hasPassed ? target : target + left;
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds) {
    glm::vec3 moving(velocity, 0, 0);
    const float next = SmoothDamp({current, 0, 0}, {target, 0, 0}, moving, smoothTime, seconds).x;
    velocity = moving.x;
    return next;
}

}  // namespace engine
