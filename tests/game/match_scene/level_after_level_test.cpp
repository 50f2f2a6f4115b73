// The game as a player goes through it: levels won, lost and broken off, and what is left of them after a restart.
#include <gtest/gtest.h>

#include "board_journey.h"
#include "engine/draw/canvas_group.h"
#include "game/match_scene/popups/level_lost_popup.h"
#include "game/match_scene/popups/level_quit_popup.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "rules/shop/game_ad_service.h"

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
        game.UseUpMoves();  // without moves left, the finale pays nothing beside the level's own reward
        ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
        ASSERT_TRUE(game.RunUntil([&] { return game.Level().sessionService->LevelParameters().levelIndex == 2; }));
        ASSERT_TRUE(game.WaitForLevel());
        EXPECT_EQ(game.Count(Money), 30);
        EXPECT_EQ(game.Count(Lives), 5);
    }
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Level().sessionService->LevelParameters().levelIndex, 2);
    EXPECT_EQ(game.Count(Money), 30);
    EXPECT_EQ(game.Count(Lives), 5) << "the second level was broken off, but it had begun by itself";
}

// Between the first levels there is no board on which the coins would fly to their counter.
TEST(LevelAfterLevel, AWinThatIsTappedAwayAtOnceIsCountedInTheNextLevel) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    game.ReachObjectives();
    ASSERT_TRUE(game.Press("SkipHeroMode"));
    ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
    ASSERT_TRUE(game.RunUntil([&] { return game.Level().sessionService->LevelParameters().levelIndex == 2; }));
    for (const auto type : {Money, Dice})
        EXPECT_EQ(game.Account().DeferredInventory().GetQuantity(type), game.Count(type)) << engine::EnumName(type);
}

// On his first board the player's first turn comes, and no ceremony for the coins.
TEST(LevelAfterLevel, TheWinThatLeadsToTheFirstBoardIsCountedOnItsPopup) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
    game.ReachObjectives();
    ASSERT_TRUE(game.Press("SkipHeroMode"));
    const auto heldBack = [&] { return game.Count(Dice) - game.Account().DeferredInventory().GetQuantity(Dice); };
    EXPECT_GT(heldBack(), 0);
    EXPECT_TRUE(game.RunUntil([&] { return heldBack() == 0; }));
}

TEST(LevelAfterLevel, ALossTakesOneLife) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    game.UseUpMoves();
    ASSERT_TRUE(game.Press("CloseButtonPressed"));  // declines the offer of more moves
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

TEST(LevelAfterLevel, FromTheWorldIntoALevelAndBack) {
    const TempFolder device;
    int money = 0;
    {
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        SkipBoardIntroductions(game.Account());
        game.ReachObjectives();
        ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
        ASSERT_TRUE(game.Press("LevelEntryButtonPressed"));
        money = game.Count(Money);
        ASSERT_TRUE(game.Press("CloseLevelEntryPopup"));
        EXPECT_FALSE(world::WorldSceneMono::Instance()->Services().playerLivesService->IsLifeDeductionPromised());
        ASSERT_TRUE(game.Press("LevelEntryButtonPressed"));
        ASSERT_TRUE(game.Press("EnterLevel"));
    }
    GameOnDevice game(device);
    ASSERT_TRUE(game.Press("LevelEntryButtonPressed"));
    EXPECT_EQ(game.Count(Lives), 4);
    EXPECT_EQ(game.Count(Money), money);
}

// The app ends in the finale, or while the player reads that he has won.
TEST(LevelAfterLevel, AWinCountsOnceWheneverTheAppEnds) {
    for (const char* lastButton : {"", "SkipHeroMode"}) {
        SCOPED_TRACE(lastButton);
        const TempFolder device;
        int money = 0;
        {
            GameOnDevice game(device);
            ASSERT_TRUE(game.WaitForLevel());
            game.Account().MatchGameProgress().SetLevelIndex(12);
            game.Account().WinStreakProgress().SetTier(1);
            game.ReachObjectives();
            ASSERT_TRUE(game.RunUntil([&] { return game.Account().MatchGameProgress().GetLevelIndex() == 13; }));
            if (*lastButton) {
                ASSERT_TRUE(game.Press(lastButton));
                game.RunUntil([] { return false; }, 100);
            }
            money = game.Count(Money);
        }
        EXPECT_GE(money, 30);
        {
            GameOnDevice game(device);
            ASSERT_TRUE(game.WaitForLevel());
            EXPECT_EQ(game.Account().MatchGameProgress().GetLevelIndex(), 13);
            EXPECT_EQ(game.Account().WinStreakProgress().GetTier(), 2);
            EXPECT_EQ(game.Count(Money), money);
            EXPECT_EQ(game.Count(Lives), 5);
        }
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        EXPECT_EQ(game.Account().WinStreakProgress().GetTier(), 0);  // the streak has ended with the level that was broken off
        EXPECT_EQ(game.Count(Lives), 5);                             // no life was lost: the level had begun by itself
    }
}

