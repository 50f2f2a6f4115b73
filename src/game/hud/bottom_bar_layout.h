#pragma once

#include "engine/ui/layout_group.h"

namespace hud {

// A row that sizes its children but doesn't set how high they stand, so that a tab can rise.
class WorldHUDBottomBarLayout : public engine::HorizontalLayout {
public:
    void Arrange(engine::Axis axis) override;
    void Describe(engine::Fields& f) override;

protected:
    engine::LayoutWish ChildWish(const engine::SceneObject& child, engine::Axis axis) const override;

private:
    void ArrangeWidths();
    void ArrangeHeights();
    float ScaleOf(const engine::SceneObject& child, engine::Axis axis) const;

    bool m_childScaleWidth = false;
    bool m_childScaleHeight = false;
    bool m_reverseArrangement = false;
};

}  // namespace hud
