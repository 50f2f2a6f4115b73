#pragma once

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/ui/selectable.h"

namespace engine {

class Toggle;

// Lets only one of several toggles be on at a time.
class ToggleGroup : public Component {
public:
    // Whether the toggle that is on may be switched off.
    bool AllowsNone() const { return m_allowsNone; }
    void SetAllowsNone(bool allowsNone) { m_allowsNone = allowsNone; }

    void Describe(Fields& f) override;

private:
    friend class Toggle;

    // Whether none would be on without this toggle, though one must be.
    bool Needs(const Toggle& toggle) const;

    bool m_allowsNone = false;
    List<Toggle*> m_toggles;
};

// A switch that is on or off; a graphic, its mark, shows which.
class Toggle : public Selectable {
public:
    bool IsOn() const { return m_isOn; }
    void SetOn(bool isOn);
    // Switches the toggle without telling the listeners.
    void SetOnSilently(bool isOn);
    Listeners<bool>& Changed() { return m_changed; }

    Maybe<ToggleGroup> Group() const { return m_group.Get(); }
    void SetGroup(ToggleGroup* group);

    void Describe(Fields& f) override;

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsAnimated() override;

private:
    bool Switch(bool isOn);
    void ShowMark();

    bool m_isOn = false;
    Ref<Graphic> m_mark;
    Ref<ToggleGroup> m_group;
    Listeners<bool> m_changed;
};

}  // namespace engine
