#pragma once

#include <glm/vec3.hpp>
#include <string>

#include "engine/base/list.h"
#include "engine/scene/component.h"

namespace world {

// One of the small things that move about the city by themselves.
class WorldEntityMono : public engine::Component {
public:
    float Speed = 0;  // units a second

    std::string Name() const;
    glm::vec3 Position() const;
    glm::vec3 Direction() const;
    void SetPosition(const glm::vec3& position);
    void SetPositionAndDirection(const glm::vec3& position, const glm::vec3& direction);
    void SetEulerAngles(const glm::vec3& degrees);

    void Describe(engine::Fields& f) override;
};

struct WorldEntityBoundingShape {
    float Radius = 0;

    float SqrRadius() const { return Radius * Radius; }
    void Describe(engine::Fields& f);
};

// Something that an entity may bump into.
class IWorldEntityCollider {
public:
    virtual ~IWorldEntityCollider() = default;
    virtual WorldEntityBoundingShape BoundingShape() const = 0;
    virtual glm::vec3 Position() const = 0;
};

struct WorldEntityObstacleData {
    engine::List<const IWorldEntityCollider*> Obstacles;
    std::size_t Index = 0;  // of the first obstacle to look at; earlier ones are left out
};

// Tells whether an entity touches an obstacle.
class WorldEntityPhysics {
public:
    explicit WorldEntityPhysics(const IWorldEntityCollider& myCollider) : m_myCollider(myCollider) {}

    void Update(const WorldEntityObstacleData& obstacles);
    bool IsColliding() const { return m_isColliding; }

    // The spheres collide by the sum of the squared radii, so the two may overlap a little before they collide.
    static bool Intersects(const glm::vec3& myPosition, float mySqrRadius, const IWorldEntityCollider& other);

private:
    const IWorldEntityCollider& m_myCollider;
    bool m_isColliding = false;
};

}  // namespace world
