#pragma once

#include "engine/app/device_clock.h"

namespace match3 {

// A clock that stands still, for a match that can be repeated: with it all moves are evaluated in a frame, however busy the machine
// is.
class StoppedClock : public engine::IDeviceClock {
public:
    engine::DateTime UtcNow() const override { return {}; }
    engine::TimeSpan UtcOffsetAt(engine::DateTime) const override { return {}; }
    std::int64_t MonotonicTicks() const override { return 0; }
    engine::TimeSpan Uptime() const override { return {}; }
};

}  // namespace match3
