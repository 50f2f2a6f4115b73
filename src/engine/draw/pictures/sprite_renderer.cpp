/*
 * Draws a sprite as a flat shape in its object's space. Draw builds the shape with AddSprite over
 * LocalArea and keeps it from frame to frame. It builds anew when the scale on the screen, the
 * fields or the atlas have changed. WorldBounds carries the same LocalArea into the world.
 */
#include "engine/draw/pictures/sprite_renderer.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_shape.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<SpriteRenderer> s_spriteRenderer;

void SpriteRenderer::SetSprite(std::shared_ptr<Sprite> sprite) {
    if (sprite == m_sprite) return;
    m_sprite = std::move(sprite);
    m_isChanged = true;
}

// A set size of (0, 0) stands for the sprite's own: 200 pixels at 100 per unit give 2 units. If
// just one side is 0, the size is returned as it is, and AddSprite then adds nothing.
glm::vec2 SpriteRenderer::Size() const {
    if (m_size != glm::vec2(0) || !m_sprite) return m_size;
    return m_sprite->Size() / m_sprite->PixelsPerUnit();
}

void SpriteRenderer::SetSize(glm::vec2 size) {
    m_size = size;
    m_isChanged = true;
}

Rect SpriteRenderer::LocalArea() const {
    const glm::vec2 size = Size();
    glm::vec2 pivot = m_sprite ? m_sprite->Pivot() : glm::vec2(0.5f);
    if (m_flipX) pivot.x = 1 - pivot.x;
    if (m_flipY) pivot.y = 1 - pivot.y;
    return {-pivot * size, (1.f - pivot) * size};
}

Bounds SpriteRenderer::WorldBounds() const {
    // All four corners are needed, since a turned object can have its extremes at any of them.
    const Rect area = LocalArea();
    const glm::vec3 first = Object().ToWorld(glm::vec3(area.min, 0));
    Bounds bounds{first, first};
    bounds.Add(Object().ToWorld(glm::vec3(area.max, 0)));
    bounds.Add(Object().ToWorld({area.min.x, area.max.y, 0}));
    bounds.Add(Object().ToWorld({area.max.x, area.min.y, 0}));
    return bounds;
}

void SpriteRenderer::Draw(DrawList& list, const Camera& camera) {
    if (!m_sprite) return;
    const glm::mat4& matrix = Object().WorldMatrix();
    const float pixels = camera.IsOrthographic() ? camera.PixelsPerUnit(glm::vec3(matrix[3])) : 0;
    Atlas& atlas = GetDrawing().GetAtlas();
    // Update comes first so that it runs at each draw; behind the other conditions it could be
    // skipped. The atlas version counts because the vertices hold places on atlas pages.
    if (m_scale.Update(pixels * glm::length(glm::vec3(matrix[0])), pixels) || m_isChanged || m_atlasVersion != atlas.Version()) {
        m_isChanged = false;
        m_atlasVersion = atlas.Version();
        m_shape.Clear();
        AddSprite(m_shape, *m_sprite, LocalArea(), m_isTiled ? ImageLayout::Tiled : ImageLayout::Sliced, 1 / m_sprite->PixelsPerUnit(),
                  m_scale.Value());
        for (Vertex& vertex : m_shape.vertices) vertex.position *= glm::vec3(m_flipX ? -1 : 1, m_flipY ? -1 : 1, 1);
    }
    atlas.Keep(m_shape);
    // The colour goes in here and not into the vertices, so SetColour needs no new shape.
    list.Add(m_shape, matrix, m_colour * MaterialColour(), SharedMaterial() && SharedMaterial()->Blend() == BlendMode::Additive);
}

void SpriteRenderer::WaitOutOfView(const Camera& camera) {
    // In perspective AddSprite asks for this same picture, so it is requested ahead.
    if (m_sprite && !camera.IsOrthographic()) m_sprite->AsAuthored();
}

void SpriteRenderer::Describe(Fields& f) {
    Renderer::Describe(f);
    f("Sprite", m_sprite)("Colour", m_colour)("FlipX", m_flipX)("FlipY", m_flipY)("Size", m_size)("Tiled", m_isTiled);
}

}  // namespace engine
