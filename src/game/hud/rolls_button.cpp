#include "game/hud/rolls_button.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "rules/board/current_board_info_provider.h"
#include "rules/board/runtime/board_service.h"

namespace hud {

static const engine::Registered<RollsButtonMono> s_rollsButton;

void RollsButtonMono::Describe(engine::Fields& f) { f("ActiveView", m_activeView)("InactiveView", m_inactiveView); }

void RollsButtonMono::SetState(bool isActive) {
    m_activeView->SetActive(isActive);
    m_inactiveView->SetActive(!isActive);
}

RollsButtonView::RollsButtonView(RollsButtonMono& mono, board::IBoardContentCompletionStateProvider& completionState,
                                 const board::CurrentBoardInfoProvider& currentBoardInfoProvider)
    : m_mono(mono), m_boardContentCompletionStateProvider(completionState), m_currentBoardInfoProvider(currentBoardInfoProvider) {
    completionState.OnCompletionStateChangedEvent.Add(this, &RollsButtonView::UpdateButtonState);
    UpdateButtonState();
}

void RollsButtonView::UpdateButtonState() {
    m_isActive = m_currentBoardInfoProvider.IsEndOfContentBoardInPlay() || !m_boardContentCompletionStateProvider.IsBoardContentCompleted();
    m_mono->SetState(m_isActive);
}

}  // namespace hud
