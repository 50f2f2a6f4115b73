/*
 * Creates widgets from templates and places or scales them within their parents. The placing
 * helpers differ in what they keep: PlaceAt and SetPivotAndAnchors change a copy of the present
 * placement, whereas Span starts from a new one.
 */
#include "game/tutorial/highlighting/highlighting_ui_utils.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace tutorial {

using engine::SceneObject;

engine::Maybe<SceneObject> HighlightingUIUtils::LoadAndInstantiate(std::string_view path, SceneObject& parent) {
    engine::Stage& stage = parent.GetStage();
    const auto original = stage.GetEngine().GetAssets().Load<engine::Template>(path);
    return original ? &stage.Create(*original, &parent) : nullptr;
}

void HighlightingUIUtils::ScaleUIObjectToMatchAnotherUniform(SceneObject& rect, const SceneObject& other) {
    const glm::vec2 size = rect.LocalRect().Size(), wanted = other.LocalRect().Size();
    // The product is zero as soon as one side is, which also rules out a division by zero below.
    if (size.x * size.y == 0 || wanted.x * wanted.y == 0) throw engine::Error("Neither RectTransforms can have a 0 width or height");
    // Only the width counts: a widget 200 wide, matched to one of 100, gets 0.5 for both x and y.
    // The depth scale stays.
    rect.SetLocalScale({glm::vec2(wanted.x / size.x), rect.LocalScale().z});
}

void HighlightingUIUtils::PlaceAt(SceneObject& rect, glm::vec2 position) {
    engine::RectPlacement placement = rect.Placement();
    // The pivot is kept, so it is the pivot that lands on the position.
    placement.anchorMin = placement.anchorMax = {0, 0};
    placement.anchoredPosition = position;
    rect.SetPlacement(placement);
}

void HighlightingUIUtils::SetPivotAndAnchors(SceneObject& rect, glm::vec2 position) {
    engine::RectPlacement placement = rect.Placement();
    // With equal pivot and anchors, a share of 1 lays the widget's right edge on the parent's,
    // provided the anchored position is zero.
    placement.pivot = placement.anchorMin = placement.anchorMax = position;
    rect.SetPlacement(placement);
}

void HighlightingUIUtils::Span(SceneObject& rect, glm::vec2 min, glm::vec2 max) {
    const engine::RectPlacement placement{.anchorMin = min, .anchorMax = max, .sizeDelta = {0, 0}};
    // An unchanged placement isn't set again, so repeated calls cost little.
    if (rect.Placement() != placement) rect.SetPlacement(placement);
}

}  // namespace tutorial
