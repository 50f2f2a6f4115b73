#include "engine/draw/particles/ui_particle.h"

#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<UIParticle> s_uiParticle;

List<ParticleSystem*> UIParticle::Systems() const { return Object().FindAllInChildren<ParticleSystem>(); }

void UIParticle::Play() {
    for (ParticleSystem* system : Systems()) system->Play(false);
}

void UIParticle::Stop() {
    for (ParticleSystem* system : Systems()) system->Stop(false);
}

bool UIParticle::IsAlive() const {
    const List<ParticleSystem*> systems = Systems();
    return std::any_of(systems.begin(), systems.end(), [](const ParticleSystem* system) { return system->IsAlive(false); });
}

void UIParticle::Draw(DrawList& list, float alpha, float pixelsPerUnit, float) {
    if (alpha <= 0) return;
    // The length on the screen of the unit in which effects are made.
    const float worldUnit = glm::length(glm::vec3(Object().WorldMatrix()[0]));
    const ParticleView view{.eye = Object().Position() - Object().Forward() * 1000.f,
                            .rotation = Object().Rotation(),
                            .height = 1e6f,
                            .pixelsPerUnit = pixelsPerUnit / worldUnit};
    for (ParticleSystem* system : Systems()) {
        if (system->IsActiveAndEnabled()) system->Draw(list, view);
    }
}

}  // namespace engine
