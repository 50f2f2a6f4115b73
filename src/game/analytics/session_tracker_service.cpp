#include "game/analytics/session_tracker_service.h"

#include "engine/base/numbers.h"
#include "game/account/game_account.h"
#include "kit/framework/signals/signal_service.h"

namespace analytics {

GameAccountSessionModel& SessionTrackerService::SessionModel() const { return m_gameAccountService.Account().SessionModel(); }

int SessionTrackerService::DaysSinceFirstLaunch() const {
    return static_cast<int>((m_timeProvider.UtcNow() - SessionModel().FirstStart()).ticks / engine::TimeSpan::k_ticksPerDay);
}

void SessionTrackerService::SendSessionSignal() {
    GameAccountSessionModel& model = SessionModel();
    if (model.SessionCount() > 0) {
        m_signals.Fire(SessionAccountSignal{model});
        return;
    }
    m_signals.Fire(FirstLaunchSignal{model});
    model.SetFirstStart(m_timeProvider.UtcNow());
}

void SessionTrackerService::TrySendRetentionSignal() {
    const int day = DaysSinceFirstLaunch();
    if (SessionModel().LastRetentionCheckDay() >= day) return;
    m_signals.Fire(RetentionSignal{day});
    SessionModel().SetLastRetentionCheckDay(day);
}

bool SessionTrackerService::TrySendNewSessionEvent() {
    if (m_sessionStarted) return false;
    SendSessionSignal();
    TrySendRetentionSignal();
    StartNewSession();
    return true;
}

void SessionTrackerService::StartNewSession() {
    if (std::exchange(m_sessionStarted, true)) return;
    GameAccountSessionModel& model = SessionModel();
    model.SetSessionCount(model.SessionCount() + 1);
    model.SetSessionDuration(0);
    model.SetSessionStart(m_timeProvider.UtcNow());
}

void SessionTrackerService::AppGainedFocus() {
    if (m_sessionStarted) SessionModel().SetSessionStart(m_timeProvider.UtcNow());
}

void SessionTrackerService::AppLostFocus() {
    if (!m_sessionStarted || SessionModel().SessionStart().ticks == 0) return;
    GameAccountSessionModel& model = SessionModel();
    // The trusted time may have been put right meanwhile.
    const double seconds = std::max((m_timeProvider.UtcNow() - model.SessionStart()).TotalSeconds(), 0.0);
    model.SetSessionDuration(model.SessionDuration() + engine::ToInt(engine::RoundHalfEven(seconds)));
    model.SetSessionStart({});
}

}  // namespace analytics
