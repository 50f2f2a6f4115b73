#pragma once

#include <string>
#include <vector>

#include "engine/base/colour.h"
#include "match3/core/basics/base.h"
#include "match3/core/basics/numbers.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EntityViewAnimationInstance;

template <class T>
class EntityViewDriverMixer;

// A module's say in one output of a view: the piece's place, its size, the animation it shows. The output's mixer
// weighs the active drivers by priority, the lowest number first.
template <class T>
class EntityViewDriver {
public:
    EntityViewDriver() = default;
    EntityViewDriver(std::string name, bool active, float strength, float additive, float priority, T value)
        : m_value(std::move(value)),
          m_name(std::move(name)),
          m_active(active),
          m_strength(strength),
          m_additive(additive),
          m_priority(priority) {}
    EntityViewDriver(std::string name, const EntityViewDriverSpecification& specification, T value)
        : EntityViewDriver(std::move(name), specification.active, specification.strength, specification.additive, specification.priority,
                           std::move(value)) {}
    // Leaves the mixer, as a view may outlive the drivers of its entity, or end before them.
    virtual ~EntityViewDriver() { LeaveMixer(); }
    EntityViewDriver(const EntityViewDriver&) = delete;
    EntityViewDriver& operator=(const EntityViewDriver&) = delete;

    const std::string& Name() const { return m_name; }
    const T& Value() const { return m_value; }
    bool Active() const { return m_active; }
    float Strength() const { return m_strength; }
    // The share of the weight that this driver leaves to those after it; with 0 they have no effect.
    float Additive() const { return m_additive; }
    float Priority() const { return m_priority; }

    virtual void SetValue(T value) { Set(m_value, std::move(value)); }
    void SetActive(bool active) { Set(m_active, active); }
    void SetStrength(float strength) { Set(m_strength, strength); }
    void SetAdditive(float additive) { Set(m_additive, additive); }
    void SetPriority(float priority) { Set(m_priority, priority); }

    // The mixer that the driver belongs to; none before it joins one.
    Maybe<EntityViewDriverMixer<T>> Mixer() const { return m_mixer; }
    void LeaveMixer() {
        if (m_mixer) m_mixer->RemoveDriver(*this);
    }

protected:
    void NotifyMixer() {
        if (m_mixer) m_mixer->OnDriverChanged();
    }

    T m_value{};

private:
    friend class EntityViewDriverMixer<T>;

    template <class V>
    void Set(V& member, V value) {
        if (member == value) return;
        member = std::move(value);
        NotifyMixer();
    }

    std::string m_name;
    bool m_active = true;
    float m_strength = 1;
    float m_additive = 0;
    float m_priority = 0;
    Maybe<EntityViewDriverMixer<T>> m_mixer;
};

// Works out one output of a view from its drivers, at most once a frame and only when one of them changed.
template <class T>
class EntityViewDriverMixer {
public:
    explicit EntityViewDriverMixer(T baseValue = {}) : m_baseValue(baseValue), m_currentValue(baseValue) {}
    virtual ~EntityViewDriverMixer() {
        for (EntityViewDriver<T>* driver : m_drivers) driver->m_mixer = nullptr;
    }

    void AddDriver(EntityViewDriver<T>& driver) {
        if (std::find(m_drivers.begin(), m_drivers.end(), &driver) != m_drivers.end()) return;
        m_drivers.push_back(&driver);
        driver.m_mixer = *this;
        m_shouldSort = m_needsUpdate = true;
    }
    void RemoveDriver(EntityViewDriver<T>& driver) {
        if (driver.m_mixer.Get() != this) return;
        std::erase(m_drivers, &driver);
        driver.m_mixer = nullptr;
        m_needsUpdate = true;
    }
    void OnDriverChanged() { m_needsUpdate = true; }

    bool NeedsUpdate() const { return m_needsUpdate; }
    void Update() {
        if (m_shouldSort) {
            std::stable_sort(m_drivers.begin(), m_drivers.end(),
                             [](const auto* a, const auto* b) { return a->Priority() < b->Priority(); });
            m_shouldSort = false;
        }
        m_currentValue = m_baseValue;
        float weight = 1;
        for (const EntityViewDriver<T>* driver : m_drivers) {
            if (!driver->Active()) continue;
            ApplyDriver(*driver, m_currentValue, weight);
            if (weight == 0) break;
        }
        m_needsUpdate = false;
    }

