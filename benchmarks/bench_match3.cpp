// What a match costs on one core: 9 x 9 cells, 5 colours, views without pictures.
// Limits: SettledFrame 20 us, FallingFrame 300 us, WorstFrame 4 ms, AllSpecialsGoOff 8 ms; WholeLevel 200 times faster than real time, and
// 20 MB after 100 moves.
#include <benchmark/benchmark.h>
#include <iostream>
#include <malloc.h>
#include <map>
#include <numeric>
#include <time.h>

#include "../tests/match3/plain_level.h"
#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/base/enum_names.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pressable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/dynamics/damage/damage.h"

namespace match3 {
namespace {

const MatchContent& Content() {
    static engine::Engine s_engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    static const MatchContent s_content(s_engine.GetAssets());
    return s_content;
}

// The CPU time of this thread in seconds, which leaves out what other programs do meanwhile.
double WorkSoFar() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

double MeasureFrame(HeadlessMatch& match) {
    const double before = WorkSoFar();
    match.RunFrame();
    return WorkSoFar() - before;
}

// Plays until the board rests.
void Settle(HeadlessMatch& match) {
    do match.RunFrame();
    while (!match.IsWaitingForMove());
}

class Board {
public:
    explicit Board(bool autoplay = false, int moves = 0)
        : level(test::PlainLevel({9, 9}, 5, 100'000, moves)), match(Content(), level, {.autoplay = autoplay}) {}

    LevelData level;
    HeadlessMatch match;
};

void SettledFrame(benchmark::State& state) {
    Board board;
    Settle(board.match);
    for (auto _ : state) board.match.RunFrame();
}
BENCHMARK(SettledFrame)->Unit(benchmark::kMicrosecond);

bool IsEveryColumnFalling(const IGrid& grid) {
    std::vector<bool> isFalling(static_cast<std::size_t>(grid.Width()));
    for (IEntity* entity : grid.AttachedEntities()) {
        const int x = entity->Position().Coordinates().x;
        if (entity->Position().Travelling() && x < grid.Width()) isFalling[static_cast<std::size_t>(x)] = true;
    }
    return std::find(isFalling.begin(), isFalling.end(), false) == isFalling.end();
}

void FallingFrame(benchmark::State& state) {
    Board board;
    IGrid& grid = board.match.Session().Grid();
    const auto clearLowerRows = [&grid] {
        grid.ForEachLocation([](IGridLocation& location) {
            const std::vector<IEntityUnit*> units = location.AllUnits();
            if (location.Coordinates().y >= 5) return;
            for (IEntityUnit* unit : units) unit->Entity().TryDestroy();
        });
    };
    for (auto _ : state) {
        while (!IsEveryColumnFalling(grid)) {
            if (board.match.IsWaitingForMove()) clearLowerRows();
            board.match.RunFrame();
        }
        state.SetIterationTime(MeasureFrame(board.match));
    }
}
BENCHMARK(FallingFrame)->Unit(benchmark::kMicrosecond)->UseManualTime();

class Blast : public IEntityDamageSource {
public:
    explicit Blast(IEntity& entity) : m_entity(entity) {}
    IEntity& Entity() const override { return m_entity; }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }

private:
    IEntity& m_entity;
};

// The frame in which a special hits every cell.
void EverythingIsHit(benchmark::State& state) {
    Board board;
    IGrid& grid = board.match.Session().Grid();
    for (auto _ : state) {
        Settle(board.match);
        const double before = WorkSoFar();
        auto& blast = grid.Match().New<Blast>(*grid.AttachedEntities()[0]);
        auto& damage = grid.Match().New<EntityDamage>(blast, DamageScopeEnum::Location, -1, DamageReasonEnum::Special);
        grid.ForEachLocation([&damage](IGridLocation& location) { location.ApplyDamage(damage); });
        board.match.RunFrame();
        state.SetIterationTime(WorkSoFar() - before);
    }
}
BENCHMARK(EverythingIsHit)->Unit(benchmark::kMicrosecond)->UseManualTime();

// The longest frame of a shuffle: the board looks for a new arrangement of all pieces, moves them there, and evaluates all moves.
void WorstFrame(benchmark::State& state) {
    Board board;
    Settle(board.match);
    for (auto _ : state) {
        board.match.Session().Grid().TryRequestShuffle();
        double longest = 0;
        do longest = std::max(longest, MeasureFrame(board.match));
        while (!board.match.IsWaitingForMove() || board.match.Session().Grid().ShuffleStatus() != ShuffleStatusEnum::Ready);
        state.SetIterationTime(longest);
    }
}
BENCHMARK(WorstFrame)->Unit(benchmark::kMillisecond)->UseManualTime();

// Every cell holds a special, and all go off at once. The game is the same each time.
void AllSpecialsGoOff(benchmark::State& state) {
    const char* const types[] = {"EntitySpecialLineBombH", "EntitySpecialLineBombV", "EntitySpecialAreaBomb", "EntitySpecialTargetBomb",
                                 "EntitySpecialColorBomb"};
    LevelData level = test::PlainLevel({9, 9}, 5, 100'000, 0);
    std::size_t next = 0;
    for (EntityData& entity : level.grids.front().entities) {
        if (entity.EntityType() == "Token") entity = EntityData(types[next++ % 5], entity.Coordinates(), {}, entity.Flags());
    }
    std::vector<double> frames;
    for (auto _ : state) {
        HeadlessMatch match(Content(), level, {.autoplay = false});
        Settle(match);
        for (IEntity* entity : match.Session().Grid().AttachedEntities()) entity->Pressable()->TryPress();
        for (std::size_t i = 0; i < 10 || !match.IsWaitingForMove(); ++i) {
            const double time = MeasureFrame(match);
            if (i == frames.size()) frames.push_back(time);
            frames[i] = std::min(frames[i], time);
        }
    }
    state.counters["longest frame ms"] = *std::max_element(frames.begin(), frames.end()) * 1e3;
}
BENCHMARK(AllSpecialsGoOff)->Unit(benchmark::kMillisecond);

// A hundred moves of the engine's own autoplay. The game is the same each time, so each frame counts with the least time that it
// ever took; the rest came from other programs.
void WholeLevel(benchmark::State& state) {
    constexpr int k_moves = 100;
    std::vector<double> frames;
    double seconds = 0;
    double bytes = 0;
    for (auto _ : state) {
        const std::size_t bytesBefore = mallinfo2().uordblks;
        Board board(true, k_moves);
        for (std::size_t i = 0; board.match.Outcome() == MatchOutcome::Playing; ++i) {
            const double time = MeasureFrame(board.match);
            if (i == frames.size()) frames.push_back(time);
            frames[i] = std::min(frames[i], time);
        }
        seconds = board.match.Session().Time();
        bytes = static_cast<double>(mallinfo2().uordblks - bytesBefore);
    }
    state.counters["times real time"] = seconds / std::accumulate(frames.begin(), frames.end(), 0.0);
    state.counters["longest frame ms"] = *std::max_element(frames.begin(), frames.end()) * 1e3;
    state.counters["MB"] = bytes / 1e6;
}
BENCHMARK(WholeLevel)->Unit(benchmark::kMillisecond);

// How long each part of a frame takes on average, by the match's own profiler. The profiler's report on single objects in the last
// game goes to the error output.
void LegsOfAFrame(benchmark::State& state) {
    const engine::DeviceClock clock;
    const LevelData level = test::PlainLevel({9, 9}, 5, 100'000, 100);
    std::map<std::string, double> microseconds;
    double frames = 0;
    std::string report;
    for (auto _ : state) {
        HeadlessMatch match(Content(), level, {.clock = &clock});
        for (; match.Outcome() == MatchOutcome::Playing; ++frames) {
            match.RunFrame();
            const auto& ticks = match.Session().ProfilerLegTimes();
            for (std::size_t i = 0; i < ticks.size(); ++i) {
                microseconds[engine::EnumName(MatchGameSessionProfilerLegEnum(i)) + " us"] += static_cast<double>(ticks[i]) / 10;
            }
        }
        report = match.Session().Profiler().BuildReport();
    }
    for (const auto& [leg, time] : microseconds) state.counters[leg] = time / frames;
    std::cerr << report;
}
BENCHMARK(LegsOfAFrame)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
}  // namespace match3

BENCHMARK_MAIN();
