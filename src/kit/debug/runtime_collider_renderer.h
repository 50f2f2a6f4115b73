#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "kit/foundation/service_manager.h"

namespace engine {
class Collider;
class Material;
}  // namespace engine

namespace debug {

// Shows where the colliders of one object are. It stands on a child of that object, with a shape for each.
class RuntimeColliderRenderer : public engine::Component {
public:
    void Init(const engine::SceneObject& collidersObject, const std::shared_ptr<engine::Material>& material);

private:
    void CreateRendererForCollider(const engine::Collider& collider, const std::shared_ptr<engine::Material>& material);
};

// Shows testers what can be touched in the world, by translucent shapes. New colliders get theirs within a second.
class RuntimeColliderRendererService : public foundation::IService {
public:
    explicit RuntimeColliderRendererService(engine::Engine& engine);

    bool Enabled() const { return m_enabled; }
    void SetEnabled(bool enabled);

    void HandleUpdate(float dt) override;

private:
    void RefreshColliders();

    engine::Engine& m_engine;
    const std::shared_ptr<engine::Material> m_lineMaterial;  // shared by all shapes
    float m_timeToNextUpdate = 0;
    bool m_enabled = false;
};

}  // namespace debug
