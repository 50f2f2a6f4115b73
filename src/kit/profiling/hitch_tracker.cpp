/*
 * Adds up the frames, time and hitches of a period, and writes them as a text or JSON report.
 * ProcessDelta is the entry for each frame: it updates the totals, passes a long enough frame to
 * the virtual RecordHitch, and forwards the frame to the performance tracker if there is one.
 * RecordingHitchTracker extends RecordHitch to keep a list as well. Frame rates come from the
 * performance tracker alone, so the reports have none without it.
 */
#include "kit/profiling/hitch_tracker.h"

#include <array>

#include "engine/data/value.h"
#include "kit/foundation/log_utils.h"

namespace profiling {

// Keeps a reference to the settings, which must outlive the tracker. The counts are sized here
// once, so the settings must not gain buckets later: RecordHitch uses their bucket index without
// checking it against this size.
HitchTracker::HitchTracker(std::string key, const HitchTrackingSettingsSO& settings, std::unique_ptr<PerformanceTracker> performanceTracker,
                           FromExemptFrames fromExempt)
    : m_key(std::move(key)),
      m_settings(settings),
      m_performanceTracker(std::move(performanceTracker)),
      m_fromExempt(fromExempt),
      m_bucketCounts(static_cast<std::size_t>(settings.BucketCount())) {}

void HitchTracker::ProcessDelta(float duration, bool exempt) {
    // The totals come before the hitch, because LogHitch and the recording tracker read them to
    // say where the hitch ended.
    if (!exempt || m_fromExempt.frames) ++m_frames;
    if (!exempt || m_fromExempt.time) m_trackedTime += duration;
    if ((!exempt || m_fromExempt.hitches) && duration >= m_settings.HitchThreshold()) RecordHitch(duration);
    // Gets the exempt flag as it is: PerformanceTracker skips exempt frames whatever m_fromExempt
    // says.
    if (m_performanceTracker) m_performanceTracker->ProcessDelta(duration, exempt);
}

int HitchTracker::RecordHitch(float duration) {
    const int bucket = m_settings.GetBucketIndexForHitchDuration(duration);
    // The bucket is -1 when the duration just equals the first threshold or when there are no
    // buckets. Such a hitch adds to the hitch time but to no count.
    if (bucket >= 0) ++m_bucketCounts[static_cast<std::size_t>(bucket)];
    m_hitchTime += duration;
    const HitchLogLevelEnum level = m_settings.GetLogLevelForBucketIndex(bucket);
    // Levels compare by their order, None < Warning < Log, so setting either limit to None
    // silences the warning.
    if (level == HitchLogLevelEnum::Warning && level <= m_settings.MaxLogLevel() && level <= m_maxLogLevel) LogHitch(duration, bucket);
    return bucket;
}

void HitchTracker::LogHitch(float duration, int bucket) const {
    foundation::LogUtils::WarningLog(fmt::format(
        "tracker {0} recorded a <color=#{1}>{2} hitch! {3} (approx {4} frames dropped @ {5}hz) at {6}s  (frame {7})</color>", m_key,
        m_settings.GetColorStringForBucketIndex(bucket), m_settings.GetNameForBucketIndex(bucket), duration,
        m_settings.GetDroppedFramesApproximationForHitchDuration(duration), m_settings.BenchmarkFrameRate(), m_trackedTime, m_frames));
}

void HitchTracker::IntegrateDataFromTracker(const HitchTracker& other) {
    // Compares addresses, not contents: a bucket index means the same in both trackers, and the
    // counts have the same length, only if they share one settings object.
    if (&other.m_settings != &m_settings)
        return foundation::LogUtils::WarningLog("Can't integrate data from stats with mismatching settings");
    m_frames += other.m_frames;
    m_trackedTime += other.m_trackedTime;
    m_hitchTime += other.m_hitchTime;
    // When the other tracker has no frame rates, or has a different maximum rate, this logs a
    // warning and adds none; the remaining totals are still added.
    if (m_performanceTracker) m_performanceTracker->TryIntegrateDataFromPerformanceTracker(other.FrameRateMetricsProvider());
    for (std::size_t bucket = 0; bucket < m_bucketCounts.size(); ++bucket) m_bucketCounts[bucket] += other.m_bucketCounts[bucket];
    ++m_integrationCount;
}

int HitchTracker::GetHitchCountForBucket(int bucket) const {
    return bucket >= 0 && bucket < m_bucketCounts.Count() ? m_bucketCounts[static_cast<std::size_t>(bucket)] : -1;
}

float HitchTracker::GetHitchesPerMinuteForBucket(int bucket) const {
    const int count = GetHitchCountForBucket(bucket);
    // Passes on the -1 for a bucket that doesn't exist, so it can't be taken for a rate. Otherwise
    // 3 hitches in 90 seconds give 3 / 90 * 60 = 2 per minute.
    if (count < 0) return -1;
    return m_trackedTime > 0 ? static_cast<float>(count / m_trackedTime * 60) : 0;
}

std::string HitchTracker::FrameRatesText(bool minimal) const {
    if (!m_performanceTracker) return "";
    // Starts at zero because CalculateFrameRatePercentiles leaves the results untouched when no
    // frames were counted. It also needs k_frameRatePercentiles to be in ascending order.
    std::array<float, std::size(k_frameRatePercentiles)> rates{};
    m_performanceTracker->CalculateFrameRatePercentiles(k_frameRatePercentiles, rates);
    std::string percentiles;
    for (std::size_t i = 0; i < rates.size(); ++i) {
        if (i > 0) percentiles += minimal ? " " : ", ";
        percentiles += fmt::format("P{}:{:.2f}", k_frameRatePercentiles[i], rates[i]);
    }
    return fmt::format("{}: {:.2f} ({})", minimal ? "AFPS" : "Average FPS", m_performanceTracker->CalculateFrameRateMean(), percentiles);
}

std::string HitchTracker::CreateReportString(bool color, bool minimal) const {
    std::string text = minimal ? "" : fmt::format("HitchTracker Report ({})\n\n", m_key);
    // A format chosen at run time isn't checked by the compiler, so both variants must take the
    // same five values in the same order.
    text += fmt::format(fmt::runtime(minimal ? "Time: {:.2f}\nFrames: {}\n{}\nHTime:{:.2f}\nPercent:{:.2f}%\nHitch counts (pm)\n"
                                             : "Time tracked: {:.2f} secs\nFrames tracked: {}\n{}\nTime in hitches: {:.2f} secs\n"
                                               "Hitched time percentage: {:.2f}%\n\nHitch counts:\n"),
                        m_trackedTime, m_frames, FrameRatesText(minimal), m_hitchTime, HitchPercentage());
    for (int bucket = 0; bucket < m_bucketCounts.Count(); ++bucket) {
        const int count = GetHitchCountForBucket(bucket);
        if (color) text += fmt::format("<color=#{}>", count > 0 ? m_settings.GetColorStringForBucketIndex(bucket) : "101010");
        // The numbered placeholders let the minimal form leave out the threshold, argument 1,
        // without a second list of arguments.
        text += fmt::format(fmt::runtime(minimal ? "{0}: {2} ({3:.2f})\n" : "{0} (>={1:.3f}): {2} ({3:.2f} / min)\n"),
                            m_settings.GetNameForBucketIndex(bucket), m_settings.GetHitchDurationThresholdForBucketIndex(bucket), count,
                            GetHitchesPerMinuteForBucket(bucket));
        if (color) text += "</color>";
    }
    return text;
}

std::string HitchTracker::CreateReportJson() const {
    std::string text;
    // Expects a value that is already JSON text. The first call writes the opening brace, the
    // others a comma, so at least one entry must be added before the closing brace; the ID sees to
    // that.
    const auto add = [&](const std::string& name, const std::string& value) {
        text += fmt::format("{}{}:{}", text.empty() ? "{" : ", ", engine::WriteJson(name), value);
    };
    const auto inFull = [](double number) { return fmt::format("{:.2f}", number); };
    add("HitchTrackerID", engine::WriteJson(m_key));
    add("TimeTracked", inFull(m_trackedTime));
    add("FramesTracked", std::to_string(m_frames));
    add("TimeInHitches", inFull(m_hitchTime));
    add("HitchedTimePercentage", inFull(HitchPercentage()));
    if (m_performanceTracker) {
        add("AverageFPS", inFull(m_performanceTracker->CalculateFrameRateMean()));
        for (const int percentile : k_frameRatePercentiles) {
            add(fmt::format("P{}FPS", percentile), fmt::format("{:.0f}", m_performanceTracker->CalculateFrameRatePercentile(percentile)));
        }
    }
    for (int bucket = 0; bucket < m_bucketCounts.Count(); ++bucket) {
        const std::string& name = m_settings.GetNameForBucketIndex(bucket);
        // Bucket names become part of the keys, so they must differ from each other for the keys
        // to be unique.
        add("HitchCount" + name, std::to_string(GetHitchCountForBucket(bucket)));
        add("HPM" + name, inFull(GetHitchesPerMinuteForBucket(bucket)));
    }
    return text + "}";
}

// Leaves `frames` out of the initialiser, so it stays false whatever the caller asks for. Hitches
// and time of exempt frames can still count; such a hitch is recorded with the number of the last
// frame that did.
RecordingHitchTracker::RecordingHitchTracker(std::string key, const HitchTrackingSettingsSO& settings,
                                             std::unique_ptr<PerformanceTracker> performanceTracker, FromExemptFrames fromExempt)
    : HitchTracker(std::move(key), settings, std::move(performanceTracker), {.hitches = fromExempt.hitches, .time = fromExempt.time}) {
    constexpr std::size_t k_initialListCapacity = 1024;
    m_hitches.reserve(k_initialListCapacity);
}

int RecordingHitchTracker::RecordHitch(float duration) {
    const int bucket = HitchTracker::RecordHitch(duration);
    // Also keeps hitches whose bucket is -1, so the list can be longer than the sum of the bucket
    // counts. Integrating another tracker doesn't add to it.
    m_hitches.push_back({duration, TotalFrames(), TotalTrackedTime()});
    return bucket;
}

}  // namespace profiling
