#pragma once

#include "rules/board/framework/main_controller.h"

namespace board {

class BoardTravelSettings;
class IBoardInfo;

// The walk of the player's token: one run-up, hops at the pace of the travel curve, a light on each tile. A listener to the tiles
// may pause it, and it then holds right after that tile's trigger. The token is a GameAvatarPresenter.
class BoardTraversal : public ForwardTraversal {
public:
    BoardTraversal(const BoardTravelSettings& boardTravelSettings, const IBoardInfo& boardInfo)
        : m_boardTravelSettings(boardTravelSettings), m_boardInfo(boardInfo) {}

    engine::Task<> TraverseAsync(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue) override;
    // Holds the walk, or lets it go on. Whoever pauses it must let it go again.
    void SetPauseState(bool state) { m_pauseState = state; }

protected:
    engine::Task<> MoveAvatarAsync(AvatarPresenter& avatar, TilePresenter& targetTile) override;

private:
    engine::Task<> WalkTiles(BoardPresenter& board, AvatarPresenter& avatar, int rolledValue);
    engine::Task<> TriggerAndHold(TilePresenter& tile, const char* behaviourType);
    engine::Task<> PauseWait();
    engine::Task<> HighlightCeremony(TilePresenter& tile);

    const BoardTravelSettings& m_boardTravelSettings;
    const IBoardInfo& m_boardInfo;
    bool m_pauseState = false;
};

}  // namespace board
