#include <benchmark/benchmark.h>

#include "../tests/match3/token_board.h"

// Matching on a board of 9 x 9 pieces: a settled frame under 10 us, all its moves and a shuffle under 1 ms.

namespace match3 {
namespace {

const std::vector<std::string> k_rows = {"RYBGRYBGR", "RYBGRYBGR", "BGRYBGRYB", "YRGBYRGBY", "GBYRGBYRG",
                                         "GYRBGYRBG", "RBGYRBGYR", "YRBGYRBGY", "BGYRBGYRB"};

void SettledFrame(benchmark::State& state) {
    test::TokenBoard board(k_rows);
    board.Frames(10);
    for (auto _ : state) board.Frames(1);
}
BENCHMARK(SettledFrame)->Unit(benchmark::kMicrosecond);

void EvaluateAllMoves(benchmark::State& state) {
    test::TokenBoard board(k_rows);
    board.Frames(10);
    for (auto _ : state) {
        state.PauseTiming();
        for (IEntity* entity : board.grid.AttachedEntities()) {  // a change on every piece, so that no cached answer is left
            ObservableBool& isFrozen = *entity->Modifier()->TryGetObservableBoolForModifierType("Frozen");
            isFrozen.SetValue(true);
            isFrozen.SetValue(false);
        }
        board.Frames(2);
        state.ResumeTiming();
        benchmark::DoNotOptimize(board.ValidMoves());
    }
}
BENCHMARK(EvaluateAllMoves)->Unit(benchmark::kMicrosecond);

void Shuffle(benchmark::State& state) {
    test::TokenBoard board(k_rows);
    board.patterns = test::TokenBoard::ReadPatterns();
    ShuffleSolver solver(board.grid);
    for (auto _ : state) benchmark::DoNotOptimize(solver.TryGetShuffledEntityPositions(true));
}
BENCHMARK(Shuffle)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace match3

BENCHMARK_MAIN();
