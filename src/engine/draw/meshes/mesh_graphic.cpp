/*
 * Copies a mesh into the shape of a widget, as one part on a single atlas page. SetMesh stores the
 * pointer and marks the widget as changed, and Build reads the mesh's lists afresh.
 */
#include "engine/draw/meshes/mesh_graphic.h"

#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/meshes/mesh.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/sprite.h"

namespace engine {

static const Registered<MeshGraphic> s_meshGraphic;

void MeshGraphic::SetMesh(std::shared_ptr<Mesh> mesh) {
    m_mesh = std::move(mesh);
    MarkChanged();
}

void MeshGraphic::Build(Shape& shape, const Rect&, float pixelsPerUnit) {
    if (!m_mesh) return;
    const Sprite* sprite = GetMaterial() ? GetMaterial()->Picture().get() : nullptr;
    const AtlasPicture picture = sprite ? sprite->At(pixelsPerUnit) : GetDrawing().GetAtlas().White();
    for (std::size_t i = 0; i < m_mesh->vertices.size(); ++i) {
        // Without uvs each vertex takes the middle of the picture, and without colours it is
        // opaque white. A list that isn't empty is read at each vertex's index.
        const glm::vec2 uv = m_mesh->uvs.empty() ? glm::vec2(0.5f) : m_mesh->uvs[i];
        shape.vertices.push_back(
            {m_mesh->vertices[i], picture.At(uv), m_mesh->colours.empty() ? 0xFFFFFFFF : PackColour(m_mesh->colours[i])});
    }
    shape.indices.assign(m_mesh->triangles.begin(), m_mesh->triangles.end());
    shape.parts = {{picture.page, shape.indices.size()}};
}

}  // namespace engine
