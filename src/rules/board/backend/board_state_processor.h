#pragma once

#include <optional>

#include "rules/board/backend/board_status.h"

namespace board {

struct BoardOwnershipState {
    int Level = 0;
    bool IsOwned = false;  // in the present tier
};

// The saved state of the player's board, as the backend reads it.
class IBoardStateCache {
public:
    virtual ~IBoardStateCache() = default;
    virtual int BoardIndex() const = 0;
    virtual bool HadCompletedAllBoards() const = 0;
    virtual bool IsEndOfContent() const = 0;
    virtual int GetTokenPosition(const std::string& boardId) const = 0;
    // The number of completed tiers.
    virtual int GetBoardLevel(const std::string& boardId) const = 0;
    virtual int GetDuplicatePropertyCount(const std::string& boardId) const = 0;
    virtual BoardOwnershipState GetGroupState(const std::string& groupAbbreviation) const = 0;
    virtual BoardOwnershipState GetPropertyState(const std::string& propertyId) const = 0;
    // How often each thing has happened, from one of the logs that BoardActionHistoryLogIds names.
    virtual ActivityCounts ActionHistory(std::string_view logId) const = 0;
};

struct PropertyPlace {
    int groupIndex = 0;
    int propertyIndex = 0;
};

// The boards' layouts, as the backend reads them. A board that isn't there is an error.
class IBoardConfigProvider {
public:
    static constexpr int EndOfContentBoardIndex = -1;

    virtual ~IBoardConfigProvider() = default;
    virtual std::string GetBoardId(int boardIndex) = 0;
    virtual int GetGroupCount(int boardIndex) = 0;
    virtual std::string GetGroupId(int boardIndex, int groupIndex) = 0;
    virtual std::string GetGroupAbbreviation(int boardIndex, int groupIndex) = 0;
    virtual int GetGroupPropertyCount(int boardIndex, int groupIndex) = 0;
    virtual std::optional<int> TryGetGroupByColor(int boardIndex, int colorIndex) = 0;
    virtual std::string GetPropertyId(int boardIndex, PropertyPlace place) = 0;
    // Where a property lies; an error when it is not on the board.
    virtual PropertyPlace GetProperty(int boardIndex, const std::string& propertyId) = 0;
    virtual std::optional<PropertyPlace> TryGetPropertyAtTile(int boardIndex, int tileIndex) = 0;
};

// Joins saved state and layout for the board in play. It keeps nothing: every answer is of this moment.
class BoardStateProcessor {
public:
    BoardStateProcessor(const IBoardStateCache& state, IBoardConfigProvider& config) : m_state(state), m_config(config) {}

    int GetCurrentTileIndex() const { return m_state.GetTokenPosition(BoardId()); }
    ActivityCounts TileInteractions() const { return m_state.ActionHistory(BoardActionHistoryLogIds::TileInteractions); }

    bool IsPropertyOwned(const std::string& propertyId) const;
    bool IsPropertyOwnedAtTile(int tileIndex) const;
    bool IsGroupOwned(int colorIndex) const;
    // The number of properties: all of them for every completed tier, and those of the present one.
    int GetCurrentPropertyCount() const;

    BoardStatus GetBoardStatus() const;

private:
    int CurrentBoard() const { return m_state.IsEndOfContent() ? IBoardConfigProvider::EndOfContentBoardIndex : m_state.BoardIndex(); }
    std::string BoardId() const { return m_config.GetBoardId(CurrentBoard()); }
    BoardOwnershipState GetGroupState(int board, int groupIndex) const;
    bool IsPropertyOwned(int board, PropertyPlace place) const;

    const IBoardStateCache& m_state;
    IBoardConfigProvider& m_config;
};

}  // namespace board
