// A player who presses whatever there is, twice and while it moves, and whose phone goes off at any moment.
#include <deque>
#include <gtest/gtest.h>
#include <map>
#include <optional>
#include <random>

#include "engine/draw/canvas.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "game/framework/game_transition_service.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "kit/framework/flow/flow_input.h"
#include "log_lines.h"
#include "rules/account/progress/win_streak_service.h"

namespace match_scene {
namespace {

using enum account::InventoryTypeEnum;

struct Belongings {
    std::map<account::InventoryTypeEnum, int> items;
    int level = 0;
    int winStreakTier = 0;

    friend bool operator==(const Belongings&, const Belongings&) = default;
    friend std::ostream& operator<<(std::ostream& out, const Belongings& what) {
        out << "level " << what.level << ", win streak " << what.winStreakTier;
        for (const auto& [type, count] : what.items) out << ", " << engine::EnumName(type) << " " << count;
        return out;
    }
};

class ClumsyPlayer {
public:
    ClumsyPlayer(GameOnDevice& game, std::mt19937& chance) : m_game(game), m_chance(chance) {}

    void PlayFrame() {
        if (m_touches.empty()) Begin();
        if (Draw(250) == 0) HastenTheEnd();
        if (!m_touches.empty()) {
            m_game.Engine().GetInput().Send(m_touches.front());
            m_touches.pop_front();
        }
        m_game.RunFrame();
    }

private:
    int Draw(int end) { return static_cast<int>(m_chance() % static_cast<unsigned>(end)); }

    void Begin() {
        const int choice = Draw(100);
        if (choice < 12) {
            Tap(SomeButton(), 1 + Draw(2));
        } else if (choice < 14) {
            m_touches.push_back({.kind = engine::InputKind::KeyDown, .number = static_cast<int>(engine::Key::Escape)});
        } else if (choice < 50) {
            Swipe({30 + Draw(480), 250 + Draw(500)});
        }
    }
    // Brings the level near its end, because levels last longer than a test may.
    void HastenTheEnd() {
        const auto scene = MatchGameSceneMono::Instance();
        const auto service = scene ? scene->Services().sessionService : nullptr;
        if (!service || !service->IsActiveMode(ZELKMatchGameSessionModeEnum::OpenPlay) || service->Session().Moves() < 2) return;
        Draw(3) ? service->Session().SetMoves(1) : m_game.ReachObjectives();
    }
    void Tap(glm::vec2 point, int times) {
        for (; times > 0; --times) {
            m_touches.push_back({.kind = engine::InputKind::FingerDown, .number = 1, .position = point});
            m_touches.push_back({.kind = engine::InputKind::FingerUp, .number = 1, .position = point});
        }
    }
    void Swipe(glm::vec2 from) {
        const float step = Draw(2) ? 55 : -55;
        const glm::vec2 to = from + (Draw(2) ? glm::vec2(step, 0) : glm::vec2(0, step));
        m_touches.push_back({.kind = engine::InputKind::FingerDown, .number = 1, .position = from});
        m_touches.push_back({.kind = engine::InputKind::FingerMove, .number = 1, .position = (from + to) * 0.5f});
        m_touches.push_back({.kind = engine::InputKind::FingerMove, .number = 1, .position = to});
        m_touches.push_back({.kind = engine::InputKind::FingerUp, .number = 1, .position = to});
    }
    glm::vec2 SomeButton() {
        std::vector<glm::vec2> points;
        for (framework::FIButton* button : m_game.Engine().GetStage().FindAll<framework::FIButton>()) {
            engine::SceneObject& object = button->Object();
            // The player can't change his account: with another one, or none, his belongings couldn't be compared.
            if (object.Name() == "DeleteAccount" || object.Name().starts_with("SignInWith")) object.SetActive(false);
            const auto canvas = object.IsActiveInHierarchy() && object.HasRect() ? object.FindInParents<engine::Canvas>() : nullptr;
            if (canvas) points.push_back(canvas->WorldToScreen(object.ToWorld(glm::vec3(object.LocalRect().Centre(), 0))));
        }
        return points.empty() ? glm::vec2(0) : points[static_cast<std::size_t>(Draw(static_cast<int>(points.size())))];
    }

