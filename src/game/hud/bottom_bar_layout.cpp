#include "game/hud/bottom_bar_layout.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"

namespace hud {

using engine::Axis;

static const engine::Registered<WorldHUDBottomBarLayout> s_bottomBarLayout;

void WorldHUDBottomBarLayout::Describe(engine::Fields& f) {
    HorizontalLayout::Describe(f);
    f("ChildScaleWidth", m_childScaleWidth)("ChildScaleHeight", m_childScaleHeight)("ReverseArrangement", m_reverseArrangement);
}

float WorldHUDBottomBarLayout::ScaleOf(const engine::SceneObject& child, Axis axis) const {
    return (axis == Axis::Horizontal ? m_childScaleWidth : m_childScaleHeight) ? child.LocalScale()[engine::Index(axis)] : 1;
}

engine::LayoutWish WorldHUDBottomBarLayout::ChildWish(const engine::SceneObject& child, Axis axis) const {
    const engine::LayoutWish wish = HorizontalLayout::ChildWish(child, axis);
    const float scale = ScaleOf(child, axis);
    return {wish.min * scale, wish.preferred * scale, wish.flexible * scale};
}

void WorldHUDBottomBarLayout::Arrange(Axis axis) { axis == Axis::Horizontal ? ArrangeWidths() : ArrangeHeights(); }

void WorldHUDBottomBarLayout::ArrangeWidths() {
    const engine::LayoutWish total = Wish(Axis::Horizontal);
    const float width = engine::SizeOf(Object(), Axis::Horizontal);
    const float surplus = std::max(0.f, width - total.preferred);
    const float growth = total.flexible > 0 ? surplus / total.flexible : 0;
    const float share = total.preferred > total.min ? std::clamp((width - total.min) / (total.preferred - total.min), 0.f, 1.f) : 0;
    const float alignment = engine::AlignmentShare(ChildAlignment(), Axis::Horizontal);

    auto children = ArrangedChildren();
    if (m_reverseArrangement) std::ranges::reverse(children);
    float position = GetPadding().left + (total.flexible > 0 ? 0 : surplus * alignment);
    for (engine::SceneObject* child : children) {
        const engine::LayoutWish wish = HorizontalLayout::ChildWish(*child, Axis::Horizontal);
        const float cell = wish.min + (wish.preferred - wish.min) * share + wish.flexible * growth;
        const float size = ControlsSize(Axis::Horizontal) ? cell : engine::SizeOf(*child, Axis::Horizontal);
        const float scale = ScaleOf(*child, Axis::Horizontal);

        engine::RectPlacement placement = child->Placement();
        placement.anchorMin = {0, 0};
        placement.anchorMax = {0, 1};
        placement.sizeDelta.x = size;
        placement.anchoredPosition.x = position + (cell - size) * alignment + placement.pivot.x * size * scale;
        child->SetPlacement(placement);
        position += cell * scale + Spacing();
    }
}

void WorldHUDBottomBarLayout::ArrangeHeights() {
    if (!ControlsSize(Axis::Vertical)) return;
    const float height = engine::SizeOf(Object(), Axis::Vertical);
    for (engine::SceneObject* child : ArrangedChildren()) {
        const engine::LayoutWish wish = HorizontalLayout::ChildWish(*child, Axis::Vertical);
        const float most = wish.flexible > 0 ? height : wish.preferred;
        engine::RectPlacement placement = child->Placement();
        placement.sizeDelta.y = std::max(wish.min, std::min(height - GetPadding().Along(Axis::Vertical), most));
        child->SetPlacement(placement);
    }
}

}  // namespace hud
