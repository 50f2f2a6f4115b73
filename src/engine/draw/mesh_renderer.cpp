/*
 * Draws a mesh by moving its corners into the world and lighting them on the processor, then
 * writing them to the draw list. Draw leaves the finished corners in m_drawn and their atlas page
 * in m_page. DrawEdges builds its seams from these two, so it has to come after Draw in the same
 * frame, with the same mesh. The renderer's own colour and picture go before those of the
 * material.
 */
#include "engine/draw/mesh_renderer.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/atlas.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/material.h"
#include "engine/draw/mesh.h"
#include "engine/draw/sprite.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<MeshRenderer> s_meshRenderer;

Bounds MeshRenderer::WorldBounds() const { return (m_mesh ? m_mesh->GetBounds() : Bounds()).Moved(Object().WorldMatrix()); }

bool MeshRenderer::IsSolid() const {
    const Material* material = SharedMaterial().get();
    // A blend mode other than Alpha settles the matter: Opaque is solid, Additive and CutOut are
    // not. With Alpha, or without a material, it takes a full alpha and no picture, since a
    // picture may have clear parts.
    if (material && material->Blend() != BlendMode::Alpha) return material->Blend() == BlendMode::Opaque;
    const bool hasPicture = m_picture || (material && material->Picture());
    return !hasPicture && (m_colour ? m_colour->a : MaterialColour().a) >= 1;
}

void MeshRenderer::Draw(DrawList& list, const Camera& camera) {
    if (!m_mesh) return;
    const Mesh& mesh = *m_mesh;
    const Material* material = SharedMaterial().get();
    const Sprite* sprite = m_picture ? m_picture.get() : material ? material->Picture().get() : nullptr;
    const glm::mat4& matrix = Object().WorldMatrix();
    Atlas& atlas = GetDrawing().GetAtlas();

    AtlasPicture picture = atlas.White();
    if (sprite) {
        const float pixels = camera.PixelsPerUnit(glm::vec3(matrix[3]));
        const glm::vec3 size = mesh.GetBounds().Size();
        // World units for each unit of the sprite, by the longest sides of both. A mesh 2 long
        // with a sprite 100 long gives 0.02; at 50 pixels per unit the sprite is then drawn at
        // scale 1.
        const float width = std::max({size.x, size.y, size.z}) / std::max(sprite->Size().x, sprite->Size().y);
        // The first value includes the object's scale, read from the length of its x axis; the
        // second leaves it out.
        m_scale.Update(pixels * glm::length(glm::vec3(matrix[0])) * width, pixels * width);
        picture = sprite->At(m_scale.Value());
    }
    const auto inAtlas = [&](glm::vec2 uv) {
        // An area of 0.5, 0.5, 0.5, 0 takes the corner 1, 1 to 1, 0.5 of the picture, before At
        // finds that place on the atlas page.
        return picture.At(uv * glm::vec2(m_pictureArea) + glm::vec2(m_pictureArea.z, m_pictureArea.w));
    };

    const Colour base = m_colour ? *m_colour : MaterialColour();
    const bool isLit = !mesh.normals.empty() && (!material || material->IsLit());
    const bool isAdditive = material && material->Blend() == BlendMode::Additive;
    const SceneLight& light = GetDrawing().Light();
    const glm::vec3 toLight = -glm::normalize(light.direction);
    // Normals need the inverse transpose to stay upright on a surface that is stretched unevenly.
    // Stretched to double in x, the normal 1, 1 becomes 0.5, 1, which is still square to the slope
    // 2, -1.
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(matrix)));

    m_drawn.resize(mesh.vertices.size());
    for (std::size_t i = 0; i < mesh.vertices.size(); ++i) {
        Colour colour = mesh.colours.empty() ? base : base * mesh.colours[i];
        if (isLit) {
            // A face turned away from the light gets a share of 0, not a negative one, and keeps
            // the ambient light.
            const float share = std::max(glm::dot(glm::normalize(turn * mesh.normals[i]), toLight), 0.f);
            colour.r *= light.ambient.r + light.colour.r * share;
            colour.g *= light.ambient.g + light.colour.g * share;
            colour.b *= light.ambient.b + light.colour.b * share;
        }
        // The colour is multiplied by its alpha here. With alpha 0 beside it, premultiplied
        // blending adds the colour and dims nothing behind it.
        const Colour multiplied{colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, isAdditive ? 0 : colour.a};
        m_drawn[i] = {glm::vec3(matrix * glm::vec4(mesh.vertices[i], 1)), inAtlas(mesh.uvs.empty() ? glm::vec2(0.5f) : mesh.uvs[i]),
                      PackColour(multiplied)};
    }
    m_page = picture.page;
    const DrawList::Room room = list.Reserve(mesh.vertices.Count(), mesh.triangles.Count(), m_page);
    std::copy(m_drawn.begin(), m_drawn.end(), room.vertices);
    for (std::size_t i = 0; i < mesh.triangles.size(); ++i) {
        // Mesh indices count from 0, those of the list from its own start: with firstVertex 100,
        // corner 3 becomes 103.
        room.indices[i] = room.firstVertex + static_cast<std::uint32_t>(mesh.triangles[i]);
    }
}

