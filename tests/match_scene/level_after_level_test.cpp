// The game as a player goes through it: levels won, lost and broken off, and what is left of them after a restart.
#include <gtest/gtest.h>

#include "game_on_device.h"

namespace match_scene {
namespace {

using enum account::InventoryTypeEnum;

TEST(LevelAfterLevel, AWinPaysOnceAndLeadsOn) {
    const TempFolder device;
    {
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        EXPECT_EQ(game.Level().sessionService->LevelParameters().levelIndex, 1);
        game.ReachObjectives();
        ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
        ASSERT_TRUE(game.RunUntil([&] { return game.Level().sessionService->LevelParameters().levelIndex == 2; }));
        ASSERT_TRUE(game.WaitForLevel());
        EXPECT_EQ(game.Count(Money), 100);
        EXPECT_EQ(game.Count(Lives), 5);
    }
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Level().sessionService->LevelParameters().levelIndex, 2);
    EXPECT_EQ(game.Count(Money), 100);
    EXPECT_EQ(game.Count(Lives), 4);  // the second level was broken off
}

TEST(LevelAfterLevel, ALossTakesOneLife) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    game.UseUpMoves();
    ASSERT_TRUE(game.Press("LevelRetryButtonPressed"));
    EXPECT_EQ(game.Count(Lives), 4);
    ASSERT_TRUE(
        game.RunUntil([&] { return game.Level().sessionService->LevelParameters().matchStartReason == MatchStartReason::FromRetry; }));
    ASSERT_TRUE(game.WaitForLevel());
    game.ReachObjectives();
    ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
    EXPECT_EQ(game.Count(Lives), 4);
    EXPECT_EQ(game.Account().MatchGameProgress().GetLevelIndex(), 2);
}

}  // namespace
}  // namespace match_scene
