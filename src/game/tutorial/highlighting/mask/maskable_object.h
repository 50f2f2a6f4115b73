#pragma once

#include <algorithm>

#include "engine/scene/component.h"
#include "engine/scene/rect.h"

namespace tutorial {

// A thing of the world that says itself how large its hole in the darkening is.
class MaskableObject : public engine::Component {
public:
    engine::Rect WorldMaskingRectangle() const;
    float CornerFraction() const { return std::max(m_cornerFraction, 0.f); }
    int SortingOrder() const;

    // Makes the rectangle as large as its sprite or widget; false when it has neither.
    bool TryMatchSize();

    void Describe(engine::Fields& f) override;

private:
    glm::vec2 m_centre{0};
    glm::vec2 m_size{1};
    float m_cornerFraction = 0.02f;
};

}  // namespace tutorial