// Each edge that is seen gets a seam, a pixel wide, in which the face's colour runs out.
void MeshRenderer::DrawEdges(DrawList& list, const Camera& camera) {
    // Without a matching Draw before it there are no corners to build on.
    if (!m_mesh || m_drawn.size() != m_mesh->vertices.size()) return;
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(Object().WorldMatrix())));
    const glm::vec3 eye = camera.Object().Position(), forward = camera.Object().Forward();
    for (const Mesh::Edge& edge : m_mesh->Edges()) {
        const Vertex& from = m_drawn[static_cast<std::size_t>(edge.from)];
        const Vertex& to = m_drawn[static_cast<std::size_t>(edge.to)];
        // Parallel rays have one direction everywhere; otherwise it runs from the eye to the edge.
        const glm::vec3 view = camera.IsOrthographic() ? forward : from.position - eye;
        const auto isSeen = [&](const glm::vec3& normal) { return glm::dot(turn * normal, view) < 0; };
        if (!isSeen(edge.normal)) continue;
        glm::vec3 outwards = glm::cross(to.position - from.position, view);
        // An edge seen end-on has no sideways direction, and normalizing would divide by zero.
        if (glm::length(outwards) < 1e-9f) continue;
        outwards = glm::normalize(outwards);
        // The cross product may point either way; the face's third corner tells which side is
        // inside.
        if (glm::dot(m_drawn[static_cast<std::size_t>(edge.across)].position - from.position, outwards) > 0) outwards = -outwards;

        // Over another face that is seen, the two run into each other from both sides.
        const std::uint32_t share = edge.other != glm::vec3(0) && isSeen(edge.other) ? 2 : 1;
        // Halves all four bytes at once. The mask removes the bit that each byte passes to the one
        // below: 0xFF804020 becomes 0x7FC02010 and then 0x7F402010.
        const auto thinned = [share](std::uint32_t colour) { return share == 1 ? colour : colour >> 1 & 0x7F7F7F7F; };
        const DrawList::Room room = list.Reserve(4, 6, m_page);
        int corner = 0;
        for (const Vertex* end : {&from, &to}) {
            // Lifts the seam slightly towards the eye, so that it doesn't lie at the same depth as
            // the faces: at a distance of 10 by 0.005.
            const glm::vec3 nearer = end->position - (camera.IsOrthographic() ? forward * 0.002f : (end->position - eye) * 0.0005f);
            // Measured at each end, so the seam stays a pixel wide even where the edge runs into
            // the distance.
            const float width = 1 / camera.PixelsPerUnit(end->position);
            room.vertices[corner++] = {nearer, end->uv, thinned(end->colour)};
            room.vertices[corner++] = {nearer + outwards * width, end->uv, 0};
        }
        std::uint32_t* index = room.indices;
        for (const std::uint32_t number : {0u, 1u, 2u, 2u, 1u, 3u}) *index++ = room.firstVertex + number;
    }
}

void MeshRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("Mesh", m_mesh)("Colour", m_colour)("Picture", m_picture)("PictureArea", m_pictureArea);
}

}  // namespace engine
