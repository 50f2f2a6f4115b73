#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "kit/profiling/hitch_tracking_settings.h"
#include "kit/profiling/performance_tracker.h"

namespace profiling {

// Which figures of exempt frames a tracker counts all the same: their hitches, their time, their number.
struct FromExemptFrames {
    bool hitches = false;
    bool time = false;
    bool frames = false;
};

// The frames of one period, and those among them that the player will have noticed.
class HitchTracker : public engine::Living {
public:
    static constexpr int k_frameRatePercentiles[] = {1, 5, 10, 50};

    // Without a performance tracker, this one knows no frame rates.
    HitchTracker(std::string key, const HitchTrackingSettingsSO& settings, std::unique_ptr<PerformanceTracker> performanceTracker,
                 FromExemptFrames fromExempt = {});

    const std::string& Key() const { return m_key; }
    const HitchTrackingSettingsSO& Settings() const { return m_settings; }
    // Neither this tracker nor the settings log what is above their level.
    void SetTrackerMaxLogLevel(HitchLogLevelEnum level) { m_maxLogLevel = level; }

    void ProcessDelta(float duration, bool exempt);
    // Adds another tracker's figures. One that has other settings is refused with a warning.
    void IntegrateDataFromTracker(const HitchTracker& other);

    unsigned TotalFrames() const { return m_frames; }
    // The tracked time and the hitches among it, in seconds.
    double TotalTrackedTime() const { return m_trackedTime; }
    double TotalHitchTime() const { return m_hitchTime; }
    float HitchPercentage() const { return m_trackedTime > 0 ? static_cast<float>(m_hitchTime / m_trackedTime * 100) : 0; }
    // How many hitches a bucket has; -1 for a bucket that there isn't.
    int GetHitchCountForBucket(int bucket) const;
    float GetHitchesPerMinuteForBucket(int bucket) const;
    int IntegrationCount() const { return m_integrationCount; }
    engine::Maybe<const PerformanceTracker> FrameRateMetricsProvider() const { return m_performanceTracker.get(); }

    // The figures as lines for a label. The colour of a bucket shows whether it had hitches.
    std::string CreateReportString(bool color, bool minimal) const;
    // The figures as one flat JSON object.
    std::string CreateReportJson() const;

protected:
    // Counts a hitch and returns its bucket, -1 for none.
    virtual int RecordHitch(float duration);

private:
    void LogHitch(float duration, int bucket) const;
    std::string FrameRatesText(bool minimal) const;

    const std::string m_key;
    const HitchTrackingSettingsSO& m_settings;
    const std::unique_ptr<PerformanceTracker> m_performanceTracker;
    const FromExemptFrames m_fromExempt;
    HitchLogLevelEnum m_maxLogLevel = HitchLogLevelEnum::Log;
    engine::List<int> m_bucketCounts;
    unsigned m_frames = 0;
    double m_trackedTime = 0;
    double m_hitchTime = 0;
    int m_integrationCount = 0;
};

// A tracker that also keeps each hitch, for whoever looks into a single period.
class RecordingHitchTracker : public HitchTracker {
public:
    struct RecordedHitchData {
        float Duration = 0;  // in seconds
        // The hitch's place in the recording: how many frames, and how many seconds, had been tracked up to its end.
        unsigned Frame = 0;
        double Time = 0;
    };

    // Makes a tracker that never counts exempt frames.
    RecordingHitchTracker(std::string key, const HitchTrackingSettingsSO& settings, std::unique_ptr<PerformanceTracker> performanceTracker,
                          FromExemptFrames fromExempt = {});

    const engine::List<RecordedHitchData>& RecordedHitches() const { return m_hitches; }

protected:
    int RecordHitch(float duration) override;

private:
    engine::List<RecordedHitchData> m_hitches;
};

}  // namespace profiling
