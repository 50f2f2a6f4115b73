#include "journey.h"
#include "kit/framework/scenes/game_transition_service.h"
#include "test_files.h"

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

TEST_F(LevelJourney, ALevelThatCannotBeLoadedLeadsToTheWorldAndCostsNothing) {
    AllowError("evel");
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    Game().Engine().GetAssets().AddSource(std::make_unique<TestFiles>(TestFiles({{"DATA/MATCH/LEVELS/Level_002.json", "{"}})));
    Game().ReachObjectives();
    ASSERT_TRUE(Tap("LevelWonPopupDismissed"));
    ASSERT_TRUE(Until([&] { return Game().Engine().GetStage().SceneName() == framework::SceneNames::k_world; }));
    EXPECT_FALSE(Service<account::PlayerLivesService>().IsLifeDeductionPromised());
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Lives), 5);
}

TEST_F(LevelJourney, ASecondOfferToPlayOnAndALossThatTakesTheLastLife) {
    Prepare([](account::GameAccount& account) {
        account.MatchGameProgress().SetLevelIndex(60);
        account.Inventory().SetQuantity(account::InventoryTypeEnum::Lives, 1, {});
        account.Inventory().SetQuantity(account::InventoryTypeEnum::Money, 1000, {});
    });
    ASSERT_TRUE(Game().WaitForLevel());
    Game().UseUpMoves();
    ASSERT_TRUE(Tap("PurchasedButtonPressed"));
    ASSERT_TRUE(WaitFor("FSMatchGameSession"));
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_EQ(Game().Level().sessionService->Session().Moves(), 5);
    Game().UseUpMoves();
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    SavePicture("SecondOffer");
    ASSERT_TRUE(TapThrough({"CloseButtonPressed"}, [&] { return Screen() == "FSLevelLostPopup"; }));
    ASSERT_TRUE(Tap("LevelRetryButtonPressed"));
    ASSERT_TRUE(WaitFor("FSNoMoreLivesPopupMatchGame"));
}

}  // namespace
}  // namespace match_scene
