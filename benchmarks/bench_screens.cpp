// The screens of a player's first hour, and the slowest frame of each: what the main thread works there, without the pictures' painters.
// The graphics library gets no triangles, for that costs another thread and changes none of these figures. ALSOFT_DRIVERS=null plays the
// sounds to nobody.
#include <algorithm>
#include <epoxy/gl.h>
#include <fmt/core.h>
#include <map>
#include <set>

#include "board_accounts.h"
#include "engine/app/screen.h"
#include "engine/draw/drawing.h"
#include "game/framework/game_transition_service.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game/world/autobot/board_auto_bot.h"
#include "game/world/introductions/board_token_selection_view.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "kit/framework/flow/flow_input.h"
#include "measure_frames.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/board_info_service.h"

namespace {

constexpr const char* k_idleBoard = "FSWaitForWorldSceneInput";
constexpr const char* k_betweenScenes = "between the scenes";

// One measured step: a frame, or what a press does within its call.
struct Step {
    double milliseconds;
    std::string screen;  // the screen after the step
    bool isPress;
};

// The player looks for a button twice a second, and answers whatever comes.
class Player {
public:
    explicit Player(const TempFolder& phone) : m_phone(phone) { engine::SetLowestLogLevel(engine::LogLevel::Error); }

    // From the very first start the player plays levels, is helped to win each, and rolls the dice in between.
    void PlayLevels() {
        constexpr int k_lastLevel = 5;
        match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = true;
        SwitchOn();
        LiveUntil([&] { return Screen() == k_idleBoard && m_game->Account().MatchGameProgress().GetLevelIndex() >= k_lastLevel; });
        match_scene::MatchGameSessionAdapter::s_UseAutoPlayInput = false;
    }

    // A player who is far enough for events and has built up his city looks at all that the board's buttons lead to.
    void PressEachButton() {
        SwitchOn();
        m_game->WaitForLevel();
        m_game->ReachObjectives();
        m_game->RunUntil([&] { return Screen() == "FSLevelWonPopup"; });
        account::GameAccount& account = m_game->Account();
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        account.MatchGameProgress().SetLevelIndex(26);
        SkipBoardIntroductions(account);
        BuildUpBoard(account, *framework::AppMono::Service<board::BoardInfoService>()->LoadBoardInfo(account.Board().GetBoardIndex()));
        framework::AppMono::Service<account::ShardSystemService>()->SetTutorialSeen(true);
        account.SaveOnDevice();
        SwitchOn();
        const auto isIdle = [&] { return Screen() == k_idleBoard; };
        LiveUntil(isIdle);
        for (int i = 0; i < 300; ++i) Frame();
        std::set<std::string> pressed;
        for (int frames = 0; frames < 600; ++frames) {  // long enough for buttons that come only after a tutorial
            LiveUntil(isIdle);
            Frame();
            if (frames % 60 != 59) continue;
            const auto usable = UsableButtons();
            const auto next = std::ranges::find_if(usable, [&](const framework::FIButton* button) {
                return button->Name() != "Roll" && button->Name() != "Home" && !pressed.contains(button->Object().PathText());
            });
            if (next == usable.end()) continue;
            pressed.insert((*next)->Object().PathText());
            Press(**next);
            for (int i = 0; i < 120; ++i) Frame();
            for (const char* tab : {"TokensButtonPressed", "AllShardsButtonPressed"}) {
                for (int i = PressFirstOf({tab}) ? 60 : 0; i > 0; --i) Frame();
            }
            frames = 0;
        }
    }

    const std::vector<Step>& Steps() const { return m_steps; }

private:
    // The buttons with which the player goes on, whatever comes up.
    static constexpr const char* k_answers[] = {"EnterLevel",
                                                "SkipHeroMode",
                                                "LevelWonPopupDismissed",
                                                "Claim",
                                                "ClaimReward",
                                                "Spin",
                                                "Accept",
                                                "ContinueTapDetected",
                                                "Pick",
                                                "Continue",
                                                "Play",
                                                "Okay",
                                                "OK",
                                                "Decline",
                                                "LaterButtonPressed",
                                                "Leave",
                                                "Home",
                                                "Close",
                                                "CloseButtonPressed",
                                                "CloseLevelEntryPopup"};

    // The flow state that the player sees.
    static std::string Screen() {
        const auto scene = framework::SceneMono::Instance();
        const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
        const auto app = framework::AppMono::Instance();
        const auto transitions = app ? app->GetServiceManager().GetService<framework::GameTransitionService>() : nullptr;
        return !top || !transitions || transitions->IsLoading() ? k_betweenScenes : top->Name();
    }

