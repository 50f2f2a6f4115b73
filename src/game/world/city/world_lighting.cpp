/*
 * Copies a city's ambient colour and intensity from its settings asset into the scene's light,
 * which the service holds by reference and which therefore has to outlive it.
 */
#include "game/world/city/world_lighting.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/meshes/scene_light.h"

namespace world {

static const engine::Registered<WorldLightingSettings> s_worldLightingSettings;

void WorldLightingSettings::Describe(engine::Fields& f) { f("AmbientColor", AmbientColor)("AmbientIntensity", AmbientIntensity); }

void WorldLightingService::Apply(const WorldLightingSettings& settings) {
    m_light.ambient = settings.AmbientColor;
    m_light.ambientIntensity = settings.AmbientIntensity;
}

}  // namespace world
