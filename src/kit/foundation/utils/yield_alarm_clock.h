#pragma once

#include <functional>
#include <string>

#include "engine/base/task.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {

// Tells long work on the main thread when its slice of the frame is used up, so that no frame stalls for long:
//
//     for (Pack& pack : packs) {
//         Read(pack);
//         co_await alarm.YieldIfDue();
//     }
class YieldAlarmClock : public engine::Living {
public:
    using Log = std::function<void(const std::string& line)>;

    YieldAlarmClock(engine::IDeviceClock& clock, std::int64_t thresholdMS, bool start, std::string name = {}, Log verboseLog = {});

    const std::string& Name() const { return m_name; }
    void Start();
    void Stop();
    // The milliseconds for which the clock has run.
    std::int64_t Total() const;

    bool ShouldYield(bool verbose) const;
    engine::Task<> YieldIfDue();
    // Lets the main loop go on; the work continues in a later pass, with a new slice.
    engine::Task<> YieldNow();
    // Begins a new slice, for work that yields by itself.
    void AcknowledgeYield();

    // Runs the action on every item, in slices. It walks its own copy, for the original may change between two slices.
    template <class Collection, class Action>
    engine::Task<> IterateThroughYieldableCollection(Collection collection, Action action) {
        for (const auto& element : collection) {
            action(element);
            if (ShouldYield(true)) co_await YieldNow();
        }
    }

    void Finish();

private:
    void Write(const std::string& line) const;

    engine::IDeviceClock& m_clock;
    const std::string m_name;
    const std::int64_t m_thresholdMS;
    const Log m_verboseLog;
    std::int64_t m_nextYieldMS;
    std::int64_t m_startTicks = 0;
    std::int64_t m_ranTicks = 0;  // how long the clock ran up to its last stop
    bool m_isRunning = false;
    bool m_isYielding = false;
};

}  // namespace foundation
