// What the testers' tools cost while nobody opens them: the services that measure each frame, by themselves, and whole frames of a level
// at rest with the closed menu and without it.
#include "engine/draw/canvas.h"
#include "game/profiling/game_hitch_tracking_service.h"
#include "game_on_device.h"
#include "kit/debug/runtime_collider_renderer.h"
#include "kit/debug/secret_input/secret_input_service.h"
#include "kit/profiling/performance_tracker_service.h"
#include "measure_frames.h"
#include "services/debug/debug_menu.h"
#include "services/debug/debug_menu_access_button.h"
#include "services/profiling/memory_graphing_service.h"
#include "services/profiling/performance_tracking_service.h"

namespace {

// The game in a level that waits for the player's move.
class InLevel {
public:
    // The log level is set before the game is constructed, which is why the game sits in an
    // optional. If the level doesn't come, the exception ends the run, so that no figure is taken
    // from a game in another state.
    InLevel() {
        engine::SetLowestLogLevel(engine::LogLevel::Silent);
        m_game.emplace(m_phone);
        if (!m_game->WaitForLevel()) throw engine::Error("The level doesn't come");
    }

    GameOnDevice& Game() { return *m_game; }

private:
    // Declared before the game, so the folder is there when the game is constructed and is
    // destroyed only after it.
    const TempFolder m_phone;
    std::optional<GameOnDevice> m_game;
};

// Calls the update methods directly instead of running frames, so the time holds their work
// without the rest of the game's. The services come from two places, the app's own manager and the
// static registry, and the button from the stage. All are looked up before the loop, which keeps
// the lookups out of the figure.
void MeasuringAFrame(benchmark::State& state) {
    InLevel level;
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    auto& hitches = *app.GetService<profiling::GameHitchTrackingService>();
    auto& histogram = *app.GetService<profiling::PerformanceTrackingService>();
    auto& keypad = *app.GetService<debug::SecretInputService>();
    auto& accessButton = *level.Game().Engine().GetStage().Find<debug::DebugMenuAccessButton>();
    foundation::IService* const services[] = {foundation::ServiceManager::Get<profiling::PerformanceTrackerService>().Get(),
                                              foundation::ServiceManager::Get<profiling::MemoryGraphingService>().Get(),
                                              foundation::ServiceManager::Get<debug::RuntimeColliderRendererService>().Get()};
    for (auto _ : state) {
        hitches.Update();
        histogram.Update();
        keypad.Update();
        accessButton.OnUpdate();
        // These three are driven through their common interface, with the time step of a frame at
        // 60 frames a second.
        for (foundation::IService* service : services) service->HandleUpdate(1.f / 60);
    }
}
BENCHMARK(MeasuringAFrame);

// Reading the memory values. The game does this only when a tester asks for it, once or every few seconds.
void TakingMemoryValues(benchmark::State& state) {
    // Not used by name again, but it keeps the game running, and with it the service that is
    // fetched from the static registry.
    const InLevel level;
    engine::List<profiling::Tracker> trackers = foundation::ServiceManager::Get<profiling::MemoryGraphingService>()->Trackers();
    for (auto _ : state) {
        // One iteration captures a value from every tracker, so the reported time is that of the
        // whole set, not of a single tracker.
        for (profiling::Tracker& tracker : trackers) tracker.CaptureValue(0);
    }
}
BENCHMARK(TakingMemoryValues)->Unit(benchmark::kMicrosecond);

// Takes out the menu, the whole canvas around its access button, and the three services of the
// static registry. The hitch tracking, the performance tracking and the keypad belong to the app's
// manager and stay, so their cost is in both variants of WholeFrame and doesn't show in the
// difference.
void WithoutTools(engine::Stage& stage) {
    stage.Find<debug::DebugMenu>()->Object().DestroyNow();
    stage.Find<debug::DebugMenuAccessButton>()->Object().FindInParents<engine::Canvas>()->Object().DestroyNow();
    foundation::ServiceManager::Remove<profiling::PerformanceTrackerService>();
    foundation::ServiceManager::Remove<profiling::MemoryGraphingService>();
    foundation::ServiceManager::Remove<debug::RuntimeColliderRendererService>();
}

void WholeFrame(benchmark::State& state, bool hasTools) {
    InLevel level;
    if (!hasTools) WithoutTools(level.Game().Engine().GetStage());
    // These frames come after the removal and before the measuring, so what either leaves to
    // settle stays out of the figure.
    for (int i = 0; i < 300; ++i) level.Game().RunFrame();
    for (auto _ : state) level.Game().RunFrame();
}
// Both variants run the same fixed number of frames, 5 times 3000. Each repetition calls the
// function anew and so starts a fresh game, which lets the spread between repetitions show how far
// the two results can be told apart.
BENCHMARK_CAPTURE(WholeFrame, WithTools, true)->Unit(benchmark::kMicrosecond)->Iterations(3000)->Repetitions(5);
BENCHMARK_CAPTURE(WholeFrame, WithoutTools, false)->Unit(benchmark::kMicrosecond)->Iterations(3000)->Repetitions(5);

}  // namespace

BENCHMARK_MAIN();
