#pragma once

#include <memory>
#include <string>

#include "engine/base/listeners.h"
#include "engine/input/input_event.h"
#include "engine/scene/component.h"
#include "kit/framework/flow/flow_message.h"
#include "kit/framework/flow/i_flow_input.h"

namespace engine {
class Button;
class Selectable;
class Toggle;
}  // namespace engine

namespace framework {

// Base of the inputs within a view. Its name, by which states know it, is the one set in the template or else its object's.
class FlowInput : public engine::Component, public IFlowInput {
public:
    FlowInput();

    std::string Name() const override;
    FlowInputState ParentState() const override { return m_parentState; }
    FlowInputState LocalState() const override { return m_localInteractivityState; }
    FlowInputState EffectiveState() const override { return std::max(m_parentState, m_localInteractivityState); }
    engine::Maybe<FlowView> ParentView() const override;
    void SetParentView(engine::Maybe<FlowView> view) override;
    void SetParentState(FlowInputState state) override;
    void SetLocalState(FlowInputState state) override;
    void Integrate() override {}
    std::string AsString() const override { return Name(); }

    // Raised for every message of every input.
    static engine::Listeners<const InputFlowMessage&> GlobalMessageEvent;

    void Describe(engine::Fields& f) override;

protected:
    void OnStarted() override { Integrate(); }
    virtual void OnEffectiveStateChanged() {}
    // Sends a message to the view's state.
    void SendMessage(std::shared_ptr<const InputFlowMessage> message);
    // Makes the widget look and work as the effective state says.
    void ApplyTo(engine::Selectable& widget) const;

private:
    void SetState(FlowInputState& state, FlowInputState newState);

    std::string m_inputName;
    FlowInputState m_parentState = FlowInputState::Interactive;
    FlowInputState m_localInteractivityState = FlowInputState::Interactive;
    engine::Ref<FlowView> m_parentView;
};

// Sends its name when it is tapped. It stands beside a button.
class FIButton : public FlowInput {
public:
    class ButtonPressedMessage : public InputFlowMessage {
    public:
        using InputFlowMessage::InputFlowMessage;
    };

    // Does as if the player had tapped the button.
    void ForcePress();
    virtual void OnPressed();

    void Integrate() override;
    bool Integrated() const { return m_integrated; }

protected:
    void OnEffectiveStateChanged() override;
    engine::Maybe<engine::Button> GetButton() const;

private:
    engine::Ref<engine::Button> m_button;
    bool m_integrated = false;
};

// Sends its name and new value when it is switched. It stands beside a toggle.
class FIToggle : public FlowInput {
public:
    class ToggleChangedMessage : public InputFlowMessage {
    public:
        ToggleChangedMessage(FIToggle& toggle, bool value);
        bool Value() const { return m_value; }

    private:
        const bool m_value;
    };

    virtual void OnValueChanged(bool value);

    void Integrate() override;
    bool Integrated() const { return m_integrated; }

protected:
    void OnEffectiveStateChanged() override;

private:
    engine::Ref<engine::Toggle> m_toggle;
    bool m_integrated = false;
};

// Presses the input beside it when a key goes down.
class FIButtonShortcut : public engine::Component, public engine::IUpdated {
protected:
    virtual engine::Key KeyCode() const = 0;
    void OnUpdate() override;
};

// Presses the input when the phone's back key is pressed.
class FIButtonEscapeShortcut : public FIButtonShortcut {
protected:
    engine::Key KeyCode() const override { return engine::Key::Escape; }
};

class FIButtonKeycodeShortcut : public FIButtonShortcut {
public:
    void Describe(engine::Fields& f) override;

protected:
    engine::Key KeyCode() const override { return m_keyCode; }

private:
    engine::Key m_keyCode{};
};

}  // namespace framework
