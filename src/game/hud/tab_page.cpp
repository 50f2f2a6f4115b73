#include "game/hud/tab_page.h"

namespace hud {

engine::List<framework::IFlowInput*> FVTabScreen::FindEmbeddedInputs() {
    engine::List<framework::IFlowInput*> inputs = FVAnimatedArbitratedUI::FindEmbeddedInputs();
    if (!m_page) return inputs;
    for (const auto& button : m_page->SharedButtons) inputs.Add(&*button);
    return inputs;
}

void FVTabScreen::StateEntry_Presenting() {
    SetIgnoreSharedUIDismissal(false);
    SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnExit);
    FVAnimatedArbitratedUI::StateEntry_Presenting();
}

void FVTabScreen::StateEntry_Foregrounding() {
    FVAnimatedArbitratedUI::StateEntry_Foregrounding();
    OnParentFlowStateChanged();
}

world::FSWorldBase::ProcessResult FSTabScreen::ProcessMessage(const IFlowMessage& message) {
    const bool hasLeft = TryLeaveTab(*this, *ViewAs<FVTabScreen>(), message.AsString(), m_services);
    return hasLeft ? ProcessResult::OK_ActionedExclusive : FSWorldBase::ProcessMessage(message);
}

}  // namespace hud
