#include "board_journey.h"
#include "game/framework/game_transition_service.h"
#include "game/sweepstakes/sweepstakes_fixture.h"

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

using WeakNetworkOfThePartner = sweepstakes::SweepstakesFixture;

TEST_F(WeakNetworkOfThePartner, WhoWaitsForACardCanLeaveAndFindsItLater) {
    Join(R"({"SE": 200})");
    const auto isOnMainScreen = [this] { return Screen() == "FSSweepStakesMainScreen" && CanTap("LaunchPicker"); };
    ASSERT_TRUE(Tap(k_medallion));
    ASSERT_TRUE(Until(isOnMainScreen));
    const int cards = server.CountCalls("POST", "/scratch/v1/play");
    server.AddFault({.path = "/scratch/v1/play", .method = "POST", .delivery = {.delaySeconds = 12}});
    for (const char* button : {"LaunchPicker", "LaunchPicker", "LaunchPrizes"}) {
        ASSERT_TRUE(Tap(button, 30));
        Wait(0.5f);
        EXPECT_TRUE(isOnMainScreen() && SeesThatItGoesOn());
    }
    SavePicture("CardIsExpected");
    ASSERT_TRUE(Tap("Close", 30));
    ASSERT_TRUE(WaitFor(k_idle, 180));
    EXPECT_EQ(server.CountCalls("POST", "/scratch/v1/play"), cards + 1);

    Wait(12);
    ASSERT_TRUE(Tap(k_medallion));
    ASSERT_TRUE(TapThrough({"OnContinueButtonPressed", "Continue"}, [&] { return Screen() == "FSSweepStakesCardPicker"; }));
    EXPECT_EQ(Tickets(), 1);
}

}  // namespace
