#include "game/world/flow/jail_herald.h"

#include "game/account/game_account_service.h"
#include "game/board/runtime/board_service.h"
#include "kit/framework/flow/flow_stack.h"

namespace world {

engine::Task<> FSGoToJailTileHerald::Travel() {
    const board::BoardService& board = *m_services.boardService;
    co_await board.MainController().SurpriseAvatar();
    co_await board.MainController().SendAvatarToJailAsync(*board.BoardPresenter().GetTile(board::BoardUtils::k_jailTileIndex), {});
}

void FSGoToJailTileHerald::OnArrived() {
    account::GameAccount& account = m_services.accountService->Account();
    account.Board().SetIsInJail(true);
    account.RequestSave(true, false);
    Stack()->Pop();
}

}  // namespace world
