#include "kit/presentation/widgets/horizontal_page_scroller.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/presentation/layout/scale_with_children.h"
#include "kit/presentation/layout/ui_utils.h"
#include "kit/presentation/widgets/scroll_view_animator.h"

namespace presentation {

namespace {

const engine::Registered<PageIndicatorPip> s_pageIndicatorPip;
const engine::Registered<HorizontalPageScroller> s_horizontalPageScroller;

}  // namespace

void PageIndicatorPip::Describe(engine::Fields& f) { f("ActiveGO", m_activeGO)("InactiveGO", m_inactiveGO); }

void PageIndicatorPip::SetActive(bool active) {
    m_activeGO->SetActive(active);
    m_inactiveGO->SetActive(!active);
}

void HorizontalPageScroller::Describe(engine::Fields& f) {
    f("ViewportRect", m_viewportRect)("ContentTransform", m_contentTransform)("ScrollView", m_scrollView);
    f("ScrollViewAnimator", m_scrollViewAnimator)("PageIndicatorTemplate", m_pageIndicatorTemplate);
    f("PageIndicatorContainer", m_pageIndicatorContainer)("MinimumVelocityForAutoScroll", m_minimumVelocityForAutoScroll);
    f("MinimumDeltaForAutoScroll", m_minimumDeltaForAutoScroll)("ScaleWithChildren", m_scaleWithChildren);
}

void HorizontalPageScroller::Initialise(int numPages) {
    m_pageIndicators.clear();
    foundation::TransformUtils::DestroyChildren(*m_pageIndicatorContainer);
    m_currentPageIndex = -1;
    m_scrollRoutine = {};
    m_pageIndicatorContainer->SetActive(numPages > 0);
    for (int page = 0; page < numPages && numPages > 1; ++page) {
        auto& pip = m_pageIndicatorContainer->GetStage().Create(*m_pageIndicatorTemplate, &*m_pageIndicatorContainer);
        m_pageIndicators.Add(*pip.Find<PageIndicatorPip>());
    }
    m_scrollView->SetHorizontal(numPages > 1);

    const auto& pages = m_contentTransform->Children();
    for (int page = 0; page < std::min(numPages, pages.Count()); ++page) {
        foundation::TransformUtils::SetWidth(*pages[static_cast<std::size_t>(page)], m_viewportRect->LocalRect().Size().x);
    }
    m_scaleWithChildren->ForceUpdate();
    m_scrollView->SetHorizontalPosition(0);
    UpdatePageIndicators(0);
}

void HorizontalPageScroller::SetPageIndex(int pageIndex) {
    const auto& pages = m_contentTransform->Children();
    if (pageIndex >= pages.Count()) return;
    const engine::SceneObject& page = *pages[static_cast<std::size_t>(pageIndex)];
    m_scrollView->SetHorizontalPosition(UIUtils::CalculateFocusedScrollPosition(*m_scrollView, page).x);
}

int HorizontalPageScroller::GetPageIndex() const {
    const int count = m_contentTransform->Children().Count();
    const float place = m_scrollView->NormalisedPosition().x * static_cast<float>(count);
    return std::min(std::max(static_cast<int>(std::floor(place)), 0), count - 1);
}

void HorizontalPageScroller::UpdatePageIndicators(int currentPageIndex) {
    int page = 0;
    for (const auto& pip : m_pageIndicators) pip->SetActive(page++ == currentPageIndex);
}

float HorizontalPageScroller::DistanceTo(int pageIndex) const {
    const engine::SceneObject& page = *m_contentTransform->Children()[static_cast<std::size_t>(pageIndex)];
    return std::abs(UIUtils::CalculateFocusedScrollPosition(*m_scrollView, page).x - m_scrollView->NormalisedPosition().x);
}

void HorizontalPageScroller::OnUpdate() {
    const int index = GetPageIndex();
    const bool isFree = !m_scrollView->IsDragging() && std::abs(m_scrollView->Velocity().x) < m_minimumVelocityForAutoScroll;
    if (m_currentPageIndex >= 0 && index >= 0 && isFree && m_scrollRoutine.IsFinished() &&
        DistanceTo(m_currentPageIndex) >= m_minimumDeltaForAutoScroll) {
        m_scrollView->StopMovement();
        m_scrollRoutine = m_scrollViewAnimator->HorizontalScrollToTargetIndex(index);
    }
    if (index != m_currentPageIndex) {
        m_currentPageIndex = index;
        UpdatePageIndicators(index);
    }
    if (m_scrollView->IsDragging()) m_scrollRoutine = {};
    m_scrollRoutine.Step();
}

}  // namespace presentation
