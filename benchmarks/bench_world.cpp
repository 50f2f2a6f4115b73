// The board in its built-up city at the reference size: frames under a moving camera, and the way there from a level.
#include <algorithm>
#include <chrono>
#include <fstream>
#include <map>
#include <unistd.h>

#include "board_accounts.h"
#include "engine/app/screen.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/game_transition_service.h"
#include "game/world/camera/world_camera_service.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "measure_frames.h"
#include "rules/board/board_info_service.h"

namespace {

template <class T>
T& AppService() {
    return *framework::AppMono::Instance()->GetServiceManager().GetService<T>();
}

double Megabytes() {
    double reserved = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> reserved >> resident;
    return resident * static_cast<double>(getpagesize()) / (1 << 20);
}

// A player who has built up the board, and stands on it.
class OnBoard {
public:
    explicit OnBoard(int boardIndex) {
        engine::SetLowestLogLevel(engine::LogLevel::Error);
        m_game.emplace(m_phone);
        m_game->WaitForLevel();
        m_game->ReachObjectives();
        m_game->RunUntil([] { return !AppService<account::PlayerLivesService>().IsLifeDeductionPromised(); });
        account::GameAccount& account = m_game->Account();
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        account.Board().SetBoardIndex(boardIndex);
        SkipBoardIntroductions(account);
        BuildUpBoard(account, *AppService<board::BoardInfoService>().LoadBoardInfo(boardIndex));
        account.SaveOnDevice();
        m_game.emplace(m_phone, DeviceSetup{.width = 1080, .height = 1920});
        WaitForBoard();
    }

    GameOnDevice& Game() { return *m_game; }

    static bool TakesTouches(std::string_view flowState) {
        const auto scene = world::WorldSceneMono::Instance();
        const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
        return top && top->Name() == flowState && top->CurrentState() == framework::FlowState::State::Active;
    }

    void WaitForBoard() {
        if (!m_game->RunUntil([] { return TakesTouches("FSWaitForWorldSceneInput"); }, 5000)) throw engine::Error("The board doesn't come");
    }

    void Draw() {
        m_game->Engine().GetDrawing().DrawFrame();
        m_game->Engine().GetScreen().Present();
    }

