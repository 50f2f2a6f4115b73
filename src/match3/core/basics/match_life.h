#pragma once

#include "engine/app/device_clock.h"
#include "engine/app/frame_time.h"
#include "engine/base/life.h"
#include "engine/base/random.h"

namespace match3 {

// One match: what is made for it (`match.New<…>()`: entities, modules, groups, conditions) stays readable until it
// ends, and what it takes from outside comes through here. Two matches with equal sources run alike.
class MatchLife : public engine::Life {
public:
    MatchLife(engine::Random& random, const engine::FrameTime& time, const engine::IDeviceClock& clock)
        : m_random(random), m_time(time), m_clock(clock) {}

    // The source of chance for colours, targets and variants of animations.
    engine::Random& Random() const { return m_random; }
    // The game's frame time, by which a few effects of specials go. The rules go by the session's clock.
    const engine::FrameTime& Time() const { return m_time; }
    // The device's clock in ticks of 100 ns, for measuring work only.
    std::int64_t SystemTicks() const { return m_clock.MonotonicTicks(); }

private:
    engine::Random& m_random;
    const engine::FrameTime& m_time;
    const engine::IDeviceClock& m_clock;
};

}  // namespace match3
