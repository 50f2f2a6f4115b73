#pragma once

#include "engine/scene/component.h"
#include "engine/ui/layout.h"

namespace engine {

// Overrules what an object wishes of the layout above it.
class LayoutElement : public Component, public ILayoutElement {
public:
    const LayoutWish& Width() const { return m_width; }
    const LayoutWish& Height() const { return m_height; }
    void SetWidth(const LayoutWish& wish) { m_width = wish; }
    void SetHeight(const LayoutWish& wish) { m_height = wish; }

    LayoutWish Wish(Axis axis) const override { return axis == Axis::Horizontal ? m_width : m_height; }
    int LayoutPriority() const override { return 1; }
    bool IgnoresLayout() const override { return m_ignoresLayout; }

    void Describe(Fields& f) override;

private:
    LayoutWish m_width;
    LayoutWish m_height;
    bool m_ignoresLayout = false;
};

enum class FitMode { Unconstrained, MinSize, PreferredSize };

// Gives its object the size that its content wishes.
class ContentSizeFitter : public Component, public ILayoutController, public ILateUpdated {
public:
    FitMode Horizontal() const { return m_horizontal; }
    FitMode Vertical() const { return m_vertical; }
    void SetFit(FitMode horizontal, FitMode vertical);

    void Arrange(Axis axis) override;
    bool ArrangesItself() const override { return true; }

    int OrderNumber() const override { return 10000; }
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    float FittingSize(Axis axis) const;

    FitMode m_horizontal = FitMode::Unconstrained;
    FitMode m_vertical = FitMode::Unconstrained;
};

enum class AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };

// Keeps its object's width and height in a fixed ratio.
class AspectRatioFitter : public Component, public ILayoutController, public ILateUpdated {
public:
    AspectMode Mode() const { return m_mode; }
    void SetMode(AspectMode mode) { m_mode = mode; }
    // The width divided by the height.
    float Ratio() const { return m_ratio; }
    void SetRatio(float ratio) { m_ratio = ratio; }

    void Arrange(Axis axis) override;
    bool ArrangesItself() const override { return true; }

    int OrderNumber() const override { return 10000; }
    void OnLateUpdate() override;
    void Describe(Fields& f) override;

private:
    AspectMode m_mode = AspectMode::None;
    float m_ratio = 1;
};

}  // namespace engine
