/*
 * Holds the rules by which particular drivers change their value and by which mixers blend them. A
 * mixer calls ApplyDriver for its active drivers in order, starting from the base value with a
 * weight of 1, and stops once the weight is 0.
 */
#include "match3/views/bridge/view_driver.h"

#include "match3/views/bridge/view_animation.h"

namespace match3 {

void EVDColor::SetValue(engine::Colour value) {
    const glm::vec4 change(value.r - m_value.r, value.g - m_value.g, value.b - m_value.b, value.a - m_value.a);
    // Compares squared distances, so a change shorter than about 0.00001 is dropped. The old value
    // stays the reference, so slow drifts still get through once they add up.
    if (glm::dot(change, change) >= 1e-10f) EntityViewDriver::SetValue(value);
}

EVDAnimation::EVDAnimation(std::string name, bool active, float strength, float additive, float priority,
                           Maybe<EntityViewAnimationInstance> value)
    : EntityViewDriver(std::move(name), active, strength, additive, priority, nullptr) {
    // The base starts with none, since SetValue would return early on an equal value and the
    // instance would never learn its driver.
    SetValue(value);
}

EVDAnimation::EVDAnimation(std::string name, const EntityViewDriverSpecification& specification, Maybe<EntityViewAnimationInstance> value)
    : EntityViewDriver(std::move(name), specification, nullptr) {
    SetValue(value);
}

void EVDAnimation::SetValue(Maybe<EntityViewAnimationInstance> value) {
    if (value == m_value) return;
    if (m_value) m_value->SetDriver(nullptr);
    m_value = value;
    if (value) value->SetDriver(*this);
    // Also covers a change to none, where no instance reports back through OnValueChanged.
    NotifyMixer();
}

void EVDMAnimation::ApplyDriver(const EntityViewDriver<Maybe<EntityViewAnimationInstance>>& driver,
                                Maybe<EntityViewAnimationInstance>& value, float& weight) const {
    const EntityViewAnimation* const animation = driver.Value() ? driver.Value()->Animation() : nullptr;
    // An empty name leaves the weight untouched, so the next driver may decide. A driver with no
    // animation at all does take the output.
    if (!animation || !animation->Name().empty()) FirstDriverMixer::ApplyDriver(driver, value, weight);
}

void EVDMAdditiveVector3::ApplyDriver(const EntityViewDriver<NumberVector3>& driver, NumberVector3& value, float& weight) const {
    // If the first driver has value 4, strength 1 and additive 0.25, and the second value 8 and
    // strength 1, the sum is 4 + 8 * 0.25 = 6.
    value += driver.Value() * (driver.Strength() * weight);
    weight *= driver.Additive();
}

void EVDMMultiplicativeVector3::ApplyDriver(const EntityViewDriver<NumberVector3>& driver, NumberVector3& value, float& weight) const {
    // Blends from the neutral 1 towards the driver's value: a 3 at half strength and full weight
    // multiplies by 2.
    value *= Lerp(BaseValue(), driver.Value(), driver.Strength() * weight);
    weight *= driver.Additive();
}

void EVDMFloat::ApplyDriver(const EntityViewDriver<float>& driver, float& value, float& weight) const {
    value += driver.Value() * (driver.Strength() * weight);
    weight *= driver.Additive();
}

}  // namespace match3
