#include "game/profiling/game_hitch_tracking_service.h"

#include "kit/framework/signals/signal_service.h"

namespace profiling {

GameHitchTrackingService::GameHitchTrackingService(const HitchTrackingSettings& settings, const engine::FrameTime& time,
                                                   engine::Stage& stage, const framework::SignalService& signalProvider)
    : HitchTrackingService(settings, time, stage),
      m_signalProvider(signalProvider),
      m_sessionTracker("Session", settings, HitchTracker::ExemptTime::Tracked),
      m_match{{"Match_Cumulative", settings}},
      m_meta{{"Meta_Cumulative", settings}} {
    AddTracker(m_sessionTracker);
}

void GameHitchTrackingService::Start(Periods& periods, std::string key) {
    Complete(periods);
    periods.recent = std::make_unique<HitchTracker>(std::move(key), Settings());
    periods.isGoingOn = true;
    AddTracker(*periods.recent);
}

void GameHitchTrackingService::Complete(Periods& periods) {
    if (!std::exchange(periods.isGoingOn, false)) return;
    RemoveTracker(*periods.recent);
    periods.cumulative.IntegrateDataFromTracker(*periods.recent);
}

void GameHitchTrackingService::TrySendPerformanceEventSignal() {
    if (m_pendingPerformanceEventContext.empty()) return;
    m_signalProvider.Fire(analytics::PerformanceSignal{*this, std::exchange(m_pendingPerformanceEventContext, {})});
}

}  // namespace profiling
