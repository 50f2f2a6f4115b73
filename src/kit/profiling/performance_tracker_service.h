#pragma once

#include "kit/foundation/service_manager.h"
#include "kit/profiling/frame_rate_ring_buffer.h"

namespace engine {
class Engine;
}

namespace profiling {

// Tells testers the frame rates of the last 20 minutes, and of the last 5 in levels. The figures are those of the last save, by this run or
// an earlier one.
class PerformanceTrackerService : public foundation::IService {
public:
    explicit PerformanceTrackerService(engine::Engine& engine);

    void HandleUpdate(float dt) override;

    void OnApplicationLoadingComplete();
    void StartGameplayTracking() { m_gameplayBuffer.Start(); }
    void StopGameplayTracking() { m_gameplayBuffer.Stop(); }

    // Works out the figures and keeps them on the device. What is being measured begins anew.
    void Save();
    // Mails the figures; false when no program takes the mail.
    bool SendReportEmail() const;

    // How long the game took to load, in seconds from the start of the app.
    double LoadTime() const { return m_loadTime; }
    const PerformanceDiagnostic& SessionDiagnostics() const { return m_sessionDiagnostics; }
    const PerformanceDiagnostic& GamePlayDiagnostics() const { return m_gameplayDiagnostics; }

private:
    PerformanceDiagnostic Load(const char* key) const;
    void Save(const char* key, FrameRateRingBuffer& buffer, PerformanceDiagnostic& diagnostic);

    engine::Engine& m_engine;
    double m_loadTime = 0;
    PerformanceDiagnostic m_sessionDiagnostics, m_gameplayDiagnostics;
    FrameRateRingBuffer m_sessionBuffer, m_gameplayBuffer;
};

}  // namespace profiling
