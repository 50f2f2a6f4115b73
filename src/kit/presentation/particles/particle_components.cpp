/*
 * Small components that let clips, buttons and scene data steer particle effects. Two act when
 * their method is called, which Describe also exposes by name; the flipper acts in each late
 * update.
 */
#include "kit/presentation/particles/particle_components.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/draw/particles/ui_particle.h"
#include "kit/foundation/scene/particle_system_utils.h"

namespace presentation {

static const engine::Registered<GradualParticleSystemStop> s_gradualStop;
static const engine::Registered<ParticleFlipper> s_flipper;
static const engine::Registered<UIParticleTrigger> s_trigger;

void GradualParticleSystemStop::Describe(engine::Fields& f) {
    f("ParticleSystem", m_particleSystem)("StopDuration", m_stopDuration);
    f("StopGradually", &GradualParticleSystemStop::StopGradually);
}

void GradualParticleSystemStop::StopGradually() {
    // StopEmitting ends only the supply of new particles; m_stopDuration is handed over for the
    // fading of those still there.
    foundation::ParticleSystemUtils::Stop(*m_particleSystem, true, m_stopDuration, engine::ParticleStop::StopEmitting);
}

void ParticleFlipper::Describe(engine::Fields& f) { f("ParticleSystem", m_particleSystem)("Flip", m_flip); }

void ParticleFlipper::OnLateUpdate() {
    if (!m_particleSystem) return;
    // Written anew in each update, so a changed m_flip reaches the system without a further call.
    // The third axis is never mirrored.
    m_particleSystem->Settings().renderer.flip = {m_flip, 0};
}

void UIParticleTrigger::Describe(engine::Fields& f) { f("UIParticles", m_uiParticles)("Trigger", &UIParticleTrigger::Trigger); }

void UIParticleTrigger::Trigger() {
    for (const auto& effect : m_uiParticles) effect->Play();
}

}  // namespace presentation
