#include "rules/shop/roll_action_purchase_handler.h"

#include "rules/account/game_account.h"
#include "rules/board/actions/dice_context.h"
#include "rules/board/board_info.h"

namespace shop {

bool RollActionPurchaseHandler::TryHandleRollActionPurchase() const {
    const auto account = m_gameAccountService.ActiveAccount();
    const auto board = account ? m_currentBoardInfoProvider.CurrentBoardInfo() : nullptr;
    if (!board) return false;
    const account::InventoryTypeEnum currency = m_diceContextProvider.ActiveDiceContext().Currency;
    const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, "roll", 1};
    if (!account->Inventory().TrySpendQuantity(currency, board->RollCost(), info)) return false;
    account->BeginExchange(currency, board->RollCost());  // for the tile that it leads to
    return true;
}

void RollActionPurchaseHandler::RefundRollActionPurchase() const {
    m_gameAccountService.Account().Inventory().ModifyQuantity(m_diceContextProvider.ActiveDiceContext().Currency,
                                                              m_currentBoardInfoProvider.CurrentBoardInfo()->RollCost(),
                                                              {account::CurrencyChangeReason::Purchase, "roll", 1});
}

}  // namespace shop
