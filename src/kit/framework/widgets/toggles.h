#pragma once

#include <functional>

#include "engine/base/task.h"
#include "kit/framework/flow/flow_input.h"

namespace engine {
class SceneObject;
}

namespace presentation {
class AnimationFSMMono;
}

namespace framework {

// A switch of the settings: its animation hides the "off" side when it turns on and shows it when it turns off.
class UIToggleMono : public engine::Component {
public:
    // Plays the switch's animation; `skip` shows its end at once.
    static void Toggle(engine::Maybe<presentation::AnimationFSMMono> animator, bool turningOn, bool skip);
    // Sets which clip the button plays when it is pressed next.
    void SetButtonAnimationTriggers(bool state);
    void ToggleButton(bool turningOn, bool skip, bool maintainButtonPressedTrigger);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animator;
    engine::Ref<engine::Button> m_button;
};

// Tells the flow state which of the settings' switches was pressed.
class FISettingsToggleButton : public FIButton {
public:
    class FISettingsToggleButtonMessage : public InputFlowMessage {
    public:
        FISettingsToggleButtonMessage(FISettingsToggleButton& button, engine::Ref<UIToggleMono> toggleMono)
            : InputFlowMessage(button), m_toggleMono(std::move(toggleMono)) {}
        const engine::Ref<UIToggleMono>& ToggleMono() const { return m_toggleMono; }

    private:
        const engine::Ref<UIToggleMono> m_toggleMono;
    };

    void OnPressed() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<UIToggleMono> m_toggleMono;
};

// A switch that turns only when its operation has worked. While that runs the switch is busy; when it fails, the switch stays
// as it was.
class FIAsyncToggle : public FIButton {
public:
    using Operation = std::function<engine::Task<bool>()>;

    // Sets the operation for a press while the switch is off, and that for a press while it is on. Without an operation the switch
    // just turns.
    void Init(Operation inactiveTask, Operation activeTask);

    bool IsActive() const;
    void SetIsActive(bool isActive);
    void ShowBusy(bool isBusy);

    // Starts the operation; does nothing while the switch is busy.
    void OnPressed() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Task<> ToggleAsync();

    engine::Ref<engine::SceneObject> m_activeMarker;
    engine::Ref<engine::SceneObject> m_busyMarker;  // may be none
    Operation m_inactiveStateDelegateAsync;
    Operation m_activeStateDelegateAsync;
    bool m_isBusy = false;
};

class CheckboxMono : public engine::Component {
public:
    bool IsTicked() const;
    void SetIsTicked(bool isTicked);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_tick;
};

// A checkbox that turns its tick before it sends its name.
class FICheckbox : public FIButton {
public:
    void OnPressed() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<CheckboxMono> m_mono;
};

}  // namespace framework
