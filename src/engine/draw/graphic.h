#pragma once

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "engine/draw/pictures/shape.h"
#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace engine {

class Canvas;
class DrawList;
class Drawing;
class Material;

// Base of the widgets that one sees: it fills its object's rectangle and is drawn by the canvas above it, after its
// parents and its elder siblings.
class Graphic : public Component {
public:
    const Colour& GetColour() const { return m_colour; }
    void SetColour(const Colour& colour) { m_colour = colour; }
    void SetAlpha(float alpha) { m_colour.a = alpha; }
    // A further colour that the graphic's own is multiplied by: how buttons show that they are pressed.
    const Colour& Tint() const { return m_tint; }
    void SetTint(const Colour& tint) { m_tint = tint; }
    // Whether it is drawn without colours: how buttons show that they can't be pressed.
    bool IsGrey() const { return m_isGrey; }
    void SetGrey(bool isGrey) { m_isGrey = isGrey; }

    const std::shared_ptr<Material>& GetMaterial() const { return m_material; }
    void SetMaterial(std::shared_ptr<Material> material);

    // Whether masks above the graphic cut it.
    bool IsMaskable() const { return m_isMaskable; }
    void SetMaskable(bool maskable) { m_isMaskable = maskable; }

    // Whether touches stop here instead of reaching what lies behind.
    bool IsRaycastTarget() const { return m_isRaycastTarget; }
    void SetRaycastTarget(bool target) { m_isRaycastTarget = target; }
    // The rectangle that touches hit, in the space of the object; the padding makes it smaller at the left, bottom,
    // right and top.
    Rect RaycastRect() const;
    void SetRaycastPadding(const glm::vec4& padding) { m_raycastPadding = padding; }
    bool Contains(const glm::vec3& worldPoint) const;
    // Whether a point of the screen, in pixels, hits the graphic.
    bool IsHit(glm::vec2 screenPoint) const;

    // The size at which the graphic looks as drawn; layouts ask for it.
    virtual glm::vec2 PreferredSize() const { return {0, 0}; }
    // The preferred size when the graphic may not be wider than this.
    virtual glm::vec2 PreferredSize(float maxWidth) const;

    // The canvas that draws the graphic: the nearest one above.
    Maybe<Canvas> GetCanvas() const;

    // Draws the graphic, with so much opacity. A unit of its space takes so many pixels on the screen now, and so many while nothing
    // shrinks or enlarges it.
    virtual void Draw(DrawList& list, float alpha, float pixelsPerUnit, float usualPixelsPerUnit);

    void Describe(Fields& f) override;

protected:
    // Makes the shape anew. Called after MarkChanged, when the rectangle has changed, and when the screen needs finer pictures.
    virtual void Build(Shape& shape, const Rect& rect, float pixelsPerUnit) = 0;
    void MarkChanged() { m_isChanged = true; }
    // The colour of the whole shape.
    virtual Colour ShapeColour() const;
    void OnFieldsAnimated() override { MarkChanged(); }
    Drawing& GetDrawing() const;

private:
    Colour m_colour;
    Colour m_tint;
    bool m_isGrey = false;
    Shared<Material> m_material;
    glm::vec4 m_raycastPadding{0};
    bool m_isMaskable = true;
    bool m_isRaycastTarget = true;

    bool m_isChanged = true;
    Shape m_shape;
    Rect m_shapeRect;
    ShapeScale m_scale;
    std::uint32_t m_atlasVersion = 0;
    glm::mat4 m_lastMatrix{0};
};

}  // namespace engine
