#pragma once

#include "kit/foundation/account/account_service.h"
#include "rules/account/game_account_provider.h"
#include "rules/board/runtime/tile_interactions.h"

namespace board {

class BoardService;

// The pot of money that taxes fill and the free-parking tile pays out. It lies in the account.
class FreeParkingService : public engine::Living, public framework::IService {
public:
    FreeParkingService(account::GameAccountProvider& gameAccountService, const BoardService& boardService)
        : m_gameAccountService(gameAccountService), m_boardService(boardService) {}

    // Listeners hear the new pot, but only once the board is built.
    engine::Listeners<int> OnBalanceChangedEvent;

    int GetFreeParkingRewardAmount() const;
    void SetFreeParkingRewardAmount(int amount);
    void IncreaseFreeParkingRewardAmount(int delta) { SetFreeParkingRewardAmount(GetFreeParkingRewardAmount() + delta); }

private:
    account::GameAccountProvider& m_gameAccountService;
    const BoardService& m_boardService;
};

// Shows the pot that was there before the board was built.
class FreeParkingTileInitialiser : public ITileInitialiser {
public:
    explicit FreeParkingTileInitialiser(const FreeParkingService& freeParkingService) : m_freeParkingService(freeParkingService) {}

    void Initialise(TilePresenter& tilePresenter, ITileView& tileView, const ITileInfo& tileInfo) override;

private:
    const FreeParkingService& m_freeParkingService;
};

}  // namespace board
