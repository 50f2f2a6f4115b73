#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <limits>
#include <optional>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/scene/component.h"

namespace engine {

class Collider;
class Mesh;

// Where a ray meets a collider.
struct RayHit {
    Collider* collider;
    glm::vec3 point;
    float distance;
};

// The shape in which a thing of the world is touched, measured in the space of its object. Components beside it hear of
// pointers just as widgets do.
class Collider : public Component {
public:
    // Where the ray enters the shape; nowhere for one that starts inside or reaches less far.
    std::optional<RayHit> Cast(const Ray& ray, float length = std::numeric_limits<float>::infinity());
    // The box round the shape in its object's space, and in the world.
    virtual Bounds LocalBounds() const = 0;
    Bounds WorldBounds() const;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    // How many times its direction the ray goes until it enters.
    virtual std::optional<float> Enter(const Ray& localRay) const = 0;
};

class BoxCollider : public Collider {
public:
    const glm::vec3& Centre() const { return m_centre; }
    const glm::vec3& Size() const { return m_size; }

    Bounds LocalBounds() const override { return {m_centre - m_size * 0.5f, m_centre + m_size * 0.5f}; }
    void Describe(Fields& f) override;

protected:
    std::optional<float> Enter(const Ray& localRay) const override;

private:
    glm::vec3 m_centre{0};
    glm::vec3 m_size{1};
};

// A collider with the exact shape of the mesh that its object shows.
class MeshCollider : public Collider {
public:
    Bounds LocalBounds() const override;

protected:
    std::optional<float> Enter(const Ray& localRay) const override;

private:
    Maybe<const Mesh> Shape() const;
};

class SphereCollider : public Collider {
public:
    const glm::vec3& Centre() const { return m_centre; }
    float Radius() const { return m_radius; }

    Bounds LocalBounds() const override { return {m_centre - m_radius, m_centre + m_radius}; }
    void Describe(Fields& f) override;

protected:
    std::optional<float> Enter(const Ray& localRay) const override;

private:
    glm::vec3 m_centre{0};
    float m_radius = 0.5f;
};

// A rod with round ends; its height counts them in.
class CapsuleCollider : public Collider {
public:
    enum class Axis { X, Y, Z };

    const glm::vec3& Centre() const { return m_centre; }
    float Radius() const { return m_radius; }
    float Height() const { return m_height; }
    Axis Direction() const { return m_direction; }

    Bounds LocalBounds() const override;
    void Describe(Fields& f) override;

protected:
    std::optional<float> Enter(const Ray& localRay) const override;

private:
    // The way from the centre to that of the upper end.
    glm::vec3 ToEnd() const;

    glm::vec3 m_centre{0};
    float m_radius = 0.5f;
    float m_height = 2;
    Axis m_direction = Axis::Y;
};

// Knows all colliders that are switched on.
class Colliders {
public:
    explicit Colliders(Engine& engine) : m_engine(engine) {}

    // The first collider that the ray enters. They always are where their objects are.
    std::optional<RayHit> Cast(const Ray& ray, float length = std::numeric_limits<float>::infinity()) const;
    // The collider under a pixel of the screen, for the topmost camera that sees any there.
    Maybe<Collider> At(glm::vec2 screenPoint) const;

    const std::vector<Collider*>& All() const { return m_colliders; }

    void Add(Collider& collider) { m_colliders.push_back(&collider); }
    void Remove(Collider& collider) { std::erase(m_colliders, &collider); }

private:
    Engine& m_engine;
    std::vector<Collider*> m_colliders;
};

}  // namespace engine
