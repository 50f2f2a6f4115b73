#pragma once

#include "rules/board/framework/main_controller.h"
#include "rules/board/runtime/avatar_presenters.h"

namespace board {

// Roll and walk, and the moves of this game that skip the tiles between.
class BoardController : public MainController {
public:
    BoardController(BoardPresenter& boardPresenter, GameAvatarPresenter& avatarPresenter, DiceRoller& diceRoller,
                    IBoardTraversalStrategy& traversalStrategy)
        : MainController(boardPresenter, avatarPresenter, diceRoller, traversalStrategy), m_gameAvatarPresenter(avatarPresenter) {}

    engine::Task<> SurpriseAvatar() { return m_gameAvatarPresenter.PlayAsyncAnim("Avatar_Surprised"); }
    // Takes the token straight to the tile, which is entered 1.2 seconds after the start, however long the token takes to stop there. It
    // appears there when the caller's part, if any, is over.
    engine::Task<> TeleportAvatarAsync(TilePresenter& targetTile, OnTeleportedDelegate onTeleported = {});
    // Takes the token to jail. It stays hidden until the caller's part is over, and for 1.8 seconds at least.
    engine::Task<> SendAvatarToJailAsync(TilePresenter& targetTile, OnTeleportedDelegate onEnteredJail);

private:
    engine::Task<> Teleport(TilePresenter& targetTile, OnTeleportedDelegate onTeleported);
    engine::Task<> TileEntryDelay(TilePresenter& targetTile, float seconds);
    engine::Task<> EnterJail(TilePresenter& jail, OnTeleportedDelegate onEnteredJail, engine::Task<> entryDelay);

    GameAvatarPresenter& m_gameAvatarPresenter;
};

}  // namespace board
