/*
 * Carries a particle effect between a live system and plain data. Convert fills the data from a
 * system, and Apply writes it onto one.
 */
#include "kit/presentation/particles/custom_particle_data.h"

#include "engine/data/fields.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/particles/particle_system.h"

namespace presentation {

void CustomParticleData::Apply(engine::ParticleSystem& target) const {
    target.SetSettings(*this);
    // This must follow SetSettings, which would bring Destroy back. Other stop actions stay as the
    // effect has them.
    engine::ParticleStopAction& atItsEnd = target.Settings().main.stopAction;
    if (atItsEnd == engine::ParticleStopAction::Destroy) atItsEnd = engine::ParticleStopAction::Callback;
    target.SetSharedMaterial(material);
    target.SetSortingLayer(sortingLayer);
    target.SetSortingOrder(sortingOrder);
}

void CustomParticleData::Describe(engine::Fields& f) {
    f("SortingLayer", sortingLayer)("SortingOrder", sortingOrder)("Material", material);
    ParticleSettings::Describe(f);
}

void ParticleSystemConversionUtils::Convert(const engine::ParticleSystem& source, CustomParticleData& target) {
    // Assigns only the base part; the three fields that CustomParticleData adds follow one by one.
    static_cast<engine::ParticleSettings&>(target) = source.Settings();
    target.material = source.SharedMaterial();
    target.sortingLayer = source.SortingLayer();
    target.sortingOrder = source.SortingOrder();
}

}  // namespace presentation
