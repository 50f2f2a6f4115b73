#pragma once

namespace account {
class GameAccountService;
}
namespace board {
class BoardService;
class ITileInfo;
}  // namespace board

namespace analytics {

// The dice lie still, and the token is about to walk.
struct DiceRollSignal {
    int AmountRolled;
    const board::ITileInfo& DestinationTileInfo;
    bool IsDouble;
};

// Fired while the account is still on the finished board: whoever hears it reads from there what he wants to know.
struct BoardCompletedSignal {
    account::GameAccountService& GameAccountService;
    board::BoardService& BoardService;
};

}  // namespace analytics
