#pragma once

#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <limits>

namespace engine {
class Random;
}

namespace foundation {

// Works out directions between points that may coincide.
class Vector3Utils {
public:
    // Points nearer than this count as one.
    static constexpr float k_samePoint = 1e-5f;

    // The unit vector; zero for one that is too short to have a direction.
    template <class Vector>
    static Vector Normalised(const Vector& vector) {
        const float length = glm::length(vector);
        return length > k_samePoint ? vector / length : Vector(0);
    }
    static glm::vec3 NormalisedDirection(const glm::vec3& from, const glm::vec3& to) { return Normalised(to - from); }

    // How far the source lies from the target along the direction.
    static float PointIntersectsPerpendicularToLine(const glm::vec3& source, const glm::vec3& target, const glm::vec3& direction);

    // A random point in the circle, denser near the centre: every distance from it is equally likely.
    static glm::vec2 GetRandomPointInCircle(glm::vec2 centre, float radius, engine::Random& random);
};

// Works with angles in degrees, circles, and numbers that go round.
class MathExtensions {
public:
    // One divided by x; 0 where there is no such number.
    template <std::floating_point Float>
    static Float Reciprocal(Float value) {
        return std::abs(value) > std::numeric_limits<Float>::denorm_min() ? 1 / value : 0;
    }

    // Where x lies between a and b, as a value between y0 and y1; y0 when a and b are one.
    static float ReMap(float x, float a, float b, float y0, float y1) {
        return y0 + (y1 - y0) * glm::clamp((x - a) * Reciprocal(b - a), 0.f, 1.f);
    }

    // The yaw plus the angle from straight ahead, (0, 0, 1), to the direction.
    static float YawRelativeToDirection(float yaw, const glm::vec3& direction);
    // Turns an angle from 0 to 360 into one from -180 to 180.
    static float ConvertToSignedAngleDegrees(float angle) { return angle > 180 ? angle - 360 : angle; }

    static glm::vec2 PointOnCircle(glm::vec2 centre, float radius, float radians) {
        return centre + radius * glm::vec2(std::cos(radians), std::sin(radians));
    }
    // The point on the circle that is nearest; the centre itself when the point lies there.
    static glm::vec2 NearestPointOnCircle(glm::vec2 point, glm::vec2 centre, float radius) {
        return centre + Vector3Utils::Normalised(point - centre) * radius;
    }

    // Brings a number into the range by going round. The remainder keeps the value's sign.
    static float Wrap(float value, float min, float max) { return std::fmod(value < min ? value - min : value, max); }
    // Brings a whole number into the range by going round; the remainder is never negative.
    static int Wrap(int value, int min, int max) { return BetterModulo(value < min ? value - min : value, max); }
    static int BetterModulo(int value, int modulus);

    // Cuts a value into so many whole steps; what is left over makes a last one.
    struct Increments {
        int increment;
        int lastIncrement;
    };
    static Increments SplitIntoIncrements(int count, int value);
};

}  // namespace foundation
