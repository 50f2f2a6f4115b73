#include "engine/app/device_clock.h"

#include <ctime>

namespace engine {

namespace {

std::int64_t TicksOf(clockid_t clock) {
    timespec now{};
    if (clock_gettime(clock, &now) != 0) return 0;
    return now.tv_sec * TimeSpan::k_ticksPerSecond + now.tv_nsec / 100;
}

}  // namespace

DateTime DeviceClock::UtcNow() const { return {DateTime::k_unixEpochTicks + TicksOf(CLOCK_REALTIME), DateTimeKind::Utc}; }

TimeSpan DeviceClock::UtcOffsetAt(DateTime utc) const {
    const std::time_t time = (utc.ticks - DateTime::k_unixEpochTicks) / TimeSpan::k_ticksPerSecond;
    std::tm local{};
    tzset();  // the player may have travelled; the next line alone reads the zone only once
    localtime_r(&time, &local);
    return {local.tm_gmtoff * TimeSpan::k_ticksPerSecond};
}

std::int64_t DeviceClock::MonotonicTicks() const { return TicksOf(CLOCK_MONOTONIC); }
TimeSpan DeviceClock::Uptime() const { return {TicksOf(CLOCK_BOOTTIME)}; }

}  // namespace engine
