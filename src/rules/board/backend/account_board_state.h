#pragma once

#include <optional>

#include "rules/account/facets/activity_log.h"
#include "rules/account/facets/board_keys.h"
#include "rules/board/backend/board_status.h"
#include "rules/board/biasing/card_biasing.h"

// What the backend on the device reads, served from the active account and the boards' files.
namespace board {

class CurrentBoardInfoProvider;
class IBoardInfo;
class IBoardInfoService;

struct BoardOwnershipState {
    int Level = 0;
    bool IsOwned = false;  // whether the player owns the property, or the group, in the present tier
};

struct PropertyPlace {
    int groupIndex = 0;
    int propertyIndex = 0;
};

// The saved state of the player's board, as the backend reads it.
class GameAccountBoardStateCache {
public:
    GameAccountBoardStateCache(account::GameAccountProvider& gameAccountService, const CurrentBoardInfoProvider& currentBoard)
        : m_gameAccountService(gameAccountService), m_currentBoard(currentBoard) {}

    int BoardIndex() const;
    bool HadCompletedAllBoards() const;
    bool IsEndOfContent() const;
    int GetTokenPosition(const std::string& boardId) const { return GetInt(account::BoardKeys::k_tokenPositionPrefix + boardId); }
    // The number of completed tiers.
    int GetBoardLevel(const std::string& boardId) const { return GetInt(account::BoardKeys::k_boardLevelPrefix + boardId); }
    int GetDuplicatePropertyCount(const std::string& boardId) const { return GetInt(account::BoardKeys::k_duplicateCountPrefix + boardId); }
    BoardOwnershipState GetGroupState(const std::string& groupAbbreviation) const;
    BoardOwnershipState GetPropertyState(const std::string& propertyId) const;
    // How often each thing has happened, from one of the logs that BoardActionHistoryLogIds names.
    ActivityCounts ActionHistory(std::string_view logId) const;

private:
    int GetInt(const std::string& key) const;
    BoardOwnershipState GetState(const char* levelPrefix, const char* tagPrefix, const std::string& id) const;

    account::GameAccountProvider& m_gameAccountService;
    const CurrentBoardInfoProvider& m_currentBoard;
};

// The boards' layouts, as the backend reads them. A board that isn't there is an error.
class GameBoardConfigProvider {
public:
    static constexpr int EndOfContentBoardIndex = -1;

    explicit GameBoardConfigProvider(IBoardInfoService& boardInfoService) : m_boardInfoService(boardInfoService) {}

    std::string GetBoardId(int boardIndex);
    int GetGroupCount(int boardIndex);
    std::string GetGroupId(int boardIndex, int groupIndex);
    std::string GetGroupAbbreviation(int boardIndex, int groupIndex);
    int GetGroupPropertyCount(int boardIndex, int groupIndex);
    std::optional<int> TryGetGroupByColor(int boardIndex, int colorIndex);
    std::string GetPropertyId(int boardIndex, PropertyPlace place);
    // Where a property lies; an error when it is not on the board.
    PropertyPlace GetProperty(int boardIndex, const std::string& propertyId);
    std::optional<PropertyPlace> TryGetPropertyAtTile(int boardIndex, int tileIndex);

private:
    const IBoardInfo& GetBoard(int boardIndex);

    IBoardInfoService& m_boardInfoService;
};

// Counts drawn cards in the account, so that the counts outlive the run.
class PersistentCardSelectionTracker : public ICardSelectionTracker {
public:
    PersistentCardSelectionTracker(std::string_view logId, account::GameAccountProvider& gameAccountService)
        : m_activityLog(logId, gameAccountService) {}

    void RecordSelection(const std::string& cardId) override { m_activityLog.LogActivity(cardId); }
    int GetSelectionCount(const std::string& cardId) const override { return m_activityLog.GetActivityCount(cardId); }
    void Reset() override { m_activityLog.ResetAllActivities(); }

private:
    account::ActivityLog m_activityLog;
};

}  // namespace board
