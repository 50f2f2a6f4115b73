#pragma once

#include <memory>
#include <optional>

#include "kit/debug/secret_input/secret_code_listener.h"
#include "kit/profiling/hitch_tracking_service.h"
#include "services/dlc/game_service_facade_work_controller.h"

namespace debug {
class SecretInputService;
}

namespace engine {
class Engine;
class SceneObject;
}  // namespace engine

namespace framework {
class SignalService;
}

namespace profiling {
class GameHitchTrackingService;
}

namespace analytics {

// Reports how smoothly a level ran. Fired after the level, in the pause that waiting work gets between two screens.
struct PerformanceSignal {
    const profiling::GameHitchTrackingService& HitchTrackingService;
    std::string Context;
};

}  // namespace analytics

namespace profiling {

// Follows the hitches of the whole run, of each level and of each visit to the board. Whoever types the access code on the hidden
// keypad gets a report of them; without a code nobody does.
class GameHitchTrackingService : public HitchTrackingService, public dlc::IHitchTracking {
public:
    static constexpr int k_maxFrameRate = 120;
    static constexpr const char* k_reportTemplatePath = "Prefabs/Performance/GameHitchTrackerView";

    GameHitchTrackingService(const HitchTrackingSettingsSO& settings, engine::Engine& engine,
                             const framework::SignalService& signalProvider, debug::SecretInputService& secretInputService,
                             const std::string& reportAccessCode);

    // Begin to follow a level, or a visit to the board. If the last one of the same kind is still going on, it ends first.
    void StartTrackingMatchSession(const std::string& label) { Start(m_match, "Match_" + label); }
    void StartTrackingMetaSession(const std::string& label) { Start(m_meta, "Meta_" + label); }
    void OnMatchSessionTrackingCompleted() override { Complete(m_match); }
    void OnMetaSessionTrackingCompleted() { Complete(m_meta); }

    const HitchTracker& SessionTracker() const { return m_sessionTracker; }
    // The hitches of all levels, and of all visits to the board, that have ended.
    const HitchTracker& CumulativeMatchTracker() const { return m_match.cumulative; }
    const HitchTracker& CumulativeMetaTracker() const { return m_meta.cumulative; }
    engine::Maybe<const HitchTracker> CurrentMatchTracker() const { return m_match.isGoingOn ? m_match.recent.get() : nullptr; }
    // The hitches of the present level or visit to the board, or else of the last one.
    engine::Maybe<const HitchTracker> RecentMatchTracker() const { return m_match.recent.get(); }
    engine::Maybe<const HitchTracker> RecentMetaTracker() const { return m_meta.recent.get(); }

    // Has the report of a level sent in the quiet moment after it.
    void SetPendingPerformanceEventContext(std::string context) { m_pendingPerformanceEventContext = std::move(context); }
    const std::string& PendingPerformanceEventContext() const override { return m_pendingPerformanceEventContext; }
    void TrySendPerformanceEventSignal() override;

    void AddExempter(const void* exempter) override { HitchTrackingService::AddExempter(exempter); }
    void RemoveExempter(const void* exempter) override { HitchTrackingService::RemoveExempter(exempter); }

private:
    struct Periods {
        HitchTracker cumulative;
        std::unique_ptr<HitchTracker> recent;
        bool isGoingOn = false;
    };

    static std::unique_ptr<PerformanceTracker> CreatePerformanceTracker() { return std::make_unique<PerformanceTracker>(k_maxFrameRate); }
    void Start(Periods& periods, std::string key);
    void Complete(Periods& periods);

    void OnReportCodeStatusChanged(debug::SecretCodeListener& listener);
    void CreateReportView();
    void DestroyReportView();

    engine::Engine& m_engine;
    const framework::SignalService& m_signalProvider;
    HitchTracker m_sessionTracker;
    Periods m_match, m_meta;
    std::string m_pendingPerformanceEventContext;
    std::optional<debug::SecretCodeListener> m_reportViewCodeListener;
    engine::Ref<engine::SceneObject> m_report;
};

}  // namespace profiling
