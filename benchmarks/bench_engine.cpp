#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <time.h>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/stage.h"

namespace engine {
namespace {

// What all threads have worked so far, in milliseconds: on a busy machine this tells more than the time that passed.
double WorkSoFar() {
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// Measures frames with their pictures finished. CPU is the main thread's own share, "work" that of all threads together.
template <class DrawFrame>
void Measure(benchmark::State& state, DrawFrame&& drawFrame) {
    for (int i = 0; i < 10; ++i) drawFrame();
    const double before = WorkSoFar();
    for (auto _ : state) drawFrame();
    state.counters["work"] = (WorkSoFar() - before) / static_cast<double>(state.iterations());
    state.counters["frames/s"] = benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}

// A full board and a busy screen at 1080 by 1920: 1,000 sprites, all of them moving, and 200 labels.
void DrawSpritesAndLabels(benchmark::State& state) {
    Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    Stage& stage = engine.GetStage();
    Camera& camera = stage.Create("Camera").Add<Camera>();
    camera.Object().SetLocalPosition({0, 0, -20});
    camera.SetOrthographic(true);
    camera.SetOrthographicSize(16);
    std::vector<SceneObject*> sprites;
    for (int i = 0; i < 1000; ++i) {
        SceneObject& object = stage.Create("Sprite");
        object.SetLocalPosition({static_cast<float>(i % 25) * 0.7f - 8.4f, static_cast<float>(i / 25) * 0.78f - 15.2f, 0});
        object.Add<SpriteRenderer>().SetSprite(engine.GetAssets().Load<Sprite>("First/Gem"));
        sprites.push_back(&object);
    }
    SceneObject& canvas = stage.Create("Canvas");
    canvas.Add<Canvas>();
    for (int i = 0; i < 200; ++i) {
        SceneObject& object = stage.Create("Label", &canvas);
        RectPlacement placement;
        placement.sizeDelta = {120, 40};
        placement.anchoredPosition = {static_cast<float>(i % 8) * 130 - 455, static_cast<float>(i / 8) * 72 - 860};
        object.SetPlacement(placement);
        auto& label = object.Add<Label>();
        label.SetText("Level " + std::to_string(i));
        label.SetFontSize(28);
    }

    float time = 0;
    const auto drawFrame = [&] {
        time += 1.f / 60;
        for (std::size_t i = 0; i < sprites.size(); ++i) {
            glm::vec3 position = sprites[i]->LocalPosition();
            position.y += 0.004f * std::sin(time * 3 + static_cast<float>(i));
            sprites[i]->SetLocalPosition(position);
        }
        engine.RunFrame(1.f / 60);
        engine.GetDrawing().DrawFrame();
        glFinish();
    };
    Measure(state, drawFrame);
    state.counters["draw calls"] = engine.GetDrawing().DrawCalls();
    state.counters["triangles"] = engine.GetDrawing().Triangles();
}
BENCHMARK(DrawSpritesAndLabels)->Unit(benchmark::kMillisecond)->UseRealTime();

// The scene of a lit house before a painted sky, with sparks and text.
void DrawFirstScene(benchmark::State& state) {
    Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    engine.GetStage().LoadScene("First");
    engine.GetDrawing().SetAntiAliasing(static_cast<int>(state.range(0)));
    const auto drawFrame = [&] {
        engine.RunFrame(1.f / 60);
        engine.GetDrawing().DrawFrame();
        glFinish();
    };
    Measure(state, drawFrame);
}
BENCHMARK(DrawFirstScene)->Unit(benchmark::kMillisecond)->UseRealTime()->ArgName("samples")->Arg(1)->Arg(4);

}  // namespace
}  // namespace engine

BENCHMARK_MAIN();
