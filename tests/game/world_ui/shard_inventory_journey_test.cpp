#include "app/debug/shards_system_debug_page.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphic.h"
#include "event_journey.h"
#include "game/events/reward_track/reward_track_event.h"
#include "game/rewards/ceremonies/reward_collected_mono.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world/board/avatar_view.h"
#include "game/world_ui/shards/shard_inventory_ui_element.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/runtime/board_service.h"
#include "services/settings/connectivity_service.h"

namespace {

class ShardJourney : public EventJourney {
protected:
    static constexpr const char* k_inventory = "FSShardInventory";
    static constexpr auto k_money = account::InventoryTypeEnum::Money;

    ShardJourney() { setup.hasShards = true; }

    static events::Shard Blueprint(std::string id, int value, int count) {
        return {events::ShardTypeEnum::InventoryItem, {std::move(id), value}, count};
    }
    static events::Shard Token(const std::string& name, int count) {
        return {events::ShardTypeEnum::Consumable, {"Token_" + name, 1}, count};
    }

    void StartWith(std::vector<events::Shard> shards, bool hasSeenTutorial = true, int level = 14) {
        StartOnBoard([&](account::GameAccount& account) {
            account.MatchGameProgress().SetLevelIndex(level);
            for (const events::Shard& shard : shards) account.ShardsSystem().AddShard(shard, account::CurrencyChangeReason::Debug, "");
            Service<account::ShardSystemService>().SetTutorialSeen(hasSeenTutorial);
        });
    }

    int Tiles() {
        return static_cast<int>(std::ranges::count_if(Game().Engine().GetStage().FindAll<world_ui::ShardInventoryUIElement>(),
                                                      [](const auto* tile) { return tile->ClaimButton && tile->IsActiveAndEnabled(); }));
    }
};

TEST_F(ShardJourney, TheFirstVisitGivesAPouchAndAsksForOneClaim) {
    StartWith({}, false);
    const int money = Game().Count(k_money);
    const auto buttons = AllTappable();
    const glm::vec2 home = std::ranges::find(buttons, "Home", &Tappable::name)->place;
    const auto isHomeDark = [&] { return Game().Engine().GetDrawing().GraphicAt(home)->Object().Name() == "Dark"; };
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Tap("ContinueTapDetected"));
    Wait(1);
    SavePicture("AboutPouches");
    ASSERT_TRUE(TapThrough({"ContinueTapDetected", "Continue", "Open", "Claim"}, [this] { return Screen() == k_inventory; }));
    ASSERT_TRUE(Until([this] { return CanTap("Claim"); }));
    Wait(0.5f);
    EXPECT_FALSE(CanTap("Home"));
    EXPECT_TRUE(isHomeDark()) << "the way home must look as if it couldn't be pressed";
    EXPECT_FALSE(CanTap("TokensButtonPressed"));
    Swipe({270, 300}, {270, 700});
    Wait(0.5f);
    EXPECT_TRUE(CanTap("Claim")) << "the only way on can't be scrolled away";

    ASSERT_TRUE(Tap("Claim"));
    ASSERT_TRUE(Until([this] { return CanTap("Home"); }));
    EXPECT_FALSE(isHomeDark());
    ASSERT_TRUE(Tap("Home"));
    ASSERT_TRUE(WaitFor(k_idle));
    EXPECT_EQ(Game().Count(k_money), money + 250);
    Start();
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(Tap("ShardInventory"));
    EXPECT_TRUE(Until([this] { return Screen() == k_inventory && Sees("3/10") && CanTap("Home"); }));
}

TEST_F(ShardJourney, TheLessonLetsHimGoThoughATradeTakesWhatHeWasToClaim) {
    StartWith({}, false);
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(TapThrough({"ContinueTapDetected", "Continue", "Open", "Claim"}, [this] { return Screen() == k_inventory; }));
    ASSERT_TRUE(Until([this] { return CanTap("Claim"); }));
    Account().ShardsSystem().AddShard(Blueprint("Money", 250, -1), account::CurrencyChangeReason::Notice, "");
    ASSERT_TRUE(Tap("Claim"));
    EXPECT_TRUE(Tap("Home"));
}

TEST_F(ShardJourney, AKindThatATradeBringsWhileHeLooksGetsATile) {
    StartWith({Token("Cat", 1)});
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Tap("BlueprintsButtonPressed"));
    const auto isToldWhereToFindThem = [this] { return Sees("Pouches hold shards"); };
    EXPECT_TRUE(Until(isToldWhereToFindThem, 60));
    Wait(1);
    SavePicture("NoPrizesYet");
    Account().ShardsSystem().AddShard(Blueprint("Money", 250, 1), account::CurrencyChangeReason::Notice, "");
    ASSERT_TRUE(Until([this] { return Tiles() == 1; }));
    EXPECT_FALSE(isToldWhereToFindThem());
    Account().ShardsSystem().AddShard(Blueprint("Money", 500, 2), account::CurrencyChangeReason::Notice, "");
    EXPECT_TRUE(Until([this] { return Tiles() == 2; }));
}

