#pragma once

#include "engine/draw/particles/particle_settings.h"

namespace engine {
class ParticleSystem;
}

namespace presentation {

// A particle effect as data: whichever system it is applied to shows it. In files it has the fields of a particle system.
struct CustomParticleData : engine::ParticleSettings {
    engine::Shared<engine::Material> material;
    int sortingLayer = 0;
    int sortingOrder = 0;

    // Shows the effect on a system, whose old particles are gone. The system belongs to somebody who lends it out, so it never destroys
    // itself: an effect that would do so reports its end instead.
    void Apply(engine::ParticleSystem& target) const;

    void Describe(engine::Fields& f);
};

struct ParticleSystemConversionUtils {
    // Turns an effect that was tried out on a system into data, for authors.
    static void Convert(const engine::ParticleSystem& source, CustomParticleData& target);
};

}  // namespace presentation
