/*
 * Lists the fields of both types for reading and converts corner offsets into a size and a pivot
 * position.
 */
#include "engine/scene/rect.h"

#include "engine/data/fields.h"

namespace engine {

void Rect::Describe(Fields& f) { f("Min", min)("Max", max); }

void RectPlacement::SetOffsets(glm::vec2 offsetMin, glm::vec2 offsetMax) {
    // Comes first, as the position needs it: offsets -10 and 30 with pivot 0.5 give size 40,
    // position 10.
    sizeDelta = offsetMax - offsetMin;
    anchoredPosition = offsetMin + sizeDelta * pivot;
}

void RectPlacement::Describe(Fields& f) {
    f("AnchorMin", anchorMin)("AnchorMax", anchorMax)("Pivot", pivot)("AnchoredPosition", anchoredPosition)("SizeDelta", sizeDelta);
}

}  // namespace engine
