#pragma once

namespace account {
class GameAccountService;
}
namespace board {
class BoardService;
}

namespace world {

// Fired while the account is still on the finished board: whoever hears it reads from there what he wants to know.
struct BoardCompletedSignal {
    account::GameAccountService& GameAccountService;
    board::BoardService& BoardService;
};

}  // namespace world
