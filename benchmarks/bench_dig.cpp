// Frames of the dig at the reference size: its largest board at rest, and the train's run over it.
#include "board_accounts.h"
#include "engine/app/screen.h"
#include "engine/draw/drawing.h"
#include "engine/platform/files.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/dig/minigame_dig_popups.h"
#include "game/events/dig/minigame_dig_top_panel.h"
#include "game/framework/game_transition_service.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "measure_frames.h"

namespace {

// A player who has opened the last stage.
class InTheDig {
public:
    InTheDig() {
        engine::SetLowestLogLevel(engine::LogLevel::Error);
        const std::string path = "events/RailwayDig/event.json";
        engine::Value event = engine::ParseJson(engine::ReadFile(stand_ins::ContentFiles::ProjectFolder() + "/" + path).value());
        event.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 3650, "every-days": 9999})"));
        m_server.Content().Put(path, engine::WriteJson(event));

        m_game.emplace(m_phone, DeviceSetup{.clock = &m_clock, .server = &m_server});
        m_game->WaitForLevel();
        account::GameAccount& account = m_game->Account();
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        account.MatchGameProgress().SetLevelIndex(25);
        SkipBoardIntroductions(account);
        account.SaveOnDevice();
        m_game.emplace(m_phone, DeviceSetup{.width = 1080, .height = 1920, .clock = &m_clock, .server = &m_server});

        const auto dig = [] {
            const auto scene = world::WorldSceneMono::Instance();
            return scene ? scene->Services().gameBrisaEventService->TryGetActiveEvent<events::MinigameDigEvent>() : nullptr;
        };
        Await([&] { return dig() != nullptr; });
        dig()->GetSaveData().CompletedStages = dig()->GetNumStages() - 1;
        Await([this] {
            for (const char* button : {"Claim", "ContinueTapDetected", "Event"}) qa::TryPressFIButtonInSceneByID(Stage(), button);
            return Popup() && Popup()->CurrentState() == framework::FlowState::State::Active;
        });
    }

    void StartTrain() {
        Popup()->DebugCompleteStage();
        Await([this] { return Stage().Find<events::MinigameDigTrainController>()->IsMoving(); });
    }

    void PlayFrame() {
        m_game->RunFrame();
        m_game->Engine().GetDrawing().DrawFrame();
        m_game->Engine().GetScreen().Finish();
    }

private:
    engine::Stage& Stage() { return m_game->Engine().GetStage(); }
    static events::FSMinigameDigMainPopup* Popup() {
        return dynamic_cast<events::FSMinigameDigMainPopup*>(world::WorldSceneMono::Instance()->GetFlowStack().Top().Get());
    }
    void Await(const std::function<bool()>& condition) {
        if (!m_game->RunUntil(condition, 5000)) throw engine::Error("The dig doesn't come");
    }

    const TempFolder m_phone, m_serverFolder;
    FakeClock m_clock;
    stand_ins::Server m_server{{m_serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, m_clock};
    std::optional<GameOnDevice> m_game;
};

void BM_DigBoard(benchmark::State& state) {
    InTheDig dig;
    MeasureFrames(state, [&] { dig.PlayFrame(); });
}
BENCHMARK(BM_DigBoard)->Iterations(240)->UseRealTime()->Unit(benchmark::kMillisecond);

// Frames of the train's run, which lasts a little longer than they do.
void BM_DigTrain(benchmark::State& state) {
    InTheDig dig;
    dig.StartTrain();
    MeasureFrames(state, [&] { dig.PlayFrame(); });
}
BENCHMARK(BM_DigTrain)->Iterations(240)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
