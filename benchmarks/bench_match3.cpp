#include <benchmark/benchmark.h>
#include <time.h>

#include "../tests/match3/moving_board.h"
#include "match3/blockers_views/null_entity_view.h"
#include "match3/core/entity_library.h"

using namespace match3;

namespace {

// A full board of pieces as the game makes them, in views without a picture.
class FullBoard : public test::TestBoard {
public:
    FullBoard() : TestBoard(std::vector<std::string>(9, "111111111")) {
        for (int y = 0; y < 9; ++y) {
            for (int x = 0; x < 9; ++x) {
                IEntity& token = *entityFactory.TryCreateEntity("Token");
                token.TryAssociateToGrid(grid);
                token.Position().TrySetUnattachedCoordinates({x, y});
                token.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
            }
        }
        for (int i = 0; i < 10; ++i) Frame(1.0f / 60);
    }

    static std::vector<EntityLibraryEntry> Types() {
        auto token = std::make_shared<EntitySpecification>();
        token->entityType = "Token";
        token->lifecycle.emplace();
        auto gravity = std::make_shared<GravityDynamicsSpecification>();
        gravity->entitySpeedSettings = std::make_shared<EntitySpeedSettings>();
        token->dynamics = gravity;
        token->damage.emplace().damageables = {std::make_shared<DamageableSpecification>()};
        token->view.emplace();
        return {{token, 1}};
    }

    NullEntityViewFactory views{match};
    EntityLibrary library{Types()};
    match3::EntityFactory entityFactory{match, views, library};
};

void SettledBoardFrame(benchmark::State& state) {
    FullBoard board;
    for (auto _ : state) board.Frame(1.0f / 60);
}
BENCHMARK(SettledBoardFrame)->Unit(benchmark::kMicrosecond);

class Blast : public IEntityDamageSource {
public:
    explicit Blast(IEntity& entity) : m_entity(entity) {}
    IEntity& Entity() const override { return m_entity; }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }

private:
    IEntity& m_entity;
};

// The frame in which everything is hit at once.
void EverythingIsHit(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        {
            FullBoard board;
            Blast blast(*board.entityFactory.TryCreateEntity("Token"));
            EntityDamage damage(blast, DamageScopeEnum::Location, -1, DamageReasonEnum::Special);
            state.ResumeTiming();
            board.grid.ForEachLocation([&](IGridLocation& location) { location.ApplyDamage(damage); });
            board.Frame(1.0f / 60);
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(EverythingIsHit)->Unit(benchmark::kMicrosecond);

// Microseconds that this thread has worked, whatever else the machine does.
double WorkSoFar() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) * 1e-3;
}

// A frame in which every column falls and is fed from above, and the slowest one.
void EveryColumnFalls(benchmark::State& state) {
    test::MovingBoard board(std::vector<std::string>(9, "111111111"));
    for (int x = 0; x < 9; ++x) board.PlaceSpawner({x, 8});
    double worst = 0;
    int left = 0;
    for (auto _ : state) {
        if (left-- == 0) {
            state.PauseTiming();
            board.Settle();
            for (int x = 0; x < 9; ++x) board.At(x, 0).ContainedUnits().front()->Entity().TryDestroy();
            left = 5;
            state.ResumeTiming();
        }
        const double start = WorkSoFar();
        board.Frame(test::k_frame);
        worst = std::max(worst, WorkSoFar() - start);
    }
    state.counters["worst"] = worst;
}
BENCHMARK(EveryColumnFalls)->Unit(benchmark::kMicrosecond)->Iterations(3000);

}  // namespace

BENCHMARK_MAIN();
