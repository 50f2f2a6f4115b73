// The game itself: how long it takes to a level, and a frame of play with its picture at the reference size.
#include "../tests/match_scene/game_on_device.h"
#include "engine/draw/drawing.h"
#include "match_scene/match_game_session_adapter.h"
#include "measure_frames.h"

namespace {

// What the main thread itself has worked, in milliseconds: other programs don't count.
double OwnWork() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

void BM_StartToFirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        const TempFolder device;
        GameOnDevice game(device);
        game.Engine().RunFrame(1.f / 60);
        game.Engine().GetDrawing().DrawFrame();
    }
}
BENCHMARK(BM_StartToFirstPicture)->Unit(benchmark::kMillisecond);

void BM_StartToPlayableLevel(benchmark::State& state) {
    for (auto _ : state) {
        const TempFolder device;
        GameOnDevice game(device);
        game.WaitForLevel();
    }
}
BENCHMARK(BM_StartToPlayableLevel)->Unit(benchmark::kMillisecond);

// The worst frame counts as much as the usual one.
void BM_LevelPlaysItself(benchmark::State& state) {
    match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = true;
    const TempFolder device;
    GameOnDevice game(device);
    game.WaitForLevel();
    double worst = 0;
    for (auto _ : state) {
        const double start = OwnWork();
        game.Engine().RunFrame(1.f / 60);
        game.Engine().GetDrawing().DrawFrame();
        worst = std::max(worst, OwnWork() - start);
    }
    state.counters["worst"] = worst;
    match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = false;
}
BENCHMARK(BM_LevelPlaysItself)->Unit(benchmark::kMillisecond)->Iterations(600);

}  // namespace

BENCHMARK_MAIN();
