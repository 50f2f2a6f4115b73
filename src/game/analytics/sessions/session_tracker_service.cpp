#include "game/analytics/sessions/session_tracker_service.h"

#include "engine/app/device_clock.h"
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
        // corrects saved times that lie in the future: the clock may have been ahead in an earlier run
        if (m_timeProvider.IsCertain()) {
            if (m_sessionModel.FirstStart() > now) m_sessionModel.SetFirstStart(now);
            if (m_sessionModel.LastRetentionCheckDay() > DaysSinceFirstLaunch())
                m_sessionModel.SetLastRetentionCheckDay(DaysSinceFirstLaunch());
        }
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
    m_sessionStarted = true;
    m_secondsInFocus = 0;
    m_sessionModel.SetSessionCount(m_sessionModel.SessionCount() + 1);
    m_sessionModel.SetSessionDuration(0);
    AppGainedFocus();
}

int SessionTrackerService::SecondsInFocus() const {
    if (!m_uptimeAtFocus) return m_secondsInFocus;
    return m_secondsInFocus + engine::ToInt(engine::RoundHalfEven((m_clock.Uptime() - *m_uptimeAtFocus).TotalSeconds()));
}

void SessionTrackerService::Update() {
    // A player who begins anew after a sign-out has no session yet, and so no duration.
    if (!m_uptimeAtFocus || m_sessionModel.SessionCount() == 0) return;
    if (const int seconds = SecondsInFocus(); seconds != m_sessionModel.SessionDuration()) m_sessionModel.SetSessionDuration(seconds);
}

void SessionTrackerService::AppGainedFocus() {
    if (!m_sessionStarted) return;
    m_uptimeAtFocus = m_clock.Uptime();
    m_sessionModel.SetSessionStart(m_timeProvider.UtcNow());
}

void SessionTrackerService::AppLostFocus() {
    if (!m_uptimeAtFocus) return;
    Update();
    m_secondsInFocus = SecondsInFocus();
    m_uptimeAtFocus.reset();
    m_sessionModel.SetSessionStart({});
}

}  // namespace analytics
