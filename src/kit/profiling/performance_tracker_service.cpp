#include "kit/profiling/performance_tracker_service.h"

#include "engine/app/engine.h"
#include "engine/app/preferences.h"
#include "engine/data/fields.h"
#include "kit/debug/mail_report.h"
#include "kit/foundation/json.h"

namespace profiling {

namespace {

constexpr const char* k_sessionKey = "SESSION_PERFORMANCE_DATA";
constexpr const char* k_gameplayKey = "GAMEPLAY_PERFORMANCE_DATA";
constexpr int k_sessionSeconds = 1200;
constexpr int k_gameplaySeconds = 300;

struct DiagnosticReportFormat {
    double loadTime = 0;
    PerformanceDiagnostic session, gameplay;

    void Describe(engine::Fields& f) { f("loadTime", loadTime)("session", session)("gameplay", gameplay); }
};

}  // namespace

PerformanceTrackerService::PerformanceTrackerService(engine::Engine& engine)
    : m_engine(engine),
      m_sessionDiagnostics(Load(k_sessionKey)),
      m_gameplayDiagnostics(Load(k_gameplayKey)),
      m_sessionBuffer(k_sessionSeconds, m_sessionDiagnostics.trackedFrames, engine.Time()),
      m_gameplayBuffer(k_gameplaySeconds, m_gameplayDiagnostics.trackedFrames, engine.Time()) {
    m_sessionBuffer.Start();
}

PerformanceDiagnostic PerformanceTrackerService::Load(const char* key) const {
    PerformanceDiagnostic saved;
    engine::Guarded(key,
                    [&] { saved = foundation::Json::Deserialize<PerformanceDiagnostic>(m_engine.GetPreferences().GetText(key, "{}")); });
    return saved;
}

void PerformanceTrackerService::HandleUpdate(float) {
    m_sessionBuffer.Update();
    m_gameplayBuffer.Update();
}

void PerformanceTrackerService::OnApplicationLoadingComplete() { m_loadTime = m_engine.Time().RealNow(); }

void PerformanceTrackerService::Save() {
    Save(k_sessionKey, m_sessionBuffer, m_sessionDiagnostics);
    Save(k_gameplayKey, m_gameplayBuffer, m_gameplayDiagnostics);
}

void PerformanceTrackerService::Save(const char* key, FrameRateRingBuffer& buffer, PerformanceDiagnostic& diagnostic) {
    const bool wasRunning = buffer.IsRunning();
    buffer.Stop();
    buffer.UpdateDiagnostics(diagnostic);
    m_engine.GetPreferences().Set(key, foundation::Json::Serialize(diagnostic));
    if (wasRunning) buffer.Start();
}

bool PerformanceTrackerService::SendReportEmail() const {
    const DiagnosticReportFormat report{m_loadTime, m_sessionDiagnostics, m_gameplayDiagnostics};
    return debug::OpenMailReport(m_engine.GetScreen(), "Performance Report", foundation::Json::Serialize(report, /*formatted*/ true));
}

}  // namespace profiling
