/*
 * Passes the real duration of each frame to all registered trackers, with one flag telling whether
 * the frame is exempt. Scene and focus changes set a countdown of exempt frames; exempters hold
 * the flag for as long as they are in the set. Trackers are stored as plain pointers, so they must
 * be removed before they are destroyed.
 */
#include "kit/profiling/hitch_tracking_service.h"

#include "engine/app/frame_time.h"
#include "engine/scene/stage.h"
#include "kit/foundation/log_utils.h"

namespace profiling {

HitchTrackingService::HitchTrackingService(const HitchTrackingSettingsSO& settings, const engine::FrameTime& time, engine::Stage& stage)
    : m_settings(settings), m_time(time) {
    stage.SceneChanged().Add(this, &HitchTrackingService::OnSceneChanged);
}

void HitchTrackingService::AddTracker(HitchTracker& tracker) {
    if (&tracker.Settings() != &m_settings) {
        foundation::LogUtils::WarningLog("Hitch tracker with key " + tracker.Key() + " does not have settings that match with the service");
    } else if (!m_trackers.TryAdd(tracker.Key(), &tracker)) {
        foundation::LogUtils::WarningLog("Hitch tracker with key " + tracker.Key() + " already added");
    }
}

void HitchTrackingService::RemoveTracker(const HitchTracker& tracker) {
    if (!m_trackers.Remove(tracker.Key())) foundation::LogUtils::WarningLog("No Hitch tracker with key " + tracker.Key() + " to remove");
}

engine::Maybe<HitchTracker> HitchTrackingService::TryGetTrackerWithKey(const std::string& key) const {
    HitchTracker* const* tracker = m_trackers.Find(key);
    return tracker ? *tracker : nullptr;
}

void HitchTrackingService::AddExempter(const void* exempter) {
    m_exempters.insert(exempter);
    // Set at once, so that an exempter which comes and goes between two updates still exempts the
    // next frame.
    m_exemptersActive = true;
}

void HitchTrackingService::Update() {
    const bool exempt = m_exemptersActive || m_exemptDeltas > 0;
    for (const auto& [key, tracker] : m_trackers) tracker->ProcessDelta(m_time.RealDelta(), exempt);
    // Counts down after the trackers were told: a value of 2 exempts this update and the next.
    m_exemptDeltas = std::max(m_exemptDeltas - 1, 0);
    m_exemptersActive = !m_exempters.empty();
}

}  // namespace profiling
