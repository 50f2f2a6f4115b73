#pragma once

#include <glm/vec2.hpp>

#include "engine/ui/layout.h"
#include "kit/presentation/layout/base_layout_mono.h"

namespace presentation {

// Gives each child a share of the widget, so that the children grow and shrink with it.
class AnchoredLayoutMono : public BaseLayoutMono {
public:
    // Where the children lie: from the top down, from the bottom up, or as a block in the middle.
    enum class Alignment { TOP, BOTTOM, CENTER };

protected:
    // The space between cells that lets `count` of them span `stepMultiplier` times their own length.
    static float Gap(float cell, int count, float stepMultiplier);
    // Makes the child fill exactly the part of the widget between these shares of it.
    static void Place(engine::SceneObject& child, glm::vec2 minimum, glm::vec2 maximum);
};

// Places active children row by row in equal cells.
class GridAnchoredLayoutMono : public AnchoredLayoutMono {
public:
    void ForceUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    Alignment m_alignment = Alignment::TOP;
    unsigned m_numberOfCellsHoriz = 1;
    unsigned m_numberOfCellsVert = 1;
    // The length that a row or column of cells spans, as a multiple of the cells' own. Above 1 there are gaps: between columns by
    // smaller cells, between rows beyond the widget's height.
    float m_xStepMultiplier = 1;
    float m_yStepMultiplier = 1;
};

// Places children of equal length along one axis. Across it they keep their anchors.
class LineAnchoredLayoutMono : public AnchoredLayoutMono {
public:
    void ForceUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    LineAnchoredLayoutMono(engine::Axis axis, Alignment alignment) : m_alignment(alignment), m_axis(axis) {}

    Alignment m_alignment;  // in a row, BOTTOM stands for the left end

private:
    engine::Axis m_axis;
    bool m_includeInactive = true;
    float m_stepMultiplier = 1;  // the length of all children together, as a share of the widget's
};

class HorizontalAnchoredLayoutMono : public LineAnchoredLayoutMono {
public:
    HorizontalAnchoredLayoutMono() : LineAnchoredLayoutMono(engine::Axis::Horizontal, Alignment::BOTTOM) {}
    void ForceUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    bool m_centerAlign = false;
};

class VerticalAnchoredLayoutMono : public LineAnchoredLayoutMono {
public:
    VerticalAnchoredLayoutMono() : LineAnchoredLayoutMono(engine::Axis::Vertical, Alignment::TOP) {}
    void Describe(engine::Fields& f) override;
};

}  // namespace presentation
