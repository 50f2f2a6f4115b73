/*
 * Stops a particle system, with those below it if asked, then gives all particles still in them
 * the same remaining lifetime.
 */
#include "kit/foundation/scene/particle_system_utils.h"

#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"

namespace foundation {

void ParticleSystemUtils::Stop(engine::ParticleSystem& system, bool withChildren, float remainingLife, engine::ParticleStop stop) {
    system.Stop(withChildren, stop);
    engine::List<engine::ParticleSystem*> systems{&system};
    // This list replaces the first one and holds the object's own system too.
    if (withChildren) systems = system.Object().FindAllInChildren<engine::ParticleSystem>();
    for (engine::ParticleSystem* each : systems) {
        for (engine::Particle& particle : each->Particles()) particle.remainingLifetime = remainingLife;
    }
}

}  // namespace foundation
