#pragma once

#include <set>

#include "engine/base/living.h"
#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"
#include "kit/profiling/hitch_tracker.h"

namespace engine {
class FrameTime;
class Stage;
}  // namespace engine

namespace profiling {

// Tells its trackers how long each frame really took. Exempt are the first frames of a scene, those after a change of focus, and all while
// somebody asks for it.
class HitchTrackingService : public engine::Living,
                             public framework::IService,
                             public framework::IUpdateSubscriber,
                             public framework::IAppFocusSubscriber {
public:
    HitchTrackingService(const HitchTrackingSettingsSO& settings, const engine::FrameTime& time, engine::Stage& stage);

    const HitchTrackingSettingsSO& Settings() const { return m_settings; }

    // Adds a tracker. One with other settings or a key that is taken is refused with a warning.
    void AddTracker(HitchTracker& tracker);
    void RemoveTracker(const HitchTracker& tracker);
    engine::Maybe<HitchTracker> TryGetTrackerWithKey(const std::string& key) const;

    // Exempts all frames while there is an exempter, and the one after the last exempter has gone.
    void AddExempter(const void* exempter);
    void RemoveExempter(const void* exempter) { m_exempters.erase(exempter); }

    void Update() override;
    void AppLostFocus() override { m_exemptDeltas = m_settings.ResumeExemptFrames(); }
    void AppGainedFocus() override { m_exemptDeltas = m_settings.ResumeExemptFrames(); }

private:
    void OnSceneChanged(const std::string&) { m_exemptDeltas = m_settings.SceneChangeExemptFrames(); }

    const HitchTrackingSettingsSO& m_settings;
    const engine::FrameTime& m_time;
    engine::OrderedMap<std::string, HitchTracker*> m_trackers;
    std::set<const void*> m_exempters;
    bool m_exemptersActive = false;
    int m_exemptDeltas = 0;
};

}  // namespace profiling
