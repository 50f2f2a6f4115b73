/*
 * Turns a wheel from its present angle towards one that lies a number of slices further, easing
 * out, and swings a pin according to where the slice borders stand. Spin stores the start, the
 * target and the time, then runs a first update at once. Each update turns the wheel before the
 * pin, because the pin is placed by the wheel's new angle. The pin is updated without a spin too,
 * so it can settle after the wheel has stopped.
 */
#include "kit/presentation/hud_widgets/spinning_wheel_mono.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/maths/easing_function.h"

namespace presentation {

using foundation::EasingFunction;

static const engine::Registered<SpinningWheelMono> s_spinningWheel;

void SpinningWheelMono::Describe(engine::Fields& f) {
    f("SectionParent", m_sectionParent)("PinTransform", m_pinTransform)("Quadrants", m_quadrants)("PinSwingAngle", m_pinSwingAngle);
    f("PinFlicked", m_pinFlicked);
}

void SpinningWheelMono::OnStarted() { m_sectionParent->SetLocalEuler({0, 0, 0}); }

void SpinningWheelMono::Spin(int numberSpins, float spinDuration) {
    m_spinDuration = m_spinT = spinDuration;
    // The fields hold the turn as a growing angle, while the scene object gets it negated. With 8
    // quadrants a slice is 45 degrees, so 3 slices put the target 135 degrees past the start.
    m_startSpinAngle = m_spinAngle = -m_sectionParent->LocalEuler().z;
    m_targetSpinAngle = m_startSpinAngle + SliceAngle() * static_cast<float>(numberSpins);
    OnUpdate();
}

void SpinningWheelMono::Reset() {
    m_pinTransform->SetLocalEuler({0, 0, 0});
    m_sectionParent->SetLocalEuler({0, 0, 0});
}

void SpinningWheelMono::OnUpdate() {
    const float seconds = GetEngine().Time().Delta();
    // A spin duration of 0 leaves nothing to animate, so the division by it in Turn is not
    // reached.
    if (IsAnimating()) Turn(seconds);
    SwingPin(seconds);
}

void SpinningWheelMono::Turn(float seconds) {
    // Taken before the time is subtracted, so the first step still draws the start angle.
    const float progress = 1 - m_spinT / m_spinDuration;
    const float angle =
        std::lerp(m_startSpinAngle, m_targetSpinAngle, EasingFunction::Evaluate(EasingFunction::Ease::EaseOutCubic, progress));
    m_spinT -= seconds;
    m_sectionParent->SetLocalEuler({0, 0, -angle});
    // Borders lie half a slice away from the slice centres. With slices of 45 degrees the first is
    // at 22.5: an angle of 20 gives 0 and one of 25 gives 1.
    const auto bordersUntil = [this](float turned) { return std::floor(turned / SliceAngle() + 0.5f); };
    // The exchange stores the new angle and hands back the previous one. A step that crosses
    // several borders raises the event once.
    if (bordersUntil(angle) != bordersUntil(std::exchange(m_spinAngle, angle))) m_pinFlicked.Raise();
}

// A border presses the pin aside while it is within a quarter slice of it; then the pin comes to rest.
void SpinningWheelMono::SwingPin(float seconds) {
    const float halfSlice = SliceAngle() / 2;
    // The remainder is the signed distance to the nearest border, so its size runs from 0 at a
    // border to half a slice at a slice centre. With slices of 45 degrees, a wheel at -20 is 2.5
    // from a border.
    const float sinceBorder = std::abs(std::remainder(m_sectionParent->LocalEuler().z - halfSlice, SliceAngle()));
    if (sinceBorder <= halfSlice / 2) {
        // Full swing at the border, none at a quarter slice: 2.5 of 11.25 degrees away, a swing of
        // 30 gives about 23.3.
        m_pinAngle = m_pinSwingAngle * (1 - sinceBorder / (halfSlice / 2));
    } else {
        // Takes off a share that grows with the frame time, 2% for 0.02 seconds. The clamp keeps a
        // long frame from throwing the pin to the other side.
        m_pinAngle *= 1 - std::clamp(seconds, 0.f, 1.f);
    }
    m_pinTransform->SetLocalEuler({0, 0, m_pinAngle});
}

}  // namespace presentation
