#pragma once

#include "engine/base/listeners.h"
#include "engine/ui/selectable.h"

namespace engine {

enum class SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A value between two ends, set by dragging a handle. Without a handle and not interactable it is a progress bar.
class Slider : public Selectable, public IDragHandler {
public:
    float Value() const { return m_value; }
    void SetValue(float value);
    // Sets the value without telling the listeners.
    void SetValueSilently(float value);
    Listeners<float>& Changed() { return m_changed; }

    float Lowest() const { return m_lowest; }
    float Highest() const { return m_highest; }
    // Sets the two ends, and brings the value between them.
    void SetRange(float lowest, float highest);
    // The value as a share of the way: 0 at the lowest end, 1 at the highest.
    float NormalisedValue() const;
    void SetNormalisedValue(float share);

    // The object that grows with the value, and the one that the player drags.
    void SetFill(SceneObject* fill);
    void SetHandle(SceneObject* handle);
    // The share of its way that the handle covers, for a scroll bar; 0 where the handle has a size of its own.
    void SetHandleLength(float share);

    void Describe(Fields& f) override;

    void OnPointerDown(const PointerEvent& event) override;
    bool TakesDrag(glm::vec2 direction) const override;
    void OnDrag(const PointerEvent& event) override;

protected:
    void OnEnabled() override;
    void OnFieldsAnimated() override;

private:
    bool IsVertical() const { return m_direction >= SliderDirection::BottomToTop; }
    bool IsReversed() const { return m_direction == SliderDirection::RightToLeft || m_direction == SliderDirection::TopToBottom; }
    float Fitting(float value) const;
    void FollowPointer(const PointerEvent& event);
    void ShowValue();

    float m_value = 0;
    float m_lowest = 0;
    float m_highest = 1;
    bool m_isWhole = false;
    SliderDirection m_direction = SliderDirection::LeftToRight;
    Ref<SceneObject> m_fill;    // grows within its parent with the value, or shows a share of its filled image
    Ref<SceneObject> m_handle;  // moves within its parent
    float m_handleLength = 0;
    Listeners<float> m_changed;
};

}  // namespace engine
