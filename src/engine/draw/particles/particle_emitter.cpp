/*
 * Picks where a new particle starts and which way it heads. StartParticle is the way in: it lets
 * StartOnShape choose a point and direction in the shape's own space, then scatters the point,
 * bends the direction and finally applies the shape's scale, rotation and position. Nothing is
 * kept between calls. The random numbers come from the generator passed in, so the number and
 * order of draws decide what a given seed produces.
 */
#include "engine/draw/particles/particle_emitter.h"

#include <glm/gtc/constants.hpp>
#include <glm/trigonometric.hpp>

#include "engine/base/random.h"
#include "engine/base/rotation.h"
#include "engine/draw/meshes/mesh.h"

namespace engine {

namespace {

// A height and a turn drawn evenly give directions spread evenly over the sphere, since bands of
// equal height have equal area. For z = 0.6 the circle at that height has width 0.8. The max keeps
// rounding from handing sqrt a negative number.
glm::vec3 RandomDirection(Random& random) {
    const float z = random.Float(-1, 1);
    const float turn = random.Float(0, glm::two_pi<float>());
    const float width = std::sqrt(std::max(1 - z * z, 0.f));
    return {width * std::cos(turn), width * std::sin(turn), z};
}

// Where on a circle or edge a particle starts, from 0 to 1.
float PlaceAlong(ParticleArcMode mode, const MinMaxCurve& speed, float spread, Random& random, float cycle, float share) {
    // Read with a fixed 0.5 where other curves get a random number, so particles at the same
    // moment of the cycle agree on the place. With cycle 0.6 and speed 2 this is 1.2 rounds: Loop
    // gives 0.2, PingPong is on its way back at 0.8.
    const float rounds = cycle * speed.Evaluate(cycle, 0.5f);
    float place = 0;
    switch (mode) {
        case ParticleArcMode::Random: place = random.Float(); break;
        case ParticleArcMode::Loop: place = rounds - std::floor(rounds); break;
        case ParticleArcMode::PingPong: place = 1 - std::abs(std::fmod(std::abs(rounds), 2.f) - 1); break;
        case ParticleArcMode::BurstSpread: place = share; break;
    }
    // Snaps to multiples of the spread: 0.6 with a spread of 0.25 becomes 0.5.
    return spread > 0 ? std::round(place / spread) * spread : place;
}

// How far from the centre a particle starts, as a share of the radius, such that the particles are spread evenly over the area or
// volume.
float Reach(const ParticleShape& shape, Random& random, int dimensions) {
    // Area grows with the square of the radius and volume with its cube, so the draw is made in
    // that power and the root taken afterwards. In two dimensions a thickness of 0.5 draws from
    // 0.25 to 1, and a draw of 0.64 gives 0.8. A thickness of 0 leaves only 1, the surface.
    const float inner = 1 - std::clamp(shape.radiusThickness, 0.f, 1.f);
    const auto power = static_cast<float>(dimensions);
    const float low = std::pow(inner, power);
    return std::pow(random.Float(low, 1), 1 / power);
}

ParticleStart StartInBox(const ParticleShape& shape, Random& random) {
    glm::vec3 place(random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f));
    if (shape.boxThickness != glm::vec3(0)) {
        // With a wall's thickness, particles start near the walls only: one axis is moved out to its wall.
        const int axis = random.Int(3);
        // Halved because the box reaches 0.5 to each side: a thickness of 1 lets the particle get
        // as far as the centre, one of 0.2 keeps it within 0.1 of the wall.
        const float depth = random.Float(0, std::clamp(shape.boxThickness[axis], 0.f, 1.f)) / 2;
        place[axis] = place[axis] < 0 ? -0.5f + depth : 0.5f - depth;
    }
    return {place};
}

ParticleStart StartOnMesh(const ParticleShape& shape, Random& random) {
    if (!shape.mesh || shape.mesh->triangles.size() < 3) return {};
    const Mesh& mesh = *shape.mesh;
    // Each triangle is equally likely, whatever its size.
    const auto first = static_cast<std::size_t>(random.Int(mesh.triangles.Count() / 3)) * 3;
    float a = random.Float(), b = random.Float();
    // Folds the far half of the square back onto the triangle, so 0.7 and 0.6 become 0.3 and 0.4.
    // Otherwise the first corner's weight could be negative and the point lie outside.
    if (a + b > 1) a = 1 - a, b = 1 - b;
    const auto mix = [&](const List<glm::vec3>& values) {
        const auto value = [&](std::size_t corner) { return values[static_cast<std::size_t>(mesh.triangles[first + corner])]; };
        return value(0) * (1 - a - b) + value(1) * a + value(2) * b;
    };
    ParticleStart start{mix(mesh.vertices)};
    if (!mesh.normals.empty()) start.direction = mix(mesh.normals);
    start.position += start.direction * shape.normalOffset;
    return start;
}

ParticleStart StartOnShape(const ParticleShape& shape, Random& random, float cycle, float share) {
    const auto round = [&] {
        const float angle = glm::radians(shape.arc * PlaceAlong(shape.arcMode, shape.arcSpeed, shape.arcSpread, random, cycle, share));
        return glm::vec3(std::cos(angle), std::sin(angle), 0);
    };
    switch (shape.shapeType) {
        case ParticleShapeType::Cone: {
            const glm::vec3 outwards = round();
            const float reach = Reach(shape, random, 2);
            // The lean grows with the distance from the axis: particles in the middle go straight
            // ahead, those on the rim take the full angle. The clamp stays below 90 degrees, where
            // the tangent has no bound.
            const float slope = std::tan(glm::radians(std::clamp(shape.angle, 0.f, 89.9f))) * reach;
            ParticleStart start{outwards * (reach * shape.radius), outwards * slope + glm::vec3(0, 0, 1)};
            // The direction's z is still exactly 1 here, so the random factor is the height above
            // the base.
            if (shape.emitsFromVolume) start.position += start.direction * random.Float(0, shape.length);
            return start;
        }
        case ParticleShapeType::Sphere:
        case ParticleShapeType::Hemisphere: {
            glm::vec3 outwards = RandomDirection(random);
            if (shape.shapeType == ParticleShapeType::Hemisphere) outwards.z = std::abs(outwards.z);
            return {outwards * (Reach(shape, random, 3) * shape.radius), outwards};
        }
        case ParticleShapeType::Circle: {
            const glm::vec3 outwards = round();
            return {outwards * (Reach(shape, random, 2) * shape.radius), outwards};
        }
        case ParticleShapeType::Donut: {
            const glm::vec3 outwards = round();
            const float turn = random.Float(0, glm::two_pi<float>());
            // A point on the circle round the tube, in the plane of the outward direction and the
            // z axis.
            const glm::vec3 around = outwards * std::cos(turn) + glm::vec3(0, 0, std::sin(turn));
            return {outwards * shape.radius + around * (Reach(shape, random, 2) * shape.donutRadius), around};
        }
        case ParticleShapeType::Edge: {
            const float place = PlaceAlong(shape.radiusMode, shape.radiusSpeed, shape.radiusSpread, random, cycle, share);
            return {{glm::mix(-shape.radius, shape.radius, place), 0, 0}, {0, 1, 0}};
        }
        case ParticleShapeType::Rectangle: return {{random.Float(-0.5f, 0.5f), random.Float(-0.5f, 0.5f), 0}};
        case ParticleShapeType::Box: return StartInBox(shape, random);
        case ParticleShapeType::Mesh: return StartOnMesh(shape, random);
    }
    return {};
}

}  // namespace

