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
    placement.anchorMin = minAnchor.ApplyTo(placement.anchorMin);
    placement.anchorMax = maxAnchor.ApplyTo(placement.anchorMax);
    placement.anchoredPosition = anchoredPosition.ApplyTo(placement.anchoredPosition);
    placement.SetOffsets(anchorOffsetMin.ApplyTo(placement.OffsetMin()), placement.OffsetMax());
    placement.SetOffsets(placement.OffsetMin(), anchorOffsetMax.ApplyTo(placement.OffsetMax()));
    placement.sizeDelta = sizeDelta.ApplyTo(placement.sizeDelta);
    widget.SetPlacement(placement);
}

}  // namespace presentation
