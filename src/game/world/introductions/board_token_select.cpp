#include "game/world/introductions/board_token_select.h"

#include "engine/data/type_registry.h"
#include "game/world/introductions/board_token_selection_view.h"
#include "rules/account/game_account.h"
#include "rules/board/runtime/avatar_utils.h"
#include "rules/board/runtime/board_service.h"
#include "rules/framework/game_message_service.h"

namespace world {

namespace {

const engine::Registered<FMBoardTokenSelect> s_boardTokenSelect;

class FVBoardTokenSelect : public FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(1); }

    void StateEntry_Presenting() override {
        m_services->boardTokenSelectionService->RequestPresent();
        FVWorldBase::StateEntry_Presenting();
    }

    engine::Routine DismissSequence() override {
        using enum BoardTokenSelectionView::StateEnum;
        const BoardTokenSelectionView& wheel = m_services->boardTokenSelectionService->View();
        while (wheel.State() != Complete && wheel.State() != Dismissed) co_yield engine::k_nextFrame;
        m_services->boardService->BoardPresenter().GetTile(board::BoardUtils::k_goTileIndex)->Trigger(board::Behaviours::Entered);
        while (IsAnimating() || SharedUIAnimator().IsPlaying() || wheel.State() != Dismissed) co_yield engine::k_nextFrame;
    }
};

}  // namespace

BoardTokenSelectionService::BoardTokenSelectionService(BoardTokenSelectionView& view, account::GameAccountProvider& gameAccountService,
                                                       framework::GameMessageService& gameMessageService)
    : m_view(view), m_gameAccountService(gameAccountService), m_gameMessageService(gameMessageService) {
    view.BoardTokenDispatchedEvent.Add(this, &BoardTokenSelectionService::OnBoardTokenDispatched);
}

void BoardTokenSelectionService::RequestPresent() const { m_view.Present(); }

void BoardTokenSelectionService::OnBoardTokenDispatched(const std::string& tokenKey) {
    account::GameAccount& account = m_gameAccountService.Account();
    // The token stays the player's when he tries another one.
    if (!account.PlayerToken().HasPlayerToken(tokenKey)) account.SetTag(board::AvatarUtils::BuildTokenIdentifier(tokenKey), true);
    account.PlayerToken().SetTokenName(tokenKey);
    account.SaveOnDevice();  // saved at once, as other introductions may follow for minutes
    BoardTokenChangedEvent.Raise(tokenKey);
    m_gameMessageService.ReceiveBoardTokenSelectedMessage(tokenKey);
}

void FSBoardTokenSelect::StateEntry_Active() {
    m_services.gameMessageService->ReceiveCeremonyEndedMessage(k_ceremonyKey);
    BoardTokenSelectionView& wheel = m_services.boardTokenSelectionService->View();
    wheel.SetInteractionsAllowed(true);
    wheel.BoardTokenSelectedEvent.Add(this, &FSBoardTokenSelect::OnBoardTokenSelected);
    FSWorldBase::StateEntry_Active();
}

void FSBoardTokenSelect::StateUpdate_Active() {
    if (m_tokenSelected) {
        Stack()->Pop();
    } else {
        FSWorldBase::StateUpdate_Active();
    }
}

void FSBoardTokenSelect::OnBoardTokenSelected(const std::string&) {
    m_tokenSelected = true;
    m_services.boardTokenSelectionService->View().SetInteractionsAllowed(false);
    m_services.gameMessageService->ReceiveCeremonyEventMessage(k_ceremonyKey, "TokenSelected");
}

std::unique_ptr<framework::FlowView> FMBoardTokenSelect::CreateFlowView() { return std::make_unique<FVBoardTokenSelect>(*this); }

}  // namespace world
