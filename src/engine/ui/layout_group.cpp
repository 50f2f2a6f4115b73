#include "engine/ui/layout_group.h"

#include "engine/base/numbers.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

const Registered<HorizontalLayout> s_horizontal;
const Registered<VerticalLayout> s_vertical;
const Registered<GridLayout> s_grid;

bool IsLeftOut(const SceneObject& object) {
    const auto elements = object.FindAll<ILayoutElement>();
    return std::any_of(elements.begin(), elements.end(), [](const ILayoutElement* element) { return element->IgnoresLayout(); });
}

}  // namespace

void Padding::Describe(Fields& f) { f("Left", left)("Right", right)("Top", top)("Bottom", bottom); }

void LayoutGroup::Describe(Fields& f) { f("Padding", m_padding)("ChildAlignment", m_childAlignment, FieldStyle::ByName); }

void LayoutGroup::SetPadding(const Padding& padding) {
    m_padding = padding;
    MarkChanged();
}

void LayoutGroup::SetChildAlignment(Alignment alignment) {
    m_childAlignment = alignment;
    MarkChanged();
}

void LayoutGroup::OnLateUpdate() {
    if (!m_arrangedFor.empty() && m_arrangedFor == Circumstances()) return;
    RebuildLayout(LayoutRootOf(Object()));
    m_arrangedFor = Circumstances();
}

List<SceneObject*> LayoutGroup::ArrangedChildren() const {
    List<SceneObject*> children;
    for (SceneObject* child : Object().Children()) {
        if (child->IsActive() && child->HasRect() && !IsLeftOut(*child)) children.push_back(child);
    }
    return children;
}

std::vector<LayoutGroup::Circumstance> LayoutGroup::Circumstances() const {
    const glm::vec2 size = Object().LocalRect().Size();
    std::vector<Circumstance> all{{&Object(), {.preferred = size.x}, {.preferred = size.y}}};
    for (const SceneObject* child : ArrangedChildren()) {
        all.push_back({child, ChildWish(*child, Axis::Horizontal), ChildWish(*child, Axis::Vertical)});
    }
    return all;
}

void LineLayout::Describe(Fields& f) {
    LayoutGroup::Describe(f);
    f("Spacing", m_spacing)("ControlsWidth", m_controlsWidth)("ControlsHeight", m_controlsHeight);
    f("ExpandsWidth", m_expandsWidth)("ExpandsHeight", m_expandsHeight);
}

void LineLayout::SetSpacing(float spacing) {
    m_spacing = spacing;
    MarkChanged();
}

void LineLayout::SetControlsSize(Axis axis, bool controls) {
    (axis == Axis::Horizontal ? m_controlsWidth : m_controlsHeight) = controls;
    MarkChanged();
}

void LineLayout::SetExpandsChildren(Axis axis, bool expands) {
    (axis == Axis::Horizontal ? m_expandsWidth : m_expandsHeight) = expands;
    MarkChanged();
}

LayoutWish LineLayout::ChildWish(const SceneObject& child, Axis axis) const {
    LayoutWish wish;
    if (ControlsSize(axis)) {
        wish = WishOf(child, axis);
    } else {
        const float size = SizeOf(child, axis);
        wish = {size, size, 0};
    }
    if (ExpandsChildren(axis)) wish.flexible = std::max(wish.flexible, 1.f);
    return wish;
}

LayoutWish LineLayout::Wish(Axis axis) const {
    LayoutWish total{0, 0, 0};
    const List<SceneObject*> children = ArrangedChildren();
    for (const SceneObject* child : children) {
        const LayoutWish wish = ChildWish(*child, axis);
        if (axis == m_line) {
            total = {total.min + wish.min, total.preferred + wish.preferred, total.flexible + wish.flexible};
        } else {
            total = {std::max(total.min, wish.min), std::max(total.preferred, wish.preferred), std::max(total.flexible, wish.flexible)};
        }
    }
    float fixed = GetPadding().Along(axis);
    if (axis == m_line && !children.empty()) fixed += m_spacing * static_cast<float>(children.Count() - 1);
    return {total.min + fixed, total.preferred + fixed, total.flexible};
}

void LineLayout::Arrange(Axis axis) { axis == m_line ? ArrangeAlong() : ArrangeAcross(); }

// Between the children's minimum and preferred sizes all give way alike; beyond, the flexible ones share the surplus.
void LineLayout::ArrangeAlong() {
    const LayoutWish total = Wish(m_line);
    const float size = SizeOf(Object(), m_line);
    const float surplus = std::max(0.f, size - total.preferred);
    const float growth = total.flexible > 0 ? surplus / total.flexible : 0;
    const float range = total.preferred - total.min;
    const float share = range > 0 ? glm::clamp((size - total.min) / range, 0.f, 1.f) : 0;

    float position = GetPadding().Before(m_line);
    if (total.flexible <= 0) position += surplus * AlignmentShare(ChildAlignment(), m_line);
    for (SceneObject* child : ArrangedChildren()) {
        const LayoutWish wish = ChildWish(*child, m_line);
        const float room = wish.min + (wish.preferred - wish.min) * share + wish.flexible * growth;
        Place(*child, m_line, position, room);
        position += room + m_spacing;
    }
}

