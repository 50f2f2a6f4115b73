#include <gmock/gmock.h>

#include "engine/base/main_loop.h"
#include "kit/foundation/sequences/routine_sequence.h"
#include "kit/foundation/sequences/task_sequence.h"
#include "log_lines.h"

namespace foundation {
namespace {

using engine::Task;
using testing::ElementsAre;
using Mode = StepExecutionMode;

class Trace : public engine::Living {
public:
    explicit Trace(SequencePart& part) {
        part.SequenceStepStarted.Add(this, &Trace::OnStarted);
        part.SequenceStepEnded.Add(this, &Trace::OnEnded);
    }
    void OnStarted(SequencePart& part) { lines.push_back(part.Name() + " starts"); }
    void OnEnded(SequencePart& part, engine::TimeSpan) { lines.push_back(part.Name() + " ends"); }

    // Returns the lines that were written since the last call.
    std::vector<std::string> Take() { return std::exchange(lines, {}); }
    std::vector<std::string> lines;
};

// Runs enough passes for a chain of waiting tasks: each goes on one pass after the task that it waits for.
void Settle(engine::MainLoop& loop) {
    for (int pass = 0; pass < 5; ++pass) loop.Pass();
}

class Works : public engine::Living {
public:
    Task<> Wait(engine::TaskSource<>& until) { co_await until.GetTask(); }
    Task<> Fail() {
        throw engine::Error("no network");
        co_return;
    }
};

TEST(TaskSequenceTest, BlockingStepsRunBeforeWhatFollowsAndAsyncOnesSideBySide) {
    engine::MainLoop loop;
    Works works;
    engine::TaskSource<> time, social, stock;
    tasks::Sequence sequence("all", Mode::Blocking);
    sequence.Add("time", Mode::Blocking, [&] { return works.Wait(time); })
        .Add("social", Mode::Async, [&] { return works.Wait(social); })
        .Add("stock", Mode::Async, [&] { return works.Wait(stock); });
    Trace trace(sequence);

    const Task<> run = sequence.Run();
    EXPECT_THAT(trace.Take(), ElementsAre("all starts", "time starts"));
    time.SetResult();
    Settle(loop);
    EXPECT_THAT(trace.Take(), ElementsAre("time ends", "social starts", "stock starts"));
    stock.SetResult();
    Settle(loop);
    EXPECT_THAT(trace.Take(), ElementsAre("stock ends"));
    EXPECT_EQ(sequence.State(), SequenceState::Pending);
    social.SetResult();
    Settle(loop);
    EXPECT_THAT(trace.Take(), ElementsAre("social ends", "all ends"));
    EXPECT_EQ(run.Status(), engine::TaskStatus::Done);
}

TEST(TaskSequenceTest, AFailedStepIsLoggedAndTheSequenceGoesOn) {
    engine::MainLoop loop;
    LogLines lines;
    Works works;
    tasks::Sequence sequence("all", Mode::Blocking);
    sequence.Add("connect", Mode::Blocking, [&] { return works.Fail(); });
    sequence.Run();
    EXPECT_EQ(sequence.State(), SequenceState::Completed);
    EXPECT_THAT(lines.errors, ElementsAre("Step connect: no network"));
}

TEST(TaskSequenceTest, ACancelledSequenceStartsNoFurtherStep) {
    engine::MainLoop loop;
    Works works;
    engine::TaskSource<> first;
    std::stop_source source;
    tasks::Sequence sequence("all", Mode::Blocking);
    sequence.Add("first", Mode::Blocking, [&] { return works.Wait(first); }).Add("second", Mode::Blocking, [&] { return works.Fail(); });
    Trace trace(sequence);
    const Task<> run = sequence.Run(source.get_token());
    source.request_stop();
    first.SetResult();
    Settle(loop);
    EXPECT_EQ(run.Status(), engine::TaskStatus::Cancelled);
    EXPECT_THAT(trace.Take(), ElementsAre("all starts", "first starts", "first ends"));
}

engine::Routine Frames(int count) {
    while (count-- > 0) co_yield engine::WaitSeconds{100};
}

TEST(RoutineSequenceTest, StartsEachStepInItsFrame) {
    routines::Sequence outer("outer", Mode::Blocking);
    auto& inner = outer.Add(std::make_unique<routines::Sequence>("inner", Mode::Blocking));
    inner.Add("a", Mode::Blocking, Frames(1)).Add("b", Mode::Async, Frames(0)).Add("c", Mode::Blocking, Frames(1));
    Trace trace(outer);

    engine::Routine run = outer.Run();
    EXPECT_THAT(trace.Take(), ElementsAre());
    EXPECT_TRUE(run.Step());
    EXPECT_THAT(trace.Take(), ElementsAre("outer starts", "inner starts", "a starts"));
    EXPECT_TRUE(run.Step());
    EXPECT_THAT(trace.Take(), ElementsAre("a ends"));
    EXPECT_TRUE(run.Step());
    EXPECT_THAT(trace.Take(), ElementsAre("b starts", "b ends", "c starts"));
    EXPECT_FALSE(run.Step());
    EXPECT_THAT(trace.Take(), ElementsAre("c ends", "inner ends", "outer ends"));
}

}  // namespace
}  // namespace foundation
