// The game itself: how long it takes to a level, and a frame of play with its picture at the reference size.
#include <algorithm>
#include <chrono>

#include "engine/app/screen.h"
#include "engine/draw/drawing.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game_on_device.h"
#include "measure_frames.h"

namespace {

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

void PlayFrame(GameOnDevice& game) {
    game.Engine().RunFrame(1.f / 60);
    game.Engine().GetDrawing().DrawFrame();
    game.Engine().GetScreen().Finish();
}

// The game plays a level by itself, on a phone that has cached the pictures from an earlier game. The worst frames count as much as
// the usual ones.
void BM_LevelPlaysItself(benchmark::State& state) {
    constexpr int k_framesToBegin = 60;  // until the board has come in
    match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = true;
    const TempFolder device;
    {
        GameOnDevice before(device, {.width = 1080, .height = 1920, .isSilent = false});
        before.WaitForLevel();
        for (int i = 0; i < state.max_iterations; ++i) PlayFrame(before);
    }
    GameOnDevice game(device, {.width = 1080, .height = 1920, .isSilent = false});
    game.WaitForLevel();
    for (int i = 0; i < k_framesToBegin; ++i) PlayFrame(game);
    std::vector<double> own, whole;  // milliseconds
    for (auto _ : state) {
        const double ownStart = OwnWork();
        const auto start = std::chrono::steady_clock::now();
        PlayFrame(game);
        own.push_back(OwnWork() - ownStart);
        whole.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(whole);
    state.counters["slowest hundredth"] = whole[whole.size() * 99 / 100];
    state.counters["worst own work"] = std::ranges::max(own);
    match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = false;
}
BENCHMARK(BM_LevelPlaysItself)->Unit(benchmark::kMillisecond)->Iterations(3000);

}  // namespace

BENCHMARK_MAIN();
