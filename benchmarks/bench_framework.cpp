/*
 * Times what the framework itself adds per frame and per screen, with services and screens that do
 * next to nothing. Frame sends a message to the top screen, then updates the services, checks the
 * scheduled updates and runs the late updates; PushAndPop and MakeState time single steps of the
 * flow. In the first two, the Life that makes the objects is declared first, so it outlives the
 * manager or stack that refers to them.
 */
#include <benchmark/benchmark.h>

#include "engine/base/life.h"
#include "kit/framework/flow/flow_service.h"
#include "kit/framework/flow/flow_view_presentations.h"
#include "kit/framework/flow/fs_base.h"
#include "kit/framework/services/service_manager.h"

using namespace framework;

namespace {

// Does one increment in each of its two calls, so the time measured is that of reaching it.
class Worker : public IService, public IUpdateSubscriber, public ILateUpdateSubscriber {
public:
    void Update() override { ++m_calls; }
    void LateUpdate() override { ++m_calls; }

private:
    int m_calls = 0;
};

class Screen : public FSBase {
public:
    explicit Screen(FlowView& view) { m_view = view; }
};

// One frame of a busy scene: 200 services, 10 screens on the stack, a tap every frame.
void Frame(benchmark::State& state) {
    engine::Life life;
    ServiceManager manager;
    auto& flow = life.New<FlowService>();
    manager.AddService(flow);
    for (int i = 0; i < 200; ++i) manager.AddService(life.New<Worker>());
    for (int i = 0; i < 10; ++i) flow.Stack().Push(life.New<Screen>(life.New<FlowViewBasicPresentation>()));
    const auto tap = std::make_shared<StringFlowMessage>("Tap");
    engine::DateTime now = engine::DateTime::Utc(2026, 1, 1);
    for (auto _ : state) {
        flow.Stack().Top()->ReceiveMessage(tap);
        now = now + engine::TimeSpan::Seconds(1. / 60);
        manager.UpdateServices();
        manager.CheckScheduledUpdateServices(now);
        manager.LateUpdateServices();
    }
}
BENCHMARK(Frame)->Unit(benchmark::kMicrosecond);

// A popup that comes and goes.
void PushAndPop(benchmark::State& state) {
    engine::Life life;
    FlowStack stack;
    stack.Push(life.New<Screen>(life.New<FlowViewBasicPresentation>()));
    // Made once, outside the loop, so that only the push and the pop are timed.
    auto& popup = life.New<Screen>(life.New<FlowViewBasicPresentation>());
    for (auto _ : state) {
        stack.Push(popup);
        stack.Pop();
    }
}
BENCHMARK(PushAndPop)->Unit(benchmark::kMicrosecond);

// Makes a state machine, which every flow state and view has.
void MakeState(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(FSBase());
}
BENCHMARK(MakeState)->Unit(benchmark::kNanosecond);

}  // namespace

BENCHMARK_MAIN();
