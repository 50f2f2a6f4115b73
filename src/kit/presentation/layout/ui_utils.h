#pragma once

#include <glm/vec2.hpp>

namespace engine {
class Graphic;
class SceneObject;
class ScrollView;
}  // namespace engine

namespace presentation {

class UIUtils {
public:
    // The normalised scroll position that brings a point into the middle, as far as the content reaches. The point is measured
    // from the content's lower left corner. A direction in which all is visible stays as it is.
    static glm::vec2 CalculateFocusedScrollPosition(const engine::ScrollView& scrollView, glm::vec2 focusPoint);
    // The scroll position that brings the middle of an item of the content into the middle.
    static glm::vec2 CalculateFocusedScrollPosition(const engine::ScrollView& scrollView, const engine::SceneObject& item);
    // Scrolls to the content's child of that index: sideways where the view scrolls sideways, up or down in any other.
    static void ScrollToIndex(engine::ScrollView& scrollView, int index);
};

class UIValidationTools {
public:
    // Whether touches are for this graphic. One that takes them without a need keeps them from what lies behind.
    static bool ShouldHaveRayCastTarget(const engine::Graphic& graphic);
};

}  // namespace presentation
