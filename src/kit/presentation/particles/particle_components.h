#pragma once

#include <glm/vec2.hpp>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class ParticleSystem;
class UIParticle;
}  // namespace engine

namespace presentation {

// Lets an effect fade out: nothing new comes, and all its particles end together.
class GradualParticleSystemStop : public engine::Component {
public:
    void StopGradually();
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ParticleSystem> m_particleSystem;
    float m_stopDuration = 1;  // seconds
};

// Mirrors a part of an effect's particles, each one for all its life.
class ParticleFlipper : public engine::Component, public engine::ILateUpdated {
public:
    // This component is updated before the particles move.
    int OrderNumber() const override { return -10; }

    void OnLateUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ParticleSystem> m_particleSystem;
    glm::vec2 m_flip{0};  // the shares of the particles that are mirrored, by axis
};

// Lets buttons and clips play several effects of the canvas at once.
class UIParticleTrigger : public engine::Component {
public:
    void Trigger();
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<engine::UIParticle>> m_uiParticles;
};

}  // namespace presentation
