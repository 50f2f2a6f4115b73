/*
 * Keeps a PlacedMesh in step with the mesh, the object's matrix, the light and the shadow
 * settings, and hands it to the draw list. Placed brings it up to date for WorldBounds and Draw,
 * and Draw also gives it the look and the view. DrawEdges and DrawShadow take it as it was last
 * placed, so they draw nothing before that has happened once.
 */
#include "engine/draw/meshes/mesh_renderer.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/meshes/placed_mesh.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<MeshRenderer> s_meshRenderer;

// Both are defined here because the header only declares PlacedMesh, and unique_ptr needs the
// whole type to delete it.
MeshRenderer::MeshRenderer() = default;
MeshRenderer::~MeshRenderer() = default;

void MeshRenderer::SetMesh(std::shared_ptr<Mesh> mesh) { m_mesh = std::move(mesh); }

void MeshRenderer::SetShadow(MeshShadow shadow, float groundHeight) {
    m_shadow = shadow;
    m_groundHeight = groundHeight;
}

const Sprite* MeshRenderer::Picture() const {
    if (m_picture) return m_picture.get();
    return SharedMaterial() ? SharedMaterial()->Picture().get() : nullptr;
}

PlacedMesh& MeshRenderer::Placed() const {
    if (!m_placed || m_placedMesh != m_mesh) {
        m_placed = std::make_unique<PlacedMesh>();
        m_placedMesh = m_mesh;
    }
    // The version is passed along with the pointer, since a mesh changed in place keeps its
    // address. The shadow fades with the body: opacities of 0.5 and 0.5 leave it a strength of
    // 0.25.
    m_placed->Place({.mesh = m_mesh.get(),
                     .meshVersion = m_mesh ? m_mesh->Version() : 0,
                     .matrix = Object().WorldMatrix(),
                     .light = GetDrawing().Light(),
                     .shadow = m_shadow,
                     .groundHeight = m_groundHeight,
                     .shadowStrength = m_colour.a * MaterialColour().a});
    return *m_placed;
}

Bounds MeshRenderer::WorldBounds() const { return Placed().GetBounds(); }

bool MeshRenderer::IsSolid() const {
    const BlendMode blend = SharedMaterial() ? SharedMaterial()->Blend() : BlendMode::Alpha;
    if (blend == BlendMode::Additive || m_colour.a * MaterialColour().a < 1) return false;
    // A blended picture may have holes, so it makes the mesh unsolid even at full opacity. A
    // cut-out one doesn't.
    return blend != BlendMode::Alpha || !Picture();
}

void MeshRenderer::Draw(DrawList& list, const Camera&) {
    const Material* material = SharedMaterial().get();
    const BlendMode blend = material ? material->Blend() : BlendMode::Alpha;
    const Sprite* sprite = Picture();
    const PictureUse use = material && material->Repeats() ? PictureUse::Repeated : PictureUse::InPerspective;
    PlacedMesh& placed = Placed();
    placed.Prepare({.colour = m_colour * MaterialColour(),
                    .isLit = !material || material->IsLit(),
                    .isAdditive = blend == BlendMode::Additive,
                    .gloss = m_gloss,
                    .picture = sprite ? sprite->AsAuthored(use) : Atlas::White(),
                    .pictureArea = m_pictureArea},
                   GetDrawing().View());
    if (!m_mesh || m_colour.a <= 0) return;

    DrawState state = list.State();
    state.cutsOut = blend == BlendMode::CutOut;
    // Sheets are left out, as both of their sides may show, and so are pictures and additive
    // light.
    const bool isFadingBody = !IsSolid() && !sprite && blend != BlendMode::Additive && !m_mesh->normals.empty();
    if (isFadingBody) {  // draws the body's depth first, so that only its nearest faces show through the blending
        // Set before the state is copied, so that both passes test the depth.
        state.testsDepth = true;
        DrawState depthOnly = state;
        depthOnly.writesDepth = true;
        depthOnly.showsColour = false;
        list.SetState(depthOnly);
        placed.DrawFaces(list);
    }
    list.SetState(state);
    placed.DrawFaces(list);
}

void MeshRenderer::WaitOutOfView(const Camera&) {
    // The result is dropped. The call lets the mesh fill its own list of edges, which FindSeams
    // asks for later.
    if (m_mesh) m_mesh->Edges();
}

void MeshRenderer::DrawEdges(DrawList& list, const Camera&) {
    const bool isCutOut = SharedMaterial() && SharedMaterial()->Blend() == BlendMode::CutOut;
    if (m_placed && !isCutOut) m_placed->DrawSeams(list);
}

void MeshRenderer::DrawShadow(DrawList& list) {
    if (m_placed) m_placed->DrawShadows(list, GetDrawing().View());
}

void MeshRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("Mesh", m_mesh)("Colour", m_colour)("Gloss", m_gloss)("Shadow", m_shadow, FieldStyle::ByName)("GroundHeight", m_groundHeight);
    f("Picture", m_picture)("PictureArea", m_pictureArea);
}

}  // namespace engine
