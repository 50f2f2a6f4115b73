#pragma once

#include <deque>
#include <vector>

#include "game/tutorial/highlighting/finder/object_position_provider.h"

namespace tutorial {

// A run of one column that is all dark or all clear, and its neighbours.
struct LinkedRect {
    engine::Rect Rect;
    bool Mask = false;
    glm::vec2 CornerSize{0};
    const LinkedRect *NRect = nullptr, *SRect = nullptr;    // the runs above and below this one in its column
    const LinkedRect *NWRect = nullptr, *SWRect = nullptr;  // the runs to the left that hold this one's upper and lower edge
    const LinkedRect *NERect = nullptr, *SERect = nullptr;

    // A run's corner is rounded where both neighbours are of the other kind, dark or clear.
    bool ShowNWCorner() const { return Differs(NRect) && Differs(NWRect); }
    bool ShowNECorner() const { return Differs(NRect) && Differs(NERect); }
    bool ShowSWCorner() const { return Differs(SRect) && Differs(SWRect); }
    bool ShowSECorner() const { return Differs(SRect) && Differs(SERect); }

private:
    bool Differs(const LinkedRect* other) const { return other && other->Mask != Mask; }
};

// The runs stay in their places when more are added.
using LinkedRects = std::deque<LinkedRect>;

// Cuts overlapping rectangles into pieces that don't overlap: into columns at every edge, and each column into runs.
class RectangleSubdivider {
public:
    explicit RectangleSubdivider(glm::vec2 screenSize) : m_screenSize(screenSize) {}

    // Each rectangle paints over the earlier ones.
    void AddRectangle(const RectDefinition& rectangle);
    // Appends the runs, from left to right and from the bottom up.
    void PopulateRectList(LinkedRects& list) const;
    LinkedRects CreateRectList() const;

private:
    // A stretch between two cuts: it reaches from its position to that of the next one.
    struct VerticalSubdivision {
        float position = 0;
        glm::vec2 cornerSize{0};
        bool masked = false;
    };
    struct HorizontalSubdivision {
        float position = 0;
        std::vector<VerticalSubdivision> verticalSubdivisions;
    };

    const glm::vec2 m_screenSize;
    std::vector<HorizontalSubdivision> m_columns;
};

}  // namespace tutorial
