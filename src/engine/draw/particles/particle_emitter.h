#pragma once

#include <glm/vec3.hpp>

#include "engine/draw/particles/particle_settings.h"

namespace engine {

class Random;

// Where and in which direction a particle starts, as the emitter sees it.
struct ParticleStart {
    glm::vec3 position{0};
    glm::vec3 direction{0, 0, 1};
};

// Where the next particle starts. `cycle` is the share of the emission cycle that has passed, `share` the particle's place among those of
// its burst.
ParticleStart StartParticle(const ParticleShape& shape, Random& random, float cycle, float share);

}  // namespace engine
