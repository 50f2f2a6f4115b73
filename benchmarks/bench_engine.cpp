#include <benchmark/benchmark.h>

#include "../tests/test_files.h"
#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/app/screen.h"
#include "engine/assets/assets.h"
#include "engine/base/listeners.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/pictures/sprite_renderer.h"
#include "engine/draw/text/font.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "measure_frames.h"

namespace engine {
namespace {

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
        object.Add<SpriteRenderer>().SetSprite(engine.GetAssets().Load<Sprite>("Demos/First/Gem"));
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
        engine.GetScreen().Finish();
    };
    MeasureFrames(state, drawFrame);
    state.counters["draw calls"] = engine.GetDrawing().DrawCalls();
    state.counters["triangles"] = engine.GetDrawing().Triangles();
}
BENCHMARK(DrawSpritesAndLabels)->Unit(benchmark::kMillisecond)->UseRealTime();

// A popup's text of two or three lines finds its place.
void LayOutText(benchmark::State& state, const char* font, const std::string& text) {
    Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    SceneObject& canvas = engine.GetStage().Create("Canvas");
    canvas.Add<Canvas>();
    SceneObject& object = engine.GetStage().Create("Label", &canvas);
    object.SetPlacement({.sizeDelta = {700, 300}});
    auto& label = object.Add<Label>();
    label.SetFont(engine.GetAssets().Load<Font>(font));
    label.SetFontSize(48);
    label.SetAlignment(HorizontalAlignment::Centre, VerticalAlignment::Middle);
    int count = 0;
    for (auto _ : state) {
        label.SetText(text + std::to_string(++count % 10));
        benchmark::DoNotOptimize(label.Characters());
    }
}
BENCHMARK_CAPTURE(LayOutText, English, "Fonts/Main", "Find the way round! Fewer dead ends, more coins for you.")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LayOutText, Japanese, "Fonts/MainJapanese", "まわり道を探そう！行き止まりが少ないほど、もらえるコインが増えます。")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(LayOutText, Chinese, "Fonts/MainChineseSimplified",
                  "找到绕行的路！死路走得越少，金币拿得越多。合作伙伴会在几天内联系你。")
    ->Unit(benchmark::kMicrosecond);

// The scene of a lit house before a painted sky, with sparks and text.
void DrawFirstScene(benchmark::State& state) {
    Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    engine.GetStage().LoadScene("First");
    const auto drawFrame = [&] {
        engine.RunFrame(1.f / 60);
        engine.GetDrawing().DrawFrame();
        engine.GetScreen().Finish();
    };
    MeasureFrames(state, drawFrame);
}
BENCHMARK(DrawFirstScene)->Unit(benchmark::kMillisecond)->UseRealTime();

// What a piece of the match is made of: 6 objects with 10 components and a clip that moves four of their fields.
class PieceView : public Component, public IUpdated {
public:
    void Describe(Fields& f) override {
        f("Name", m_name)("Size", m_size)("Body", m_body)("Player", m_player)("Layers", m_layers)("Offsets", m_offsets);
    }
    void OnUpdate() override {}

private:
    std::string m_name;
    glm::vec2 m_size{1};
    Ref<SceneObject> m_body;
    Ref<ClipPlayer> m_player;
    List<Ref<SpriteRenderer>> m_layers;
    List<glm::vec3> m_offsets;
};
const Registered<PieceView> s_pieceView;

class PieceListener : public Component {
public:
    void Describe(Fields& f) override { f("View", m_view)("Strength", m_strength); }

private:
    Ref<PieceView> m_view;
    float m_strength = 1;
};
const Registered<PieceListener> s_pieceListener;