// After an advert the next try brings boosts and takes no life, and the player's own boosts stay. A player who hasn't unlocked the
// boost yet just tries again.
TEST(LevelAfterLevel, RetryAfterAnAdvert) {
    const TempFolder device;
    GameOnDevice game(device, {.hasAdverts = true});
    ASSERT_TRUE(game.WaitForLevel());
    game.UseUpMoves();
    ASSERT_TRUE(game.Press("CloseButtonPressed"));
    ASSERT_TRUE(game.Press("LevelRetryButtonPressed"));

    constexpr int k_levelOfBombs = 12;
    game.Account().MatchGameProgress().SetLevelIndex(k_levelOfBombs);
    ASSERT_TRUE(game.RunUntil([&] { return game.Level().sessionService->LevelParameters().levelIndex == k_levelOfBombs; }));
    ASSERT_TRUE(game.WaitForLevel());
    game.Set(PreGameBoostAreaBomb, 2);
    game.UseUpMoves();
    ASSERT_TRUE(game.Press("CloseButtonPressed"));
    ASSERT_TRUE(game.Press("RetryWithBoost"));
    ASSERT_TRUE(game.Press("Decline"));
    ASSERT_TRUE(game.Choose("Watch"));
    float alpha = 0;
    ASSERT_TRUE(game.RunUntil([&] {
        for (const FMLevelLostPopup* popup : game.Engine().GetStage().FindAll<FMLevelLostPopup>()) {
            if (popup->Object().IsActive())
                alpha = std::max(alpha, popup->Object().FindChild("Panel")->Find<engine::CanvasGroup>()->Alpha());
        }
        return game.Level().sessionService->LevelParameters().matchStartReason == MatchStartReason::FromRetryWithBoost;
    }));
    EXPECT_EQ(alpha, 0) << "the lost popup is seen once more";
    EXPECT_EQ(game.Level().sessionService->LevelParameters().activePreGameBoosts.Count(), 1);
    EXPECT_EQ(game.Count(PreGameBoostAreaBomb), 2);
    ASSERT_TRUE(game.WaitForLevel());
    game.ReachObjectives();
    ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
    EXPECT_EQ(game.Count(Lives), 3);
    ASSERT_TRUE(game.RunUntil([&] { return game.Level().sessionService->LevelParameters().levelIndex == k_levelOfBombs + 1; }));
    EXPECT_TRUE(game.Level().sessionService->LevelParameters().activePreGameBoosts.empty());
}

// The board first has gifts and offers for a player who has come so far.
bool GoToLevelEntry(GameOnDevice& game) {
    const auto press = [&](const char* button) { return qa::TryPressFIButtonInSceneByID(game.Engine().GetStage(), button); };
    return game.RunUntil([&] { return !press("Claim") && !press("Close") && press("LevelEntryButtonPressed"); }, 6000);
}

TEST(LevelAfterLevel, BoostsTakenAlongAreSpentOnce) {
    const TempFolder device;
    {
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        SkipBoardIntroductions(game.Account());
        game.Account().MatchGameProgress().SetLevelIndex(20);
        game.Set(PreGameBoostLineBomb, 2);
        game.ReachObjectives();
        ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
        ASSERT_TRUE(GoToLevelEntry(game));
        ASSERT_TRUE(game.Press("Line"));
        ASSERT_TRUE(game.Press("Line"));
        ASSERT_TRUE(game.Press("Line"));
        EXPECT_EQ(game.Count(PreGameBoostLineBomb), 2);
        ASSERT_TRUE(game.Press("EnterLevel"));
    }
    GameOnDevice game(device);
    ASSERT_TRUE(GoToLevelEntry(game));
    EXPECT_EQ(game.Count(PreGameBoostLineBomb), 1);
    ASSERT_TRUE(game.Press("Line"));
    ASSERT_TRUE(game.Press("EnterLevel"));
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Level().sessionService->LevelParameters().activePreGameBoosts.Count(), 1);
    EXPECT_EQ(game.Count(PreGameBoostLineBomb), 0);
}