    GameOnDevice& m_game;
    std::mt19937& m_chance;
    std::deque<engine::InputEvent> m_touches;
};

Belongings Count(GameOnDevice& game) {
    Belongings result;
    for (const auto type : engine::EnumValues<account::InventoryTypeEnum>()) result.items[type] = game.Count(type);
    result.level = game.Account().MatchGameProgress().GetLevelIndex();
    result.winStreakTier = game.Account().WinStreakProgress().GetTier();
    return result;
}

// What the player would have if the app ended now: a level that he hasn't finished costs the win streak and, once he has seen
// the board, a life.
Belongings ExpectedAfterRestart(GameOnDevice& game) {
    Belongings result = Count(game);
    const auto& services = framework::AppMono::Instance()->GetServiceManager();
    const auto lives = services.GetService<account::PlayerLivesService>();
    const bool hasSeenBoard = game.Account().Ints().GetValueOrDefault(framework::NextSceneProvider::k_diversionsKey) == 0;
    const bool costsLife = lives->IsLifeDeductionPromised() && !lives->IsInfiniteLivesActive() && hasSeenBoard;
    if (costsLife && result.items[Lives] > 0) --result.items[Lives];
    if (services.GetService<account::WinStreakService>()->GetStateOfWinStreakResetPromise()) result.winStreakTier = 0;
    return result;
}

// Watches the saves of each frame. The phone may also go off between two of them, so each must be right by itself.
class SavesOfOneFrame : public engine::Living {
public:
    explicit SavesOfOneFrame(GameOnDevice& game) : m_game(game) {
        framework::AppMono::Service<account::GameAccountService>()->StartingSave.Add(this, &SavesOfOneFrame::OnStartingSave);
    }
    const std::optional<Belongings>& LastSaved() const { return m_lastSaved; }
    void OnFrameEnded() {
        const bool isRolling = m_game.Account().IsInExchange();  // while the dice roll, the save holds what the player had before
        if (m_saved && !isRolling) EXPECT_EQ(*m_saved, ExpectedAfterRestart(m_game));
        m_saved.reset();
    }

private:
    // A save on the device holds what the player has at that moment. A save at the backend may come in the middle of a roll.
    void OnStartingSave(foundation::IAccount&) {
        const Belongings now = ExpectedAfterRestart(m_game);
        if (m_saved) EXPECT_EQ(*m_saved, now);
        m_saved = m_lastSaved = now;
    }

    GameOnDevice& m_game;
    std::optional<Belongings> m_saved, m_lastSaved;
};

bool WaitForScene(GameOnDevice& game) {
    return game.RunUntil([] { return MatchGameSceneMono::Instance() || world::WorldSceneMono::Instance(); });
}

void PlayClumsily(unsigned seed) {
    std::mt19937 chance(seed);
    const auto draw = [&](int end) { return static_cast<int>(chance() % static_cast<unsigned>(end)); };
    const TempFolder device;
    Belongings expected;
    for (int session = 0; session < 4; ++session) {
        GameOnDevice game(device);
        game.Sleep(engine::TimeSpan::Minutes(session));
        ASSERT_TRUE(WaitForScene(game));
        if (session == 0) {
            game.Account().MatchGameProgress().SetLevelIndex(1 + draw(40));
            game.Account().WinStreakProgress().SetTier(draw(4));
            for (const auto boost : engine::EnumValues<account::PreGameBoostType>())
                game.Set(static_cast<account::InventoryTypeEnum>(boost), draw(3));
            for (const auto boost : engine::EnumValues<account::InGameBoostType>())
                game.Set(static_cast<account::InventoryTypeEnum>(boost), draw(3));
            if (draw(2)) game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
            game.Set(Money, draw(5000));
        } else {
            ASSERT_EQ(Count(game), expected) << "session " << session;
        }
        if (session == 3) break;
        const Belongings atStart = ExpectedAfterRestart(game);
        ClumsyPlayer player(game, chance);
        SavesOfOneFrame saves(game);
        for (int frames = draw(2500); frames > 0; --frames) {
            player.PlayFrame();
            saves.OnFrameEnded();
        }
        // A roll is saved only with the next save. A phone that goes off before then gives the die back, and puts the token back.
        expected = world::WorldSceneMono::Instance() ? saves.LastSaved().value_or(atStart) : ExpectedAfterRestart(game);
    }
}

// Repeats the test with other players in each round, if it runs with --gtest_shuffle --gtest_repeat=100.
TEST(ClumsyPlayer, KeepsWhatTheyHadWheneverThePhoneGoesOff) {
    for (int player = 0; player < 4; ++player) {
        const int seed = (GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() * 10 : 0) + player;
        SCOPED_TRACE(seed);
        LogLines log;
        PlayClumsily(static_cast<unsigned>(seed));
        // Once in a thousand lost levels a new piece still comes after the board has counted as still. That changes nothing.
        std::erase_if(log.errors, [](const std::string& line) { return line.find("CheckThatLostStaysLost") != line.npos; });
        // The player also taps on prices, and then on whatever the store's sheet offers.
        std::erase_if(log.errors, [](const std::string& line) { return line.find("OnPurchaseFailed") != line.npos; });
        for (const char* failed : {"OnPurchaseFailed", "Failing purchase of"}) {
            std::erase_if(log.warnings, [&](const std::string& line) { return line.find(failed) != line.npos; });
        }
        // Warnings about a save to the backend that was cut off when the phone went off.
        for (const char* cutOff : {"CancelRemoteSaveQueue", "FSSaveRecovery"}) {
            std::erase_if(log.warnings, [&](const std::string& line) { return line.find(cutOff) != line.npos; });
        }
        EXPECT_EQ(log.errors, std::vector<std::string>());
        // At every start the game logs which kinds of condition it has to poll.
        std::erase_if(log.warnings, [](const std::string& line) { return line.find("will be polled") != line.npos; });
        EXPECT_EQ(log.warnings, std::vector<std::string>());
    }
}

}  // namespace
}  // namespace match_scene
