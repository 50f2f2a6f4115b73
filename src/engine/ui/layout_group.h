#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/ui/layout.h"

namespace engine {

struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    float Before(Axis axis) const { return axis == Axis::Horizontal ? left : top; }
    float Along(Axis axis) const { return axis == Axis::Horizontal ? left + right : top + bottom; }

    void Describe(Fields& f);
    friend bool operator==(const Padding&, const Padding&) = default;
};

// Arranges the active children of its object. While it is enabled it does so before drawing whenever the children, their
// wishes or its own size have changed; in between, clips and the game may move them.
class LayoutGroup : public Component, public ILayoutElement, public ILayoutController, public ILateUpdated {
public:
    const Padding& GetPadding() const { return m_padding; }
    void SetPadding(const Padding& padding) { m_padding = padding; }
    Alignment ChildAlignment() const { return m_childAlignment; }
    void SetChildAlignment(Alignment alignment) { m_childAlignment = alignment; }

    // At once, with everything below; also when it is disabled.
    void Rebuild();

    void Describe(Fields& f) override;

    // After whatever else changes widgets in the late phase.
    int OrderNumber() const override { return 10000; }
    void OnLateUpdate() override;

protected:
    void OnEnabled() override { m_arrangedFor.clear(); }

    // The active children that don't ask to be left out, in their order.
    List<SceneObject*> ArrangedChildren() const;

private:
    // Everything that decides about the arrangement.
    std::vector<float> Circumstances();

    Padding m_padding;
    Alignment m_childAlignment = Alignment::UpperLeft;
    std::vector<float> m_arrangedFor;
};

// A row or column of children.
class LineLayout : public LayoutGroup {
public:
    float Spacing() const { return m_spacing; }
    void SetSpacing(float spacing) { m_spacing = spacing; }

    // Whether it gives the children their size; otherwise they keep the one they have.
    bool ControlsSize(Axis axis) const { return axis == Axis::Horizontal ? m_controlsWidth : m_controlsHeight; }
    void SetControlsSize(Axis axis, bool controls) { (axis == Axis::Horizontal ? m_controlsWidth : m_controlsHeight) = controls; }
    // Whether the children share the space that is left over, even those that are not flexible.
    bool ExpandsChildren(Axis axis) const { return axis == Axis::Horizontal ? m_expandsWidth : m_expandsHeight; }
    void SetExpandsChildren(Axis axis, bool expands) { (axis == Axis::Horizontal ? m_expandsWidth : m_expandsHeight) = expands; }

    LayoutWish Wish(Axis axis) const override;
    void Arrange(Axis axis) override;

    void Describe(Fields& f) override;

protected:
    explicit LineLayout(Axis line) : m_line(line) {}

private:
    LayoutWish ChildWish(const SceneObject& child, Axis axis) const;
    void ArrangeAlong(Axis axis);
    void ArrangeAcross(Axis axis);

    Axis m_line;
    float m_spacing = 0;
    bool m_controlsWidth = true, m_controlsHeight = true;
    bool m_expandsWidth = true, m_expandsHeight = true;
};

class HorizontalLayout : public LineLayout {
public:
    HorizontalLayout() : LineLayout(Axis::Horizontal) {}
};

class VerticalLayout : public LineLayout {
public:
    VerticalLayout() : LineLayout(Axis::Vertical) {}
};

enum class GridConstraint { Flexible, FixedColumns, FixedRows };

// Children in cells of one size, row after row or column after column.
class GridLayout : public LayoutGroup {
public:
    glm::vec2 CellSize() const { return m_cellSize; }
    void SetCellSize(glm::vec2 size) { m_cellSize = size; }
    glm::vec2 Spacing() const { return m_spacing; }
    void SetSpacing(glm::vec2 spacing) { m_spacing = spacing; }
    // Flexible takes as many columns as there is room for.
    GridConstraint Constraint() const { return m_constraint; }
    int ConstraintCount() const { return m_constraintCount; }
    void SetConstraint(GridConstraint constraint, int count = 1);

    LayoutWish Wish(Axis axis) const override;
    void Arrange(Axis axis) override;

    void Describe(Fields& f) override;

private:
    // Columns and rows for so many children.
    glm::ivec2 Cells(int count) const;

    glm::vec2 m_cellSize{100};
    glm::vec2 m_spacing{0};
    Axis m_startAxis = Axis::Horizontal;
    GridConstraint m_constraint = GridConstraint::Flexible;
    int m_constraintCount = 2;
};

}  // namespace engine