    void SwitchOn() {
        m_game.reset();
        m_game.emplace(m_phone, DeviceSetup{.width = 1080, .height = 1920, .hasShards = true, .isSilent = false});
    }
    void Measure(const std::function<void()>& work, bool isPress = false) {
        const double before = OwnWork();
        work();
        const double took = OwnWork() - before;
        m_steps.push_back({took, Screen(), isPress});
    }
    void Frame() {
        Measure([this] {
            m_game->RunFrame();
            m_game->Engine().GetDrawing().DrawFrame();
            m_game->Engine().GetScreen().Finish();
        });
    }
    std::vector<framework::FIButton*> UsableButtons() {
        std::vector<framework::FIButton*> usable;
        for (framework::FIButton* button : m_game->Engine().GetStage().FindAll<framework::FIButton>()) {
            if (button->Object().IsActiveInHierarchy() && button->ParentView() &&
                button->EffectiveState() == framework::FlowInputState::Interactive)
                usable.push_back(button);
        }
        return usable;
    }
    void Press(framework::FIButton& button) {
        Measure([&] { button.ForcePress(); }, true);
    }
    bool PressFirstOf(const std::vector<std::string>& names) {
        const auto usable = UsableButtons();
        for (const std::string& name : names) {
            const auto button = std::ranges::find(usable, name, &framework::FIButton::Name);
            if (button != usable.end()) return Press(**button), true;
        }
        return false;
    }
    static void AnswerBoard() {
        const auto scene = world::WorldSceneMono::Instance();
        const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
        if (top && top->CurrentState() == framework::FlowState::State::Active) world::BoardAutoBot::TryAnswerScreen(*top);
    }
    void LiveUntil(const std::function<bool()>& isThere) {
        constexpr int k_framesBetweenLooks = 30, k_framesOfALevel = 400, k_rollsBetweenLevels = 4;
        int framesInLevel = 0, turns = 0;
        for (int frame = 0; !isThere(); ++frame) {
            if (frame == 15'000) throw engine::Error("The player is stuck in " + Screen());
            Frame();
            if (Screen() == "FSMatchGameSession") {
                if (++framesInLevel % k_framesOfALevel == 0) m_game->ReachObjectives();
            } else if (Screen() == "FSBoardTokenSelect") {
                m_game->Engine().GetStage().Find<world::BoardTokenSelectionView>()->TryDebugSelectAToken();
            } else if (frame % k_framesBetweenLooks != 0) {
                continue;
            } else if (Screen() == k_idleBoard) {
                if (++turns % k_rollsBetweenLevels == 0 || !PressFirstOf({"Roll"})) PressFirstOf({"LevelEntryButtonPressed"});
            } else if (!PressFirstOf({std::begin(k_answers), std::end(k_answers)})) {
                Measure([] { AnswerBoard(); });
            }
        }
    }

    const TempFolder& m_phone;
    std::optional<GameOnDevice> m_game;
    std::vector<Step> m_steps;
};

// The slowest step of each screen. A press, and all that it sets going, counts for the screen that it opens within two seconds.
std::map<std::string, double> SlowestOfEachScreen(const std::vector<Step>& steps) {
    constexpr int k_framesToOpen = 120;
    std::map<std::string, double> slowest;
    double ofLate = 0;
    int frames = 0;
    for (std::size_t i = 0; i < steps.size(); ++i) {
        ofLate = std::max(ofLate, steps[i].milliseconds);
        const bool isOver = i + 1 == steps.size() || steps[i + 1].isPress || steps[i].screen == k_betweenScenes;
        if (!isOver && steps[i].screen == steps[i - (i > 0)].screen && ++frames < k_framesToOpen) continue;
        double& known = slowest[steps[i].screen];
        known = std::max(known, std::exchange(ofLate, 0));
        frames = 0;
    }
    return slowest;
}

// Measures several players who do the same, each on a phone that has never drawn the pictures. Their frames are the same, too, so
// the least time of each frame leaves out what other programs cost.
void MeasureScreens(benchmark::State& state, void (Player::*act)()) {
    glDrawElements = [](GLenum, GLsizei, GLenum, const void*) {};
    std::vector<Step> least;
    for (auto _ : state) {
        const TempFolder phone;
        Player player(phone);
        (player.*act)();
        const std::vector<Step>& steps = player.Steps();
        if (least.empty()) least = steps;
        if (!std::ranges::equal(least, steps, {}, &Step::screen, &Step::screen))
            return state.SkipWithError("The players go different ways");
        for (std::size_t i = 0; i < least.size(); ++i) least[i].milliseconds = std::min(least[i].milliseconds, steps[i].milliseconds);
    }
    std::vector<std::pair<double, std::string>> sorted;
    for (const auto& [screen, frame] : SlowestOfEachScreen(least)) sorted.emplace_back(frame, screen);
    std::ranges::sort(sorted, std::greater());
    for (const auto& [frame, screen] : sorted) fmt::print("{:6.1f} ms  {}\n", frame, screen);
}
BENCHMARK_CAPTURE(MeasureScreens, FirstLevelsAndTurns, &Player::PlayLevels)->Unit(benchmark::kSecond)->Iterations(3);
BENCHMARK_CAPTURE(MeasureScreens, EachButtonOfTheBoard, &Player::PressEachButton)->Unit(benchmark::kSecond)->Iterations(3);

}  // namespace

BENCHMARK_MAIN();
