/*
 * Measures how long work has run and compares that with a deadline, the end of the current slice.
 * Yielding hands control to the main loop and then sets a new deadline one threshold ahead. Time
 * counts only between Start and Stop, so a stopped clock comes no nearer to its deadline.
 */
#include "kit/foundation/utils/yield_alarm_clock.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/base/main_loop.h"

namespace foundation {

YieldAlarmClock::YieldAlarmClock(engine::IDeviceClock& clock, std::int64_t thresholdMS, bool start, std::string name, Log verboseLog)
    : m_clock(clock),
      m_name(name.empty() ? "YieldAlarmClock" : std::move(name)),
      m_thresholdMS(thresholdMS),
      m_verboseLog(std::move(verboseLog)),
      m_nextYieldMS(thresholdMS) {
    if (start) Start();
}

void YieldAlarmClock::Start() {
    // A second start would move m_startTicks and lose the time since the first.
    if (m_isRunning) return;
    m_isRunning = true;
    m_startTicks = m_clock.MonotonicTicks();
}

void YieldAlarmClock::Stop() {
    if (!m_isRunning) return;
    m_isRunning = false;
    m_ranTicks += m_clock.MonotonicTicks() - m_startTicks;
}

std::int64_t YieldAlarmClock::Total() const {
    // Ticks are summed before the division, so stops don't each lose a part of a millisecond.
    const std::int64_t ticks = m_ranTicks + (m_isRunning ? m_clock.MonotonicTicks() - m_startTicks : 0);
    return ticks / engine::TimeSpan::k_ticksPerMillisecond;
}

bool YieldAlarmClock::ShouldYield(bool verbose) const {
    const std::int64_t now = Total();
    if (now < m_nextYieldMS) return false;
    if (verbose) Write(fmt::format("{} should yield because current time {} ms > scheduled yield time {} ms.", m_name, now, m_nextYieldMS));
    return true;
}

engine::Task<> YieldAlarmClock::YieldIfDue() {
    if (ShouldYield(true)) co_await YieldNow();
}

engine::Task<> YieldAlarmClock::YieldNow() {
    const std::int64_t begun = Total();
    // A second caller returns at once, without waiting, and leaves the deadline to the yield under
    // way.
    if (m_isYielding) {
        Write(fmt::format("{} already yielding at {}.", m_name, begun));
        co_return;
    }
    m_isYielding = true;
    Write(fmt::format("{} yielding at {} ms.", m_name, begun));
    co_await engine::Yield();
    // The clock runs on during the wait, so the slice is counted from the return. With a threshold
    // of 5, a return at 21 ms sets the deadline to 26.
    const std::int64_t now = Total();
    m_nextYieldMS = now + m_thresholdMS;
    Write(fmt::format("{} resuming after {} ms.", m_name, now - begun));
    m_isYielding = false;
}

void YieldAlarmClock::AcknowledgeYield() {
    if (m_isYielding) {
        Write(fmt::format("{} already yielding at {}.", m_name, Total()));
        return;
    }
    Write(fmt::format("{} acknowledging yield at {} ms.", m_name, Total()));
    m_nextYieldMS = Total() + m_thresholdMS;
}

void YieldAlarmClock::Finish() {
    // Stopping first fixes the total that is written.
    Stop();
    Write(fmt::format("{} finished after a total of {} ms.", m_name, Total()));
}

void YieldAlarmClock::Write(const std::string& line) const {
    if (m_verboseLog) m_verboseLog(line);
}

}  // namespace foundation
