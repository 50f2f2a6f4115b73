#include "kit/framework/flow/hyperlink_text_button.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/scene/widget_utils.h"

namespace framework {

static const engine::Registered<FIHyperlinkTextButton> s_hyperlinkTextButton;
static const engine::Registered<FIPollingHyperlinkTextButton> s_pollingHyperlinkTextButton;

bool FIHyperlinkTextButton::TryActivateLinkAtPosition(glm::vec2 position) {
    const auto link = Text().LinkAt(position);
    if (link) SendMessageForLinkID(*link);
    return link.has_value();
}

void FIHyperlinkTextButton::SendMessageForLinkID(const std::string& id) {
    if (EffectiveState() != FlowInputState::Interactive) return;
    SendMessage(std::make_shared<FIHyperlinkTextButtonMessage>(static_cast<IFlowInput*>(this), id.empty() ? Name() : id));
}

void FIHyperlinkTextButton::Describe(engine::Fields& f) {
    FlowInput::Describe(f);
    f("Text", m_text);
}

engine::Label& FIHyperlinkTextButton::Text() const { return m_text ? *m_text : *Object().Find<engine::Label>(); }

void FIPollingHyperlinkTextButton::OnUpdate() {
    engine::Label* const labels[] = {&Text()};
    if (const auto link = foundation::HyperlinkUtils::TryCheckForHyperLinkClick(GetEngine().GetInput(), labels))
        SendMessageForLinkID(*link);
}

}  // namespace framework
