#include "match3/views/pieces/particles_shadows.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/stage.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/presentation/particles/particle_shadows.h"

namespace match3 {

static const engine::Registered<ParticlesShadowsRenderer> s_shadows;

void ParticlesShadowsRenderer::Describe(engine::Fields& f) {
    f("ParticleSystem", m_particleSystem)("PositionOffset", m_positionOffset)("PositionOffsetCurve", m_positionOffsetCurve);
    f("RotationOffset", m_rotationOffset)("Material", m_material);
}

void ParticlesShadowsRenderer::OnLateUpdate() {
    std::size_t count = 0;
    if (m_particleSystem) {
        for (const engine::Particle& particle : m_particleSystem->Particles()) Place(Shadow(count++), particle);
    }
    for (; count < m_shadows.size() && m_shadows[count] && m_shadows[count]->Object().IsActive(); ++count) {
        m_shadows[count]->Object().SetActive(false);
    }
}

engine::MeshRenderer& ParticlesShadowsRenderer::Shadow(std::size_t index) {
    if (index == m_shadows.size()) {
        engine::MeshRenderer& shadow = presentation::ParticleShadowCreator::CreateShadowQuad(Object());
        const auto& material = m_particleSystem->SharedMaterial();
        if (material) shadow.SetPicture(material->Picture());
        shadow.SetSharedMaterial(m_material);
        shadow.SetSortingLayer(m_particleSystem->SortingLayer());
        shadow.SetSortingOrder(m_particleSystem->SortingOrder() - 1);
        m_shadows.emplace_back(shadow);
    }
    m_shadows[index]->Object().SetActive(true);
    return *m_shadows[index];
}

void ParticlesShadowsRenderer::Place(engine::MeshRenderer& shadow, const engine::Particle& particle) const {
    const engine::SceneObject& system = m_particleSystem->Object();
    const engine::ParticleSettings& settings = m_particleSystem->Settings();
    const bool isLocal = settings.main.simulationSpace == engine::ParticleSpace::Local;
    const glm::vec3 place = isLocal ? system.ToWorld(particle.position) : particle.position;
    const float share = std::clamp(m_positionOffsetCurve.Evaluate(particle.Age()), 0.f, 1.f);
    shadow.Object().SetPosition(place + m_positionOffset * share);
    shadow.Object().SetEuler(glm::degrees(-particle.rotation) + m_rotationOffset);
    foundation::TransformUtils::SetGlobalScale(shadow.Object(), particle.size * system.LocalScale());
    shadow.SetPictureArea(PictureArea(particle, settings));
    shadow.SetColour({1, 1, 1, particle.colour.a});
}

// The frame that the particle started with, mirrored like the particle.
glm::vec4 ParticlesShadowsRenderer::PictureArea(const engine::Particle& particle, const engine::ParticleSettings& settings) {
    const engine::ParticleTextureSheet& sheet = settings.textureSheet;
    glm::ivec2 tiles(1), tile(0);
    if (sheet.enabled) {
        tiles = {std::max(sheet.numTilesX, 1), std::max(sheet.numTilesY, 1)};
        const int frame = presentation::ParticleUtils::GetStartFrameIndex(particle.randomSeed, sheet);
        tile = {frame % tiles.x, tiles.y - 1 - frame / tiles.x};
    }
    const glm::vec2 size = 1.f / glm::vec2(tiles);
    const glm::bvec2 isFlipped = particle.IsFlipped(settings.renderer.flip);
    const glm::vec2 begin = (glm::vec2(tile) + glm::vec2(isFlipped)) * size;
    return {isFlipped.x ? -size.x : size.x, isFlipped.y ? -size.y : size.y, begin.x, begin.y};
}

}  // namespace match3
