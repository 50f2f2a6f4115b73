/*
 * Turns taps, switches and key presses into messages for flow states. Integrate finds the widget
 * on the same object and subscribes to it; its events then go through SendMessage to the parent
 * view's state and on to the global listeners. In the other direction, the greater of the parent
 * and the local state is applied to the widget whenever it changes.
 */
#include "kit/framework/flow/flow_input.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_events.h"
#include "kit/framework/flow/flow_view.h"

namespace framework {

namespace {

const engine::Registered<FIButton> s_button;
const engine::Registered<FIToggle> s_toggle;
const engine::Registered<FIButtonEscapeShortcut> s_escapeShortcut;
const engine::Registered<FIButtonKeycodeShortcut> s_keycodeShortcut;

}  // namespace

engine::Listeners<const InputFlowMessage&> FlowInput::GlobalMessageEvent;

FlowInput::FlowInput() = default;

void FlowInput::Describe(engine::Fields& f) { f("InputName", m_inputName)("LocalState", m_localInteractivityState); }

std::string FlowInput::Name() const {
    // A name of nothing but blanks counts as not set.
    const bool isNamed = m_inputName.find_first_not_of(" \t\r\n") != std::string::npos;
    return isNamed ? m_inputName : Object().Name();
}

engine::Maybe<FlowView> FlowInput::ParentView() const { return m_parentView.Get(); }

void FlowInput::SetParentView(engine::Maybe<FlowView> view) { m_parentView = view.Get(); }

void FlowInput::SetParentState(FlowInputState state) { SetState(m_parentState, state); }

void FlowInput::SetLocalState(FlowInputState state) { SetState(m_localInteractivityState, state); }

// The reference is to one of the two stored states, so the effective state has to be taken before
// the assignment. A change that stays below the other state has no effect and calls no hook.
void FlowInput::SetState(FlowInputState& state, FlowInputState newState) {
    const FlowInputState before = EffectiveState();
    state = newState;
    if (EffectiveState() != before) OnEffectiveStateChanged();
}

void FlowInput::SendMessage(std::shared_ptr<const InputFlowMessage> message) {
    // An input without a view still reaches the global listeners.
    if (const auto view = ParentView()) view->SendMessageToParentFlowState(message);
    GlobalMessageEvent.Raise(*message);
}

void FlowInput::ApplyTo(engine::Selectable& widget) const {
    // Both properties are set each time, so that leaving Grey or Unresponsive also undoes what it
    // had switched off.
    widget.SetInteractable(EffectiveState() != FlowInputState::Grey);
    widget.SetEnabled(EffectiveState() != FlowInputState::Unresponsive);
}

engine::Maybe<engine::Button> FIButton::GetButton() const { return m_button.Get(); }

void FIButton::Integrate() {
    if (m_integrated) return;
    m_button = Object().Find<engine::Button>().Get();
    // m_integrated stays false here, so a later call can look again. Once it is set, further calls
    // cannot subscribe a second time, which would send each tap twice.
    if (!m_button) return;
    m_button->Clicked().Add(this, &FIButton::OnPressed);
    m_integrated = true;
    // States set before the button was found had no widget to act on, so they are applied now.
    OnEffectiveStateChanged();
}

void FIButton::OnEffectiveStateChanged() {
    if (m_button) ApplyTo(*m_button);
}

void FIButton::OnPressed() { SendMessage(std::make_shared<ButtonPressedMessage>(this)); }

void FIButton::ForcePress() {
    // This path bypasses the widget, so the state is checked here; a grey or unresponsive input
    // sends nothing.
    if (EffectiveState() == FlowInputState::Interactive) OnPressed();
}

FIToggle::ToggleChangedMessage::ToggleChangedMessage(FIToggle& toggle, bool value) : InputFlowMessage(toggle), m_value(value) {}

void FIToggle::Integrate() {
    if (m_integrated) return;
    m_toggle = Object().Find<engine::Toggle>().Get();
    // As with the button, a later call may try again until a toggle is found.
    if (!m_toggle) return;
    m_toggle->Changed().Add(this, &FIToggle::OnValueChanged);
    m_integrated = true;
    OnEffectiveStateChanged();
}

void FIToggle::OnEffectiveStateChanged() {
    if (m_toggle) ApplyTo(*m_toggle);
}

void FIToggle::OnValueChanged(bool value) {
    SendMessage(std::make_shared<ToggleChangedMessage>(*this, value));
    engine::WidgetEvents& widgets = GetEngine().GetWidgetEvents();
    // Gives up the selection only if it is on this object; another widget's selection stays.
    if (widgets.Selected() == engine::Maybe(Object())) widgets.Select({});
}

void FIButtonKeycodeShortcut::Describe(engine::Fields& f) { f("KeyCode", m_keyCode); }

void FIButtonShortcut::OnUpdate() {
    if (!GetEngine().GetInput().DidKeyGoDown(KeyCode())) return;
    const auto button = Object().Find<FIButton>();
    // Goes through ForcePress, so the key does nothing while the button is not interactive.
    if (button) button->ForcePress();
}

}  // namespace framework
