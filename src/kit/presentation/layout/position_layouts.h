#pragma once

#include <glm/vec2.hpp>

#include "engine/base/routine.h"
#include "engine/ui/layout.h"
#include "kit/presentation/layout/base_layout_mono.h"

namespace presentation {

// Spreads children over the widget's width; they keep their size and height. Those that are switched off take no place.
class HorizontalPositionLayoutMono : public BaseLayoutMono {
public:
    void ForceUpdate() override;
    // Moves the children from where they are to their places in this many seconds.
    engine::Routine Tick(float duration);
    void SetStepMultiplier(float multiplier) { m_stepMultiplier = multiplier; }
    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::SceneObject*> PlacedChildren() const;
    // Where the middle of the child with this index lies, when `count` children are placed.
    float PlaceOf(int index, int count) const;

    bool m_mirror = true;           // the first child takes the last place
    bool m_includeInactive = true;  // places the children also while the widget itself is hidden
    float m_stepMultiplier = 1;
    engine::Alignment m_alignment = engine::Alignment::UpperLeft;
};

// Spreads active children over the widget's height: from the top down for an upper alignment, else from below upwards.
class VerticalPositionLayoutMono : public BaseLayoutMono {
public:
    void ForceUpdate() override;
    float GetStep(float height, int childCount) const;
    void Describe(engine::Fields& f) override;

private:
    float m_stepMultiplier = 1;
    engine::Alignment m_alignment = engine::Alignment::UpperLeft;
};

}  // namespace presentation
