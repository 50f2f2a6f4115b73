#pragma once

#include "engine/base/living.h"
#include "kit/framework/services/service.h"
#include "kit/profiling/performance_tracker.h"

namespace engine {
class FrameTime;
class Preferences;
}  // namespace engine

namespace foundation {
class SequencePart;
}

namespace framework {
class TransitionService;
}

namespace settings {
class IRemoteSettingsService;
}

namespace profiling {

// Keeps a tracker's counts on the device, so that the next run can tell of this one.
class PerformanceTrackerSaveHandler : public framework::IService,
                                      public framework::IAppFocusSubscriber,
                                      public framework::IAppQuitSubscriber {
public:
    static constexpr const char* FrameRatesSeenDataKey = "PERFORMANCE_TRACKER_SEEN_FRAMES";
    static constexpr const char* FrameRatesCountedDataKey = "PERFORMANCE_TRACKER_COUNTED_FRAMES";

    PerformanceTrackerSaveHandler(engine::Preferences& preferences, PerformanceTracker& tracker)
        : m_preferences(preferences), m_performanceTracker(tracker) {}

    void Load();
    void Save();

    void AppLostFocus() override { Save(); }
    void AppGainedFocus() override {}
    void AppQuit() override { Save(); }

private:
    engine::Preferences& m_preferences;
    PerformanceTracker& m_performanceTracker;
};

// Counts the frames of the whole app, and notes how long the last scene took to come.
class PerformanceTrackingService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    PerformanceTrackingService(settings::IRemoteSettingsService& remoteSettingsService, profiling::PerformanceTracker& performanceTracker,
                               framework::TransitionService& transitionService, const engine::FrameTime& time);

    // Begins to count; nothing is counted before.
    void Init();
    void Update() override;

    profiling::PerformanceTracker& PerformanceTracker() const { return m_performanceTracker; }
    double LastSceneTransitionDurationSeconds() const { return m_lastSceneTransitionDurationSeconds; }

private:
    void OnRemoteSettingsUpdated();
    void OnTransitionEnded(foundation::SequencePart&, engine::TimeSpan duration) {
        m_lastSceneTransitionDurationSeconds = duration.TotalSeconds();
    }

    const settings::IRemoteSettingsService& m_remoteSettingsService;
    profiling::PerformanceTracker& m_performanceTracker;
    const engine::FrameTime& m_time;
    double m_lastSceneTransitionDurationSeconds = 0;
};

}  // namespace profiling
