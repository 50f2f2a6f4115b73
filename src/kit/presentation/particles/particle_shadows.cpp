/*
 * Helps to draw fake shadows for particles: one function makes the quad, the other computes from a
 * particle's seed which picture of a sheet it starts with.
 */
#include "kit/presentation/particles/particle_shadows.h"

#include "engine/base/random.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/mesh_renderer.h"
#include "engine/draw/particles/particle_settings.h"
#include "engine/scene/stage.h"

namespace presentation {

engine::MeshRenderer& ParticleShadowCreator::CreateShadowQuad(engine::SceneObject& parent) {
    // Built on the first call and shared by all shadows, so changing this mesh changes every one
    // of them. It has no normals.
    static const std::shared_ptr<engine::Mesh> s_unlitQuad = [] {
        auto quad = engine::Mesh::Quad();
        quad->normals.clear();
        return quad;
    }();
    auto& shadow = parent.GetStage().Create("Particle Shadow", &parent).Add<engine::MeshRenderer>();
    shadow.SetMesh(s_unlitQuad);
    return shadow;
}

int ParticleUtils::GetStartFrameIndex(std::uint32_t randomSeed, const engine::ParticleTextureSheet& sheet) {
    using Kind = engine::MinMaxCurve::Kind;
    const bool isNumber = sheet.startFrame.mode == Kind::Constant || sheet.startFrame.mode == Kind::TwoConstants;
    // The same seed gives the same share. A start frame given as a curve counts as 0.
    const float share = isNumber ? sheet.startFrame.Evaluate(0, engine::Random(randomSeed).Float()) : 0;
    const bool isRow = sheet.animation == engine::ParticleSheetAnimation::SingleRow;
    const int frames = isRow ? sheet.numTilesX : sheet.numTilesX * sheet.numTilesY;
    // On a sheet of 4 by 4, a share of 0.5 gives picture 8. For a single row with rowIndex 2 it
    // gives 2 + 4 * 2 = 10.
    return static_cast<int>(std::floor(share * static_cast<float>(frames))) + (isRow ? sheet.numTilesX * sheet.rowIndex : 0);
}

}  // namespace presentation
