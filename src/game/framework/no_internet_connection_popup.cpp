#include "game/framework/no_internet_connection_popup.h"

#include "engine/data/type_registry.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/scene_view_providers.h"

namespace presentation {

namespace {

const engine::Registered<FMNoInternetConnectionPopup> s_noInternetConnectionPopup;

}  // namespace

framework::IFlowMessage::ProcessResult FSNoInternetConnectionPopup::ProcessMessage(const framework::IFlowMessage& message) {
    const std::string text = message.AsString();
    if (text != "OnCloseButtonPressed" && text != "OnContinueButtonPressed") return FSCommonServicedBase::ProcessMessage(message);
    Stack()->Pop();
    if (m_onPopupClosedDelegate) m_onPopupClosedDelegate();
    return framework::IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

}  // namespace presentation
