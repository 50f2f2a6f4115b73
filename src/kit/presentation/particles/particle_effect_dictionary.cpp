/*
 * Registers an asset type whose only data is a map from names to templates, read from the field
 * "Dictionary".
 */
#include "kit/presentation/particles/particle_effect_dictionary.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"

namespace presentation {

static const engine::Registered<ParticleEffectDictionarySO> s_dictionary;

void ParticleEffectDictionarySO::Describe(engine::Fields& f) { f("Dictionary", m_dictionary); }

}  // namespace presentation
