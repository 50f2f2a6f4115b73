#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <vector>

#include "engine/base/curve.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Material;
class MeshRenderer;
class ParticleSystem;
struct Particle;
struct ParticleSettings;
}  // namespace engine

namespace match3 {

// Gives the particles of an effect shadows that move away from them as they age.
class ParticlesShadowsRenderer : public engine::Component, public engine::ILateUpdated {
public:
    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::MeshRenderer& Shadow(std::size_t index);
    void Place(engine::MeshRenderer& shadow, const engine::Particle& particle) const;
    static glm::vec4 PictureArea(const engine::Particle& particle, const engine::ParticleSettings& settings);

    engine::Ref<engine::ParticleSystem> m_particleSystem;
    glm::vec3 m_positionOffset{0};        // a shadow's offset from its particle where the curve is 1
    engine::Curve m_positionOffsetCurve;  // the share of the offset that a shadow has over its particle's life
    glm::vec3 m_rotationOffset{0};        // degrees
    engine::Shared<engine::Material> m_material;

    std::vector<engine::Ref<engine::MeshRenderer>> m_shadows;  // those not needed now are switched off
};

}  // namespace match3
