#pragma once

#include "engine/ui/layout_group.h"

namespace debug {

// Sizes the cells of its object's grid so that the grid's fixed count of them fills the width or the height.
class AdjustGridLayoutCellSize : public engine::Component, public engine::ILateUpdated {
public:
    enum class Axis { X, Y };
    enum class RatioMode { Free, Fixed };

    void UpdateCellSize();

    void OnLateUpdate() override { UpdateCellSize(); }
    void Describe(engine::Fields& f) override;

private:
    bool m_useParentDimensions = false;
    Axis m_expand = Axis::X;
    RatioMode m_ratioMode = RatioMode::Free;
    float m_cellRatio = 1;  // of a cell's other side to the fitted one
};

// A grid with a given number of cells in a line, whatever its width.
class AdvancedGridLayoutGroup : public engine::GridLayout {
public:
    void Arrange(engine::Axis axis) override;
    void Describe(engine::Fields& f) override;

private:
    int m_cellsPerLine = 4;
    float m_aspectRatio = 1;  // height to width
};

}  // namespace debug
