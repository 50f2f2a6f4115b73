#include "engine/ui/slider.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"

namespace engine {

static const Registered<Slider> s_slider;

void Slider::Describe(Fields& f) {
    Selectable::Describe(f);
    f("Value", m_value)("Lowest", m_lowest)("Highest", m_highest)("Whole", m_isWhole);
    f("Direction", m_direction, FieldStyle::ByName)("Fill", m_fill)("Handle", m_handle)("SetValue", &Slider::SetValue);
}

void Slider::SetValue(float value) {
    const float before = m_value;
    SetValueSilently(value);
    if (m_value != before) m_changed.RaiseEach("A slider's listener", m_value);
}

void Slider::SetValueSilently(float value) {
    m_value = Fitting(value);
    ShowValue();
}

void Slider::SetRange(float lowest, float highest) {
    m_lowest = lowest;
    m_highest = highest;
    SetValue(m_value);
    ShowValue();
}

float Slider::Fitting(float value) const {
    if (m_isWhole) value = std::round(value);
    return std::min(std::max(value, std::min(m_lowest, m_highest)), std::max(m_lowest, m_highest));
}

float Slider::NormalisedValue() const { return m_highest == m_lowest ? 0 : (m_value - m_lowest) / (m_highest - m_lowest); }

void Slider::SetNormalisedValue(float share) { SetValue(m_lowest + (m_highest - m_lowest) * share); }

void Slider::SetFill(SceneObject* fill) {
    m_fill = fill;
    ShowValue();
}

void Slider::SetHandle(SceneObject* handle) {
    m_handle = handle;
    ShowValue();
}

void Slider::SetHandleLength(float share) {
    m_handleLength = glm::clamp(share, 0.f, 1.f);
    ShowValue();
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    FollowPointer(event);
}

bool Slider::TakesDrag(glm::vec2 direction) const {
    const bool isVertical = std::abs(direction.y) > std::abs(direction.x);
    return CanBeUsed() && isVertical == IsVertical();
}

void Slider::OnDrag(const PointerEvent& event) { FollowPointer(event); }

// The handle's middle goes where the pointer is.
void Slider::FollowPointer(const PointerEvent& event) {
    const SceneObject* mover = m_handle ? m_handle.Get() : m_fill.Get();
    if (!mover || !mover->Parent() || !CanBeUsed()) return;
    const SceneObject& way = *mover->Parent();
    const int axis = IsVertical() ? 1 : 0;
    const Rect rect = way.LocalRect();
    const float length = rect.Size()[axis];
    if (length <= 0 || m_handleLength == 1) return;
    const float place = (ToLocalPoint(way, event.position)[axis] - rect.min[axis]) / length;
    const float share = glm::clamp((place - m_handleLength / 2) / (1 - m_handleLength), 0.f, 1.f);
    SetNormalisedValue(IsReversed() ? 1 - share : share);
}

void Slider::OnEnabled() {
    Selectable::OnEnabled();
    SetValueSilently(m_value);
}

void Slider::OnFieldsAnimated() {
    Selectable::OnFieldsAnimated();
    SetValueSilently(m_value);
}

void Slider::ShowValue() {
    const int axis = IsVertical() ? 1 : 0;
    const float share = NormalisedValue();
    const float place = IsReversed() ? 1 - share : share;
    if (m_fill) {
        const auto image = m_fill->Find<Image>();
        if (image && image->Fill() != FillMethod::None) {
            image->SetFillAmount(share);
        } else {
            RectPlacement placement = m_fill->Placement();
            placement.anchorMin[axis] = IsReversed() ? place : 0;
            placement.anchorMax[axis] = IsReversed() ? 1 : place;
            m_fill->SetPlacement(placement);
        }
    }
    if (m_handle) {
        RectPlacement placement = m_handle->Placement();
        placement.anchorMin[axis] = place * (1 - m_handleLength);
        placement.anchorMax[axis] = placement.anchorMin[axis] + m_handleLength;
        m_handle->SetPlacement(placement);
    }
}

}  // namespace engine
