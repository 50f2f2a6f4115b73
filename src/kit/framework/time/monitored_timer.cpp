#include "kit/framework/time/monitored_timer.h"

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"

namespace framework {

using foundation::LogUtils;

namespace {

std::int64_t s_nextId = 0;

}  // namespace

MonitoredTimer::MonitoredTimer(ITimer& timer) : m_timer(timer), m_id(s_nextId++) {
    if (timer.Running()) m_cachedExpiryTime = timer.ExpiryTime();
}

ExpiryLatchState MonitoredTimer::CheckForExpiry() {
    if (m_expiryLatch) return ExpiryLatchState::AlreadyExpired;
    if (!Expired()) return Running() ? ExpiryLatchState::WillExpire : ExpiryLatchState::WillNotExpire;
    m_expiryLatch = true;
    TimerExpiredEvent.Raise(*this);
    return ExpiryLatchState::ExpiringNow;
}

bool MonitoredTimer::SetDuration(engine::TimeSpan duration) {
    if (!m_timer.SetDuration(duration)) return false;
    m_cachedExpiryTime = ExpiryTime();
    TimerDurationChangedEvent.Raise(*this);
    return true;
}

bool MonitoredTimer::Start() {
    if (!m_timer.Start()) return false;
    m_expiryLatch = false;
    m_cachedExpiryTime = ExpiryTime();
    TimerStartedEvent.Raise(*this);
    return true;
}

bool MonitoredTimer::Pause() {
    if (!m_timer.Pause()) return false;
    m_cachedExpiryTime = {};
    TimerPausedEvent.Raise(*this);
    return true;
}

bool MonitoredTimer::Resume() {
    if (!m_timer.Resume()) return false;
    m_cachedExpiryTime = ExpiryTime();
    TimerResumedEvent.Raise(*this);
    return true;
}

void MonitoredTimer::Reset() {
    TimerExpiredEvent.Clear();
    m_expiryLatch = false;
    m_cachedExpiryTime = {};
    m_timer.Reset();
}

void MonitoredTimer::Destroy() {
    Reset();
    m_timer.Destroy();
}

std::string MonitoredTimer::DebugString() const { return m_timer.DebugString() + "  Expiry Latch " + (m_expiryLatch ? "True" : "False"); }

void TimerMonitoringService::AddTimer(MonitoredTimer& timer) {
    if (const auto* ended = m_timers.Find(timer.Name()); ended && !*ended) m_timers.Remove(timer.Name());
    if (!m_timers.TryAdd(timer.Name(), &timer)) LogUtils::ErrorLog("timer with name " + timer.Name() + " already added");
    timer.TimerStartedEvent.Add(this, &TimerMonitoringService::InsertInOrder);
    timer.TimerResumedEvent.Add(this, &TimerMonitoringService::InsertInOrder);
    timer.TimerPausedEvent.Add(this, &TimerMonitoringService::TakeOut);
    timer.TimerDurationChangedEvent.Add(this, &TimerMonitoringService::InsertInOrder);
    if (timer.Running()) {
        InsertInOrder(timer);
    } else {
        timer.CheckForExpiry();
    }
}

void TimerMonitoringService::RemoveTimer(MonitoredTimer& timer) {
    const auto* stored = m_timers.Find(timer.Name());
    if (!stored) LogUtils::ErrorLog("no timer with name " + timer.Name() + " to remove");
    if (*stored != &timer) LogUtils::ErrorLog("stored timer with name " + timer.Name() + " does not match input parameter timer");
    timer.TimerStartedEvent.Remove(this, &TimerMonitoringService::InsertInOrder);
    timer.TimerResumedEvent.Remove(this, &TimerMonitoringService::InsertInOrder);
    timer.TimerPausedEvent.Remove(this, &TimerMonitoringService::TakeOut);
    timer.TimerDurationChangedEvent.Remove(this, &TimerMonitoringService::InsertInOrder);
    TakeOut(timer);
    m_timers.Remove(timer.Name());
}

// Puts the timer at its place by expiry time, whether it was listed before or not.
void TimerMonitoringService::InsertInOrder(MonitoredTimer& timer) {
    TakeOut(timer);
    if (timer.CachedExpiryTime().ticks == 0) return;
    const auto place = std::find_if(m_timersInOrderOfExpectedExpiry.begin(), m_timersInOrderOfExpectedExpiry.end(),
                                    [&](const auto& present) { return present->CachedExpiryTime() >= timer.CachedExpiryTime(); });
    m_timersInOrderOfExpectedExpiry.insert(place, &timer);
}

void TimerMonitoringService::Update() {
    while (!m_timersInOrderOfExpectedExpiry.empty()) {
        // The timer is taken out of the list before its expiry is checked, as a listener may start it again.
        const engine::Ref<MonitoredTimer> first = m_timersInOrderOfExpectedExpiry.front();
        m_timersInOrderOfExpectedExpiry.erase(m_timersInOrderOfExpectedExpiry.begin());
        if (!first) continue;
        ExpiryLatchState state = ExpiryLatchState::ExpiringNow;
        engine::Guarded("TimerExpiredEvent", [&] { state = first->CheckForExpiry(); });
        if (state == ExpiryLatchState::WillExpire) {
            m_timersInOrderOfExpectedExpiry.insert(m_timersInOrderOfExpectedExpiry.begin(), first);
            return;
        }
        if (state != ExpiryLatchState::ExpiringNow) {
            LogUtils::ErrorLog("timer in expected expiry list with expiry latch state " + engine::EnumName(state) + ". Removing", true);
        }
    }
}

}  // namespace framework
