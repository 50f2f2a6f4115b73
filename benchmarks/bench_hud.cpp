// What the HUD adds to a frame of the idle board, without its picture.
#include <benchmark/benchmark.h>

#include "game/framework/game_transition_service.h"
#include "game/hud/world_hud.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "medallion_feature.h"

namespace {

// A frame of the idle board. The argument is the number of medallions, which all count down by the second.
void BM_IdleBoardFrame(benchmark::State& state) {
    // Declared before the game and so destroyed after it, because the features are registered with
    // a service of the game. The benchmark's largest argument must not exceed these 8 places.
    std::array<MedallionFeature, 8> features;
    const TempFolder device;
    {
        // A first game prepares the account and ends with this block, before the second one starts
        // from the same folder.
        GameOnDevice before(device);
        before.WaitForLevel();
        account::GameAccount& account = before.Account();
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        account.Board().MarkCurrentBoardAsSeen();
        for (const char* tag : {"Seen_BoardIntro", "Seen_InitialPropertyCeremony"}) account.SetTag(tag, true);
        account.PlayerToken().SetTokenName("Hat");
        account.SaveOnDevice();
    }
    GameOnDevice game(device);
    if (!game.RunUntil([] { return world::WorldSceneMono::Instance().Get() != nullptr; })) return state.SkipWithError("No board");
    // The condition never holds, so this plays on to its limit of 240 and gives the board time to
    // come to rest.
    game.RunUntil([] { return false; }, 240);

    world::WorldSceneServices& world = world::WorldSceneMono::Instance()->Services();
    for (int i = 0; i < state.range(0); ++i) {
        MedallionFeature& feature = features[static_cast<std::size_t>(i)];
        feature.id = std::to_string(i);
        feature.side = i % 2 ? hud::MedallionHudAlignmentEnum::Left : hud::MedallionHudAlignmentEnum::Right;
        // At 60 frames a second the 1200 iterations last 20 seconds, so no countdown runs out
        // while it is measured.
        feature.end = world.timeProvider->UtcNow() + engine::TimeSpan::Minutes(1);
        world.gameFeatureRegistryService->RegisterGameFeature(feature);
    }
    world.worldHUDService->View().RefreshGameFeatureMedallions();

    for (auto _ : state) game.RunFrame();
    // Counts the views that really exist, to compare with the argument.
    state.counters["medallions"] =
        static_cast<double>(world.worldHUDService->View().MedallionViews().GetMedallionsOfType<hud::IMedallionView>().size());
}
BENCHMARK(BM_IdleBoardFrame)->Arg(0)->Arg(8)->Iterations(1200)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
