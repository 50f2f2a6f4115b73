#include "kit/profiling/hitch_tracker.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/log_utils.h"

namespace profiling {

static const engine::Registered<PerformanceTrackerSettingsSO> s_performanceTrackerSettings;

void HitchBucket::Describe(engine::Fields& f) { f("Name", Name)("ShortCode", ShortCode)("Threshold", Threshold); }

int HitchTrackingSettings::GetBucketIndexForHitchDuration(float duration) const {
    return static_cast<int>(std::ranges::count_if(HitchDurationBuckets, [&](const HitchBucket& one) { return one.Threshold < duration; })) -
           1;
}

void HitchTrackingSettings::Describe(engine::Fields& f) {
    f("HitchDurationBuckets", HitchDurationBuckets);
    f("SceneChangeExemptFrames", SceneChangeExemptFrames)("ResumeExemptFrames", ResumeExemptFrames);
}

void PerformanceTrackerSettingsSO::Describe(engine::Fields& f) {
    f("MaximumFrameRateTracked", MaximumFrameRateTracked)("HitchTrackingSettings", HitchTrackingSettings);
}

HitchTracker::HitchTracker(std::string key, const HitchTrackingSettings& settings, ExemptTime exemptTime)
    : m_key(std::move(key)), m_settings(settings), m_exemptTime(exemptTime), m_bucketCounts(settings.HitchDurationBuckets.size()) {}

void HitchTracker::ProcessDelta(float duration, bool exempt) {
    if (!exempt || m_exemptTime == ExemptTime::Tracked) m_trackedTime += duration;
    if (exempt) return;
    ++m_frames;
    m_performanceTracker.ProcessDelta(duration, false);
    if (duration < m_settings.HitchThreshold()) return;
    m_hitchTime += duration;
    if (const int bucket = m_settings.GetBucketIndexForHitchDuration(duration); bucket >= 0)
        ++m_bucketCounts[static_cast<std::size_t>(bucket)];
}

void HitchTracker::IntegrateDataFromTracker(const HitchTracker& other) {
    if (&other.m_settings != &m_settings)
        return foundation::LogUtils::WarningLog("Can't integrate data from stats with mismatching settings");
    m_frames += other.m_frames;
    m_trackedTime += other.m_trackedTime;
    m_hitchTime += other.m_hitchTime;
    m_performanceTracker.TryIntegrateDataFromPerformanceTracker(other.m_performanceTracker);
    for (std::size_t bucket = 0; bucket < m_bucketCounts.size(); ++bucket) m_bucketCounts[bucket] += other.m_bucketCounts[bucket];
    ++m_integrationCount;
}

int HitchTracker::GetHitchCountForBucket(int bucket) const {
    return bucket >= 0 && bucket < m_bucketCounts.Count() ? m_bucketCounts[static_cast<std::size_t>(bucket)] : -1;
}

float HitchTracker::GetHitchesPerMinuteForBucket(int bucket) const {
    const int count = GetHitchCountForBucket(bucket);
    if (count < 0) return -1;
    return m_trackedTime > 0 ? static_cast<float>(count / m_trackedTime * 60) : 0;
}

}  // namespace profiling
