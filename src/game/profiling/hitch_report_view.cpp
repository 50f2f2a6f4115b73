#include "game/profiling/hitch_report_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "game/profiling/game_hitch_tracking_service.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/framework/roots/app_mono.h"

namespace profiling {

static const engine::Registered<HitchTrackerReportViewMono> s_trackerReport;
static const engine::Registered<GameHitchTrackerServiceReportViewMono> s_hitchReport;

void HitchTrackerReportViewMono::Describe(engine::Fields& f) {
    f("TrackerKey", TrackerKey)("ReportBody", ReportBody);
    f("AutoRefresh", AutoRefresh)("ColorReport", ColorReport)("MinimalReport", MinimalReport);
}

void HitchTrackerReportViewMono::SetTracker(engine::Maybe<const HitchTracker> tracker) {
    m_tracker = tracker.Get();
    Refresh();
}

void HitchTrackerReportViewMono::Refresh() {
    if (TrackerKey) TrackerKey->SetText(m_tracker ? m_tracker->Key() : "(no tracker set)");
    if (ReportBody) ReportBody->SetText(m_tracker ? m_tracker->CreateReportString(ColorReport, MinimalReport) : "");
}

void HitchTrackerReportViewMono::OnUpdate() {
    if (AutoRefresh) Refresh();
}

void GameHitchTrackerServiceReportViewMono::Describe(engine::Fields& f) {
    f("SessionReport", SessionReport)("MetaCumulativeReport", MetaCumulativeReport)("MatchCumulativeReport", MatchCumulativeReport);
    f("MetaCurrentReport", MetaCurrentReport)("MatchCurrentReport", MatchCurrentReport);
    f("AutoRefresh", AutoRefresh)("AutoDestroy", AutoDestroy)("RequestClose", &GameHitchTrackerServiceReportViewMono::RequestClose);
}

void GameHitchTrackerServiceReportViewMono::OnStarted() { foundation::SceneObjectUtils::DontDestroyIncludingParents(Object()); }

void GameHitchTrackerServiceReportViewMono::OnUpdate() {
    const auto app = framework::AppMono::Instance();
    if (!m_gameHitchTrackingService && app)
        m_gameHitchTrackingService = app->GetServiceManager().GetService<GameHitchTrackingService>().Get();
    if (AutoRefresh) Refresh();
}

void GameHitchTrackerServiceReportViewMono::Refresh() {
    using Service = GameHitchTrackingService;
    const auto show = [&](const Pane& pane, auto tracker) {
        if (!pane) return;
        const Service* service = m_gameHitchTrackingService.Get();
        pane->SetTracker(service ? engine::Maybe<const HitchTracker>((service->*tracker)()) : nullptr);
    };
    show(SessionReport, &Service::SessionTracker);
    show(MetaCumulativeReport, &Service::CumulativeMetaTracker);
    show(MatchCumulativeReport, &Service::CumulativeMatchTracker);
    show(MetaCurrentReport, &Service::RecentMetaTracker);
    show(MatchCurrentReport, &Service::RecentMatchTracker);
}

void GameHitchTrackerServiceReportViewMono::RequestClose() {
    OnCloseRequestedEvent();
    if (AutoDestroy) Object().Destroy();
}

}  // namespace profiling
