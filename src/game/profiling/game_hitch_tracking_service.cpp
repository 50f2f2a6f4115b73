#include "game/profiling/game_hitch_tracking_service.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/profiling/hitch_report_view.h"
#include "kit/debug/secret_input/secret_input_service.h"
#include "kit/framework/signals/signal_service.h"

namespace profiling {

using Utils = HitchTrackingUtils;

GameHitchTrackingService::GameHitchTrackingService(const HitchTrackingSettingsSO& settings, engine::Engine& engine,
                                                   const framework::SignalService& signalProvider,
                                                   debug::SecretInputService& secretInputService, const std::string& reportAccessCode)
    : HitchTrackingService(settings, engine.Time(), engine.GetStage()),
      m_engine(engine),
      m_signalProvider(signalProvider),
      m_sessionTracker(Utils::k_sessionTrackerKey, settings, CreatePerformanceTracker(), {.time = true}),
      m_match{{std::string(Utils::k_matchTrackerKeyPrefix) + "_Cumulative", settings, CreatePerformanceTracker()}},
      m_meta{{std::string(Utils::k_metaTrackerKeyPrefix) + "_Cumulative", settings, CreatePerformanceTracker()}} {
    m_sessionTracker.SetTrackerMaxLogLevel(HitchLogLevelEnum::None);
    AddTracker(m_sessionTracker);
    if (reportAccessCode.empty()) return;
    m_reportViewCodeListener.emplace("HitchTrackingReportView", reportAccessCode);
    m_reportViewCodeListener->OnCodeStatusChangedEvent.Add(this, &GameHitchTrackingService::OnReportCodeStatusChanged);
    secretInputService.AddSecretCodeListener(*m_reportViewCodeListener);
}

void GameHitchTrackingService::Start(Periods& periods, std::string key) {
    Complete(periods);
    periods.recent = std::make_unique<HitchTracker>(std::move(key), Settings(), CreatePerformanceTracker());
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

void GameHitchTrackingService::OnReportCodeStatusChanged(debug::SecretCodeListener& listener) {
    listener.Activated() ? CreateReportView() : DestroyReportView();
}

void GameHitchTrackingService::CreateReportView() {
    const auto view = m_engine.GetAssets().Load<engine::Template>(k_reportTemplatePath);
    m_report = m_engine.GetStage().Create(*engine::Maybe(view.get()));
    if (const auto report = m_report->Find<GameHitchTrackerServiceReportViewMono>())
        report->OnCloseRequestedEvent.Add(this, &GameHitchTrackingService::DestroyReportView);
}

// Closes the report. If its access code is still active, the code's listener is reset first, so that the code can open the report
// again. The reset leads back here.
void GameHitchTrackingService::DestroyReportView() {
    if (m_reportViewCodeListener->Activated()) return m_reportViewCodeListener->Reset();
    if (m_report) m_report->Destroy();
}

}  // namespace profiling
