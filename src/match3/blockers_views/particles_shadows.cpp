/*
 * Gives the particles of a system shadows made of ordinary sprites, which are placed anew in each
 * late update. The n-th particle of a frame takes the n-th sprite of a pool that grows on demand
 * and is never shrunk here. Sprites left over are switched off and wait for a later frame with
 * more particles.
 */
#include "match3/blockers_views/particles_shadows.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/material.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/sprite.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/stage.h"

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
    // Shadows are switched on from the front, so the active ones come first and the loop may stop
    // at the first inactive one. After a drop from five particles to three, it switches off 3 and
    // 4; the next frame stops at 3 at once.
    for (; count < m_shadows.size() && m_shadows[count] && m_shadows[count]->Object().IsActive(); ++count) {
        m_shadows[count]->Object().SetActive(false);
    }
}

engine::SpriteRenderer& ParticlesShadowsRenderer::Shadow(std::size_t index) {
    // Indices arrive counting up from 0, so a missing shadow is the very next one and a single
    // append is enough.
    if (index == m_shadows.size()) {
        auto& shadow = Object().GetStage().Create("Particle Shadow", &Object()).Add<engine::SpriteRenderer>();
        const auto& material = m_particleSystem->SharedMaterial();
        if (material) shadow.SetSprite(material->Picture());
        shadow.SetSharedMaterial(m_material);
        shadow.SetSortingLayer(m_particleSystem->SortingLayer());
        // One below the particles in the same layer, so that the shadow is drawn beneath them.
        shadow.SetSortingOrder(m_particleSystem->SortingOrder() - 1);
        m_shadows.emplace_back(shadow);
    }
    // A reused shadow may have been switched off in a frame with fewer particles.
    m_shadows[index]->Object().SetActive(true);
    return *m_shadows[index];
}

void ParticlesShadowsRenderer::Place(engine::SpriteRenderer& shadow, const engine::Particle& particle) const {
    const engine::SceneObject& system = m_particleSystem->Object();
    const bool isLocal = m_particleSystem->Settings().main.simulationSpace == engine::ParticleSpace::Local;
    // Shadows are placed in world space, so only positions simulated locally need converting.
    const glm::vec3 place = isLocal ? system.ToWorld(particle.position) : particle.position;
    // The curve gives the share of the offset, held between 0 and 1: a value of 0.5 turns an
    // offset of 0.4 into 0.2, and 1.3 counts as 1.
    const float share = std::clamp(m_positionOffsetCurve.Evaluate(particle.Age()), 0.f, 1.f);
    shadow.Object().SetPosition(place + m_positionOffset * share);
    // The particle's rotation is in radians and turns the opposite way: with no offset, half a pi
    // becomes -90 degrees.
    shadow.Object().SetEuler(glm::degrees(-particle.rotation) + m_rotationOffset);
    shadow.SetSize(particle.size * system.LocalScale());
    shadow.SetColour({1, 1, 1, particle.colour.a});
}

}  // namespace match3
