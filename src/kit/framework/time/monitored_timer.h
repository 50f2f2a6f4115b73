#pragma once

#include <cstdint>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"
#include "kit/framework/time/timer.h"

namespace framework {

enum class ExpiryLatchState { WillNotExpire, WillExpire, ExpiringNow, AlreadyExpired };

// Tells of a timer's changes, and of its expiry once: when somebody checks for it.
class MonitoredTimer : public engine::Living, public ITimer {
public:
    explicit MonitoredTimer(ITimer& timer);

    std::int64_t ID() const { return m_id; }
    // The expiry time as of the last start, resume or new duration; year 1 after a pause or reset.
    engine::DateTime CachedExpiryTime() const { return m_cachedExpiryTime; }
    // Raises TimerExpiredEvent at the first check after the expiry.
    ExpiryLatchState CheckForExpiry();

    engine::Listeners<MonitoredTimer&> TimerStartedEvent;
    engine::Listeners<MonitoredTimer&> TimerPausedEvent;
    engine::Listeners<MonitoredTimer&> TimerResumedEvent;
    engine::Listeners<MonitoredTimer&> TimerExpiredEvent;
    engine::Listeners<MonitoredTimer&> TimerDurationChangedEvent;

    std::string Name() const override { return m_timer.Name(); }
    engine::DateTime StartTime() const override { return m_timer.StartTime(); }
    engine::TimeSpan Duration() const override { return m_timer.Duration(); }
    engine::DateTime PausedSince() const override { return m_timer.PausedSince(); }
    engine::TimeSpan TimePaused() const override { return m_timer.TimePaused(); }
    engine::TimeSpan TimeElapsed() const override { return m_timer.TimeElapsed(); }
    engine::TimeSpan TimeRemaining() const override { return m_timer.TimeRemaining(); }
    engine::DateTime ExpiryTime() const override { return m_timer.ExpiryTime(); }
    engine::DateTime Now() const override { return m_timer.Now(); }
    bool Started() const override { return m_timer.Started(); }
    bool Running() const override { return m_timer.Running(); }
    bool Paused() const override { return m_timer.Paused(); }
    bool Expired() const override { return m_timer.Expired(); }

    bool SetDuration(engine::TimeSpan duration) override;
    bool Start() override;
    bool Pause() override;
    bool Resume() override;
    // Resets the timer, and removes the listeners of TimerExpiredEvent without calling them.
    void Reset() override;
    void Destroy() override;
    std::string DebugString() const override;

private:
    ITimer& m_timer;
    const std::int64_t m_id;
    engine::DateTime m_cachedExpiryTime;
    bool m_expiryLatch = false;
};

// Checks each frame which of its timers have expired, in the order in which they do.
class TimerMonitoringService : public engine::Living, public IService, public IUpdateSubscriber {
public:
    // Adds and removes timers by name; a name that is taken, unknown or another timer's is an error.
    void AddTimer(MonitoredTimer& timer);
    void RemoveTimer(MonitoredTimer& timer);

    void Update() override;

private:
    void InsertInOrder(MonitoredTimer& timer);
    void TakeOut(MonitoredTimer& timer) {
        std::erase_if(m_timersInOrderOfExpectedExpiry, [&](const auto& present) { return !present || present == &timer; });
    }

    engine::OrderedMap<std::string, engine::Ref<MonitoredTimer>> m_timers;
    engine::List<engine::Ref<MonitoredTimer>> m_timersInOrderOfExpectedExpiry;
};

}  // namespace framework
