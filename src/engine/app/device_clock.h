#pragma once

#include <cstdint>

#include "engine/base/date_time.h"

namespace engine {

// The device's clocks. Whoever must read one is handed this, so that a test can set them.
class IDeviceClock {
public:
    virtual ~IDeviceClock() = default;

    // The date and the time zone, which the player may have set to anything.
    virtual DateTime UtcNow() const = 0;
    TimeSpan UtcOffset() const { return UtcOffsetAt(UtcNow()); }
    // The zone's offset at another time, when summer time may have begun or ended there.
    virtual TimeSpan UtcOffsetAt(DateTime utc) const = 0;
    // A clock that never goes back, in ticks of 100 ns from an unknown start.
    virtual std::int64_t MonotonicTicks() const = 0;
    // The time since the device started, asleep or not; none when it cannot tell.
    virtual TimeSpan Uptime() const = 0;
};

class DeviceClock : public IDeviceClock {
public:
    DateTime UtcNow() const override;
    TimeSpan UtcOffsetAt(DateTime utc) const override;
    std::int64_t MonotonicTicks() const override;
    TimeSpan Uptime() const override;
};

}  // namespace engine
