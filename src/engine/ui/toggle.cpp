#include "engine/ui/toggle.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/graphic.h"

namespace engine {

static const Registered<ToggleGroup> s_group;
static const Registered<Toggle> s_toggle;

bool ToggleGroup::Needs(const Toggle& toggle) const {
    return !m_allowsNone &&
           std::none_of(m_toggles.begin(), m_toggles.end(), [&](const Toggle* other) { return other != &toggle && other->IsOn(); });
}

void ToggleGroup::Describe(Fields& f) { f("AllowsNone", m_allowsNone); }

void Toggle::Describe(Fields& f) {
    Selectable::Describe(f);
    f("On", m_isOn)("Mark", m_mark)("Group", m_group)("SetOn", &Toggle::SetOn);
}

void Toggle::SetOn(bool isOn) {
    if (Switch(isOn)) m_changed.RaiseEach("A toggle's listener", m_isOn);
}

void Toggle::SetOnSilently(bool isOn) { Switch(isOn); }

bool Toggle::Switch(bool isOn) {
    if (isOn == m_isOn) return false;
    const Ref<ToggleGroup> group = IsActiveAndEnabled() ? m_group : nullptr;
    if (group && !isOn && group->Needs(*this)) return false;
    m_isOn = isOn;
    ShowMark();
    if (!group || !isOn) return true;
    const List<Toggle*> others = group->m_toggles;
    for (Toggle* other : others) {
        if (other != this) other->SetOn(false);
    }
    return true;
}

void Toggle::SetGroup(ToggleGroup* group) {
    if (m_group) m_group->m_toggles.Remove(this);
    m_group = group;
    if (group && IsActiveAndEnabled()) group->m_toggles.Add(this);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (CanBeUsed()) SetOn(!m_isOn);
}

// Shows the mark even if the toggle can't be used yet.
void Toggle::OnCreated() {
    Selectable::OnCreated();
    ShowMark();
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    if (m_group) m_group->m_toggles.Add(this);
}

void Toggle::OnDisabled() {
    Selectable::OnDisabled();
    if (m_group) m_group->m_toggles.Remove(this);
}

void Toggle::OnFieldsAnimated() {
    Selectable::OnFieldsAnimated();
    ShowMark();
}

void Toggle::ShowMark() {
    if (m_mark) m_mark->SetEnabled(m_isOn);
}

}  // namespace engine
