// The level bot as a tester meets it: from the menu, over levels and board, to its end.
#include <gmock/gmock.h>

#include "app/qa/autobot/autobot_service.h"
#include "app/qa/autobot/autobot_state_tracker.h"
#include "app/qa/autobot/setting_panel.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text_field.h"
#include "journey.h"
#include "rules/account/lives/player_lives_service.h"

namespace qa {
namespace {

class AutobotJourney : public Journey {
protected:
    AutobotJourney() { server.SetSwitch("debug-menu", true); }

    void OpenPage() {
        ASSERT_TRUE(Tap("DebugMenuAccessButton"));
        ASSERT_TRUE(Tap("Levels"));
        ASSERT_TRUE(Tap("Level autobot"));
        Wait(0.3f);
    }
    engine::SceneObject& Row(const std::string& name) {
        return *Game().Engine().GetStage().Find<SettingPanel>()->Object().Parent()->FindChild(name);
    }
    void Enter(const std::string& row, const std::string& number) {
        auto& field = *Row(row).FindInChildren<engine::TextField>();
        field.SetText(number);
        field.EditEnded().Raise(number);
    }
    bool HasOverlay() { return bool(Game().Engine().GetStage().Find<AutobotStateTracker>()); }
};

TEST_F(AutobotJourney, PlaysTheFirstLevelsTwiceAndStops) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    for (const std::string mode : {"Skip", "BestMove"}) {
        SCOPED_TRACE(mode);
        OpenPage();
        Enter("First", "5");
        EXPECT_TRUE(Sees("End Level: 5"));
        Enter("Last", "3");
        EXPECT_TRUE(Sees("StartLevel: 3"));
        Enter("First", "1");
        for (const char* noNumber : {"nan", "5x", ""}) {
            Enter("Iterations", "7");
            Enter("Iterations", noNumber);
            EXPECT_TRUE(Sees("Iterations: 1")) << noNumber;
        }
        auto& modes = *Row("Mode").FindInChildren<engine::Dropdown>();
        modes.SetValue(modes.Options().IndexOf(mode));
        SavePicture("Autobot" + mode + "Page");
        ASSERT_TRUE(Tap("DangerStart"));
        EXPECT_FALSE(CanTap("DangerStart")) << "the menu is closed";

        std::vector<int> levels;  // first of all the one that is open is ended
        const auto hasEnded = [&] {
            const int level = Account().MatchGameProgress().GetLevelIndex();
            if (levels.empty() ? level == 1 : level != levels.back()) levels.push_back(level);
            return !Service<AutobotService>().Enabled();
        };
        ASSERT_TRUE(Until([&] { return hasEnded() || levels.size() == 4; }, 60 * 60 * 10));
        SavePicture("Autobot" + mode);
        ASSERT_TRUE(Until(hasEnded, 60 * 60 * 10));
        EXPECT_THAT(levels, testing::ElementsAre(1, 2, 3, 4, 1, 2, 3, 4, 1));
        Wait(0.1f);
        EXPECT_FALSE(HasOverlay());
    }
}

TEST_F(AutobotJourney, TriesALostLevelAgainOnceItHasALifeUntilItIsStopped) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    auto& lives = Service<account::PlayerLivesService>();
    while (lives.GetNumLives() > 1) lives.TryDeductLife();
    auto& bot = Service<AutobotService>();
    bot.Settings().iterationEndLevel = 2;
    bot.Start();
    Game().UseUpMoves();
    ASSERT_TRUE(WaitFor("FSNoMoreLivesPopupMatchGame"));
    clock.Advance(lives.GetTimeUntilNextLifeRegeneration());
    EXPECT_TRUE(Until([&] { return Account().MatchGameProgress().GetLevelIndex() == 2; }, 60 * 60 * 10));

    OpenPage();
    SavePicture("AutobotActivePage");
    ASSERT_TRUE(Tap("Stop"));
    EXPECT_FALSE(bot.Enabled());
    EXPECT_TRUE(CanTap("DangerStart"));
}

TEST_F(AutobotJourney, StaysInTheGameWhenAskedToRateIt) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    Account().Dates().Set("RAS_CooldownTime", clock.now);
    auto& bot = Service<AutobotService>();
    bot.Settings().mode = AutobotGameplayMode::Skip;
    bot.Settings().iterationStartLevel = 26;
    bot.Settings().iterationEndLevel = 60;
    bot.Start();
    ASSERT_TRUE(Until([&] { return Account().Ints().GetValueOrDefault("RateUs_TimesSeen") == 1; }, 60 * 60 * 10));
    const int level = Account().MatchGameProgress().GetLevelIndex();
    ASSERT_TRUE(Until([&] { return Account().MatchGameProgress().GetLevelIndex() > level; }, 60 * 60 * 10));
    EXPECT_FALSE(Sees("Store page"));
}

}  // namespace
}  // namespace qa
