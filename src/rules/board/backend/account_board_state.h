#pragma once

#include "rules/account/facets/activity_log.h"
#include "rules/account/facets/board_keys.h"
#include "rules/board/backend/board_state_processor.h"
#include "rules/board/biasing/card_biasing.h"

// What the backend on the device reads, served from the active account and the boards' files.
namespace board {

class CurrentBoardInfoProvider;
class IBoardInfo;
class IBoardInfoService;
class IPropertyInfo;

class GameAccountBoardStateCache : public IBoardStateCache {
public:
    GameAccountBoardStateCache(account::GameAccountProvider& gameAccountService, const CurrentBoardInfoProvider& currentBoard)
        : m_gameAccountService(gameAccountService), m_currentBoard(currentBoard) {}

    int BoardIndex() const override;
    bool HadCompletedAllBoards() const override;
    bool IsEndOfContent() const override;
    int GetTokenPosition(const std::string& boardId) const override { return GetInt(account::BoardKeys::k_tokenPositionPrefix + boardId); }
    int GetBoardLevel(const std::string& boardId) const override { return GetInt(account::BoardKeys::k_boardLevelPrefix + boardId); }
    int GetDuplicatePropertyCount(const std::string& boardId) const override {
        return GetInt(account::BoardKeys::k_duplicateCountPrefix + boardId);
    }
    BoardOwnershipState GetGroupState(const std::string& groupAbbreviation) const override;
    BoardOwnershipState GetPropertyState(const std::string& propertyId) const override;
    ActivityCounts ActionHistory(std::string_view logId) const override;

private:
    int GetInt(const std::string& key) const;
    BoardOwnershipState GetState(const char* levelPrefix, const char* tagPrefix, const std::string& id) const;

    account::GameAccountProvider& m_gameAccountService;
    const CurrentBoardInfoProvider& m_currentBoard;
};

class GameBoardConfigProvider : public IBoardConfigProvider {
public:
    explicit GameBoardConfigProvider(IBoardInfoService& boardInfoService) : m_boardInfoService(boardInfoService) {}

    std::string GetBoardId(int boardIndex) override;
    int GetGroupCount(int boardIndex) override;
    std::string GetGroupId(int boardIndex, int groupIndex) override;
    std::string GetGroupAbbreviation(int boardIndex, int groupIndex) override;
    int GetGroupPropertyCount(int boardIndex, int groupIndex) override;
    std::optional<int> TryGetGroupByColor(int boardIndex, int colorIndex) override;
    std::string GetPropertyId(int boardIndex, PropertyPlace place) override;
    PropertyPlace GetProperty(int boardIndex, const std::string& propertyId) override;
    std::optional<PropertyPlace> TryGetPropertyAtTile(int boardIndex, int tileIndex) override;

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
