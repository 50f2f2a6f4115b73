#pragma once

#include <memory>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "engine/scene/component.h"

namespace engine {
class ScrollView;
class Template;
}  // namespace engine

namespace presentation {
class ScrollViewAnimator;
}

namespace presentation {

class ScaleWithChildren;

// The dot that stands for one page.
class PageIndicatorPip : public engine::Component {
public:
    void SetActive(bool active);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_activeGO;
    engine::Ref<engine::SceneObject> m_inactiveGO;
};

// Pages side by side, as wide as the view. When the player lets go between two, the view slides on or back to one of them; dots
// below tell which page is shown.
class HorizontalPageScroller : public engine::Component, public engine::IUpdated {
public:
    // Shows the first so many children of the content, from the first page on.
    void Initialise(int numPages);
    void SetPageIndex(int pageIndex);
    // The page that is shown; -1 when there are none.
    int GetPageIndex() const;
    void UpdatePageIndicators(int currentPageIndex);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    // How far the view is scrolled away from the page with this index, as a share of the way from the first page to the last one.
    float DistanceTo(int pageIndex) const;

    engine::Ref<engine::SceneObject> m_viewportRect;
    engine::Ref<engine::SceneObject> m_contentTransform;
    engine::Ref<engine::ScrollView> m_scrollView;
    engine::Ref<presentation::ScrollViewAnimator> m_scrollViewAnimator;
    engine::Shared<engine::Template> m_pageIndicatorTemplate;
    engine::Ref<engine::SceneObject> m_pageIndicatorContainer;
    float m_minimumVelocityForAutoScroll = 540;  // faster pages glide on; units a second
    float m_minimumDeltaForAutoScroll = 0.01f;
    engine::Ref<ScaleWithChildren> m_scaleWithChildren;

    engine::Routine m_scrollRoutine;
    int m_currentPageIndex = -1;
    engine::List<engine::Ref<PageIndicatorPip>> m_pageIndicators;
};

}  // namespace presentation
