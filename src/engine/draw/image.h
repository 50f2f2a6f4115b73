#pragma once

#include <memory>

#include "engine/draw/graphic.h"

namespace engine {

class Sprite;

// How a sprite fills a rectangle: stretched, with its borders kept, or repeated. Sliced without borders is Simple.
enum class ImageLayout { Sliced, Simple, Tiled };
// What happens when the rectangle has another shape than the sprite: it is stretched, shown whole within it, or covers it
// with its edges cut off.
enum class ImageAspect { Stretch, Fit, Cover };
// The side from which the visible part grows when only a part is shown.
enum class FillMethod { None, Left, Right, Bottom, Top, Clockwise, CounterClockwise };

// A widget that shows a sprite, or a plain colour without one.
class Image : public Graphic {
public:
    const std::shared_ptr<Sprite>& GetSprite() const { return m_sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite);

    ImageLayout Layout() const { return m_layout; }
    void SetLayout(ImageLayout layout);
    void SetAspect(ImageAspect aspect);

    // The visible share of the picture, 0 to 1. Clockwise fills begin at the top.
    float FillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount);
    FillMethod Fill() const { return m_fill; }
    void SetFill(FillMethod fill);

    using Graphic::PreferredSize;
    glm::vec2 PreferredSize() const override;

    void Describe(Fields& f) override;

protected:
    void Build(Shape& shape, const Rect& rect, float pixelsPerUnit) override;

private:
    Shared<Sprite> m_sprite;
    ImageLayout m_layout = ImageLayout::Sliced;
    ImageAspect m_aspect = ImageAspect::Stretch;
    FillMethod m_fill = FillMethod::None;
    float m_fillAmount = 1;
};

}  // namespace engine
