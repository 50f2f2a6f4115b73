#pragma once

#include "kit/foundation/account/account_service.h"

namespace account {
class GameAccount;
using GameAccountProvider = foundation::AccountService<GameAccount>;
}  // namespace account

namespace framework {
class ITimeProvider;
class SignalService;
}  // namespace framework

namespace analytics {

class GameAccountSessionModel;

// The player starts the game: for the first time, or again.
struct FirstLaunchSignal {
    const GameAccountSessionModel& SessionModel;
};
struct SessionAccountSignal {
    const GameAccountSessionModel& SessionModel;
};
// For the first time on that day, counted from the first launch.
struct RetentionSignal {
    int Day;
};

// Counts the player's sessions, and the time in which they really play. All needs an active account.
class SessionTrackerService : public engine::Living, public framework::IService, public framework::IAppFocusSubscriber {
public:
    SessionTrackerService(account::GameAccountProvider& gameAccountService, const framework::ITimeProvider& timeProvider,
                          const framework::SignalService& signals)
        : m_gameAccountService(gameAccountService), m_timeProvider(timeProvider), m_signals(signals) {}

    // When a level or the board is ready to be played. True for the first of a run, with which the session begins.
    bool TrySendNewSessionEvent();
    // What that does, in this order. Only the first StartNewSession of a run counts.
    void SendSessionSignal();
    void TrySendRetentionSignal();
    void StartNewSession();
    bool SessionStarted() const { return m_sessionStarted; }

    int DaysSinceFirstLaunch() const;

    void AppGainedFocus() override;
    void AppLostFocus() override;

private:
    GameAccountSessionModel& SessionModel() const;

    account::GameAccountProvider& m_gameAccountService;
    const framework::ITimeProvider& m_timeProvider;
    const framework::SignalService& m_signals;
    bool m_sessionStarted = false;
};

}  // namespace analytics
