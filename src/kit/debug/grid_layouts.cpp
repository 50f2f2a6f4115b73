#include "kit/debug/grid_layouts.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace debug {

namespace {

const engine::Registered<AdjustGridLayoutCellSize> s_cellSize;
const engine::Registered<AdvancedGridLayoutGroup> s_advancedGrid;

// The side of a cell when `count` of them, with spacing and padding, are to fill the area along the axis.
float FittingCellSide(const engine::GridLayout& grid, const engine::SceneObject& area, engine::Axis axis, int count) {
    const auto cells = static_cast<float>(std::max(count, 1));
    return (engine::SizeOf(area, axis) - grid.GetPadding().Along(axis) - grid.Spacing()[engine::Index(axis)] * (cells - 1)) / cells;
}

}  // namespace

void AdjustGridLayoutCellSize::Describe(engine::Fields& f) {
    f("UseParentDimensions", m_useParentDimensions)("Expand", m_expand)("RatioMode", m_ratioMode)("CellRatio", m_cellRatio);
}

void AdjustGridLayoutCellSize::UpdateCellSize() {
    engine::GridLayout& grid = *Object().Find<engine::GridLayout>();
    const auto parent = Object().Parent();
    const engine::SceneObject& area = m_useParentDimensions && parent && parent->HasRect() ? *parent : Object();
    const engine::Axis axis = m_expand == Axis::X ? engine::Axis::Horizontal : engine::Axis::Vertical;
    const int fitted = engine::Index(axis);
    glm::vec2 size = grid.CellSize();
    size[fitted] = FittingCellSide(grid, area, axis, grid.ConstraintCount());
    if (m_ratioMode == RatioMode::Fixed) size[1 - fitted] = size[fitted] * m_cellRatio;
    if (size != grid.CellSize()) grid.SetCellSize(size);
}

void AdvancedGridLayoutGroup::Describe(engine::Fields& f) {
    GridLayout::Describe(f);
    f("CellsPerLine", m_cellsPerLine)("AspectRatio", m_aspectRatio);
}

// Widths are arranged first, so the cells have their size when the grid is asked for its height.
void AdvancedGridLayoutGroup::Arrange(engine::Axis axis) {
    const float width = FittingCellSide(*this, Object(), engine::Axis::Horizontal, m_cellsPerLine);
    if (const glm::vec2 size(width, width * m_aspectRatio); size != CellSize()) SetCellSize(size);
    GridLayout::Arrange(axis);
}

}  // namespace debug
