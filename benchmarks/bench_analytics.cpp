// What it costs the game to tell of something: from the signal, over all user properties, to the stand-ins' record on the disk.
#include <benchmark/benchmark.h>

#include "board_accounts.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/game_transition_service.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/analytics/signals/event_signals.h"
#include "stand_ins/device/analytics/sdk_record.h"

namespace {

// On the board, with the calendar's live events. This event goes to three providers, and two of them write down the user's properties.
void BM_SendEvent(benchmark::State& state) {
    const TempFolder device, serverFolder;
    FakeClock clock;
    stand_ins::Server server({serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, clock);
    server.StartCalendar();
    {
        GameOnDevice game(device, {.clock = &clock, .server = &server});
        game.WaitForLevel();
        game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        SkipBoardIntroductions(game.Account());
        game.Account().MatchGameProgress().SetLevelIndex(60);
        game.Account().SaveOnDevice();
    }
    GameOnDevice game(device, {.clock = &clock, .server = &server});
    if (!game.RunUntil([] { return world::WorldSceneMono::Instance().Get() != nullptr; })) return state.SkipWithError("No board");
    for (int frame = 0; frame < 300; ++frame) game.RunFrame();
    framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    const auto& signals = *app.GetService<framework::SignalService>();

    for (auto _ : state) signals.Fire(analytics::EventInteractionSignal{.EventGoal = 30, .EventProgress = 10, .Outcome = "Play"});

    state.counters["live_events"] = static_cast<double>(app.GetService<events::GameBrisaEventService>()->GetActiveEvents().size());
    for (const engine::Value& line : game.Device().analytics.record->Lines()) {
        if (const engine::Value* const user = line.Find("user"))
            state.counters["properties"] = static_cast<double>(user->AsObject().size());
    }
}
BENCHMARK(BM_SendEvent)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