void LineLayout::ArrangeAcross() {
    const Axis axis = m_line == Axis::Horizontal ? Axis::Vertical : Axis::Horizontal;
    const float inner = SizeOf(Object(), axis) - GetPadding().Along(axis);
    for (SceneObject* child : ArrangedChildren()) {
        const LayoutWish wish = ChildWish(*child, axis);
        const float room = std::max(wish.min, wish.flexible > 0 ? inner : std::min(inner, wish.preferred));
        Place(*child, axis, GetPadding().Before(axis) + (inner - room) * AlignmentShare(ChildAlignment(), axis), room);
    }
}

void LineLayout::Place(SceneObject& child, Axis axis, float position, float room) const {
    const float size = ControlsSize(axis) ? room : SizeOf(child, axis);
    PlaceChild(child, axis, position + (room - size) * AlignmentShare(ChildAlignment(), axis), size);
}

void GridLayout::Describe(Fields& f) {
    LayoutGroup::Describe(f);
    f("CellSize", m_cellSize)("Spacing", m_spacing)("StartAxis", m_startAxis, FieldStyle::ByName)("StartsAtBottom", m_startsAtBottom);
    f("Constraint", m_constraint, FieldStyle::ByName)("ConstraintCount", m_constraintCount);
}

void GridLayout::SetCellSize(glm::vec2 size) {
    m_cellSize = size;
    MarkChanged();
}

void GridLayout::SetSpacing(glm::vec2 spacing) {
    m_spacing = spacing;
    MarkChanged();
}

void GridLayout::SetConstraint(GridConstraint constraint, int count) {
    m_constraint = constraint;
    m_constraintCount = count;
    MarkChanged();
}

glm::ivec2 GridLayout::Cells(int count) const {
    const auto needed = [count](int across) { return (count + across - 1) / across; };
    const int fixed = std::max(1, m_constraintCount);
    if (m_constraint == GridConstraint::FixedColumns) return {std::min(fixed, std::max(1, count)), needed(fixed)};
    if (m_constraint == GridConstraint::FixedRows) return {needed(fixed), std::min(fixed, std::max(1, count))};

    const auto fitting = [&](Axis axis) {
        const int i = Index(axis);
        const float step = m_cellSize[i] + m_spacing[i];
        // A thousandth is added, so that rounding never leaves out a cell that fits exactly.
        const float room = SizeOf(Object(), axis) - GetPadding().Along(axis) + m_spacing[i] + 0.001f;
        return std::clamp(step > 0 ? ToInt(room / step) : count, 1, std::max(1, count));
    };
    if (m_startAxis == Axis::Horizontal) return {fitting(Axis::Horizontal), needed(fitting(Axis::Horizontal))};
    return {needed(fitting(Axis::Vertical)), fitting(Axis::Vertical)};
}

float GridLayout::SpaceOf(int cells, Axis axis) const {
    const int i = Index(axis);
    return static_cast<float>(cells) * (m_cellSize[i] + m_spacing[i]) - (cells > 0 ? m_spacing[i] : 0);
}

LayoutWish GridLayout::Wish(Axis axis) const {
    const int count = ArrangedChildren().Count();
    int least = Cells(count)[Index(axis)];
    int preferred = least;
    if (axis == Axis::Horizontal && m_constraint == GridConstraint::Flexible) {
        least = 1;
        preferred = ToInt(std::ceil(std::sqrt(static_cast<float>(count))));
    }
    const float padding = GetPadding().Along(axis);
    return {padding + SpaceOf(least, axis), padding + SpaceOf(preferred, axis), -1};
}

void GridLayout::Arrange(Axis axis) {
    const List<SceneObject*> children = ArrangedChildren();
    const glm::ivec2 cells = Cells(children.Count());
    const int i = Index(axis);
    const float surplus = SizeOf(Object(), axis) - GetPadding().Along(axis) - SpaceOf(cells[i], axis);
    const float start = GetPadding().Before(axis) + surplus * AlignmentShare(ChildAlignment(), axis);
    // Along the start axis a cell's index within its line counts, across it the index of the line.
    const int perLine = cells[Index(m_startAxis)];
    for (int k = 0; k < children.Count(); ++k) {
        int cell = axis == m_startAxis ? k % perLine : k / perLine;
        if (axis == Axis::Vertical && m_startsAtBottom) cell = cells.y - 1 - cell;
        PlaceChild(*children[static_cast<std::size_t>(k)], axis, start + static_cast<float>(cell) * (m_cellSize[i] + m_spacing[i]),
                   m_cellSize[i]);
    }
}

}  // namespace engine
