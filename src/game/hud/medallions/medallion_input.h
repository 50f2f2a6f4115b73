#pragma once

#include <string>

#include "kit/framework/flow/flow_input.h"

namespace foundation {
class LocalisedTextLabel;
}
namespace framework {
class FlowState;
}
namespace world {
struct WorldSceneServices;
}

namespace hud {

// A medallion's button. It has to be named "Event": the idle board takes no other.
class FIEventMedallion : public framework::FIButton {
public:
    class EventMedallionPressedMessage : public ButtonPressedMessage {
    public:
        explicit EventMedallionPressedMessage(FIEventMedallion& sourceButton);

        // The screen that the tapped medallion opens; none as well when the medallion has gone since.
        engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) const;

    private:
        const engine::Ref<FIEventMedallion> m_sourceButton;
    };

    void OnPressed() override;
    // The key of the text that says why a tap would be refused now; empty when it wouldn't, or when only the tap tells.
    virtual std::string Refusal(const world::WorldSceneServices&) const { return {}; }
    // The screen that a tap opens; none when it is refused.
    virtual engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) = 0;
};

class IMessageDisplayer {
public:
    virtual ~IMessageDisplayer() = default;
    virtual void DisplayMessageWithKey(const std::string& key) = 0;
};

// The few words with which a medallion refuses a tap.
class MessageDisplayer : public engine::Component, public IMessageDisplayer {
public:
    static constexpr const char* k_presentState = "Present";

    void DisplayMessageWithKey(const std::string& key) override;
    // Shows a text that the server has translated.
    void DisplayMessage(const std::string& text);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_textLabel;
};

}  // namespace hud
