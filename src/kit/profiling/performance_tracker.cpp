/*
 * Keeps a histogram of frame rates, with a slot for each whole rate from 0 to the maximum, so its
 * size doesn't depend on how long it runs. ProcessDelta fills it, and the mean and percentiles are
 * worked out from it on request. The figures hold only while m_framesCounted equals the sum of the
 * slots.
 */
#include "kit/profiling/performance_tracker.h"

#include <algorithm>
#include <cmath>

#include "engine/base/numbers.h"
#include "kit/foundation/log_utils.h"

namespace profiling {

PerformanceTracker::PerformanceTracker(int maximumFrameRateTracked, ErrorReporter errorReporter) : m_errorReporter(errorReporter) {
    SetMaximumFrameRateTracked(maximumFrameRateTracked);
}

// The extra slot is for rate 0: a maximum of 60 makes 61 slots. Even a negative rate leaves one,
// which the code that reads slot 0 or the last slot relies on.
void PerformanceTracker::SetMaximumFrameRateTracked(int rate) { m_frameRatesSeen.resize(static_cast<std::size_t>(std::max(rate, 0)) + 1); }

void PerformanceTracker::ProcessDelta(float duration, bool exempt) {
    if (!m_enabled || exempt) return;
    // Capped before it becomes an index, so the last slot gathers all higher rates. With a maximum
    // of 60, a frame of 0.0167 seconds goes to slot 60, and so does one of 0.004.
    const float rate = std::min(duration > 0 ? 1 / duration : 0, static_cast<float>(m_frameRatesSeen.size() - 1));
    ++m_frameRatesSeen[static_cast<std::size_t>(engine::RoundHalfEven(rate))];
    ++m_framesCounted;
}

bool PerformanceTracker::TryIntegrateDataFromPerformanceTracker(engine::Maybe<const PerformanceTracker> other) {
    if (!other) {
        foundation::LogUtils::WarningLog("Couln't integrate data from other performance tracker because of incompatible type.");
        return false;
    }
    // Both checks come before the first addition, so a refused merge changes nothing.
    if (other->m_frameRatesSeen.size() != m_frameRatesSeen.size()) {
        foundation::LogUtils::WarningLog(
            "Couln't integrate data from other performance tracker because of frame rate array length mismatch.");
        return false;
    }
    m_framesCounted += other->m_framesCounted;
    for (std::size_t rate = 0; rate < m_frameRatesSeen.size(); ++rate) m_frameRatesSeen[rate] += other->m_frameRatesSeen[rate];
    return true;
}

void PerformanceTracker::ResetPerformanceTracker() {
    Restore({}, 0);
    RecordsReset(m_frameRatesSeen, m_framesCounted);
}

void PerformanceTracker::Restore(std::vector<int> frameRatesSeen, int framesCounted) {
    // Keeps the length that fits the maximum rate: a shorter list is filled up with zeros, a
    // longer one is cut. The number of frames is taken as given and must match the slots.
    frameRatesSeen.resize(m_frameRatesSeen.size());
    m_frameRatesSeen = std::move(frameRatesSeen);
    m_framesCounted = framesCounted;
}

bool PerformanceTracker::HasFrames() const {
    if (m_framesCounted == 0 && m_errorReporter) m_errorReporter(k_noFramesRecordedWarningMessage);
    return m_framesCounted != 0;
}

float PerformanceTracker::CalculateFrameRateMean() const {
    if (!HasFrames()) return 0;
    double sum = 0;
    // Weighs each frame alike, not by its duration: one frame at 30 and one at 60 give 45.
    for (std::size_t rate = 0; rate < m_frameRatesSeen.size(); ++rate) sum += static_cast<double>(rate) * m_frameRatesSeen[rate];
    return static_cast<float>(sum / m_framesCounted);
}

float PerformanceTracker::FramesUpTo(int percentile) const {
    // Rounds up to a whole frame: 1 percent of 250 frames is 3.
    return std::ceil(static_cast<float>(percentile) / 100 * static_cast<float>(m_framesCounted));
}

float PerformanceTracker::CalculateFrameRatePercentile(int percentile) const {
    if (!HasFrames()) return 0;
    const float target = FramesUpTo(percentile);
    double frames = 0;
    for (std::size_t rate = 0; rate < m_frameRatesSeen.size(); ++rate) {
        // Goes up from the slowest rate until enough frames are reached. Of 10 frames, 2 at 30 and
        // 8 at 60, P10 needs 1 and is 30, P50 needs 5 and is 60.
        frames += m_frameRatesSeen[rate];
        if (frames >= target) return static_cast<float>(rate);
    }
    return 0;
}

void PerformanceTracker::CalculateFrameRatePercentiles(std::span<const int> sortedPercentiles, std::span<float> results) const {
    if (!HasFrames()) return;
    if (results.size() < sortedPercentiles.size()) {
        if (m_errorReporter) m_errorReporter("Results array length is too small.");
        return;
    }
    // One pass serves all percentiles, since the rate and the sum carry over from one to the next.
    // They must ascend: the rate doesn't go back for a smaller one.
    std::size_t rate = 0;
    double frames = m_frameRatesSeen[0];
    for (std::size_t i = 0; i < sortedPercentiles.size(); ++i) {
        const float target = FramesUpTo(sortedPercentiles[i]);
        while (frames < target && rate + 1 < m_frameRatesSeen.size()) frames += m_frameRatesSeen[++rate];
        results[i] = static_cast<float>(rate);
    }
}

}  // namespace profiling
