#pragma once

#include <glm/vec2.hpp>

namespace engine {

class Fields;

struct Rect {
    glm::vec2 min{0};
    glm::vec2 max{0};

    glm::vec2 Size() const { return max - min; }
    glm::vec2 Centre() const { return (min + max) * 0.5f; }
    bool Contains(glm::vec2 point) const { return point.x >= min.x && point.x < max.x && point.y >= min.y && point.y < max.y; }

    void Describe(Fields& f);
    friend bool operator==(const Rect&, const Rect&) = default;
};

// How a widget lies in its parent's rectangle; y points up. The anchors are shares of the parent; the widget's edges
// keep their distance from them, and its pivot is the object's position.
struct RectPlacement {
    glm::vec2 anchorMin{0.5f};
    glm::vec2 anchorMax{0.5f};
    glm::vec2 pivot{0.5f};
    glm::vec2 anchoredPosition{0};  // where the pivot lies, measured from its anchor point
    glm::vec2 sizeDelta{100};       // the size beyond what the anchors span

    // The placement's corners: the lower left one measured from the lower anchor, the upper right one from the upper anchor.
    glm::vec2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
    glm::vec2 OffsetMax() const { return anchoredPosition + sizeDelta * (glm::vec2(1) - pivot); }
    void SetOffsets(glm::vec2 offsetMin, glm::vec2 offsetMax);

    void Describe(Fields& f);
    friend bool operator==(const RectPlacement&, const RectPlacement&) = default;
};

}  // namespace engine
