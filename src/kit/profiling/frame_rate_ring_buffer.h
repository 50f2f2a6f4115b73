#pragma once

#include <cstdint>

#include "engine/base/list.h"

namespace engine {
class Fields;
class FrameTime;
}  // namespace engine

namespace profiling {

// How many frames a second the game has shown over some time.
struct PerformanceDiagnostic {
    float meanFPS = 0;
    // Frame rates that only 1, 5 and 50 percent of the seconds were below.
    float percentile1FPS = 0, percentile5FPS = 0, percentile50FPS = 0;
    engine::List<int> trackedFrames;  // the frames of each second that had any, in ascending order

    void Describe(engine::Fields& f);
};

// Counts the frames of every second. When it is full, the oldest seconds make room.
class FrameRateRingBuffer {
public:
    // `savedCounts`, up to the first negative one, become the counts of the first seconds.
    FrameRateRingBuffer(int size, const engine::List<int>& savedCounts, const engine::FrameTime& time);

    // Begins to count anew, except that the first start keeps what was saved.
    void Start();
    void Stop();
    bool IsRunning() const { return m_isRunning; }
    void Reset();

    // Called in each frame.
    void Update();

    // The frames of each second; -1 for seconds that are still to come.
    const engine::List<int>& Buffer() const { return m_buffer; }
    std::int64_t ElapsedSeconds() const { return m_elapsedSeconds; }
    // Works out the figures of `diagnostics`; leaves them as they are when no second had a frame.
    void UpdateDiagnostics(PerformanceDiagnostic& diagnostic) const;

private:
    static constexpr int k_notYet = -1;

    void EndSecond();
    float CalculateAverage() const;

    const engine::FrameTime& m_time;
    engine::List<int> m_buffer;
    std::size_t m_currentBufferIndex = 0;
    int m_accumulatedFramesCount = 0;
    std::int64_t m_elapsedSeconds = 0;
    double m_endOfSecond = 0;
    bool m_isRunning = false;
    bool m_needsResetOnNextStart = false;
};

}  // namespace profiling
