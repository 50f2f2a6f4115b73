#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace presentation {

// A wheel of fortune: turns by a number of slices, ever slower, while the borders between them flick a pin. Whoever spins it
// knows what it will show: after `n` slices the slice `n` places from the one at the pin, counted against the clock.
class SpinningWheelMono : public engine::Component, public engine::IUpdated {
public:
    void Spin(int numberSpins, float spinDuration);
    bool IsAnimating() const { return m_spinT > 0; }
    // Turns the wheel back to the first slice. A spin that is under way goes on.
    void Reset();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override;

private:
    void Turn(float seconds);
    void SwingPin(float seconds);
    float SliceAngle() const { return 360.f / static_cast<float>(m_quadrants); }

    engine::Ref<engine::SceneObject> m_sectionParent;
    engine::Ref<engine::SceneObject> m_pinTransform;
    int m_quadrants = 8;
    float m_pinSwingAngle = 30;
    engine::EventList m_pinFlicked;  // raised each time that a border passes the pin

    float m_spinDuration = 0;
    float m_spinT = 0;  // seconds left
    float m_startSpinAngle = 0, m_targetSpinAngle = 0, m_spinAngle = 0;
    float m_pinAngle = 0;
};

}  // namespace presentation
