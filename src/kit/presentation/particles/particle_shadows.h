#pragma once

#include <cstdint>

namespace engine {
class MeshRenderer;
class SceneObject;
struct ParticleTextureSheet;
}  // namespace engine

namespace presentation {

// Makes what fake shadows of particles consist of.
class ParticleShadowCreator {
public:
    // Makes a square, one unit wide, at the parent's place.
    static engine::MeshRenderer& CreateShadowQuad(engine::SceneObject& parent);
};

class ParticleUtils {
public:
    // The picture of the sheet with which a particle of this seed starts, counted from the upper left.
    static int GetStartFrameIndex(std::uint32_t randomSeed, const engine::ParticleTextureSheet& sheet);
};

}  // namespace presentation
