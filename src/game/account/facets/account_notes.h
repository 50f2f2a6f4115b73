#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "game/account/game_account_provider.h"

namespace board {
class IBoardInfoService;
class IPropertyInfo;
}  // namespace board

namespace account {

enum class AddPropertyResultEnum;

// How far an account has come, in words, for a player who has to choose between two of them.
class GameAccountSummary : public engine::Living {
public:
    GameAccountSummary(GameAccount& account, board::IBoardInfoService& boardInfoService);

    // By itself with each new deed. False when the board's data isn't there.
    bool TryUpdateBoardSummary();
    // Before each save.
    void UpdateLevelSummary();
    void UpdateMoneySummary();

    // Empty before the first update.
    std::string GetBoardSummary() const;
    std::string GetLevelSummary() const;
    std::string GetMoneySummary() const;

private:
    void OnPropertyAdded(const board::IPropertyInfo&, AddPropertyResultEnum, std::string_view) { TryUpdateBoardSummary(); }

    GameAccount& m_gameAccount;
    board::IBoardInfoService& m_boardInfoService;
};

enum class DataDeletionRequestState { Unknown, NotRequired, RequestMade, Succeeded, Failed };

// What became of the player's wish to have all data deleted, here and at the partner firm. Each change is saved on the device.
class GameAccountDataDeletion {
public:
    explicit GameAccountDataDeletion(GameAccount& account) : m_gameAccount(account) {}

    DataDeletionRequestState GetGmRequestState() const;
    void SetGmRequestState(DataDeletionRequestState state);
    DataDeletionRequestState GetZendryRequestState() const;
    void SetZendryRequestState(DataDeletionRequestState state);
    // The request's id, made when it is first asked for.
    std::string GetDataDeletionGUID();

private:
    GameAccount& m_gameAccount;
};

// When the player last went to the shop of their own will.
class GameAccountStoreVisitHistory {
public:
    explicit GameAccountStoreVisitHistory(GameAccount& account) : m_gameAccount(account) {}

    std::optional<engine::DateTime> TryGetLastElectiveStoreVisitTime() const;
    void SetLastElectiveStoreVisitTime(engine::DateTime time);

private:
    GameAccount& m_gameAccount;
};

// Counts things by name: visits to tiles, cards drawn.
class ActivityLog {
public:
    ActivityLog(std::string_view id, GameAccountProvider& gameAccountService);

    void LogActivity(std::string_view activity);
    int GetActivityCount(std::string_view activity) const;
    void ResetActivity(std::string_view activity);
    void ResetAllActivities();

    // Those that have been counted.
    static engine::OrderedMap<std::string, int> GetActivityCounts(foundation::IBufferedDataProvider& data, std::string_view logId);

private:
    const std::string m_keyPrefix;
    GameAccountProvider& m_gameAccountService;
};

}  // namespace account
