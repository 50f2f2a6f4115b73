// What the pictures of a match's pieces cost the main thread. Drawing them is the engine's business.
#include <benchmark/benchmark.h>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_layers.h"

namespace match3 {
namespace {

constexpr int k_pieces = 81;

class Pieces {
public:
    Pieces() {
        effects.SetViewLayerProvider(std::make_unique<ViewLayerProvider>());
        token.view.emplace().type = "TokenRed";
        factory.CacheEntityView(token);
    }

    IEntityView& Make() { return *factory.TryCreateEntityView(token); }

    engine::Engine engine{{.isOffscreen = true, .isSilent = true, .seed = 1}};
    MatchGameSceneEffectsMono& effects = engine.GetStage().Create("Effects").Add<MatchGameSceneEffectsMono>();
    MatchLife match{engine.Random(), engine.Time(), engine.Clock()};
    EntityViewFactory factory{match, effects};
    EntitySpecification token;
};

// A view that is steered as by an entity's modules: its place changes in every frame, and the logic drives its animation.
struct Steered {
    Steered(IEntityView& shown, const char* animation) : view(shown), instance(EntityViewAnimation(animation, 0.2f, false)) {
        instance.SetTimeRate(1);
        animationDriver.SetValue(instance);
        view.Position()->AddDriver(position);
        view.Scale()->AddDriver(scale);
        view.Animation()->AddDriver(animationDriver);
    }

    void Step(float time, float dt) {
        position.SetValue({std::sin(time), time, 0});
        if (instance.Complete()) instance.SetNormalisedProgress(0);
        instance.Update(dt);
        view.Update(dt);
    }

    IEntityView& view;
    EntityViewAnimationInstance instance;
    EVDVector3 position;
    EVDVector3 scale{"Scale", true, 1, 0, 0, NumberVector3(1)};
    EVDAnimation animationDriver;
};

// A frame of a full board in which every piece moves and plays an animation.
void MovePieces(benchmark::State& state) {
    Pieces pieces;
    std::vector<std::unique_ptr<Steered>> steered;
    for (int i = 0; i < k_pieces; ++i) steered.push_back(std::make_unique<Steered>(pieces.Make(), "LandDown"));
    float time = 0;
    constexpr float dt = 1.f / 60;
    for (auto _ : state) {
        time += dt;
        for (const auto& piece : steered) piece->Step(time, dt);
        pieces.engine.GetClipPlayers().Advance(dt);
    }
}
BENCHMARK(MovePieces)->Unit(benchmark::kMillisecond);

// A frame of a board at rest.
void RestPieces(benchmark::State& state) {
    Pieces pieces;
    std::vector<std::unique_ptr<Steered>> steered;
    for (int i = 0; i < k_pieces; ++i) steered.push_back(std::make_unique<Steered>(pieces.Make(), "Idle"));
    for (const auto& piece : steered) {
        piece->instance.SetAutoplay(true);
        piece->Step(0, 0);
    }
    for (int i = 0; i < 200; ++i) pieces.engine.GetClipPlayers().Advance(1.f / 60);
    for (auto _ : state) {
        for (const auto& piece : steered) piece->view.Update(0);
        pieces.engine.GetClipPlayers().Advance(1.f / 60);
    }
}
BENCHMARK(RestPieces)->Unit(benchmark::kMicrosecond);

// A new piece, up to its first picture.
void NewPiece(benchmark::State& state) {
    Pieces pieces;
    std::vector<std::unique_ptr<Steered>> steered;
    for (auto _ : state) {
        steered.push_back(std::make_unique<Steered>(pieces.Make(), "Idle"));
        steered.back()->Step(0, 0);
        if (steered.size() < k_pieces) continue;
        state.PauseTiming();
        for (const auto& piece : steered) piece->view.Destroy();
        steered.clear();
        pieces.engine.GetStage().EndFrame();
        state.ResumeTiming();
    }
}
BENCHMARK(NewPiece)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace match3

BENCHMARK_MAIN();
