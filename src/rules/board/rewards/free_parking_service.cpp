#include "rules/board/rewards/free_parking_service.h"

#include "rules/account/game_account.h"
#include "rules/board/runtime/board_service.h"

namespace board {

int FreeParkingService::GetFreeParkingRewardAmount() const {
    return m_gameAccountService.Account().Board().FreeParkingRewards.GetRecord(account::InventoryTypeEnum::Money);
}

void FreeParkingService::SetFreeParkingRewardAmount(int amount) {
    const int previous = GetFreeParkingRewardAmount();
    m_gameAccountService.Account().Board().FreeParkingRewards.Record(account::InventoryTypeEnum::Money, amount);
    const auto tile = m_boardService.Ready() ? m_boardService.BoardPresenter().GetTile(BoardUtils::k_freeParkingTileIndex) : nullptr;
    if (!tile) return;
    OnBalanceChangedEvent(amount);
    if (previous == 0 && amount > 0) tile->Trigger(Behaviours::ShowFreeParking);
}

void FreeParkingTileInitialiser::Initialise(TilePresenter& tilePresenter, ITileView&, const ITileInfo& tileInfo) {
    if (tileInfo.IndexOnBoard() == BoardUtils::k_freeParkingTileIndex && m_freeParkingService.GetFreeParkingRewardAmount() > 0) {
        tilePresenter.Trigger(Behaviours::ShowFreeParking);
    }
}

}  // namespace board
