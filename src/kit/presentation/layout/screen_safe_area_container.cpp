/*
 * Fits panels to the part of the screen that is free of notches and the like, by turning that area
 * into anchor shares. Refresh does the work, from OnUpdate if asked to run each frame, and passes
 * the area on only when it or the screen's size has changed.
 */
#include "kit/presentation/layout/screen_safe_area_container.h"

#include <glm/common.hpp>

#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/scene/transform_utils.h"

namespace presentation {

namespace {

const engine::Registered<ScreenSafeAreaContainer> s_screenSafeArea;

}  // namespace

void ScreenSafeAreaContainer::Describe(engine::Fields& f) {
    f("UpdateEachFrame", m_updateEachFrame)("Panels", m_panels)("SafeAreaType", m_safeAreaType)("AllowanceMargin", m_allowanceMargin);
}

void ScreenSafeAreaContainer::OnUpdate() {
    if (m_updateEachFrame) Refresh();
}

void ScreenSafeAreaContainer::Refresh() {
    const engine::Screen& screen = GetEngine().GetScreen();
    const glm::vec2 size(screen.Size());
    engine::Rect area = screen.SafeArea();
    if (m_safeAreaType == SafeAreaType::HorizontalOnly) {
        // The ignored axis spans the whole screen, and the clamp below keeps it so despite a
        // margin.
        area.min.y = 0;
        area.max.y = size.y;
    } else if (m_safeAreaType == SafeAreaType::VerticalOnly) {
        area.min.x = 0;
        area.max.x = size.x;
    }
    // A screen that loses the strip beside its notch has the same safe area, which now fills it.
    if (area == m_lastSafeArea && size == m_lastScreenSize) return;
    m_lastSafeArea = area;
    m_lastScreenSize = size;
    // On a height of 2000, a safe range of 100 to 1900 with a margin of 40 grows to 60 to 1940,
    // which makes anchors of 0.03 and 0.97.
    ApplySafeArea({glm::max(area.min - m_allowanceMargin, glm::vec2(0)), glm::min(area.max + m_allowanceMargin, size)}, size);
}

void ScreenSafeAreaContainer::ApplySafeArea(const engine::Rect& area, glm::vec2 screenSize) const {
    for (const auto& panel : m_panels) {
        if (panel) foundation::TransformUtils::SetAnchors(*panel, area.min / screenSize, area.max / screenSize);
    }
}

}  // namespace presentation
