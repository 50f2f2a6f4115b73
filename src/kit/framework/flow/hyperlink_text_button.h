#pragma once

#include "engine/ui/pointer_handlers.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_message.h"

namespace engine {
class Label;
}

namespace framework {

// Tells that the player has tapped a link in a text.
class FIHyperlinkTextButtonMessage : public InputFlowMessage {
public:
    FIHyperlinkTextButtonMessage(engine::Ref<IFlowInput> input, std::string linkID)
        : InputFlowMessage(std::move(input)), m_linkID(std::move(linkID)) {}

    const std::string& LinkID() const { return m_linkID; }

private:
    const std::string m_linkID;
};

// Sends the ID of the link that is tapped in its label: "<link=terms>". The label is the one beside it unless another is named.
class FIHyperlinkTextButton : public FlowInput, public engine::IPressHandler {
public:
    void OnPointerClick(const engine::PointerEvent& event) override { TryActivateLinkAtPosition(event.position); }
    // Taps the link at that pixel; false when there is none.
    bool TryActivateLinkAtPosition(glm::vec2 position);
    // Sends the link's ID to the state. A link without an ID sends the input's name instead.
    void SendMessageForLinkID(const std::string& id);

    void Describe(engine::Fields& f) override;

protected:
    engine::Label& Text() const;

private:
    engine::Ref<engine::Label> m_text;
};

// Sends the ID of a tapped link in a label that touches don't reach: it looks by itself where a finger comes down.
class FIPollingHyperlinkTextButton : public FIHyperlinkTextButton, public engine::IUpdated {
public:
    void OnPointerClick(const engine::PointerEvent&) override {}

protected:
    void OnUpdate() override;
};

}  // namespace framework
