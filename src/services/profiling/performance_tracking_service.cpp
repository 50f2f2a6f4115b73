/*
 * Feeds real frame times to a PerformanceTracker and keeps its counts in the preferences from run
 * to run. PerformanceTrackingService switches its tracker on in Init and hands it a delta at each
 * Update, while events bring new limits from the remote settings and the length of each finished
 * transition. PerformanceTrackerSaveHandler restores the counts in Load and writes them when the
 * app loses focus or quits. Load has to come before the first Save, which overwrites what the last
 * run stored.
 */
#include "services/profiling/performance_tracking_service.h"

#include "engine/app/frame_time.h"
#include "engine/app/preferences.h"
#include "engine/base/text.h"
#include "kit/framework/scenes/transition_service.h"
#include "services/profiling/profiling_settings_models.h"
#include "services/settings/iremote_settings_service.h"

namespace profiling {

void PerformanceTrackerSaveHandler::Load() {
    std::vector<int> seen;
    for (const std::string& count : engine::Split(m_preferences.GetText(FrameRatesSeenDataKey), ',')) {
        // A part that can't be read counts as 0 and isn't skipped, so the counts after it keep
        // their places: "3,x,5" becomes 3, 0, 5.
        seen.push_back(engine::ParseInt(count).value_or(0));
    }
    m_performanceTracker.Restore(std::move(seen), m_preferences.GetInt(FrameRatesCountedDataKey));
}

void PerformanceTrackerSaveHandler::Save() {
    std::vector<std::string> seen;
    for (const int count : m_performanceTracker.FrameRatesSeen()) seen.push_back(std::to_string(count));
    m_preferences.Set(FrameRatesCountedDataKey, m_performanceTracker.FramesCounted());
    // The order of the counts is all that tells them apart, so Load must split at the same sign.
    m_preferences.Set(FrameRatesSeenDataKey, engine::Join(seen, ","));
    m_preferences.Save();  // saved at once, as a phone may end an app in the background without a word
}

PerformanceTrackingService::PerformanceTrackingService(settings::IRemoteSettingsService& remoteSettingsService,
                                                       profiling::PerformanceTracker& performanceTracker,
                                                       framework::TransitionService& transitionService, const engine::FrameTime& time)
    : m_remoteSettingsService(remoteSettingsService), m_performanceTracker(performanceTracker), m_time(time) {
    remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &PerformanceTrackingService::OnRemoteSettingsUpdated);
    transitionService.SequenceEnded.Add(this, &PerformanceTrackingService::OnTransitionEnded);
}

void PerformanceTrackingService::Init() {
    m_performanceTracker.SetPerformanceTrackerEnabled(true);
    // Until a first transition ends, the clock's reading at this point stands in for its duration.
    m_lastSceneTransitionDurationSeconds = m_time.RealNow();
}

// Counts frames by real time: the game's own time runs faster while a player hurries it, or stands still.
void PerformanceTrackingService::Update() { m_performanceTracker.ProcessDelta(m_time.RealDelta(), false); }

void PerformanceTrackingService::OnRemoteSettingsUpdated() {
    const auto model = m_remoteSettingsService.TryGetDataModelCopy<PerformanceTrackerRemoteSettings>();
    constexpr int k_highest = 1000;
    // A maximum from 0 to 1000 is accepted, both ends included. One of 1001 is not cut down to
    // 1000 but ignored, and the tracker keeps the limit it has.
    if (model && model->Priority > 0 && model->MaximumFrameRateTracked >= 0 && model->MaximumFrameRateTracked <= k_highest)
        m_performanceTracker.SetMaximumFrameRateTracked(model->MaximumFrameRateTracked);
}

}  // namespace profiling
