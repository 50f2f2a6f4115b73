/*
 * Counts frames per second of real time in a ring of fixed size and turns the counts into a mean
 * and percentiles. Start sets the end of the first second, Update closes each second that has
 * passed, and EndSecond moves on to the next slot. Slots are filled from the front, so those that
 * still hold k_notYet lie together at the end.
 */
#include "kit/profiling/frame_rate_ring_buffer.h"

#include <numeric>

#include "engine/app/frame_time.h"
#include "engine/base/numbers.h"
#include "engine/data/fields.h"

namespace profiling {

void PerformanceDiagnostic::Describe(engine::Fields& f) {
    f("meanFPS", meanFPS)("percentile1FPS", percentile1FPS)("percentile5FPS", percentile5FPS)("percentile50FPS", percentile50FPS);
    f("trackedFrames", trackedFrames);
}

// The size must be above 0, as indices are taken modulo it. With size 5 and saved counts {60, 58,
// -1}, two are copied and counting goes on at index 2; five saved counts fill the ring and the
// index wraps to 0.
FrameRateRingBuffer::FrameRateRingBuffer(int size, const engine::List<int>& savedCounts, const engine::FrameTime& time)
    : m_time(time), m_buffer(static_cast<std::size_t>(size), k_notYet) {
    const auto end = std::ranges::find_if(savedCounts, [](int frames) { return frames < 0; });
    const std::size_t count = std::min(m_buffer.size(), static_cast<std::size_t>(end - savedCounts.begin()));
    std::copy_n(savedCounts.begin(), count, m_buffer.begin());
    m_currentBufferIndex = count % m_buffer.size();
}

void FrameRateRingBuffer::Reset() {
    m_currentBufferIndex = 0;
    m_accumulatedFramesCount = 0;
    m_elapsedSeconds = 0;
    std::ranges::fill(m_buffer, k_notYet);
}

void FrameRateRingBuffer::Start() {
    // The flag is false only until the first start, which is how saved counts survive it.
    if (std::exchange(m_needsResetOnNextStart, true)) Reset();
    m_isRunning = true;
    m_endOfSecond = m_time.RealNow() + 1;
}

void FrameRateRingBuffer::Stop() {
    m_isRunning = false;
    m_needsResetOnNextStart = true;
}

void FrameRateRingBuffer::Update() {
    if (!m_isRunning) return;
    // A long frame can close several seconds. If the end is at 11 and the time is 13.5, three
    // seconds end: the first takes the frames counted so far, the other two get 0.
    for (; m_time.RealNow() >= m_endOfSecond; ++m_endOfSecond) EndSecond();
    ++m_accumulatedFramesCount;
}

void FrameRateRingBuffer::EndSecond() {
    m_buffer[m_currentBufferIndex] = std::exchange(m_accumulatedFramesCount, 0);
    m_currentBufferIndex = (m_currentBufferIndex + 1) % m_buffer.size();
    ++m_elapsedSeconds;
}

float FrameRateRingBuffer::CalculateAverage() const {
    const auto end = std::ranges::find(m_buffer, k_notYet);
    const int sum = std::accumulate(m_buffer.begin(), end, 0);
    // Seconds without frames lower the mean, though the percentiles leave them out: {60, 0, 30}
    // has a mean of 30. The test for a sum below 1 also avoids dividing by zero when nothing has
    // been counted.
    return sum < 1 ? 0 : static_cast<float>(sum) / static_cast<float>(end - m_buffer.begin());
}

void FrameRateRingBuffer::UpdateDiagnostics(PerformanceDiagnostic& diagnostic) const {
    engine::List<int> ranked;
    std::ranges::copy_if(m_buffer, std::back_inserter(ranked), [](int frames) { return frames > 0; });
    if (ranked.empty()) return;
    std::ranges::sort(ranked);
    const auto percentile = [&](float share) {
        // Rounding half to even keeps the index in range for a single second: 1 * 0.5 gives 0, not
        // 1. With 60 seconds the places are 1, 3 and 30.
        const double place = engine::RoundHalfEven(static_cast<float>(ranked.size()) * share);
        return static_cast<float>(ranked[static_cast<std::size_t>(place)]);
    };
    diagnostic = {CalculateAverage(), percentile(0.01f), percentile(0.05f), percentile(0.5f), ranked};
}

}  // namespace profiling
