#pragma once

#include <optional>

#include "engine/base/task.h"
#include "kit/foundation/account/account_service.h"
#include "rules/account/game_account_provider.h"
#include "rules/board/backend/board_status.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace board {

class BoardBackendService;
class CurrentBoardInfoProvider;
class IBoardInfo;
class IGlobalBoardSettings;

// Writes what the backend says of a board into the account: all of it or, when anything doesn't fit, nothing and an error.
class BoardStatusApplier : public engine::Living {
public:
    // Writes the status into the account, and saves on the device when that changed something.
    engine::Task<> ApplyAsync(std::shared_ptr<account::GameAccount> account, engine::Maybe<const IBoardInfo> board, BoardStatus status);
    // Writes the board's state into the data; true when a value changed.
    static bool ApplyToData(foundation::IBufferedDataProvider& data, const IBoardInfo& board, const BoardStatus& status);
};

// Keeps the account in line with the board's backend: it asks whenever the player comes back or another account becomes active.
class BoardStatusService : public engine::Living, public framework::IService, public framework::IAppFocusSubscriber {
public:
    BoardStatusService(BoardBackendService& backend, account::GameAccountProvider& accountProvider,
                       const IGlobalBoardSettings& globalBoardSettings, const CurrentBoardInfoProvider& boardInfoProvider);

    // Asks for the board's status without waiting for it. Only the last of several requests counts. Nothing is asked before the
    // tutorial's main course is complete.
    void RequestStatus(const std::string& accountId);
    void RequestStatusOfActiveAccount();
    const std::optional<BoardStatus>& LastFetchedStatus() const { return m_status; }

    void AppGainedFocus() override { RequestStatusOfActiveAccount(); }
    void AppLostFocus() override {}
    void Release();

private:
    void OnActiveAccountChanged(account::GameAccount& account);
    engine::Task<> RefreshAsync();

    BoardBackendService& m_backend;
    account::GameAccountProvider& m_accountProvider;
    const IGlobalBoardSettings& m_globalBoardSettings;
    const CurrentBoardInfoProvider& m_boardInfoProvider;
    BoardStatusApplier m_applier;
    std::optional<BoardStatus> m_status;
    int m_requestVersion = 0;
};

}  // namespace board
