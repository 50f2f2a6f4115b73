/*
 * Keeps a renderer listed with the engine's Drawing while it is enabled, and manages its material,
 * which is either shared or a copy of its own.
 */
#include "engine/draw/renderer.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/scene/scene_object.h"

namespace engine {

void Renderer::SetSharedMaterial(std::shared_ptr<Material> material) {
    m_material = std::move(material);
    m_ownsMaterial = false;
}

// The first call copies the shared material, or makes a default one; later calls return that copy.
// SetSharedMaterial clears the flag, so the next call copies again and leaves the new asset
// untouched.
Material& Renderer::OwnMaterial() {
    if (!m_ownsMaterial) {
        m_material = m_material ? std::make_shared<Material>(*m_material) : std::make_shared<Material>();
        m_ownsMaterial = true;
    }
    return *m_material;
}

glm::vec3 Renderer::SortingPoint() const { return Object().Position(); }

void Renderer::OnEnabled() { GetDrawing().Add(*this); }
void Renderer::OnDisabled() { GetDrawing().Remove(*this); }

Drawing& Renderer::GetDrawing() const { return GetEngine().GetDrawing(); }

Colour Renderer::MaterialColour() const { return m_material ? m_material->GetColour() : Colour{}; }

void Renderer::Describe(Fields& f) { f("SortingLayer", m_sortingLayer)("SortingOrder", m_sortingOrder)("Material", m_material); }

}  // namespace engine
