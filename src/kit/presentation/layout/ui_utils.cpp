/*
 * Works out how far a scroll view must be scrolled to centre a point, and decides which graphics
 * need to take touches. ScrollToIndex looks up a child, the item overload turns it into a point in
 * the content, and the point overload turns that into a normalised position for each axis.
 * ShouldHaveRayCastTarget is separate and only reads the widgets around a graphic.
 */
#include "kit/presentation/layout/ui_utils.h"

#include "engine/draw/graphic.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "engine/ui/touch_receiver.h"

namespace presentation {

namespace {

// Callers must pass content larger than the visible part, or the division breaks down. With
// content 1000 and visible 400, a focus of 500 gives (500 - 200) / 600 = 0.5, while a focus of 100
// gives a negative value, clamped to 0.
float FocusedPosition(float focus, float contentSize, float visibleSize) {
    return std::clamp((focus - visibleSize / 2) / (contentSize - visibleSize), 0.f, 1.f);
}

}  // namespace

glm::vec2 UIUtils::CalculateFocusedScrollPosition(const engine::ScrollView& scrollView, glm::vec2 focusPoint) {
    const engine::SceneObject& content = *scrollView.Content();
    // The content's scale brings its size and the focus point into the viewport's units: 500 wide
    // at scale 2 counts as 1000.
    const glm::vec2 scale(content.LocalScale());
    const glm::vec2 size = content.LocalRect().Size() * scale;
    const glm::vec2 visible = scrollView.Viewport().LocalRect().Size();
    glm::vec2 position = scrollView.NormalisedPosition();
    if (scrollView.IsHorizontal() && size.x > visible.x) position.x = FocusedPosition(focusPoint.x * scale.x, size.x, visible.x);
    if (scrollView.IsVertical() && size.y > visible.y) position.y = FocusedPosition(focusPoint.y * scale.y, size.y, visible.y);
    return position;
}

glm::vec2 UIUtils::CalculateFocusedScrollPosition(const engine::ScrollView& scrollView, const engine::SceneObject& item) {
    const engine::SceneObject& content = *scrollView.Content();
    const glm::vec3 centre = content.ToLocal(item.ToWorld(glm::vec3(item.LocalRect().Centre(), 0)));
    // Local coordinates start at the content's origin, the focus point at its lower left corner.
    // With min.x at -300, a centre at -100 becomes 200.
    return CalculateFocusedScrollPosition(scrollView, glm::vec2(centre) - content.LocalRect().min);
}

void UIUtils::ScrollToIndex(engine::ScrollView& scrollView, int index) {
    // The index must be that of an existing child, as nothing here checks it.
    const engine::SceneObject& item = *scrollView.Content()->Children()[static_cast<std::size_t>(index)];
    const glm::vec2 position = CalculateFocusedScrollPosition(scrollView, item);
    if (scrollView.IsHorizontal()) {
        scrollView.SetHorizontalPosition(position.x);
    } else {
        scrollView.SetVerticalPosition(position.y);
    }
}

bool UIValidationTools::ShouldHaveRayCastTarget(const engine::Graphic& graphic) {
    const engine::SceneObject& object = graphic.Object();
    if (!object.FindInParents<engine::TouchReceiver>()) return false;
    if (object.Find<engine::Toggle>() || object.Find<engine::Button>() || object.Find<engine::ScrollView>()) return true;
    // A toggle or button further up counts only if this very graphic is its target, so labels and
    // decorations inside it are refused.
    const auto isTargetOf = [&](engine::Maybe<engine::Selectable> widget) { return widget && widget->TargetGraphic().Get() == &graphic; };
    if (isTargetOf(object.FindInParents<engine::Toggle>()) || isTargetOf(object.FindInParents<engine::Button>())) return true;
    const auto scrollView = object.FindInParents<engine::ScrollView>();
    return scrollView && &scrollView->Viewport() == &object;
}

}  // namespace presentation
