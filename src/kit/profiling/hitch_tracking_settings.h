#pragma once

#include <memory>
#include <string>

#include "engine/assets/asset.h"
#include "engine/base/colour.h"
#include "engine/base/list.h"

namespace profiling {

enum class HitchLogLevelEnum { None, Warning, Log };

// Hitches of one size: frames that took longer than this, but not as long as those of the next bucket.
struct HitchBucket {
    std::string Name;
    std::string ShortCode;  // names the bucket in the keys of analytics
    engine::Colour Color;
    float Threshold = -1;  // in seconds
    HitchLogLevelEnum LogLevel = HitchLogLevelEnum::None;

    void Describe(engine::Fields& f);
};

// Which frames are hitches, and of what size. A bucket that there isn't has no name, is white and never logged.
class HitchTrackingSettingsSO : public engine::Asset {
public:
    int BucketCount() const { return m_hitchDurationBuckets.Count(); }
    // How long a frame must take to be a hitch.
    float HitchThreshold() const { return BucketCount() == 0 ? 0 : m_hitchDurationBuckets.front().Threshold; }
    int BenchmarkFrameRate() const { return m_benchmarkFrameRate; }
    int SceneChangeExemptFrames() const { return m_sceneChangeExemptFrames; }
    int ResumeExemptFrames() const { return m_resumeExemptFrames; }

    float GetHitchDurationThresholdForBucketIndex(int index) const { return Bucket(index).Threshold; }
    const std::string& GetNameForBucketIndex(int index) const { return Bucket(index).Name; }
    const std::string& GetShortCodeForBucketIndex(int index) const { return Bucket(index).ShortCode; }
    const engine::Colour& GetColorForBucketIndex(int index) const { return Bucket(index).Color; }
    // The bucket's colour: "RRGGBB".
    std::string GetColorStringForBucketIndex(int index) const { return Bucket(index).Color.ToHex().substr(0, 6); }
    HitchLogLevelEnum GetLogLevelForBucketIndex(int index) const { return Bucket(index).LogLevel; }

    // The bucket of a frame; -1 for one that is no longer than the first threshold.
    int GetBucketIndexForHitchDuration(float duration) const;
    // How many frames the player has missed in the hitch, had they come at the benchmark's rate.
    int GetDroppedFramesApproximationForHitchDuration(float duration) const;

    // The highest level at which hitches are logged. It isn't read from the asset.
    HitchLogLevelEnum MaxLogLevel() const { return m_maxLogLevel; }
    void SetMaxLogLevel(HitchLogLevelEnum level) { m_maxLogLevel = level; }

    void Describe(engine::Fields& f) override;

private:
    const HitchBucket& Bucket(int index) const;

    engine::List<HitchBucket> m_hitchDurationBuckets;  // the shortest first
    int m_benchmarkFrameRate = 60;
    int m_sceneChangeExemptFrames = 2;
    int m_resumeExemptFrames = 2;
    HitchLogLevelEnum m_maxLogLevel = HitchLogLevelEnum::Warning;
};

// How the app's frames are measured.
class PerformanceTrackerSettingsSO : public engine::Asset {
public:
    int MaximumFrameRateTracked = 0;
    engine::Shared<HitchTrackingSettingsSO> HitchTrackingSettings;

    void Describe(engine::Fields& f) override;
};

// The keys of trackers, and the buckets that analytics know.
struct HitchTrackingUtils {
    static constexpr const char* k_sessionTrackerKey = "Session";
    static constexpr const char* k_metaTrackerKeyPrefix = "Meta";
    static constexpr const char* k_matchTrackerKeyPrefix = "Match";

    static constexpr int k_xsBucket = 0, k_sBucket = 1, k_mBucket = 2, k_lBucket = 3, k_xlBucket = 4, k_xxlBucket = 5;
};

}  // namespace profiling
