/*
 * Turns a number of cells into shares of the widget and writes them into the children's anchors,
 * so no size in pixels is needed. The grid and the line each work out a cell and the step from one
 * cell to the next, which Gap widens, and then hand the corners to Place. The row sets its
 * alignment from a flag just before it runs the shared line code, while the column uses the
 * alignment from its fields.
 */
#include "kit/presentation/layout/anchored_layouts.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/scene/transform_utils.h"

namespace presentation {

namespace {

const engine::Registered<GridAnchoredLayoutMono> s_grid;
const engine::Registered<HorizontalAnchoredLayoutMono> s_horizontalAnchoredLayout;
const engine::Registered<VerticalAnchoredLayoutMono> s_verticalAnchoredLayout;

}  // namespace

float AnchoredLayoutMono::Gap(float cell, int count, float stepMultiplier) {
    // A single cell has no neighbour, and the division below would be by zero.
    if (count < 2) return 0;
    const auto cells = static_cast<float>(count);
    // Four cells of 0.25 with a multiplier of 1.3 get gaps of 0.25 * 4 * 0.3 / 3 = 0.1, so they
    // span 1 + 3 * 0.1 = 1.3.
    return cell * cells * (stepMultiplier - 1) / (cells - 1);
}

void AnchoredLayoutMono::Place(engine::SceneObject& child, glm::vec2 minimum, glm::vec2 maximum) {
    engine::RectPlacement placement = child.Placement();
    placement.anchorMin = minimum;
    placement.anchorMax = maximum;
    // With both at zero the anchors alone decide the child's rectangle; an old offset or size
    // would shift or stretch it.
    placement.anchoredPosition = placement.sizeDelta = glm::vec2(0);
    child.SetPlacement(placement);
}

void GridAnchoredLayoutMono::Describe(engine::Fields& f) {
    f("Alignment", m_alignment)("NumberOfCellsHoriz", m_numberOfCellsHoriz)("NumberOfCellsVert", m_numberOfCellsVert);
    f("XStepMultiplier", m_xStepMultiplier)("YStepMultiplier", m_yStepMultiplier);
}

void GridAnchoredLayoutMono::ForceUpdate() {
    // A count of zero is taken as one, since the counts are divisors below.
    const int columns = std::max(static_cast<int>(m_numberOfCellsHoriz), 1);
    const int rows = std::max(static_cast<int>(m_numberOfCellsVert), 1);
    // Only the width is divided by the multiplier: 4 columns at 1.25 give cells of 0.2, and their
    // gaps fill the row up to exactly 1.
    const glm::vec2 cell = 1.f / glm::vec2(static_cast<float>(columns) * m_xStepMultiplier, rows);
    const glm::vec2 step = cell + glm::vec2(Gap(cell.x, columns, m_xStepMultiplier), Gap(cell.y, rows, m_yStepMultiplier));

    glm::vec2 start(0, m_alignment == Alignment::TOP ? 1 - cell.y : 0);  // the first cell's lower left corner
    if (m_alignment == Alignment::CENTER) {
        // Rounds up, so that a partly filled last row counts: 7 children in 3 columns make 3 rows.
        const int filledRows = (Object().Children().Count() + columns - 1) / columns;
        const glm::vec2 block = cell + step * glm::vec2(columns - 1, filledRows - 1);
        // Rows run downwards from here: two rows of 0.25 without gaps start at 0.5 and cover 0.25
        // to 0.75.
        start = {0.5f - block.x / 2, 0.5f + block.y / 2 - cell.y};
    }
    const float direction = m_alignment == Alignment::BOTTOM ? 1 : -1;
    int index = 0;
    for (engine::SceneObject* child : ActiveChildren()) {
        const glm::vec2 corner = start + step * glm::vec2(index % columns, direction * static_cast<float>(index / columns));
        Place(*child, corner, corner + cell);
        ++index;
    }
}

void LineAnchoredLayoutMono::Describe(engine::Fields& f) { f("IncludeInactive", m_includeInactive)("StepMultiplier", m_stepMultiplier); }

void LineAnchoredLayoutMono::ForceUpdate() {
    const auto children = m_includeInactive ? Object().Children() : ActiveChildren();
    const int count = m_includeInactive ? children.Count() : foundation::TransformUtils::ChildCountActiveSelves(Object());
    // Without children this is infinite, but then the loop below does not run.
    const float cell = 1 / static_cast<float>(count);
    const float step = cell + Gap(cell, count, m_stepMultiplier);

    float place = 0;
    if (m_alignment == Alignment::TOP) place = 1 - cell;
    // Two children with a multiplier of 1.5 have a cell of 0.5 and a step of 1, so the first
    // starts at -0.25 and the last ends at 1.25.
    if (m_alignment == Alignment::CENTER) place = 0.5f - (cell + step * static_cast<float>(count - 1)) / 2;
    const int axis = m_axis == engine::Axis::Horizontal ? 0 : 1;
    for (engine::SceneObject* child : children) {
        glm::vec2 minimum = child->Placement().anchorMin;
        glm::vec2 maximum = child->Placement().anchorMax;
        minimum[axis] = place;
        maximum[axis] = place + cell;
        // Across the axis the anchors go back unchanged, but Place clears the child's offset and
        // size there too.
        Place(*child, minimum, maximum);
        place += m_alignment == Alignment::TOP ? -step : step;
    }
}

void HorizontalAnchoredLayoutMono::Describe(engine::Fields& f) {
    f("CenterAlign", m_centerAlign);
    LineAnchoredLayoutMono::Describe(f);
}

void HorizontalAnchoredLayoutMono::ForceUpdate() {
    // Overwritten on each update, so m_centerAlign alone decides the alignment of a row.
    m_alignment = m_centerAlign ? Alignment::CENTER : Alignment::BOTTOM;
    LineAnchoredLayoutMono::ForceUpdate();
}

void VerticalAnchoredLayoutMono::Describe(engine::Fields& f) {
    f("Alignment", m_alignment);
    LineAnchoredLayoutMono::Describe(f);
}

}  // namespace presentation
