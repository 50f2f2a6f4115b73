#include "engine/base/waits.h"

#include <gmock/gmock.h>
#include <thread>

#include "fake_clock.h"
#include "test_engine.h"

namespace engine {
namespace {

class WaitsTest : public testing::Test {
protected:
    struct Waiter : Living {
        Task<> CountFixedSteps() {
            while (true) {
                co_await FixedStep();
                ++steps;
            }
        }
        Task<> Pass(TaskLock& lock, Task<> work, std::string& trace, char name) {
            const auto held = co_await lock.Take();
            trace += name;
            co_await work;
        }
        int steps = 0;
    };

    void Frames(int count, float seconds = 0.1f) {
        for (int i = 0; i < count; ++i) engine->RunFrame(seconds);
    }

    TestEngine engine;
    FakeClock clock;
};

TEST_F(WaitsTest, GameSecondsFollowScaledTimeAndDelaysTheirClock) {
    engine->Time().SetScale(0.5f);
    const Task<> game = GameSeconds(1), real = Delay(clock, TimeSpan::Seconds(1));
    Frames(19);
    EXPECT_FALSE(game.IsCompleted());
    Frames(1);
    EXPECT_TRUE(game.IsCompleted());
    EXPECT_FALSE(real.IsCompleted());
    clock.Advance(TimeSpan::Seconds(1));
    Frames(1);
    EXPECT_EQ(real.Status(), TaskStatus::Done);
}

TEST_F(WaitsTest, ALongFrameIsCappedForTheGameButNotForWhoeverMeasures) {
    Waiter waiter;
    waiter.CountFixedSteps();
    Frames(1, 3);
    EXPECT_EQ(waiter.steps, 5);
    EXPECT_EQ(engine->Time().RealDelta(), 3);
}

TEST_F(WaitsTest, AStoppedTokenCancels) {
    std::stop_source stop;
    const Task<> wait = GameSeconds(60, stop.get_token()), stopped = WhenStopped(stop.get_token());
    stop.request_stop();
    Frames(1);
    EXPECT_EQ(wait.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(stopped.Status(), TaskStatus::Done);
    EXPECT_EQ(Delay(clock, {}, stop.get_token()).Status(), TaskStatus::Cancelled);
}

TEST_F(WaitsTest, AWaitThatNobodyHoldsIsGivenUp) {
    int asked = 0;
    WaitUntil([&] { return ++asked > 9; });
    Frames(3);
    EXPECT_EQ(asked, 1);
}

TEST_F(WaitsTest, AllWaitsForTheLastAndAnyForTheFirst) {
    TaskSource<int> slow;
    TaskSource<> failing;
    const Task<> all = WhenAll(slow.GetTask(), failing.GetTask());
    const Task<std::size_t> any = WhenAny(slow.GetTask(), failing.GetTask());
    failing.SetError(std::make_exception_ptr(Error("no")));
    Frames(1);
    EXPECT_EQ(any.Result(), 1u);
    EXPECT_FALSE(all.IsCompleted());
    slow.SetResult(7);
    Frames(1);
    EXPECT_EQ(all.Status(), TaskStatus::Failed);
    EXPECT_THROW(all.Result(), Error);
    EXPECT_EQ(WhenAll(std::vector<Task<>>()).Status(), TaskStatus::Done);
}

TEST_F(WaitsTest, AWorkerGivesItsResultOrItsError) {
    const Task<std::thread::id> where = OnWorker([] { return std::this_thread::get_id(); });
    const Task<> failing = OnWorker([] { throw std::range_error("no"); });
    while (!where.IsCompleted() || !failing.IsCompleted()) Frames(1);
    EXPECT_NE(where.Result(), std::this_thread::get_id());
    EXPECT_THROW(failing.Result(), std::range_error);
}

TEST_F(WaitsTest, ALockPassesOnHoweverItsHolderEnds) {
    TaskLock lock;
    TaskSource<> never, work;
    std::string trace;
    Waiter a, b, c, d;
    a.Pass(lock, never.GetTask(), trace, 'a');
    b.Pass(lock, never.GetTask(), trace, 'b');
    c.Pass(lock, work.GetTask(), trace, 'c');
    d.Pass(lock, CompletedTask(), trace, 'd');
    b.MarkDead();
    a.MarkDead();
    Frames(3);
    EXPECT_EQ(trace, "ac");
    work.SetCancelled();
    Frames(3);
    EXPECT_EQ(trace, "acd");
    EXPECT_FALSE(lock.IsTaken());
}

}  // namespace
}  // namespace engine
