/*
 * Fills a debug page with the load time and two sets of frame rate figures, one for the session
 * and one for gameplay. Opening the page looks up the service and decides which of the two state
 * objects is active. RefreshUI then pulls the figures and hands each set to its
 * DiagnosticReportUI, which only writes them to labels. Nothing is polled, so the labels keep
 * their text until the page is opened again or the diagnostics are flushed.
 */
#include "kit/profiling/debug/performance_tracker_page.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "kit/profiling/performance_tracker_service.h"

namespace profiling {

static const engine::Registered<DiagnosticReportUI> s_diagnosticReport;
static const engine::Registered<PerformanceTrackerPage> s_performanceTrackerPage;

void DiagnosticReportUI::Describe(engine::Fields& f) {
    f("MeanFPS", meanFPS)("Percentile1FPS", percentile1FPS)("Percentile5FPS", percentile5FPS)("Percentile50FPS", percentile50FPS);
}

void DiagnosticReportUI::UpdateFromDiagnostic(const PerformanceDiagnostic& diagnostic) {
    // `{:g}` drops trailing zeros and keeps six significant digits: 60 gives "60", 59.98333 gives
    // "59.9833".
    meanFPS->SetText(fmt::format("Mean FPS: {:g}", diagnostic.meanFPS));
    percentile1FPS->SetText(fmt::format("1st Percentile FPS: {:g}", diagnostic.percentile1FPS));
    percentile5FPS->SetText(fmt::format("5th Percentile FPS: {:g}", diagnostic.percentile5FPS));
    percentile50FPS->SetText(fmt::format("50th Percentile FPS: {:g}", diagnostic.percentile50FPS));
}

void PerformanceTrackerPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("TimeTakenToLoad", timeTakenToLoad)("SessionReport", sessionReport)("GameplayReport", gameplayReport);
    f("InactiveState", inactiveState)("ActiveState", activeState);
    f("FlushDiagnostics", &PerformanceTrackerPage::FlushDiagnostics);
    f("EmailDiagnosticReport", &PerformanceTrackerPage::EmailDiagnosticReport);
}

void PerformanceTrackerPage::OnPageOpened() {
    service = foundation::ServiceManager::Get<PerformanceTrackerService>();
    inactiveState->SetActive(!service);
    activeState->SetActive(static_cast<bool>(service));
    if (service) RefreshUI();
    DebugMenuPage::OnPageOpened();
}

// Needs a service; both callers check for one first.
void PerformanceTrackerPage::RefreshUI() {
    timeTakenToLoad->SetText(fmt::format("Time Taken To Load {:g}", service->LoadTime()));
    sessionReport->UpdateFromDiagnostic(service->SessionDiagnostics());
    gameplayReport->UpdateFromDiagnostic(service->GamePlayDiagnostics());
}

void PerformanceTrackerPage::FlushDiagnostics() {
    if (!service) return;
    service->Save();
    // Refreshes after saving, so that the labels show the figures as the service has them once
    // Save is done.
    RefreshUI();
}

void PerformanceTrackerPage::EmailDiagnosticReport() {
    if (service) service->SendReportEmail();
}

}  // namespace profiling