// Buying all lives is paid for once, and a player who hasn't enough coins keeps what he has.
TEST(LevelAfterLevel, WithoutALifeNothingBegins) {
    const TempFolder device;
    {
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        SkipBoardIntroductions(game.Account());
        while (game.Count(Lives) > 1) game.Level().playerLivesService->TryDeductLife();
        game.UseUpMoves();
        ASSERT_TRUE(game.Press("CloseButtonPressed"));
        ASSERT_TRUE(game.Press("LevelRetryButtonPressed"));
        ASSERT_TRUE(game.Press("RefillLivesButtonPressed"));
        ASSERT_TRUE(game.Press("Close"));  // closes the shop
        ASSERT_TRUE(game.Press("NoMoreLivesPopupDismissed"));
        EXPECT_EQ(game.Count(Lives), 0);
        ASSERT_TRUE(game.Press("LevelLostPopupDismissed"));
        ASSERT_TRUE(game.Press("NoMoreLivesPopupDismissed"));
        ASSERT_TRUE(game.Press("LevelEntryButtonPressed"));
        ASSERT_TRUE(game.Press("EnterLevel"));
        ASSERT_TRUE(game.Press("MoreLivesPopupDismissed"));
        EXPECT_FALSE(world::WorldSceneMono::Instance()->Services().playerLivesService->IsLifeDeductionPromised());
        game.Set(Money, 1000);
    }
    GameOnDevice game(device);
    ASSERT_TRUE(game.Press("RefillLivesButtonPressed"));
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Count(Lives), 5);
    EXPECT_EQ(game.Count(Money), 100);
}

TEST(LevelAfterLevel, GivingUpCostsOneLifeAlsoWhenTheAppEndsThen) {
    const TempFolder device;
    {
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        game.Account().Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);  // the first levels can't be given up
        SkipBoardIntroductions(game.Account());
        game.Push<FSLevelQuitPopup>();
        ASSERT_TRUE(game.Press("QuitLevelPopupDismissed"));
        ASSERT_TRUE(game.WaitForLevel());
        EXPECT_EQ(game.Count(Lives), 5);
        game.Push<FSLevelQuitPopup>();
        ASSERT_TRUE(game.Press("QuitLevelButtonPressed"));
    }
    GameOnDevice game(device);
    ASSERT_TRUE(game.Press("LevelEntryButtonPressed"));
    EXPECT_EQ(game.Count(Lives), 4);
    ASSERT_TRUE(game.Press("EnterLevel"));
    ASSERT_TRUE(game.WaitForLevel());
    game.Push<FSLevelQuitPopup>();
    ASSERT_TRUE(game.Press("QuitLevelButtonPressed"));
    ASSERT_TRUE(game.Press("LevelRetryButtonPressed"));
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Count(Lives), 3);
}

// Two quick taps on a price buy once.
TEST(LevelAfterLevel, AHastyPlayerPaysOnce) {
    const TempFolder device;
    GameOnDevice game(device);
    const auto pressTwice = [&](std::string_view button) {
        const bool isPressed = game.RunUntil([&] { return qa::TryPressFIButtonInSceneByID(game.Engine().GetStage(), button); });
        qa::TryPressFIButtonInSceneByID(game.Engine().GetStage(), button);
        for (int frames = 0; frames < 60; ++frames) {
            game.RunFrame();
            qa::TryPressFIButtonInSceneByID(game.Engine().GetStage(), button);
        }
        return isPressed;
    };
    ASSERT_TRUE(game.WaitForLevel());
    game.Set(Money, 5000);
    game.UseUpMoves();
    ASSERT_TRUE(pressTwice("PurchasedButtonPressed"));
    EXPECT_EQ(game.Count(Money), 4100);
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Level().sessionService->Session().Moves(), 5);

    while (game.Count(Lives) > 1) game.Level().playerLivesService->TryDeductLife();
    game.UseUpMoves();
    ASSERT_TRUE(game.Press("CloseButtonPressed"));
    ASSERT_TRUE(game.Press("LevelRetryButtonPressed"));
    ASSERT_TRUE(pressTwice("RefillLivesButtonPressed"));
    EXPECT_EQ(game.Count(Money), 3200);
    EXPECT_EQ(game.Count(Lives), 5);
    ASSERT_TRUE(pressTwice("LevelRetryButtonPressed"));
    ASSERT_TRUE(game.WaitForLevel());
    EXPECT_EQ(game.Count(Lives), 5);
}

TEST(LevelAfterLevel, WhatStillFallsMayWinWhileMoreMovesAreOffered) {
    for (const std::string answer : {"", "CloseButtonPressed", "PurchasedButtonPressed"}) {
        SCOPED_TRACE(answer);
        const TempFolder device;
        GameOnDevice game(device);
        ASSERT_TRUE(game.WaitForLevel());
        game.Set(Money, 1000);
        game.UseUpMoves();
        game.RunUntil([] { return false; }, 200);  // until the offer of more moves is open
        game.ReachObjectives();
        if (!answer.empty()) ASSERT_TRUE(game.Press(answer)) << "in the same moment";
        ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
        EXPECT_EQ(game.Count(Lives), 5);
        EXPECT_GE(game.Count(Money), 1000);
    }
}

TEST(LevelAfterLevel, WhatStillFallsMayWinWhileThePlayerThinksOfGivingUp) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    game.Push<FSLevelQuitPopup>();
    game.ReachObjectives();
    ASSERT_TRUE(game.Press("LevelWonPopupDismissed"));
    EXPECT_EQ(game.Count(Lives), 5);
}

}  // namespace
}  // namespace match_scene
