/*
 * Gives the city's moving things their place and heading through their scene object, and tests
 * whether one of them touches an obstacle. The collision result stays as it is until the next
 * update.
 */
#include "game/world/city/traffic/world_entity.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"

namespace world {

std::string WorldEntityMono::Name() const { return Object().PathText(); }
glm::vec3 WorldEntityMono::Position() const { return Object().Position(); }
glm::vec3 WorldEntityMono::Direction() const { return Object().Forward(); }
void WorldEntityMono::SetPosition(const glm::vec3& position) { Object().SetPosition(position); }

void WorldEntityMono::SetPositionAndDirection(const glm::vec3& position, const glm::vec3& direction) {
    SetPosition(position);
    Object().LookAlong(direction);
}

void WorldEntityMono::SetEulerAngles(const glm::vec3& degrees) { Object().SetEuler(degrees); }

void WorldEntityMono::Describe(engine::Fields& f) { f("Speed", Speed); }

void WorldEntityBoundingShape::Describe(engine::Fields& f) { f("Radius", Radius); }

void WorldEntityPhysics::Update(const WorldEntityObstacleData& obstacles) {
    m_isColliding = false;
    // The search ends at the first hit. A start index at or past the list's end leaves the result
    // false.
    for (std::size_t i = obstacles.Index; i < obstacles.Obstacles.size() && !m_isColliding; ++i) {
        const IWorldEntityCollider& other = *obstacles.Obstacles[i];
        // The entity may be in the list itself, and would touch itself at distance zero, so it is
        // skipped by address.
        m_isColliding = &other != &m_myCollider && Intersects(m_myCollider.Position(), m_myCollider.BoundingShape().SqrRadius(), other);
    }
}

bool WorldEntityPhysics::Intersects(const glm::vec3& myPosition, float mySqrRadius, const IWorldEntityCollider& other) {
    const glm::vec3 apart = other.Position() - myPosition;
    // Radii 3 and 4 give a limit of 9 + 16 = 25, so the two touch at distance 5, not 7.
    return glm::dot(apart, apart) <= other.BoundingShape().SqrRadius() + mySqrRadius;
}

}  // namespace world
