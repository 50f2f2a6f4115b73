#include "engine/draw/graphic.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/canvas.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/drawing.h"
#include "engine/draw/meshes/material.h"
#include "engine/draw/pictures/atlas.h"
#include "engine/scene/scene_object.h"

namespace engine {

void Graphic::SetMaterial(std::shared_ptr<Material> material) {
    m_material = std::move(material);
    MarkChanged();
}

Rect Graphic::RaycastRect() const {
    const Rect rect = Object().LocalRect();
    return {rect.min + glm::vec2(m_raycastPadding.x, m_raycastPadding.y), rect.max - glm::vec2(m_raycastPadding.z, m_raycastPadding.w)};
}

bool Graphic::IsHit(glm::vec2 screenPoint) const {
    const auto canvas = GetCanvas();
    return canvas && Contains(canvas->ScreenToWorld(screenPoint));
}

bool Graphic::Contains(const glm::vec3& worldPoint) const { return RaycastRect().Contains(glm::vec2(Object().ToLocal(worldPoint))); }

glm::vec2 Graphic::PreferredSize(float) const { return PreferredSize(); }

Maybe<Canvas> Graphic::GetCanvas() const { return Object().FindInParents<Canvas>(); }

Drawing& Graphic::GetDrawing() const { return GetEngine().GetDrawing(); }

Colour Graphic::ShapeColour() const {
    const Colour colour = m_colour * m_tint;
    return m_material ? colour * m_material->GetColour() : colour;
}

void Graphic::Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit) {
    const Rect rect = Object().LocalRect();
    const std::uint32_t atlasVersion = GetDrawing().GetAtlas().Version();
    const bool isRescaled = m_scale.Update(pixelsPerUnit, usualPixelsPerUnit);
    if (isRescaled || m_isChanged || rect != m_shapeRect || atlasVersion != m_atlasVersion) {
        m_isChanged = false;
        m_shapeRect = rect;
        m_atlasVersion = atlasVersion;
        m_shape.Clear();
        Build(m_shape, rect, m_scale.Value());
    }
    Colour colour = ShapeColour();
    colour.a *= alpha;
    const glm::mat4& matrix = Object().WorldMatrix();
    const bool isAtRest = matrix == m_lastMatrix && matrix[0].y == 0 && matrix[1].x == 0;
    m_lastMatrix = matrix;
    GetDrawing().GetAtlas().Keep(m_shape);
    list.Add(m_shape, matrix, colour, m_material && m_material->Blend() == BlendMode::Additive, isAtRest);
}

void Graphic::Describe(Fields& f) {
    f("Colour", m_colour)("Material", m_material)("Maskable", m_isMaskable)("RaycastTarget", m_isRaycastTarget)("RaycastPadding",
                                                                                                                m_raycastPadding);
}

}  // namespace engine
