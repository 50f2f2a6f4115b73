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
// wishes or its own size have changed; in between, clips and the game may move them. RebuildLayout does it at once.
class LayoutGroup : public Component, public ILayoutElement, public ILayoutController, public ILateUpdated {
public:
    const Padding& GetPadding() const { return m_padding; }
    void SetPadding(const Padding& padding);
    Alignment ChildAlignment() const { return m_childAlignment; }
    void SetChildAlignment(Alignment alignment);

    void Describe(Fields& f) override;

    // Layout groups are updated after all other components that change widgets in the late phase.
    int OrderNumber() const override { return 10000; }
    void OnLateUpdate() override;

protected:
    void OnEnabled() override { MarkChanged(); }
    void OnStarted() override { OnLateUpdate(); }  // a new scene is drawn before its first frame
    void OnFieldsAnimated() override { MarkChanged(); }
    void MarkChanged() { m_arrangedFor.clear(); }

    // The active children that don't ask to be left out, in their order.
    List<SceneObject*> ArrangedChildren() const;
    // What a child has to say about its size.
    virtual LayoutWish ChildWish(const SceneObject&, Axis) const { return {}; }

private:
    // What the arrangement depends on, besides the group's own fields.
    struct Circumstance {
        const SceneObject* object;
        LayoutWish width, height;

        friend bool operator==(const Circumstance&, const Circumstance&) = default;
    };
    std::vector<Circumstance> Circumstances() const;

    Padding m_padding;
    Alignment m_childAlignment = Alignment::UpperLeft;
    // what the last arrangement was made for; cleared when the group's own fields have changed
    std::vector<Circumstance> m_arrangedFor;
};

// A row or column of children.
class LineLayout : public LayoutGroup {
public:
    float Spacing() const { return m_spacing; }
    void SetSpacing(float spacing);

    // Whether the group gives the children their size; otherwise they keep the one they have.
    bool ControlsSize(Axis axis) const { return axis == Axis::Horizontal ? m_controlsWidth : m_controlsHeight; }
    void SetControlsSize(Axis axis, bool controls);
    // Whether the children share the space that is left over, even those that are not flexible.
    bool ExpandsChildren(Axis axis) const { return axis == Axis::Horizontal ? m_expandsWidth : m_expandsHeight; }
    void SetExpandsChildren(Axis axis, bool expands);

    LayoutWish Wish(Axis axis) const override;
    void Arrange(Axis axis) override;

    void Describe(Fields& f) override;

protected:
    explicit LineLayout(Axis line) : m_line(line) {}
    LayoutWish ChildWish(const SceneObject& child, Axis axis) const override;

private:
    void ArrangeAlong();
    void ArrangeAcross();
    void Place(SceneObject& child, Axis axis, float position, float room) const;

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

// Arranges children in cells of one size, row after row or column after column.
class GridLayout : public LayoutGroup {
public:
    glm::vec2 CellSize() const { return m_cellSize; }
    void SetCellSize(glm::vec2 size);
    glm::vec2 Spacing() const { return m_spacing; }
    void SetSpacing(glm::vec2 spacing);
    // What decides the number of columns. Flexible takes as many as there is room for.
    GridConstraint Constraint() const { return m_constraint; }
    int ConstraintCount() const { return m_constraintCount; }
    void SetConstraint(GridConstraint constraint, int count = 1);

    LayoutWish Wish(Axis axis) const override;
    void Arrange(Axis axis) override;

    void Describe(Fields& f) override;

private:
    // The columns and rows for so many children.
    glm::ivec2 Cells(int count) const;
    float SpaceOf(int cells, Axis axis) const;

    glm::vec2 m_cellSize{100};
    glm::vec2 m_spacing{0};
    Axis m_startAxis = Axis::Horizontal;
    bool m_startsAtBottom = false;
    GridConstraint m_constraint = GridConstraint::Flexible;
    int m_constraintCount = 2;
};

}  // namespace engine
