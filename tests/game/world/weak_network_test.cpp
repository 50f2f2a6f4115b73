#include "board_journey.h"
#include "game/framework/game_transition_service.h"

// Answers that come late, in another order or never: it is the same game.
namespace {

using engine::TimeSpan;
using WeakNetwork = BoardJourney;

TEST_F(WeakNetwork, WhoNeverClosesTheGameIsSoldWhatTheStudioOffersByNow) {
    StartOnBoard();
    const auto isOffered = [this](const char* coins) {
        EXPECT_TRUE(Tap("AddMoneyButtonPressed"));
        EXPECT_TRUE(Until([&] { return CanTap("coins_2") && CanTap("Home"); }));
        const bool seesIt = Sees(coins);
        EXPECT_TRUE(Tap("Home"));
        EXPECT_TRUE(Until([&] { return Screen() == k_idle && CanTap("AddMoneyButtonPressed"); }));
        return seesIt;
    };
    EXPECT_TRUE(isOffered("2800"));
    ChangeSettings("Quorvel.Game.Shop.ShopSettingsModel", R"("quantity":2800)", R"("quantity":3210)");
    Game().PutAway();
    Game().Sleep(TimeSpan::Hours(1));
    Game().BringBack();
    Wait(2);
    EXPECT_TRUE(isOffered("2800")) << "nothing changes under his finger";
    Service<framework::GameTransitionService>().LoadSceneWithTransition(framework::SceneNames::k_world);  // as after a level
    Wait(1);
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(isOffered("3210"));
}

}  // namespace