TEST_F(ShardJourney, WhoIsCutOffInTheLessonBeginsItAgainButGetsNoSecondPouch) {
    StartWith({}, false);
    const auto visit = [this](int moneyShards) {
        ASSERT_TRUE(FinishTurn());
        ASSERT_TRUE(Tap("ShardInventory"));
        ASSERT_TRUE(WaitFor("FSShardTutorialIntro"));
        ASSERT_TRUE(TapThrough({"ContinueTapDetected", "Continue", "Open", "Claim"}, [this] { return Screen() == k_inventory; }));
        EXPECT_EQ(Service<account::ShardSystemService>().GetShardsCount({"Dice", 3}), 2);
        EXPECT_EQ(Service<account::ShardSystemService>().GetShardsCount({"Money", 250}), moneyShards);
    };
    const auto beCutOff = [this] {
        Game().PutAway();  // the phone ends the app in the background
        Start();
    };
    visit(15);
    beCutOff();
    visit(15);
    ASSERT_TRUE(Tap("Claim"));
    beCutOff();
    visit(0);
    EXPECT_TRUE(Tap("Home")) << "the player must get away when there is nothing to claim";
    EXPECT_TRUE(WaitFor(k_idle));
}

TEST_F(ShardJourney, BlueprintsAreClaimedAllAtOnceAndATokenCanBePlayedWithAtOnce) {
    StartWith(
        {Blueprint("Dice", 3, 2), Token("Cat", 10), Blueprint("Money", 250, 31), Blueprint("Infinite_Lives", 1800, 6), Token("Bird", 1)});
    const int money = Game().Count(k_money);
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Until([this] { return Sees("Collect") && Sees("x2") && Sees("2/15") && CanTap("TokensButtonPressed"); }));
    EXPECT_LT(Tiles(), 27) << "he waits for tiles that he can't see";
    EXPECT_TRUE(Until([this] { return Tiles() == 27; }));

    ASSERT_TRUE(Tap("TokensButtonPressed"));
    ASSERT_TRUE(Until([this] { return CanTap("Claim"); }));
    const std::vector<Tappable> buttons = AllTappable();
    const glm::vec2 won = std::ranges::find(buttons, "Claim", &Tappable::name)->place;
    ASSERT_TRUE(Tap("Claim"));
    ASSERT_TRUE(Until([this] { return Screen() == "FSTokenCollectPopup" && Sees("10/10"); }));
    ASSERT_TRUE(Tap("Equip"));
    ASSERT_TRUE(Tap("Info"));
    ASSERT_TRUE(WaitFor("FSShardsHowToPopup"));
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(WaitFor(k_inventory));
    Wait(1);
    SavePicture("Tokens");
    EXPECT_FALSE(CanTap("Claim"));
    TapAt(won);
    Wait(0.5f);
    EXPECT_EQ(Screen(), k_inventory) << "a token that the player has won must not tell how to win it";

    ASSERT_TRUE(Tap("BlueprintsButtonPressed"));
    ASSERT_TRUE(Until([this] { return Tiles() == 3; }));
    const auto icons = Game().Engine().GetAssets().Load<rewards::InventoryItemSpriteAtlas>("Icons/InventoryItems");
    EXPECT_TRUE(std::ranges::any_of(Game().Engine().GetStage().FindAll<world_ui::ShardInventoryUIElement>(), [&](const auto* tile) {
        return tile->IsActiveAndEnabled() && tile->RewardUIElement &&
               tile->RewardUIElement->ImageSprite() == icons->TryGetSprite("InfiniteLives");
    })) << "a full set of endless lives looks like a single life";
    ASSERT_TRUE(Tap("Claim"));
    Wait(0.5f);
    SavePicture("Collected");
    EXPECT_TRUE(Sees("1/15"));
    EXPECT_EQ(Account().DeferredInventory().GetQuantity(k_money), money + 500);
    const auto tiles = Game().Engine().GetStage().FindAll<world_ui::ShardInventoryUIElement>();
    const auto isPaying = [](const auto* tile) { return tile->RewardCollectedCeremony->IsCollectAnimationPlaying(); };
    const auto paying = std::ranges::find_if(tiles, isPaying);
    ASSERT_NE(paying, tiles.end());
    const engine::SceneObject& coins = *(*paying)->RewardCollectedCeremony->Object().FindChild("Reward");
    EXPECT_TRUE(Until([&] { return !isPaying(*paying) || !AreaOf((*paying)->Object()).Contains(AreaOf(coins).Centre()); }));
    EXPECT_FALSE(isPaying(*paying)) << "they leave their tile, and the list's rim cuts them off";

    ASSERT_TRUE(Tap("Home"));
    EXPECT_EQ(dynamic_cast<world::AvatarView&>(World().boardService->PlayerAvatarPresenter().View()).GetAvatarVariationIndex(),
              static_cast<int>(account::BoardTokenEnum::Cat));
    ASSERT_TRUE(WaitFor(k_idle));
    Start();  // starts the game anew, as after an empty battery
    ASSERT_TRUE(WaitFor(k_idle));
    EXPECT_EQ(Game().Count(k_money), money + 500) << "once claimed, they are his";
}