ParticleStart StartParticle(const ParticleShape& shape, Random& random, float cycle, float share) {
    if (!shape.enabled) return {};
    ParticleStart start = StartOnShape(shape, random, cycle, share);
    if (shape.randomPositionAmount > 0) start.position += RandomDirection(random) * random.Float(0, shape.randomPositionAmount);
    const auto turnTo = [&start](const glm::vec3& other, float amount) {
        if (amount > 0) start.direction = glm::mix(glm::normalize(start.direction), other, std::min(amount, 1.f));
    };
    // A particle at the very centre has no outward direction, and normalising zero would give NaN.
    if (shape.sphericalDirectionAmount > 0 && start.position != glm::vec3(0)) {
        turnTo(glm::normalize(start.position), shape.sphericalDirectionAmount);
    }
    turnTo(RandomDirection(random), shape.randomDirectionAmount);

    const glm::quat turn = RotationFromDegrees(shape.rotation);
    start.position = shape.position + turn * (start.position * shape.scale);
    start.direction = turn * (start.direction * shape.scale);
    // A scale of 0 can wipe out the direction; such particles go along z.
    start.direction = glm::length(start.direction) > 1e-6f ? glm::normalize(start.direction) : glm::vec3(0, 0, 1);
    return start;
}

}  // namespace engine
