#pragma once

#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"
#include "kit/framework/time/time_provider.h"

namespace engine {
class IDeviceClock;
}

namespace framework {

class WallClockService;

// A moment on the wall clock, in local time or UTC as its kind says.
class WallClockTime {
public:
    WallClockTime(const WallClockService& wallClock, engine::DateTime targetTime) : m_wallClock(wallClock), m_targetTime(targetTime) {}

    engine::DateTime TargetTime() const { return m_targetTime; }
    // The time from now until the target time, never below zero.
    engine::TimeSpan TimeRemaining() const;
    bool Expired() const { return TimeRemaining().ticks == 0; }
    std::string ToText() const { return TimeRemaining().ToText(); }

    friend auto operator<=>(const WallClockTime& a, const WallClockTime& b) { return a.m_targetTime <=> b.m_targetTime; }
    friend bool operator==(const WallClockTime& a, const WallClockTime& b) { return a.m_targetTime == b.m_targetTime; }

private:
    const WallClockService& m_wallClock;
    const engine::DateTime m_targetTime;
};

// Tells when its moment has come and, if wanted, of each second until then. It reports from the next tick of the clock on,
// until it is destroyed; one whose moment has passed already reports nothing.
class MonitoredWallClockTime : public engine::Living {
public:
    MonitoredWallClockTime(WallClockService& wallClock, engine::DateTime targetTime, bool wantsTicks = true);

    const WallClockTime& Time() const { return m_time; }

    // TickedEvent is raised with each second, the last time just before the expiry.
    engine::Listeners<MonitoredWallClockTime&> TickedEvent;
    engine::Listeners<MonitoredWallClockTime&> ExpiredEvent;

private:
    friend class WallClockService;

    const WallClockTime m_time;
    const bool m_wantsTicks;
};

// The device's clock in whole seconds, in UTC and local time, with an offset for trying things out; it never goes back
// because the device's does. It also passes the trusted time on to those who keep accounts.
class WallClockService : public IService, public IUpdateSubscriber, public ITimeProvider {
public:
    WallClockService(const ITimeProvider& timeProvider, const engine::IDeviceClock& device);

    // The trusted time, not the device's.
    engine::DateTime UtcNow() const override { return m_timeProvider.UtcNow(); }
    bool IsCertain() const override { return m_timeProvider.IsCertain(); }

    engine::DateTime ClockUtc() const { return m_clockUtc; }
    engine::DateTime ClockLocal() const { return m_clockLocal; }
    engine::DateTime GetClockLocalOrUtc(engine::DateTimeKind kind) const {
        return kind == engine::DateTimeKind::Local ? m_clockLocal : m_clockUtc;
    }

    // What testers add to the device's clock, from the next update on.
    engine::TimeSpan DebugOffset() const { return m_debugOffset; }
    void SetDebugOffset(engine::TimeSpan offset);
    // The local time's distance from UTC, in place of the device's.
    void SetDebugOverrideTimeZone(std::optional<engine::TimeSpan> offset) { m_debugOverrideTimeZone = offset; }

    void Update() override;

private:
    friend class MonitoredWallClockTime;
    using Monitors = engine::List<engine::Ref<MonitoredWallClockTime>>;

    bool TickClock();
    void ListAdded();
    void FireExpired(Monitors& timeouts, engine::DateTime clock);

    const ITimeProvider& m_timeProvider;
    const engine::IDeviceClock& m_device;
    engine::DateTime m_clockUtc;
    engine::DateTime m_clockLocal;
    engine::TimeSpan m_debugOffset;
    bool m_isDebugOffsetDirty = false;
    std::optional<engine::TimeSpan> m_debugOverrideTimeZone;

    Monitors m_added;          // monitors that are sorted into the other lists at the next tick
    Monitors m_timeoutsLocal;  // this list and the next one are sorted by target time
    Monitors m_timeoutsUtc;
    Monitors m_ticked;
};

}  // namespace framework
