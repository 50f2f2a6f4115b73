#pragma once

#include "engine/app/device_clock.h"

// A device clock that a test sets.
class FakeClock : public engine::IDeviceClock {
public:
    engine::DateTime now = engine::DateTime::Utc(2026, 3, 14, 15, 9, 26);
    engine::TimeSpan offset = engine::TimeSpan::Hours(1);

    engine::TimeSpan slept;

    void Advance(engine::TimeSpan by) { now = now + by; }
    // Lets the phone sleep: its wall clock goes on, but the clock of the time since its start stands still.
    void Sleep(engine::TimeSpan by) {
        Advance(by);
        slept = slept + by;
    }

    engine::DateTime UtcNow() const override { return now; }
    engine::TimeSpan UtcOffsetAt(engine::DateTime) const override { return offset; }
    std::int64_t MonotonicTicks() const override { return now.ticks - slept.ticks; }
    engine::TimeSpan Uptime() const override { return {now.ticks}; }
};