    const T& BaseValue() const { return m_baseValue; }
    const T& CurrentValue() const { return m_currentValue; }
    // All drivers of this output, also inactive ones, in the order of their last evaluation. New ones stand at the end.
    const std::vector<EntityViewDriver<T>*>& Drivers() const { return m_drivers; }

protected:
    // Changes the value and what weight is left for the next driver.
    virtual void ApplyDriver(const EntityViewDriver<T>& driver, T& value, float& weight) const = 0;

private:
    T m_baseValue;
    T m_currentValue;
    std::vector<EntityViewDriver<T>*> m_drivers;
    bool m_shouldSort = false;
    bool m_needsUpdate = false;
};

// A place in the drawing order that views know by name.
class IViewLayer {
public:
    virtual ~IViewLayer() = default;
    // How far from the camera a view of this layer stands; nearer ones cover farther ones.
    virtual float GetValueForOrderIndex(int index) const = 0;
};

class EVDVector3 : public EntityViewDriver<NumberVector3> {
    using EntityViewDriver::EntityViewDriver;
};
class EVDFloat : public EntityViewDriver<float> {
    using EntityViewDriver::EntityViewDriver;
};
class EVDInt : public EntityViewDriver<int> {
    using EntityViewDriver::EntityViewDriver;
};
class EVDColor : public EntityViewDriver<engine::Colour> {
public:
    using EntityViewDriver::EntityViewDriver;
    // Changes the colour, unless the new one can't be told from the old one.
    void SetValue(engine::Colour value) override;
};
class EVDLayer : public EntityViewDriver<Maybe<IViewLayer>> {
    using EntityViewDriver::EntityViewDriver;
};
class EVDText : public EntityViewDriver<std::string> {
    using EntityViewDriver::EntityViewDriver;
};

// Shows an animation, whose value changes from within while it is shown. An instance is shown by the last driver that took it.
class EVDAnimation : public EntityViewDriver<Maybe<EntityViewAnimationInstance>> {
public:
    EVDAnimation() = default;
    EVDAnimation(std::string name, bool active, float strength, float additive, float priority, Maybe<EntityViewAnimationInstance> value);
    EVDAnimation(std::string name, const EntityViewDriverSpecification& specification, Maybe<EntityViewAnimationInstance> value);

    void SetValue(Maybe<EntityViewAnimationInstance> value) override;
    void OnValueChanged() { NotifyMixer(); }
};

// Adds the drivers up, each by its strength and what the ones before it left.
class EVDMAdditiveVector3 : public EntityViewDriverMixer<NumberVector3> {
    void ApplyDriver(const EntityViewDriver<NumberVector3>& driver, NumberVector3& value, float& weight) const override;
};
class EVDMMultiplicativeVector3 : public EntityViewDriverMixer<NumberVector3> {
public:
    EVDMMultiplicativeVector3() : EntityViewDriverMixer({1, 1, 1}) {}

private:
    void ApplyDriver(const EntityViewDriver<NumberVector3>& driver, NumberVector3& value, float& weight) const override;
};
class EVDMFloat : public EntityViewDriverMixer<float> {
    void ApplyDriver(const EntityViewDriver<float>& driver, float& value, float& weight) const override;
};

// Lets the first driver with any strength decide, even when it shows nothing.
template <class T>
class FirstDriverMixer : public EntityViewDriverMixer<T> {
protected:
    void ApplyDriver(const EntityViewDriver<T>& driver, T& value, float& weight) const override {
        if (weight != 1 || !(driver.Strength() > 0)) return;
        value = driver.Value();
        weight = 0;
    }
};
// Shows the animation of the first driver that has one. A driver whose animation has no name shows nothing, and leaves the output
// to the next one.
class EVDMAnimation : public FirstDriverMixer<Maybe<EntityViewAnimationInstance>> {
    void ApplyDriver(const EntityViewDriver<Maybe<EntityViewAnimationInstance>>& driver, Maybe<EntityViewAnimationInstance>& value,
                     float& weight) const override;
};
class EVDMColor : public FirstDriverMixer<engine::Colour> {};
class EVDMLayer : public FirstDriverMixer<Maybe<IViewLayer>> {};

// Lets each driver override the ones before it, until one leaves no weight.
template <class T>
class LastDriverMixer : public EntityViewDriverMixer<T> {
    void ApplyDriver(const EntityViewDriver<T>& driver, T& value, float& weight) const override {
        value = driver.Value();
        weight *= driver.Additive();
    }
};
class EVDMInt : public LastDriverMixer<int> {};
class EVDMText : public LastDriverMixer<std::string> {};

}  // namespace match3
