#pragma once

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "kit/framework/services/service.h"

namespace engine {
struct SceneLight;
}

namespace world {

// The ambient light of a city.
class WorldLightingSettings : public engine::Asset {
public:
    engine::Colour AmbientColor;
    float AmbientIntensity = 1;

    void Describe(engine::Fields& f) override;
};

// Lights the scene as its city asks.
class WorldLightingService : public framework::IService {
public:
    explicit WorldLightingService(engine::SceneLight& light) : m_light(light) {}

    void Apply(const WorldLightingSettings& settings);

private:
    engine::SceneLight& m_light;
};

}  // namespace world
