#pragma once

#include "engine/base/ref.h"
#include "kit/debug/debug_menu_page.h"

namespace profiling {

class PerformanceTrackerService;
struct PerformanceDiagnostic;

// Shows the figures of one kind of frames.
class DiagnosticReportUI : public engine::Component {
public:
    void UpdateFromDiagnostic(const PerformanceDiagnostic& diagnostic);
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> meanFPS, percentile1FPS, percentile5FPS, percentile50FPS;
};

// The testers' page on frame rates.
class PerformanceTrackerPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;
    void FlushDiagnostics();
    void EmailDiagnosticReport();

    void Describe(engine::Fields& f) override;

private:
    void RefreshUI();

    engine::Ref<engine::Label> timeTakenToLoad;
    engine::Ref<DiagnosticReportUI> sessionReport, gameplayReport;
    engine::Ref<engine::SceneObject> inactiveState, activeState;  // shown while there is no service, and while there is one
    engine::Maybe<PerformanceTrackerService> service;
};

}  // namespace profiling
