// The whole game from its start to its end, on the real clock and at 60 frames a second, as a player waits for it.
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

#include "engine/app/device_clock.h"
#include "engine/app/screen.h"
#include "engine/draw/drawing.h"
#include "game_on_device.h"
#include "services/backend/transport/http_request.h"

namespace {

using Clock = std::chrono::steady_clock;

enum Backend { Answering, Refusing, Silent };

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

// One run of the game in a player's folder. A backend that refuses is simulated by a closed port, which the real transport tries to
// reach.
class Run {
public:
    Run(const TempFolder& device, Backend backend)
        : m_server({device.Path() + "/StandInServer", stand_ins::ContentFiles::ProjectFolder(), 1}, m_clock),
          m_engine({.dataFolder = device.Path(), .isOffscreen = true, .isSilent = true, .width = 540, .height = 960}),
          m_game(m_engine, {.httpTransport = backend == Refusing ? nullptr : &m_door, .reachability = m_door, .skipsTutorial = true}) {
        if (backend == Refusing) backend::HttpRequestBuilder::AddUrlRewrite("https://", "https://127.0.0.1:1/");
        if (backend == Silent) m_server.AddFault({.path = "/", .times = -1, .delivery = {.trouble = stand_ins::Trouble::Silence}});
        qa::TermsAcceptor::AddTo(m_engine.GetStage());
    }
    ~Run() { backend::HttpRequestBuilder::ClearUrlRewrites(); }

    void Frame() {
        const auto start = Clock::now();
        m_engine.RunFrame(1.f / 60);
        m_engine.GetDrawing().DrawFrame();
        m_engine.GetScreen().Finish();
        std::this_thread::sleep_until(start + std::chrono::microseconds(16'667));
    }
    // Runs until the first scene of the game stands and its cover has gone.
    void UntilPlayable() {
        const auto isPlayable = [this] {
            const auto& transitions = *framework::AppMono::Instance()->GetServiceManager().GetService<framework::GameTransitionService>();
            return m_engine.GetStage().SceneName() != framework::SceneNames::k_startup && !transitions.IsLoading();
        };
        do Frame();
        while (!isPlayable());
    }

private:
    engine::DeviceClock m_clock;
    stand_ins::Server m_server;
    stand_ins::DirectDoor m_door{m_server, m_clock};
    engine::Engine m_engine;
    bootstrap::Game m_game;
};

// The start of the game for a player who has agreed to the terms before. The counters are seconds.
void BM_Start(benchmark::State& state) {
    const TempFolder device;
    Run(device, Answering).UntilPlayable();
    for (auto _ : state) {
        const auto start = Clock::now();
        std::optional<Run> run(std::in_place, device, static_cast<Backend>(state.range(0)));
        run->Frame();
        state.counters["first picture"] += SecondsSince(start);
        run->UntilPlayable();
        state.counters["playable"] += SecondsSince(start);
        const auto quit = Clock::now();
        run.reset();
        state.counters["quitting"] += SecondsSince(quit);
    }
    for (auto& [name, counter] : state.counters) counter.flags = benchmark::Counter::kAvgIterations;
}
BENCHMARK(BM_Start)->ArgName("refused")->Arg(Answering)->Arg(Refusing)->Iterations(3)->Unit(benchmark::kMillisecond);

// Ends the game while the login, the clock and the partner all wait for their answers.
void BM_QuitWhileRequestsHang(benchmark::State& state) {
    const TempFolder device;
    for (auto _ : state) {
        std::optional<Run> run(std::in_place, device, Silent);
        for (int frame = 0; frame < 10; ++frame) run->Frame();
        const auto quit = Clock::now();
        run.reset();
        state.SetIterationTime(SecondsSince(quit));
    }
}
BENCHMARK(BM_QuitWhileRequestsHang)->UseManualTime()->Iterations(3)->Unit(benchmark::kMillisecond);

// All of the app's services, the static registry's among them, in a frame in which nothing happens.
void BM_AppServicesInAnIdleFrame(benchmark::State& state) {
    const TempFolder device;
    Run run(device, Answering);
    run.UntilPlayable();
    for (int frame = 0; frame < 60; ++frame) run.Frame();
    framework::ServiceManager& services = framework::AppMono::Instance()->GetServiceManager();
    for (auto _ : state) {
        services.FixedUpdateServices();
        services.UpdateServices();
        services.LateUpdateServices();
        services.VeryLateUpdateServices();
    }
}
BENCHMARK(BM_AppServicesInAnIdleFrame)->Iterations(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
