/*
 * Keeps a clock of whole seconds and tells monitors when their target time comes. A new monitor
 * waits in m_added until Update sees a new second; then it is sorted into the local or UTC list,
 * due monitors are fired from the front, and the remaining ones that want ticks are told.
 * References to destroyed monitors turn empty and are skipped or swept out.
 */
#include "kit/framework/time/wall_clock.h"

#include "engine/app/device_clock.h"

namespace framework {

using engine::DateTime;
using engine::DateTimeKind;
using engine::TimeSpan;

TimeSpan WallClockTime::TimeRemaining() const {
    return std::max(m_targetTime - m_wallClock.GetClockLocalOrUtc(m_targetTime.kind), TimeSpan());
}

MonitoredWallClockTime::MonitoredWallClockTime(WallClockService& wallClock, DateTime targetTime, bool wantsTicks)
    : m_time(wallClock, targetTime), m_wantsTicks(wantsTicks) {
    // Goes to the waiting list only, so a listener may create monitors while the service fires
    // others.
    if (!m_time.Expired()) wallClock.m_added.Add(this);
}

WallClockService::WallClockService(const ITimeProvider& timeProvider, const engine::IDeviceClock& device)
    : m_timeProvider(timeProvider), m_device(device) {
    // Sets the clock at once, so that monitors created before the first update compare with a real
    // time.
    TickClock();
}

void WallClockService::SetDebugOffset(TimeSpan offset) {
    m_debugOffset = offset;
    m_isDebugOffsetDirty = true;
}

bool WallClockService::TickClock() {
    const DateTime now = m_device.UtcNow() + m_debugOffset;
    // At a clock of 12:00:05, a device time of 12:00:05.7 is no tick, while 12:00:06.2 gives
    // 12:00:06. A device set back makes the clock stand still until it catches up; a new debug
    // offset gets past this check and can move it back.
    if (now < m_clockUtc + TimeSpan::Seconds(1) && !m_isDebugOffsetDirty) return false;
    m_clockUtc = {now.ticks - now.ticks % TimeSpan::k_ticksPerSecond, DateTimeKind::Utc};
    m_clockLocal = m_clockUtc + m_debugOverrideTimeZone.value_or(m_device.UtcOffset());
    m_clockLocal.kind = DateTimeKind::Local;
    m_isDebugOffsetDirty = false;
    return true;
}

void WallClockService::Update() {
    if (!TickClock()) return;
    ListAdded();
    FireExpired(m_timeoutsLocal, m_clockLocal);
    FireExpired(m_timeoutsUtc, m_clockUtc);
    for (const auto& monitor : Monitors(m_ticked)) {
        if (monitor) monitor->TickedEvent.RaiseEach("TickedEvent", *monitor);
    }
}

void WallClockService::ListAdded() {
    for (const auto& monitor : std::exchange(m_added, {})) {
        if (!monitor) continue;
        const DateTime target = monitor->Time().TargetTime();
        Monitors& timeouts = target.kind == DateTimeKind::Local ? m_timeoutsLocal : m_timeoutsUtc;
        // The place is before the first later target, so monitors with equal targets keep the
        // order in which they were added.
        const auto place = std::find_if(timeouts.begin(), timeouts.end(),
                                        [&](const auto& present) { return present && present->Time().TargetTime() > target; });
        timeouts.insert(place, monitor);
        if (monitor->m_wantsTicks) m_ticked.Add(monitor);
    }
    const auto isGone = [](const auto& monitor) { return !monitor; };
    std::erase_if(m_timeoutsLocal, isGone);
    std::erase_if(m_timeoutsUtc, isGone);
    std::erase_if(m_ticked, isGone);
}

void WallClockService::FireExpired(Monitors& timeouts, DateTime clock) {
    const auto due = std::find_if(timeouts.begin(), timeouts.end(),
                                  [&](const auto& monitor) { return monitor && monitor->Time().TargetTime() > clock; });
    const Monitors expired(timeouts.begin(), due);
    // Due monitors leave the list before any listener runs, so none is fired twice. A target equal
    // to the clock counts as due.
    timeouts.erase(timeouts.begin(), due);
    for (const auto& monitor : expired) {
        // Taken out first, or Update would raise TickedEvent for it again in the same second. The
        // reference is tested before each step because a listener may destroy the monitor.
        if (monitor) m_ticked.Remove(monitor);
        if (monitor) monitor->TickedEvent.RaiseEach("TickedEvent", *monitor);
        if (monitor) monitor->ExpiredEvent.RaiseEach("ExpiredEvent", *monitor);
    }
}

}  // namespace framework
