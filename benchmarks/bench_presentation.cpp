/*
 * Measures frames in which pooled icons fly along tweens while fireworks burst over an opened page
 * of effects. The stage is built once from a scene and an inline template, then one lambda plays a
 * frame: it may spawn a firework, steps the engine, updates the stream service and, if asked,
 * draws. The same lambda first runs unmeasured until the load is steady and is then handed to
 * MeasureFrames. The counters are read afterwards, so they describe the state that the last frame
 * left.
 */
#include <benchmark/benchmark.h>

#include "../tests/test_files.h"
#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/data/operation.h"
#include "engine/data/type_registry.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/particles/particle_system.h"
#include "kit/presentation/currency_stream/currency_stream_service.h"
#include "kit/presentation/particles/particle_anim_listener.h"
#include "measure_frames.h"

namespace presentation {
namespace {

// The template below refers to this class by its name as a string, so both have to change
// together.
class BenchStreams : public BaseCurrencyStreamServiceMono<std::string> {};
const engine::Registered<BenchStreams> s_streams;

// PoolSize matches the 8 requests of 25 icons each, 200 in all, that the benchmark makes.
// PoolContainer names the child object declared at the end.
constexpr const char* k_streams = R"({"Type": "Template", "Data": {"Name": "Flying", "Rect": {}, "Components": [{"Type": "Canvas"},
    {"Type": "BenchStreams", "Data": {"PoolContainer": "Pool", "FactorySettings": {"Coin": {"CurrencyStream": "Hud/FlyingIcon", "PoolSize": 200}}}}],
    "Children": [{"Name": "Pool", "Rect": {}}]}})";

// 200 icons that all fly and grow at once over the demo's page of effects, where 20 fireworks burst at any moment, at 1080 by 1920.
// The argument tells whether the frames are drawn.
void FlyIconsAndBurst(benchmark::State& state) {
    engine::Engine engine({.assetFolder = "assets", .isOffscreen = true, .isSilent = true, .seed = 1});
    // The source has to be added before the template "Streams" is loaded below, because the text
    // of that file exists only in this map.
    engine.GetAssets().AddSource(std::make_unique<TestFiles>(std::map<std::string, std::string>{{"Streams.json", k_streams}}));
    engine.GetStage().LoadScene("PresentationDemo");
    engine.RunFrame(1 / 60.f);
    engine::SceneObject& page = *engine.GetStage().Roots().back()->FindChild("Effects");
    page.Run({.name = "Open"});

    engine::SceneObject& flying = engine.GetStage().Create(*engine.GetAssets().Load<engine::Template>("Streams"));
    CurrencyStreamService<std::string> service(*flying.Find<BenchStreams>());
    const TweenTiming slowly{1000, 0, foundation::EasingFunction::Ease::EaseInOutSine};
    const Vector3Tweens tweens{std::make_shared<RandomStartBezierTweenBuilder>(glm::vec3(540, 960, 0), 500, glm::vec3(540, 1800, 0),
                                                                               glm::vec3(0, -300, 0), glm::vec3(0, -300, 0), slowly),
                               std::make_shared<EngineVector3Tween>(glm::vec3(0.5f), glm::vec3(1), slowly, EngineTransformTweenIds::Scale)};
    for (int i = 0; i < 8; ++i) service.Request("Coin", flying, 25, 0, tweens);

    auto& sky = engine.GetStage().Create("Sky").Add<ParticleAnimListener>();
    const auto firework = engine.GetAssets().Load<ParticleAnimEvent>("Effects/Firework");
    const auto frame = [&] {
        // One firework every 4 frames, each living about 80, gives 80 / 4 = 20 at a time.
        if (engine.Time().Frame() % 4 == 0) {  // each firework lasts for 80 frames or a little longer
            sky.Object().SetPosition({engine.Random().Float(-3, 3), engine.Random().Float(-1, 7), 10});
            sky.SpawnAttached(firework);
        }
        // The service is a local object here, so the lambda calls its LateUpdate itself, after the
        // engine's step.
        engine.RunFrame(1 / 60.f);
        service.LateUpdate();
        if (state.range(0) == 0) return;
        engine.GetDrawing().DrawFrame();
        engine.GetScreen().Finish();
    };
    // 90 frames outlast the 80 of a firework: some 22 have been spawned by then and the first have
    // burnt out, so the number alive no longer climbs while measuring.
    for (int i = 0; i < 90; ++i) frame();
    MeasureFrames(state, frame);
    const auto systems = page.FindAllInChildren<engine::ParticleSystem>();
    state.counters["systems"] =
        static_cast<double>(std::count_if(systems.begin(), systems.end(), [](const auto* each) { return each->IsAlive(); }));
    for (const auto* each : systems) state.counters["particles"] += each->ParticleCount();
}
BENCHMARK(FlyIconsAndBurst)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace presentation

BENCHMARK_MAIN();