const std::map<std::string, std::string> k_pieceFiles{
    {"Bench/Piece.json", R"({"Type": "Template", "Data": {"Name": "Piece", "Components": [
        {"Type": "PieceView", "Data": {"Name": "Gem", "Size": [1, 1], "Body": "Holder/Body", "Player": "",
            "Layers": ["Holder/Body", "Holder/Shine"], "Offsets": [[0, 0, 0], [0, 1, 0]]}},
        {"Type": "ClipPlayer", "Data": {"DefaultClip": "Bench/Sway"}},
        {"Type": "PieceListener", "Data": {"View": "", "Strength": 2}}], "Children": [
        {"Name": "Holder", "Components": [{"Type": "PieceListener", "Data": {"View": ""}}], "Children": [
            {"Name": "Shadow", "Position": [0, -0.1, 0], "Components": [{"Type": "SpriteRenderer", "Data": {"Sprite": "Demos/First/Gem"}}]},
            {"Name": "Body", "Components": [{"Type": "SpriteRenderer", "Data": {"Sprite": "Demos/First/Gem"}}, {"Type": "PieceListener"}]},
            {"Name": "Shine", "Components": [{"Type": "SpriteRenderer", "Data": {"Sprite": "Kit/Parts/Star"}}]},
            {"Name": "Frozen", "Active": false, "Components": [{"Type": "SpriteRenderer"}, {"Type": "PieceListener"}]}]}]}})"},
    {"Bench/Sway.json", R"({"Type": "Clip", "Data": {"Length": 0.7, "Loop": true, "Tracks": [
        {"Object": "Holder", "Field": "Position", "Keys": [{"Value": [0, 0, 0]}, {"Time": 0.3, "Value": [0, 0.2, 0], "Ease": "Out"}, {"Time": 0.7, "Value": [0, 0, 0], "Ease": "OutBounce"}]},
        {"Object": "Holder/Body", "Field": "Rotation.z", "Keys": [{"Value": -5}, {"Time": 0.35, "Value": 5, "Ease": "InOut"}, {"Time": 0.7, "Value": -5, "Ease": "InOut"}]},
        {"Object": "Holder/Body", "Field": "Scale", "Keys": [{"Value": [1, 1, 1]}, {"Time": 0.7, "Value": [1.1, 0.9, 1]}]},
        {"Object": "Holder/Shine", "Field": "SpriteRenderer.Colour", "Keys": [{"Value": "#FFFFFF00"}, {"Time": 0.7, "Value": "#FFFFFF"}]}]}})"}};

void CopyPieceTemplate(benchmark::State& state) {
    Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    engine.GetAssets().AddSource(std::make_unique<TestFiles>(k_pieceFiles));
    const auto piece = engine.GetAssets().Load<Template>("Bench/Piece");
    for (auto _ : state) {
        SceneObject& copy = engine.GetStage().Create(*piece);
        state.PauseTiming();
        copy.DestroyNow();
        engine.GetStage().EndFrame();
        state.ResumeTiming();
    }
}
BENCHMARK(CopyPieceTemplate)->Unit(benchmark::kMicrosecond);

void AdvanceClipsOfABoard(benchmark::State& state) {
    Engine engine({.isOffscreen = true, .isSilent = true, .seed = 1});
    engine.GetAssets().AddSource(std::make_unique<TestFiles>(k_pieceFiles));
    const auto piece = engine.GetAssets().Load<Template>("Bench/Piece");
    for (int i = 0; i < 81; ++i) engine.GetStage().Create(*piece).Find<ClipPlayer>()->Play();
    for (auto _ : state) engine.GetClipPlayers().Advance(1.f / 60);
}
BENCHMARK(AdvanceClipsOfABoard)->Unit(benchmark::kMicrosecond);

class Hearer : public Living {
public:
    void Hear(int number) { m_sum += number; }

private:
    int m_sum = 0;
};

void RaiseEventWithTenListeners(benchmark::State& state) {
    std::array<Hearer, 10> hearers;
    Listeners<int> event;
    for (Hearer& hearer : hearers) event.Add(&hearer, &Hearer::Hear);
    for (auto _ : state) event.Raise(1);
}
BENCHMARK(RaiseEventWithTenListeners);

class Walker : public Living {
public:
    Task<> Walk() {
        for (;;) co_await NextFrame();
    }
};

void StepTask(benchmark::State& state) {
    MainLoop loop;
    Walker walker;
    const Task<> walk = walker.Walk();
    for (auto _ : state) {
        loop.BeginFrame();
        loop.Pass();
    }
}
BENCHMARK(StepTask);

}  // namespace
}  // namespace engine

BENCHMARK_MAIN();
