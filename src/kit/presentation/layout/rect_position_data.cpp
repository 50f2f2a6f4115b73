/*
 * Overlays the numbers that are set on a widget's present placement, or blends two such overlays.
 * The blend applies both to the widget in turn and reads back the results, so it relies on the
 * plain Apply for the meaning of each part.
 */
#include "kit/presentation/layout/rect_position_data.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"

namespace presentation {

void OptionalVector2::Describe(engine::Fields& f) { f("X", x)("Y", y); }

void RectPositionData::Describe(engine::Fields& f) {
    f("MinAnchor", minAnchor)("MaxAnchor", maxAnchor)("AnchoredPosition", anchoredPosition);
    f("AnchorOffsetMin", anchorOffsetMin)("AnchorOffsetMax", anchorOffsetMax)("SizeDelta", sizeDelta);
}

void RectPositionData::Apply(engine::SceneObject& widget) const {
    engine::RectPlacement placement = widget.Placement();
    // Anchors come first because the offsets below are measured from them.
    placement.anchorMin = minAnchor.ApplyTo(placement.anchorMin);
    placement.anchorMax = maxAnchor.ApplyTo(placement.anchorMax);
    placement.anchoredPosition = anchoredPosition.ApplyTo(placement.anchoredPosition);
    // Offsets and anchored position describe the same rectangle, so an offset set here overrides
    // the position from above. Each corner is set while the other is read back and kept.
    placement.SetOffsets(anchorOffsetMin.ApplyTo(placement.OffsetMin()), placement.OffsetMax());
    placement.SetOffsets(placement.OffsetMin(), anchorOffsetMax.ApplyTo(placement.OffsetMax()));
    // Comes last, so a size set here wins over the one that the offsets gave.
    placement.sizeDelta = sizeDelta.ApplyTo(placement.sizeDelta);
    widget.SetPlacement(placement);
}

void RectPositionData::Apply(const RectPositionData& from, const RectPositionData& to, engine::SceneObject& widget, float progress) {
    from.Apply(widget);
    const engine::RectPlacement start = widget.Placement();
    // Applied on top of the first, so a number that only the first sets stays at its value
    // throughout.
    to.Apply(widget);
    engine::RectPlacement placement = widget.Placement();
    using Rect = engine::RectPlacement;
    for (const auto part : {&Rect::anchorMin, &Rect::anchorMax, &Rect::anchoredPosition, &Rect::sizeDelta}) {
        // A width of 100 in the first and 200 in the second gives 125 at a progress of 0.25. The
        // progress is not clamped.
        placement.*part = glm::mix(start.*part, placement.*part, progress);
    }
    widget.SetPlacement(placement);
}

}  // namespace presentation
