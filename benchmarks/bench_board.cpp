// How long the board takes to decide, from the question to the answer, for a player in the middle of the second board.
#include <benchmark/benchmark.h>

#include "rules/board/headless_player.h"

namespace {

template <class Decide>
void MeasureOnBoard(benchmark::State& state, Decide decide) {
    engine::SetLowestLogLevel(engine::LogLevel::Error);
    const TempFolder phone;
    HeadlessBoard game(phone);
    HeadlessPlayer player(game);
    player.PlayBoard();
    game.Set(account::InventoryTypeEnum::Dice, 30);
    for (int turn = 0; turn < 30; ++turn) player.TryPlayTurn();
    for (auto _ : state) benchmark::DoNotOptimize(decide(game.Scene()).Result());
}

void BiasedRoll(benchmark::State& state) {
    MeasureOnBoard(state, [](HeadlessScene& scene) { return scene.actions.RollDice(scene.service.DiceRoller()); });
}
BENCHMARK(BiasedRoll)->Unit(benchmark::kMillisecond);

void ThreeTickets(benchmark::State& state) {
    MeasureOnBoard(state, [](HeadlessScene& scene) { return scene.railways.GetBiasableRailwayCardsProvider(0)->BeginDrawCards(3); });
}
BENCHMARK(ThreeTickets)->Unit(benchmark::kMillisecond);

void GoSpinner(benchmark::State& state) {
    MeasureOnBoard(state, [](HeadlessScene& scene) { return scene.actions.BeginSelectSpinnerProperty(); });
}
BENCHMARK(GoSpinner)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
