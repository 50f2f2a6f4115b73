#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "kit/profiling/performance_tracker.h"

namespace profiling {

// Frames that took longer than this, but not as long as those of the next bucket.
struct HitchBucket {
    std::string Name;
    std::string ShortCode;  // in the keys of analytics
    float Threshold = 0;    // in seconds

    void Describe(engine::Fields& f);
};

struct HitchTrackingSettings {
    engine::List<HitchBucket> HitchDurationBuckets;  // the shortest first
    int SceneChangeExemptFrames = 2;
    int ResumeExemptFrames = 2;

    // From this on a frame is a hitch.
    float HitchThreshold() const { return HitchDurationBuckets.empty() ? 0 : HitchDurationBuckets.front().Threshold; }
    // -1 for one that is no longer than the first threshold.
    int GetBucketIndexForHitchDuration(float duration) const;

    void Describe(engine::Fields& f);
};

class PerformanceTrackerSettingsSO : public engine::Asset {
public:
    int MaximumFrameRateTracked = 0;
    profiling::HitchTrackingSettings HitchTrackingSettings;

    void Describe(engine::Fields& f) override;
};

// The frames of one period, and those among them that the player will have noticed.
class HitchTracker {
public:
    static constexpr int k_maxFrameRate = 120;
    static constexpr int k_frameRatePercentiles[] = {1, 5, 10, 50};

    // Exempt frames are never hitches.
    enum class ExemptTime { Ignored, Tracked };

    HitchTracker(std::string key, const HitchTrackingSettings& settings, ExemptTime exemptTime = ExemptTime::Ignored);

    const std::string& Key() const { return m_key; }
    const HitchTrackingSettings& Settings() const { return m_settings; }

    void ProcessDelta(float duration, bool exempt);
    // Refuses, with a warning, one that has other settings.
    void IntegrateDataFromTracker(const HitchTracker& other);

    unsigned TotalFrames() const { return m_frames; }
    // In seconds.
    double TotalTrackedTime() const { return m_trackedTime; }
    double TotalHitchTime() const { return m_hitchTime; }
    float HitchPercentage() const { return m_trackedTime > 0 ? static_cast<float>(m_hitchTime / m_trackedTime * 100) : 0; }
    // Both are -1 for a bucket that there isn't.
    int GetHitchCountForBucket(int bucket) const;
    float GetHitchesPerMinuteForBucket(int bucket) const;
    int IntegrationCount() const { return m_integrationCount; }
    const PerformanceTracker& FrameRateMetricsProvider() const { return m_performanceTracker; }

private:
    const std::string m_key;
    const HitchTrackingSettings& m_settings;
    const ExemptTime m_exemptTime;
    PerformanceTracker m_performanceTracker{k_maxFrameRate};
    engine::List<int> m_bucketCounts;
    unsigned m_frames = 0;
    double m_trackedTime = 0;
    double m_hitchTime = 0;
    int m_integrationCount = 0;
};

}  // namespace profiling
