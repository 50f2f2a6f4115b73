#pragma once

#include "rules/board/backend/account_board_state.h"

namespace board {

// Joins saved state and layout for the board in play. It keeps nothing: every answer is of this moment.
class BoardStateProcessor {
public:
    BoardStateProcessor(const GameAccountBoardStateCache& state, GameBoardConfigProvider& config) : m_state(state), m_config(config) {}

    int GetCurrentTileIndex() const { return m_state.GetTokenPosition(BoardId()); }
    ActivityCounts TileInteractions() const { return m_state.ActionHistory(BoardActionHistoryLogIds::TileInteractions); }

    bool IsPropertyOwned(const std::string& propertyId) const;
    bool IsPropertyOwnedAtTile(int tileIndex) const;
    bool IsGroupOwned(int colorIndex) const;
    // The number of properties: all of them for every completed tier, and those of the present one.
    int GetCurrentPropertyCount() const;

    BoardStatus GetBoardStatus() const;

private:
    int CurrentBoard() const { return m_state.IsEndOfContent() ? GameBoardConfigProvider::EndOfContentBoardIndex : m_state.BoardIndex(); }
    std::string BoardId() const { return m_config.GetBoardId(CurrentBoard()); }
    BoardOwnershipState GetGroupState(int board, int groupIndex) const;
    bool IsPropertyOwned(int board, PropertyPlace place) const;

    const GameAccountBoardStateCache& m_state;
    GameBoardConfigProvider& m_config;
};

}  // namespace board
