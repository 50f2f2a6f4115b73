#pragma once

#include <glm/vec2.hpp>

#include "engine/base/curve.h"
#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "engine/scene/component.h"

namespace engine {
class ScrollView;
}

namespace presentation {

// Scrolls smoothly to one of a scroll view's items. The caller steps the scroll once a frame.
class ScrollViewAnimator : public engine::Component {
public:
    engine::Routine VerticalScrollToTargetIndex(int index);
    engine::Routine HorizontalScrollToTargetIndex(int index);
    void SetVerticalNormalisedPosition(float position);
    // Whether the player may scroll, too.
    void SetUserScrollAbility(bool isAble);
    // The scroll position that brings the item into the middle; the far end for one that isn't there yet.
    glm::vec2 CalculateFocusedScrollPosition(int index) const;

    void Describe(engine::Fields& f) override;

private:
    engine::Routine ScrollToTargetIndex(int index, int axis);

    engine::Ref<engine::ScrollView> m_scrollRect;
    engine::Curve m_scrollCurve = engine::Curve::Linear(0, 0, 1, 1);
    float m_scrollTime = 0.3f;
};

}  // namespace presentation
