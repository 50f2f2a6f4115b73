/*
 * Turns a sprite, or a white quad where there is none, into the shape of an image widget. The
 * setters store a value and call MarkChanged; Build later makes the shape from all the values
 * together. It places the picture by aspect and layout, then cuts what it placed down to the fill
 * amount.
 */
#include "engine/draw/image.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/fill.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_shape.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<Image> s_image;

void Image::SetSprite(std::shared_ptr<Sprite> sprite) {
    if (sprite == m_sprite) return;
    m_sprite = std::move(sprite);
    MarkChanged();
}

void Image::SetLayout(ImageLayout layout) {
    m_layout = layout;
    MarkChanged();
}

void Image::SetAspect(ImageAspect aspect) {
    m_aspect = aspect;
    MarkChanged();
}

void Image::SetFillAmount(float amount) {
    // Clamping comes before the comparison, so 1.5 on a full image counts as 1 and marks nothing
    // as changed.
    amount = std::clamp(amount, 0.f, 1.f);
    if (amount == m_fillAmount) return;
    m_fillAmount = amount;
    MarkChanged();
}

void Image::SetFill(FillMethod fill) {
    m_fill = fill;
    MarkChanged();
}

glm::vec2 Image::PreferredSize() const { return m_sprite ? m_sprite->Size() : glm::vec2(0); }

void Image::Build(Shape& shape, const Rect& rect, float pixelsPerUnit) {
    if (m_fill != FillMethod::None && m_fillAmount <= 0) return;
    Rect area = rect;
    if (!m_sprite) {
        shape.AddQuad(rect, GetDrawing().GetAtlas().White());
    } else if (m_aspect == ImageAspect::Stretch) {
        AddSprite(shape, *m_sprite, rect, m_layout, 1, pixelsPerUnit);
    } else {
        // For a 50 by 50 sprite in a 200 by 100 rectangle the shares are 4 and 2. Fit takes 2 and
        // shows the whole sprite at 100 by 100. Cover takes 4, which makes it 200 by 200, so only
        // the middle half of its height, 0.25 to 0.75, is seen.
        const glm::vec2 shares = rect.Size() / m_sprite->Size();
        const bool isCovering = m_aspect == ImageAspect::Cover;
        const float scale = isCovering ? std::max(shares.x, shares.y) : std::min(shares.x, shares.y);
        const glm::vec2 half = m_sprite->Size() * scale * 0.5f;
        const glm::vec2 seen = glm::min(half, rect.Size() * 0.5f);
        area = {rect.Centre() - seen, rect.Centre() + seen};
        shape.AddQuad(area, m_sprite->At(scale * pixelsPerUnit), {0.5f - seen / half * 0.5f, 0.5f + seen / half * 0.5f});
    }
    // The area is cut, not the rectangle, so with Fit the share counts over the picture without
    // the empty margins.
    if (m_fill != FillMethod::None && m_fillAmount < 1) CutToFill(shape, area, m_fill, m_fillAmount);
}

void Image::Describe(Fields& f) {
    Graphic::Describe(f);
    f("Sprite", m_sprite)("Layout", m_layout, FieldStyle::ByName)("Aspect", m_aspect, FieldStyle::ByName)(
        "Fill", m_fill, FieldStyle::ByName)("FillAmount", m_fillAmount);
}

}  // namespace engine
