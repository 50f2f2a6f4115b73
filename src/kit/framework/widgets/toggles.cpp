/*
 * Switches that show their state through animations or scene objects. The settings' button only
 * reports a press and hands over its switch, so the receiver has to turn it. The asynchronous one
 * awaits an operation first and turns on success, while the checkbox turns at once. For the last
 * two, the marker or tick being active is itself the state; no separate flag has to be kept in
 * step.
 */
#include "kit/framework/widgets/toggles.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace framework {

namespace {

const engine::Registered<UIToggleMono> s_toggle;
const engine::Registered<FISettingsToggleButton> s_settingsToggle;
const engine::Registered<FIAsyncToggle> s_asyncToggle;
const engine::Registered<CheckboxMono> s_checkbox;
const engine::Registered<FICheckbox> s_checkboxInput;

}  // namespace

void UIToggleMono::Describe(engine::Fields& f) { f("Animator", m_animator)("Button", m_button); }

// Without an animator nothing happens. The state must be entered before the skip, because the skip
// jumps to the end of whatever state is current.
void UIToggleMono::Toggle(engine::Maybe<presentation::AnimationFSMMono> animator, bool turningOn, bool skip) {
    if (!animator) return;
    animator->GoToState(turningOn ? "Hide" : "Show");
    if (skip) animator->SkipCurrentState();
}

// Changes the pressed name alone: the other transition names are read from the button and written
// back as they were.
void UIToggleMono::SetButtonAnimationTriggers(bool state) {
    engine::TransitionNames names = m_button->Transitions();
    names.pressed = state ? "On" : "Off";
    m_button->SetTransitions(std::move(names));
}

// The last flag inverts the clip choice: turning on gives "On" without it and "Off" with it;
// turning off gives "Off" without it and "On" with it.
void UIToggleMono::ToggleButton(bool turningOn, bool skip, bool maintainButtonPressedTrigger) {
    Toggle(m_animator.Get(), turningOn, skip);
    SetButtonAnimationTriggers(turningOn != maintainButtonPressedTrigger);
}

void FISettingsToggleButton::Describe(engine::Fields& f) {
    FIButton::Describe(f);
    f("ToggleMono", m_toggleMono);
}

void FISettingsToggleButton::OnPressed() { SendMessage(std::make_shared<FISettingsToggleButtonMessage>(*this, m_toggleMono)); }

void FIAsyncToggle::Describe(engine::Fields& f) {
    FIButton::Describe(f);
    f("ActiveMarker", m_activeMarker)("BusyMarker", m_busyMarker);
}

void FIAsyncToggle::Init(Operation inactiveTask, Operation activeTask) {
    m_inactiveStateDelegateAsync = std::move(inactiveTask);
    m_activeStateDelegateAsync = std::move(activeTask);
}

bool FIAsyncToggle::IsActive() const { return m_activeMarker->IsActive(); }

void FIAsyncToggle::SetIsActive(bool isActive) { m_activeMarker->SetActive(isActive); }

void FIAsyncToggle::OnPressed() {
    if (!m_isBusy) ToggleAsync();
}

void FIAsyncToggle::ShowBusy(bool isBusy) {
    m_isBusy = isBusy;
    if (m_busyMarker) m_busyMarker->SetActive(isBusy);
    if (const auto button = GetButton()) button->SetInteractable(!isBusy);
}

// The operation is copied before the wait, so a call to Init meanwhile can't replace the one that
// runs. An exception is logged and leaves isDone false, which counts as a refusal.
engine::Task<> FIAsyncToggle::ToggleAsync() {
    const Operation operation = IsActive() ? m_activeStateDelegateAsync : m_inactiveStateDelegateAsync;
    bool isDone = !operation;
    ShowBusy(true);
    if (operation) {
        try {
            isDone = co_await operation();
        } catch (...) {
            engine::LogCurrentError(Name());
        }
    }
    // Comes before the early return, so a failed operation also frees the button for another
    // press.
    ShowBusy(false);
    if (!isDone) co_return;
    SetIsActive(!IsActive());
    // The base press comes after the turn, so whoever it reaches already finds the new state in
    // IsActive.
    FIButton::OnPressed();
}

void CheckboxMono::Describe(engine::Fields& f) { f("Tick", m_tick); }

bool CheckboxMono::IsTicked() const { return m_tick->IsActive(); }

void CheckboxMono::SetIsTicked(bool isTicked) { m_tick->SetActive(isTicked); }

void FICheckbox::Describe(engine::Fields& f) {
    FIButton::Describe(f);
    f("Mono", m_mono);
}

void FICheckbox::OnPressed() {
    m_mono->SetIsTicked(!m_mono->IsTicked());
    FIButton::OnPressed();
}

}  // namespace framework
