// What live events cost in the one frame of a second in which they are updated.
#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include "game/events/core/game_brisa_event_service.h"
#include "game/events/reward_track/reward_track_event.h"
#include "game_on_device.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/reward_handler.h"

namespace {

// A reward track that doesn't look at other tracks. The game lets only one run at a time.
struct TrackAmongOthers : events::RewardTrackEvent {
    using RewardTrackEvent::RewardTrackEvent;

    void RegisterStates() override { Event::RegisterStates(); }
};

// Ten copies of the calendar's longest track, each with progress that the player hasn't seen.
void BM_UpdateTenEvents(benchmark::State& state) {
    const TempFolder device, serverFolder;
    FakeClock clock;
    stand_ins::Server server({serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, clock);
    engine::Value track = server.Content().ReadJson("events/RedRoofs/event.json");
    track.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 9000, "every-days": 9999})"));
    for (int i = 0; i < 10; ++i) server.Content().Put(fmt::format("events/Track{}/event.json", i), engine::WriteJson(track));

    GameOnDevice game(device, {.clock = &clock, .server = &server});
    game.RunUntil([] { return static_cast<bool>(foundation::ServiceManager::Get<events::EventService>()); });
    framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    auto& service = *app.GetService<events::GameBrisaEventService>();
    events::EventFactory& factory = service.BrisaEventService().Setup().types.Events;
    factory.Reset();
    factory.Register(events::RewardTrackEvent::TypeAndVersion, [&](events::EventService& owner) {
        const events::LevelEventServices services{service.GameDataModelProvider(), *app.GetService<account::MatchGameManagerService>(),
                                                  *app.GetService<account::WinStreakService>()};
        return std::make_shared<TrackAmongOthers>(owner, services, events::WorldSceneEventStateBuilder({}),
                                                  *app.GetService<account::RewardHandler>());
    });
    const bool doAllRun = game.RunUntil([&] { return service.GetActiveEvents().size() == 10; });
    service.CollectItems({{"TokenRed", 200}});
    if (!doAllRun) return state.SkipWithError("The ten events don't run");

    for (auto _ : state) service.UpdateNow(/*force*/ true);
}
BENCHMARK(BM_UpdateTenEvents)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
