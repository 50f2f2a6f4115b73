#include "game/analytics/sessions/session_tracker_service.h"

#include "engine/base/numbers.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/time_provider.h"
#include "services/analytics/analytics_service.h"

namespace analytics {

int SessionTrackerService::DaysSinceFirstLaunch() const {
    if (m_sessionModel.FirstStart().ticks == 0) return 0;
    return static_cast<int>((m_timeProvider.UtcNow() - m_sessionModel.FirstStart()).ticks / engine::TimeSpan::k_ticksPerDay);
}

void SessionTrackerService::SendSessionSignal() {
    const engine::DateTime now = m_timeProvider.UtcNow();
    if (m_sessionModel.SessionCount() > 0) {
        if (m_timeProvider.IsCertain() && m_sessionModel.FirstStart() > now) m_sessionModel.SetFirstStart(now);  // the clock was ahead then
        m_signals.Fire(SessionAccountSignal{m_sessionModel});
        return;
    }
    m_signals.Fire(FirstLaunchSignal{m_sessionModel});
    m_sessionModel.SetFirstStart(now);
}

bool SessionTrackerService::TrySendRetentionSignal() {
    const int day = DaysSinceFirstLaunch();
    if (m_sessionModel.LastRetentionCheckDay() >= day) return false;
    m_signals.Fire(RetentionSignal{day});
    m_sessionModel.SetLastRetentionCheckDay(day);
    return true;
}

void SessionTrackerService::StartNewSession() {
    if (std::exchange(m_sessionStarted, true)) return;
    m_sessionModel.SetSessionCount(m_sessionModel.SessionCount() + 1);
    m_sessionModel.SetSessionDuration(0);
    m_sessionModel.SetSessionStart(m_timeProvider.UtcNow());
}

void SessionTrackerService::AppGainedFocus() {
    if (m_sessionStarted) m_sessionModel.SetSessionStart(m_timeProvider.UtcNow());
}

void SessionTrackerService::AppLostFocus() {
    if (!m_sessionStarted || m_sessionModel.SessionStart().ticks == 0) return;
    // The trusted time may have been put right meanwhile.
    const double seconds = std::max((m_timeProvider.UtcNow() - m_sessionModel.SessionStart()).TotalSeconds(), 0.0);
    m_sessionModel.SetSessionDuration(m_sessionModel.SessionDuration() + engine::ToInt(engine::RoundHalfEven(seconds)));
    m_sessionModel.SetSessionStart({});
}

}  // namespace analytics
