// The level bot as a tester meets it: from the menu, over levels and board, to its end.
#include <gmock/gmock.h>

#include "app/qa/autobot/autobot_service.h"
#include "app/qa/autobot/autobot_state_tracker.h"
#include "journey.h"
#include "rules/account/lives/player_lives_service.h"

namespace qa {
namespace {

// The tests steer the bot through its page in the debug menu or straight through AutobotService,
// then poll the running game until the progress they expect shows up.
class AutobotJourney : public Journey {
protected:
    // The switch is on before a test body prepares or starts the game, and the tests reach the
    // "Level autobot" page only after that.
    AutobotJourney() { server.SetSwitch("debug-menu", true); }

    bool HasOverlay() { return bool(Game().Engine().GetStage().Find<AutobotStateTracker>()); }
};

TEST_F(AutobotJourney, PlaysTheFirstLevelsTwiceAndStops) {
    // Level 5 lies outside the range 1 to 3 that is played later, so the level that was open
    // cannot be mistaken for one of the run's own.
    Prepare([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(5); });
    ASSERT_TRUE(Game().WaitForLevel());
    for (const std::string mode : {"Skip", "BestMove"}) {
        SCOPED_TRACE(mode);
        ASSERT_TRUE(OpenPage("Level autobot"));
        // The page keeps the first level from passing the last. Entering 5 as the first leaves the
        // end at 5, and entering 3 as the last pulls the start down to 3. The final 1 then gives
        // the range 1 to 3.
        ASSERT_TRUE(Enter("First/Value", "5"));
        EXPECT_TRUE(Sees("End Level: 5"));
        ASSERT_TRUE(Enter("Last/Value", "3"));
        EXPECT_TRUE(Sees("StartLevel: 3"));
        ASSERT_TRUE(Enter("First/Value", "1"));
        // The 7 is entered anew before each bad text, so a field that merely kept its old value
        // would fail. The 1 that is left at the end is also what makes the run below go through
        // the levels twice.
        for (const char* noNumber : {"nan", "5x", ""}) {
            ASSERT_TRUE(Enter("Iterations/Value", "7"));
            ASSERT_TRUE(Enter("Iterations/Value", noNumber));
            EXPECT_TRUE(Sees("Iterations: 1")) << noNumber;
        }
        ASSERT_TRUE(Choose("Mode/Value", mode));
        SavePicture("Autobot" + mode + "Page");
        ASSERT_TRUE(Press("DangerStart"));
        EXPECT_FALSE(CanTap("DangerStart")) << "the menu is closed";

        std::vector<int> played;  // the levels that the bot has played; the first is the one that was open, which it ends
        // Asking whether the run has ended also records the level, so this must be polled
        // throughout the run. While there is no scene or session the level counts as 0 and is
        // passed over, and a level seen in many polls in a row is entered once.
        const auto hasEnded = [&] {
            const auto scene = match_scene::MatchGameSceneMono::Instance();
            const auto session = scene ? scene->Services().sessionService : nullptr;
            const int level = session ? session->LevelParameters().levelIndex : 0;
            if (level > 0 && (played.empty() || level != played.back())) played.push_back(level);
            return !Service<AutobotService>().Enabled();
        };
        // Four entries are the open level and then 1, 2 and 3, so the picture is taken in the
        // middle of the run. hasEnded stands first in the condition because it fills the list that
        // the second half counts.
        ASSERT_TRUE(Until([&] { return hasEnded() || played.size() == 4; }, 60 * 60 * 10));
        SavePicture("Autobot" + mode);
        ASSERT_TRUE(Until(hasEnded, 60 * 60 * 10));
        ASSERT_FALSE(played.empty());
        played.erase(played.begin());
        EXPECT_THAT(played, testing::ElementsAre(1, 2, 3, 1, 2, 3));
        Wait(0.1f);
        EXPECT_FALSE(HasOverlay());
    }
}

TEST_F(AutobotJourney, TriesALostLevelAgainOnceItHasALifeUntilItIsStopped) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    // With a single life left, losing the open level uses it up and brings the popup that the bot
    // has to wait behind.
    auto& lives = Service<account::PlayerLivesService>();
    while (lives.GetNumLives() > 1) lives.TryDeductLife();
    auto& bot = Service<AutobotService>();
    bot.Settings().iterationEndLevel = 2;
    bot.Start();
    Game().UseUpMoves();
    ASSERT_TRUE(WaitFor("FSNoMoreLivesPopupMatchGame"));
    // The clock moves just far enough for one life to come back. From here the test touches
    // nothing, so reaching level 2 is the bot's own doing.
    clock.Advance(lives.GetTimeUntilNextLifeRegeneration());
    EXPECT_TRUE(Until([&] { return Account().MatchGameProgress().GetLevelIndex() == 2; }, 60 * 60 * 10));

    ASSERT_TRUE(OpenPage("Level autobot"));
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
    // The level is noted once the prompt has been counted as seen. Only a higher level afterwards
    // proves that the bot got past the prompt and went on playing.
    const int level = Account().MatchGameProgress().GetLevelIndex();
    ASSERT_TRUE(Until([&] { return Account().MatchGameProgress().GetLevelIndex() > level; }, 60 * 60 * 10));
    EXPECT_FALSE(Sees("Store page"));
}

}  // namespace
}  // namespace qa
