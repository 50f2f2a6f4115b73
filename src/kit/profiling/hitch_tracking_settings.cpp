/*
 * Sorts frame durations into buckets and estimates the frames a hitch has cost, using thresholds
 * read from an asset. The getters by index go through Bucket, which accepts an index out of range,
 * so callers can pass on the -1 of a frame without a bucket.
 */
#include "kit/profiling/hitch_tracking_settings.h"

#include "engine/base/numbers.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace profiling {

static const engine::Registered<HitchTrackingSettingsSO> s_hitchTrackingSettings;
static const engine::Registered<PerformanceTrackerSettingsSO> s_performanceTrackerSettings;

void HitchBucket::Describe(engine::Fields& f) {
    f("Name", Name)("ShortCode", ShortCode)("Color", Color)("Threshold", Threshold)("LogLevel", LogLevel, engine::FieldStyle::ByName);
}

void HitchTrackingSettingsSO::Describe(engine::Fields& f) {
    f("HitchDurationBuckets", m_hitchDurationBuckets)("BenchmarkFrameRate", m_benchmarkFrameRate);
    f("SceneChangeExemptFrames", m_sceneChangeExemptFrames)("ResumeExemptFrames", m_resumeExemptFrames);
}

const HitchBucket& HitchTrackingSettingsSO::Bucket(int index) const {
    // Static, because the getters return references into it.
    static const HitchBucket s_none;
    return index >= 0 && index < BucketCount() ? m_hitchDurationBuckets[static_cast<std::size_t>(index)] : s_none;
}

int HitchTrackingSettingsSO::GetBucketIndexForHitchDuration(float duration) const {
    // Counts the thresholds below the duration, which gives the right index only if they ascend.
    // With 0.05, 0.1 and 0.25, a frame of 0.12 exceeds two and gets index 1.
    const auto isShorter = [&](const HitchBucket& bucket) { return bucket.Threshold < duration; };
    return static_cast<int>(std::ranges::count_if(m_hitchDurationBuckets, isShorter)) - 1;
}

int HitchTrackingSettingsSO::GetDroppedFramesApproximationForHitchDuration(float duration) const {
    // Takes off the one frame that was shown: 0.1 seconds at 60 Hz span 6 frames, so 5 were
    // dropped.
    return std::max(0, engine::ToInt(static_cast<float>(m_benchmarkFrameRate) * duration - 1));
}

void PerformanceTrackerSettingsSO::Describe(engine::Fields& f) {
    f("MaximumFrameRateTracked", MaximumFrameRateTracked)("HitchTrackingSettings", HitchTrackingSettings);
}

}  // namespace profiling
