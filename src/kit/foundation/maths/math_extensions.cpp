/*
 * Holds the vector, angle and whole-number helpers that are too long for the header, with the
 * degenerate inputs handled before they reach a division.
 */
#include "kit/foundation/maths/math_extensions.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/random.h"

namespace foundation {

float Vector3Utils::PointIntersectsPerpendicularToLine(const glm::vec3& source, const glm::vec3& target, const glm::vec3& direction) {
    return glm::dot(source - target, Normalised(direction));
}

glm::vec2 Vector3Utils::GetRandomPointInCircle(glm::vec2 centre, float radius, engine::Random& random) {
    const float angle = glm::radians(random.Float(0, 360));
    return MathExtensions::PointOnCircle(centre, random.Float(0, radius), angle);
}

float MathExtensions::YawRelativeToDirection(float yaw, const glm::vec3& direction) {
    const float length = glm::length(direction);
    if (length < 1e-15f) return yaw;
    // Rounding can push the quotient slightly past 1, where acos has no result. It yields 0 to 180
    // degrees, so the sign of x decides the side below.
    const float angle = glm::degrees(std::acos(std::clamp(direction.z / length, -1.f, 1.f)));
    return yaw + (direction.x < 0 ? -angle : angle);
}

int MathExtensions::BetterModulo(int value, int modulus) {
    if (modulus == 0) throw engine::Error("Division by zero");
    // In 64 bits the sum cannot overflow. For -1 and 5, the remainder -1 becomes 4.
    const std::int64_t wide = modulus;
    return static_cast<int>((value % wide + wide) % wide);
}

MathExtensions::Increments MathExtensions::SplitIntoIncrements(int count, int value) {
    if (count <= 0 || value <= 0) return {0, 0};
    // The smaller of the two keeps the increment at 1 or more: 7 in 3 steps gives 2 with 1 left
    // over, and 3 in 5 steps gives 1 with nothing left.
    const int increment = value / std::min(count, value);
    return {increment, std::max(0, value - count * increment)};
}

}  // namespace foundation
