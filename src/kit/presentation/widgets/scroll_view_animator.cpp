#include "kit/presentation/widgets/scroll_view_animator.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/scroll_view.h"
#include "kit/presentation/layout/ui_utils.h"

namespace presentation {

static const engine::Registered<ScrollViewAnimator> s_scrollViewAnimator;

void ScrollViewAnimator::Describe(engine::Fields& f) {
    f("ScrollRect", m_scrollRect)("ScrollCurve", m_scrollCurve)("ScrollTime", m_scrollTime);
}

engine::Routine ScrollViewAnimator::VerticalScrollToTargetIndex(int index) { return ScrollToTargetIndex(index, 1); }
engine::Routine ScrollViewAnimator::HorizontalScrollToTargetIndex(int index) { return ScrollToTargetIndex(index, 0); }

engine::Routine ScrollViewAnimator::ScrollToTargetIndex(int index, int axis) {
    constexpr float k_tolerance = 1e-6f;
    const float start = m_scrollRect->NormalisedPosition()[axis];
    const float target = index < 0 ? start : CalculateFocusedScrollPosition(index)[axis];
    if (std::abs(target - start) < k_tolerance) co_return;
    for (float time = 0; time < m_scrollTime;) {
        time += GetEngine().Time().Delta();
        glm::vec2 position = m_scrollRect->NormalisedPosition();
        position[axis] = std::lerp(start, target, std::clamp(m_scrollCurve.Evaluate(time / m_scrollTime), 0.f, 1.f));
        m_scrollRect->SetNormalisedPosition(position);
        co_yield engine::k_nextFrame;
    }
}

void ScrollViewAnimator::SetVerticalNormalisedPosition(float position) { m_scrollRect->SetVerticalPosition(position); }

void ScrollViewAnimator::SetUserScrollAbility(bool isAble) { m_scrollRect->SetEnabled(isAble); }

glm::vec2 ScrollViewAnimator::CalculateFocusedScrollPosition(int index) const {
    const auto& items = m_scrollRect->Content()->Children();
    if (index >= items.Count()) return glm::vec2(1);
    return UIUtils::CalculateFocusedScrollPosition(*m_scrollRect, *items[static_cast<std::size_t>(index)]);
}

}  // namespace presentation