TEST_F(ShardJourney, CheckLeadsToTheEventThatDealsTheShard) {
    StartWith({Blueprint("Dice", 3, 2)});
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Until([this] { return CanTap("BlueprintsButtonPressed"); }));
    ASSERT_TRUE(Tap("About"));
    ASSERT_TRUE(Until([this] { return Sees("Find more of these") && CanTap("Close"); }));
    EXPECT_FALSE(CanTap("Check"));

    GoToNextMonday();
    server.StartCalendar();
    Start();
    ASSERT_TRUE(WaitForEvents());
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Until([this] { return CanTap("BlueprintsButtonPressed"); }));
    ASSERT_TRUE(Tap("About"));
    ASSERT_TRUE(Until([this] { return Sees("Win more of these in") && CanTap("Check"); }));
    SavePicture("Check");
    ASSERT_TRUE(Tap("Check"));
    ASSERT_TRUE(Until([this] { return Screen().starts_with("FSRewardTrack"); }));
    EXPECT_TRUE(FinishTurn());
}

// The calendar lists an event one day before it begins.
TEST_F(ShardJourney, CheckDoesNotWaitForAnEventThatIsYetToBegin) {
    clock.now = engine::DateTime::Utc(2026, 3, 22, 9);
    server.Content().Put("events/RedRoofs/event.json", engine::WriteJson(server.Content().ReadJson("events/RedRoofs/event.json")));
    StartWith({Blueprint("Dice", 3, 2)});
    ASSERT_TRUE(WaitForEvents());
    ASSERT_TRUE(Find("RedRoofs"));
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Until([this] { return CanTap("BlueprintsButtonPressed"); }));
    ASSERT_TRUE(Tap("About"));
    EXPECT_TRUE(Until([this] { return Sees("Find more of these") && CanTap("Close"); }));
    EXPECT_FALSE(CanTap("Check"));
}

TEST_F(ShardJourney, ATokensInfoNamesWhicheverEventDealsItAndOpensNow) {
    clock.now = engine::DateTime::Utc(2026, 3, 19, 9);
    const auto publish = [this](const std::string& event) {
        const std::string path = "events/" + event + "/event.json";
        server.Content().Put(path, engine::WriteJson(server.Content().ReadJson(path)));
    };
    const auto lookAtToken = [this] {
        ASSERT_TRUE(WaitForEvents());
        ASSERT_TRUE(FinishTurn());
        ASSERT_TRUE(Tap("ShardInventory"));
        ASSERT_TRUE(Tap("TokensButtonPressed"));
        ASSERT_TRUE(Tap("About"));
        EXPECT_TRUE(Until([this] { return Sees("Win more of these in Mayor's Cup!") && CanTap("Check"); }));
        ASSERT_TRUE(Tap("Close"));
        Game().Network().SetOnline(false);
        ASSERT_TRUE(Until([this] { return !World().connectivityService->ConnectivityService().ConnectionStatus(); }));
        ASSERT_TRUE(Tap("About"));
    };

    publish("MayorsCup");
    StartWith({Token("Cat", 2)}, true, 45);
    lookAtToken();
    EXPECT_TRUE(Until([this] { return Sees("Win more of these in Mayor's Cup!") && CanTap("Close"); }));
    EXPECT_FALSE(CanTap("Check")) << "the cup opens only with a network";

    publish("RailwayDig");
    Start();
    lookAtToken();
    EXPECT_TRUE(Until([this] { return Sees("Win more of these in Railway Dig!") && CanTap("Check"); }));
    SavePicture("Token");
    ASSERT_TRUE(Tap("Check"));
    EXPECT_TRUE(Until([this] { return Screen().starts_with("FSMinigameDig"); }));
}

TEST_F(ShardJourney, BeforeItsLevelTheTabSaysWhenItOpens) {
    StartWith({}, false, 2);
    ASSERT_TRUE(Tap("ShardInventory"));
    ASSERT_TRUE(Until([this] { return Sees("Reach level 14 to unlock!") && CanTap("Home"); }));
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(WaitFor("FSWorldShop"));
    EXPECT_FALSE(Service<account::ShardSystemService>().TutorialSeen());
}

TEST_F(ShardJourney, ATesterSetsCountsAndClaims) {
    server.SetSwitch("debug-menu", true);
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Shards"));
    const auto count = [&] { return Service<account::ShardSystemService>().GetShardsCount({"InGameBoostDamageSingle", 1}); };
    const int hammers = Game().Count(account::InventoryTypeEnum::InGameBoostDamageSingle);

    for (const char* typed : {"6", "6 or so"}) ASSERT_TRUE(Enter("Shard/Value", typed));  // types into the first row
    ASSERT_TRUE(Press("Plus"));
    ASSERT_TRUE(Until([&] { return count() == 7; }));
    ASSERT_TRUE(Press("Claim"));
    ASSERT_TRUE(Until([&] { return count() == 1; }));
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::InGameBoostDamageSingle), hammers + 1);

    ASSERT_TRUE(LeaveMenu());
    EXPECT_FALSE(Stage().Find<debug::ShardsSystemCurrencyDebugItem>()) << "its rows are gone with the page";
}

}  // namespace
