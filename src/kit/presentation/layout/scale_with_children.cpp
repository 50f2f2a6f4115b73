/*
 * Adds up the children's sizes and writes the sum to the chosen axes of the widget. OnUpdate
 * compares the number of children with the last one seen and resizes only on a difference;
 * ForceUpdate clears that number to get past the check.
 */
#include "kit/presentation/layout/scale_with_children.h"

#include <glm/common.hpp>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout_group.h"

namespace presentation {

static const engine::Registered<ScaleWithChildren> s_scaleWithChildren;

void ScaleWithChildren::Describe(engine::Fields& f) {
    f("IncludeInactive", m_includeInactive)("ScaleHorizontal", m_scaleHorizontal)("ScaleVertical", m_scaleVertical);
    f("ScaleMultiplier", m_scaleMultiplier)("Minimum", m_minimum)("Padding", m_padding);
}

void ScaleWithChildren::ForceUpdate() {
    m_numberChildren = 0;
    OnUpdate();
}

void ScaleWithChildren::OnUpdate() {
    // Inactive children are counted too, so switching a child on or off is not noticed here and
    // needs ForceUpdate.
    if (Object().Children().Count() == m_numberChildren) return;
    m_numberChildren = Object().Children().Count();
    Resize();
}

void ScaleWithChildren::Resize() const {
    glm::vec2 size(0);
    for (const engine::SceneObject* child : Object().Children()) {
        if (m_includeInactive || child->IsActiveInHierarchy()) size += child->Placement().sizeDelta;
    }
    // The factor applies to the children alone: widths of 100 and 50 with factor 2 and padding 10
    // give 310.
    size = size * m_scaleMultiplier + m_padding;
    if (const auto layout = Object().Find<engine::LineLayout>()) {
        size += glm::vec2(layout->GetPadding().Along(engine::Axis::Horizontal), layout->GetPadding().Along(engine::Axis::Vertical));
    }
    // Comes after all padding, so the minimum bounds the final size.
    size = glm::max(size, m_minimum);
    engine::RectPlacement placement = Object().Placement();
    if (m_scaleHorizontal) placement.sizeDelta.x = size.x;
    if (m_scaleVertical) placement.sizeDelta.y = size.y;
    Object().SetPlacement(placement);
}

}  // namespace presentation
