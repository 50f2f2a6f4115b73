#include "journey.h"

namespace match_scene {
namespace {

using LevelJourney = Journey;

TEST_F(LevelJourney, ALostLevelIsTriedAgainAndWon) {
    Prepare([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(2); });
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(Until([&] { return CanTap("Settings"); }));
    Game().UseUpMoves();
    ASSERT_TRUE(Tap("CloseButtonPressed"));
    ASSERT_TRUE(WaitFor("FSLevelLostPopup"));
    EXPECT_FALSE(CanTap("Settings"));
    ASSERT_TRUE(Tap("LevelRetryButtonPressed"));
    ASSERT_TRUE(WaitFor("FSMatchGameSession"));
    ASSERT_TRUE(Game().WaitForLevel());
    Game().ReachObjectives();
    ASSERT_TRUE(Tap("LevelWonPopupDismissed"));
    EXPECT_EQ(Account().MatchGameProgress().GetLevelIndex(), 3);
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Lives), 4);
}

}  // namespace
}  // namespace match_scene