    // Runs one frame. In ten seconds the camera goes once round the board, and on the way out to the widest view and in again.
    void PlayFrame() {
        m_game->RunFrame();
        const float turn = static_cast<float>(m_frame++) / 600;
        engine::SceneObject& eye = world::WorldSceneMono::Instance()->Services().cameraService->CameraComponent().Object();
        const float away = std::pow(std::sin(turn * glm::pi<float>()), 4.f);
        eye.SetEuler({46, 360 * turn, 0});
        const glm::vec3 focus = -glm::normalize(eye.Forward() * glm::vec3(1, 0, 1)) * 4.f * (1 - away);
        eye.SetPosition(focus - eye.Forward() * glm::mix(21.f, 50.f, away));
        Draw();
    }

private:
    const TempFolder m_phone;
    std::optional<GameOnDevice> m_game;
    int m_frame = 0;
};

// Measures one round of the camera and returns the own work of each frame, in milliseconds. "Own work" is the main thread's, "work"
// that of all threads together.
std::vector<double> MeasureRound(benchmark::State& state, OnBoard& board) {
    for (int i = 0; i < 60; ++i) board.PlayFrame();
    const engine::Drawing& drawing = board.Game().Engine().GetDrawing();
    std::vector<double> own, whole;
    int triangles = 0, calls = 0;
    const double workBefore = WorkSoFar();
    for (auto _ : state) {
        const double ownBefore = OwnWork();
        const auto start = std::chrono::steady_clock::now();
        board.PlayFrame();
        own.push_back(OwnWork() - ownBefore);
        whole.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        triangles = std::max(triangles, drawing.Triangles());
        calls = std::max(calls, drawing.DrawCalls());
    }
    std::ranges::sort(whole);
    state.counters["work"] = (WorkSoFar() - workBefore) / static_cast<double>(whole.size());
    state.counters["slowest hundredth"] = whole[whole.size() * 99 / 100];
    state.counters["worst own work"] = std::ranges::max(own);
    state.counters["most triangles"] = triangles;
    state.counters["most calls"] = calls;
    state.counters["MB"] = Megabytes();
    return own;
}

// Frames of the board in its built-up city. Repetitions (--benchmark_repetitions=3) are alike, frame by frame. "Worst own work"
// takes the least of each frame so far, which leaves out what other programs cost; so the last repetition is the most exact.
void BM_BuiltUpCity(benchmark::State& state) {
    static std::map<std::int64_t, std::vector<double>> s_least;
    OnBoard board(static_cast<int>(state.range(0)));
    const std::vector<double> own = MeasureRound(state, board);
    std::vector<double>& least = s_least.try_emplace(state.range(0), own).first->second;
    std::ranges::transform(least, own, least.begin(), [](double a, double b) { return std::min(a, b); });
    state.counters["worst own work"] = std::ranges::max(least);
}
BENCHMARK(BM_BuiltUpCity)->Unit(benchmark::kMillisecond)->DenseRange(0, 5)->Iterations(600);

void BM_BuiltUpCityUnderAPopup(benchmark::State& state) {
    OnBoard board(1);
    if (!board.Game().Press("LevelEntryButtonPressed")) return state.SkipWithError("The popup doesn't come");
    MeasureRound(state, board);
}
BENCHMARK(BM_BuiltUpCityUnderAPopup)->Unit(benchmark::kMillisecond)->Iterations(600);

void BM_TheShopScrolls(benchmark::State& state) {
    OnBoard board(1);
    if (!board.Game().Press("AddMoneyButtonPressed") || !board.Game().RunUntil([] { return OnBoard::TakesTouches("FSWorldShop"); }))
        return state.SkipWithError("The shop doesn't come");
    const auto lists = board.Game().Engine().GetStage().FindAll<engine::ScrollView>();
    if (lists.empty()) return state.SkipWithError("The shop has no list");
    float turn = 0;
    MeasureFrames(state, [&] {
        for (const auto& list : lists) list->SetNormalisedPosition({0, 0.5f + 0.5f * std::cos(turn += 0.03f)});
        board.PlayFrame();
    });
}
BENCHMARK(BM_TheShopScrolls)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(600);

// Measures the way from the level to the board's first picture, without the frames of the cover, and the longest of these frames.
void BM_TripsBetweenLevelAndBoard(benchmark::State& state) {
    OnBoard board(1);
    const auto travel = [](const char* scene) { AppService<framework::GameTransitionService>().LoadSceneWithTransition(scene); };
    const auto rest = [&] { board.Game().RunUntil([] { return false; }, 60); };
    double firstMegabytes = 0, longest = 0;
    for (auto _ : state) {
        rest();
        travel(framework::SceneNames::k_matchGame);
        if (!board.Game().WaitForLevel()) return state.SkipWithError("The level doesn't come");
        board.Draw();
        rest();
        const double before = OwnWork();
        travel(framework::SceneNames::k_world);
        while (!OnBoard::TakesTouches("FSWaitForWorldSceneInput")) {
            const double start = OwnWork();
            board.Game().RunFrame();
            longest = std::max(longest, OwnWork() - start);
        }
        board.Draw();
        state.SetIterationTime((OwnWork() - before) / 1000);
        if (firstMegabytes == 0) firstMegabytes = Megabytes();
    }
    state.counters["longest frame"] = longest;
    state.counters["first MB"] = firstMegabytes;
    state.counters["last MB"] = Megabytes();
}
BENCHMARK(BM_TripsBetweenLevelAndBoard)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

}  // namespace

BENCHMARK_MAIN();
