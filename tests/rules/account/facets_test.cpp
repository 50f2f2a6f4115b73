#include <gmock/gmock.h>

#include "kit/foundation/json.h"
#include "log_lines.h"
#include "rules/account/facets/activity_log.h"
#include "rules/account/player_device.h"
#include "rules/account/progress/cooldown_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/deed_items.h"
#include "rules/config/game_configuration_service.h"
#include "rules/inventory/retry_with_boost_settings.h"

namespace account {
namespace {

using enum InventoryTypeEnum;
using engine::TimeSpan;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;
using testing::Not;
using testing::Pair;

class Facets : public testing::Test {
protected:
    GameAccount& Account() { return game.Account(); }
    GameAccount& Reloaded() { return game.Reloaded(); }

    const LogLines log;
    PlayerDevice device;
    GameRun game{device};
};

class Changes : public engine::Living {
public:
    std::vector<std::array<std::int64_t, 3>> heard;
    void On(InventoryTypeEnum type, std::int64_t quantity, std::int64_t delta, const CurrencyTransactionInfo&) {
        heard.push_back({static_cast<int>(type), quantity, delta});
    }
};

TEST_F(Facets, TheInventoryKeepsToItsItemsMaximum) {
    game.client.resources.stated["Inventory/catalog.data"] =
        R"({"DefinitionList": [{"ID": "Dice", "Modules": [{"Type": "Max", "Value": 10}]}]})";
    game.gmInventory.BuildInventory();
    GameAccountInventory& inventory = Account().Inventory();
    Changes changes;
    inventory.AddDelegate(Dice, {&changes, &Changes::On});

    EXPECT_EQ(inventory.SetQuantity(Dice, 99, {}), 10);
    EXPECT_EQ(inventory.SetQuantity(Dice, 10, {}), 10);
    EXPECT_TRUE(inventory.IsFull(Dice));
    EXPECT_FALSE(inventory.TrySpendQuantity(Dice, 11, {}));
    EXPECT_TRUE(inventory.TrySpendQuantity(Dice, 10, {}));
    EXPECT_THAT(changes.heard, ElementsAre(std::array<std::int64_t, 3>{0, 10, 10}, std::array<std::int64_t, 3>{0, 0, -10}));

    inventory.SetQuantity(Money, std::numeric_limits<int>::max() - 1, {});
    EXPECT_EQ(inventory.ModifyQuantity(Money, 5, {}), std::numeric_limits<int>::max());
}

TEST_F(Facets, ANewAccountGetsItsFirstItemsOnce) {
    game.gmInventory.BuildInventory();
    config::GameConfigurationService configuration;
    config::GameConfigurationOverrideInfo start;
    start.Ints.Set(config::GameConfigurationIntEnum::InventoryInitialQuantityOverride_Dice, 25);
    configuration.AddOverride(start);

    Account().OnConfigurationRefreshed(configuration);
    EXPECT_EQ(game.Count(Dice), 25);
    Account().Inventory().TrySpendQuantity(Dice, 5, {});
    Reloaded().OnConfigurationRefreshed(configuration);
    EXPECT_EQ(game.Count(Dice), 20);
}

TEST_F(Facets, TimersGoOnAfterARestart) {
    CooldownService cooldowns(game.accounts);
    EXPECT_FALSE(cooldowns.IsCoolingDown("Attack"));
    cooldowns.RequestCooldown("Attack", 60);
    device.clock.Pass(TimeSpan::Seconds(30));
    Reloaded();
    EXPECT_TRUE(cooldowns.IsCoolingDown("Attack"));
    cooldowns.RequestCooldown("Attack", 60);  // begins the cooldown anew
    device.clock.Pass(TimeSpan::Seconds(59));
    EXPECT_TRUE(cooldowns.IsCoolingDown("Attack"));
    device.clock.Pass(TimeSpan::Seconds(1));
    EXPECT_FALSE(cooldowns.IsCoolingDown("Attack"));
}

TEST_F(Facets, NothingWaitsForATimeThatWasPutRight) {
    CooldownService cooldowns(game.accounts);
    cooldowns.RequestCooldown("Attack", 60);
    Account().MatchGameLog().WinDates.TryAddDate(game.time.UtcNow());
    game.time.SetSyncTime(game.time.UtcNow() - TimeSpan::Days(1), settings::TimeType::Remote);
    GameAccountSequentialDateString& wins = Reloaded().MatchGameLog().WinDates;
    EXPECT_TRUE(cooldowns.IsCoolingDown("Attack"));
    EXPECT_TRUE(wins.TryAddDate(game.time.UtcNow()));
    EXPECT_EQ(wins.CountDatesWithinTimeSpanFromNow(TimeSpan::Days(3)), 1);
    device.clock.Pass(TimeSpan::Seconds(60));
    EXPECT_FALSE(cooldowns.IsCoolingDown("Attack"));
}

TEST_F(Facets, DeedsMakeGroupsAndGroupsABoard) {
    const FakeBoard board{{2, 2, 1}};
    GameAccountPropertyPortfolio& portfolio = Account().PropertyPortfolio();
    const auto add = [&](int group, int index) { return portfolio.TryAddProperty(board.Property(group, index), "").result; };
    using enum AddPropertyResultEnum;

    EXPECT_EQ(add(0, 0), GroupStarted);
    EXPECT_EQ(add(0, 0), Duplicate);
    EXPECT_EQ(add(0, 1), GroupCompleted);
    // The first deed stays at its second level, and the other one of the group at its first.
    EXPECT_EQ(portfolio.TryGetPropertyLevel(board.Property(0, 0)), 2);
    EXPECT_EQ(portfolio.TryGetPropertyLevel(board.Property(0, 1)), 1);
    EXPECT_EQ(add(1, 0), GroupStarted);
    EXPECT_EQ(add(2, 0), GroupCompleted);
    EXPECT_EQ(portfolio.GetTotalNumberOfPropertiesOwnedAtCurrentLevel(board), 4);
    EXPECT_EQ(add(1, 1), BoardCompleted);

    portfolio.ConsolidateCompletedBoard(board);
    EXPECT_EQ(portfolio.GetBoardLevel(board), 1);
    EXPECT_EQ(portfolio.PropertiesUntilCompletion(board), 5 - 1);  // the deed that the player had twice counts for the next tier
    EXPECT_EQ(Reloaded().PropertyPortfolio().GetBoardLevel(board), 1);
    Account().PropertyPortfolio().ClearAllData(board);
    EXPECT_EQ(Account().PropertyPortfolio().TryGetTotalPropertyLevel(board), std::nullopt);
}

TEST_F(Facets, DuplicatesAreSpentOnlyWhenThereAreEnough) {
    const FakeBoard board{{2}};
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(game.rewards.TryHandleReward(std::make_shared<DuplicateDeedCardItem>(board.Property(0, 0), 1),
                                                 RewardHandlingContext::ActionCardContext));
    }
    GameAccountPropertyPortfolio& portfolio = Account().PropertyPortfolio();
    EXPECT_FALSE(portfolio.TryConsumeDuplicates(board, 4));
    EXPECT_TRUE(portfolio.TryConsumeDuplicates(board, 3));
    EXPECT_EQ(portfolio.GetNumberDuplicatesForBoard(board), 0);
}

TEST_F(Facets, BuildingsKeepTheirIdentifiers) {
    Account().BuildingPortfolio().RecordBuildingOwnership(board::PropertyGroupColorEnum::Blue, 3);
    EXPECT_TRUE(Account().BuildingPortfolio().IsBuildingOwned("BDG_AF"));
    EXPECT_FALSE(Account().BuildingPortfolio().IsBuildingOwned(board::PropertyGroupColorEnum::Blue, 4));
    EXPECT_THROW(Account().BuildingPortfolio().RecordBuildingOwnership(board::PropertyGroupColorEnum::None, 0), engine::Error);
}

TEST_F(Facets, ANewBoardBeginsItsOwnRecords) {
    GameAccountBoard& board = Account().Board();
    Account().Inventory().SetQuantity(Dice, 7, {});
    board.IncrementDiceRolls(true);
    board.Stats.IncrementStat(CurrentActiveBoardStatsEnum::ActionCardShardsRewarded, 4);
    board.InventoryAccruedCurrentBoard.Record(Money, 300);
    board.FreeParkingRewards.Record(Money, 50);
    board.ResetDataForNewBoard(2, game.boards.board);

    EXPECT_EQ(board.GetBoardIndex(), 2);
    EXPECT_EQ(board.Stats.GetStat(CurrentActiveBoardStatsEnum::DoublesRolled), 0);
    EXPECT_EQ(board.Stats.GetStat(CurrentActiveBoardStatsEnum::ActionCardShardsRewarded), 4);
    EXPECT_EQ(board.InventoryAtStartOfBoard.GetRecord(Dice), 7);
    EXPECT_EQ(board.InventoryAccruedCurrentBoard.GetRecord(Money), 0);
    EXPECT_EQ(board.FreeParkingRewards.GetRecord(Money), 50);
    // Earlier versions of the game read this value, so it must stay in the save.
    EXPECT_EQ(Account().Ints().TryGetValue("StrtOfB_Dice"), 7);
}

TEST_F(Facets, TheLastFiveWinsOfThreeDaysCount) {
    GameAccountSequentialDateString* wins = &Account().MatchGameLog().WinDates;
    for (int i = 0; i < 6; ++i) {
        device.clock.Pass(TimeSpan::Hours(1));
        EXPECT_TRUE(wins->TryAddDate(game.time.UtcNow()));
    }
    wins = &Reloaded().MatchGameLog().WinDates;
    EXPECT_EQ(wins->CountDatesWithinTimeSpanFromNow(TimeSpan::Days(3)), 5);
    EXPECT_EQ(wins->CountDatesWithinTimeSpanFromNow(TimeSpan::Hours(2.5)), 3);
    {
        const LogLines refused;
        EXPECT_FALSE(wins->TryAddDate(game.time.UtcNow() - TimeSpan::Hours(1)));
        EXPECT_EQ(refused.warnings.size(), 1u);
    }
    device.clock.Pass(TimeSpan::Days(4));
    EXPECT_TRUE(wins->TryAddDate(game.time.UtcNow()));
    EXPECT_EQ(wins->CountDatesWithinTimeSpanFromNow(TimeSpan::Days(9)), 1);
    // Times are saved to the minute.
    EXPECT_THAT(Account().Strings().GetValueOrDefault("MGL_WinDates"), MatchesRegex("....-..-.. ..:.."));
}

TEST_F(Facets, PurchasesCountInDollars) {
    PurchaseHistory* history = &Account().PurchaseHistory();
    history->AddTestEntry("Starter", "id", 10);
    device.clock.Pass(TimeSpan::Days(2));
    history->AddEntry("Dice", {"USD", 4.5}, "tx");
    history->AddEntry("Dice", {"XTS", 4.5}, "tx");  // this currency has no exchange rate, so the price doesn't count

    history = &Reloaded().PurchaseHistory();
    EXPECT_EQ(history->GetNumPurchases(), 3);
    EXPECT_EQ(history->GetNumTimesPackIDPurchased("Dice"), 2);
    EXPECT_DOUBLE_EQ(history->GetTotalUSDValueOfPurchases(), 14.5);
    EXPECT_DOUBLE_EQ(history->GetTotalUSDValueOfPurchasesWithinPeriod(game.time.UtcNow(), TimeSpan::Days(1)), 4.5);
    EXPECT_EQ(history->TryGetAverageUSDValueOfLastPurchases(1, 1), 4.5);
    EXPECT_EQ(history->TryGetAverageUSDValueOfLastPurchases(3, 5), std::nullopt);
}

// Each save sends all purchases, so old ones must be short.
TEST_F(Facets, OldPurchasesAreNotedInShortAndCountAsBefore) {
    Account().PurchaseHistory().AddEntry("Starter", {"USD", 10}, "old-order");
    device.clock.Pass(TimeSpan::Days(9));
    for (int i = 0; i < 20; ++i) Account().PurchaseHistory().AddEntry("Dice", {"USD", 1}, "new-order");

    const PurchaseHistory& history = Reloaded().PurchaseHistory();
    EXPECT_EQ(history.GetNumTimesPackIDPurchased("Starter"), 1);
    EXPECT_DOUBLE_EQ(history.GetTotalUSDValueOfPurchasesWithinPeriod(game.time.UtcNow(), TimeSpan::Days(10)), 30);
    EXPECT_DOUBLE_EQ(history.GetTotalUSDValueOfPurchasesWithinPeriod(game.time.UtcNow(), TimeSpan::Days(8)), 20);
    EXPECT_THAT(history.ToString(), AllOf(HasSubstr("new-order"), Not(HasSubstr("old-order"))));
}

TEST_F(Facets, ActivitiesAreCountedByLog) {
    ActivityLog tiles("Tiles", game.accounts), cards("Cards", game.accounts);
    tiles.LogActivity("Jail");
    tiles.LogActivity("Jail");
    cards.LogActivity("Jail");
    EXPECT_THAT(ActivityLog::GetActivityCounts(Reloaded(), "Tiles"), ElementsAre(Pair("Jail", 2)));
    tiles.ResetAllActivities();
    EXPECT_THAT(ActivityLog::GetActivityCounts(Account(), "Tiles"), IsEmpty());
    EXPECT_EQ(cards.GetActivityCount("Jail"), 1);

    Account().Board().SetEndOfContentBoardActive(true);
    cards.LogActivity("Jail");
    cards.ResetAllActivities();
    EXPECT_EQ(cards.GetActivityCount("Jail"), 0);
    Account().Board().SetEndOfContentBoardActive(false);
    EXPECT_EQ(cards.GetActivityCount("Jail"), 1) << "the season left the city as it was";
}

TEST_F(Facets, SocialLoginsCountOnceADay) {
    Account().SocialLoginTracker().SetLoginType("Google");
    const auto login = [&](double days) {
        device.clock.Pass(TimeSpan::Days(days));
        game.social.isLinked = false;  // when the game starts, the device doesn't know yet that the player has signed in
        Reloaded().SaveOnDevice();
        game.social.isLinked = true;
        Account().SaveOnDevice();
        Account().SaveOnDevice();
        return std::pair(Account().SocialLoginTracker().TotalLoginDays(), Account().SocialLoginTracker().CurrentLoginStreak());
    };
    EXPECT_EQ(login(0), std::pair(1, 0));
    EXPECT_EQ(login(1), std::pair(2, 1));
    EXPECT_EQ(login(1), std::pair(3, 2));
    EXPECT_EQ(login(3), std::pair(4, 0));
    EXPECT_EQ(Reloaded().SocialLoginTracker().LoginType(), "Google");
}

TEST_F(Facets, WonTokensAreThePlayers) {
    GameAccountPlayerToken& tokens = Account().PlayerToken();
    EXPECT_TRUE(tokens.HasPlayerToken("Dog"));
    EXPECT_FALSE(tokens.HasPlayerToken("Token_Ship"));
    game.rewards.TryHandleReward(std::make_shared<AvatarTokenItem>("Token_Ship"), RewardHandlingContext::DebugContext);
    EXPECT_TRUE(tokens.HasPlayerToken("Token_Ship"));
    EXPECT_TRUE(tokens.HasPlayerToken("Ship"));
}

TEST_F(Facets, ATokenOfANewerVersionIsAHatHereAndStaysChosen) {
    GameAccountPlayerToken& tokens = Account().PlayerToken();
    EXPECT_EQ(tokens.TryGetTokenEnum(), std::nullopt);
    tokens.SetTokenName("Rocket");
    EXPECT_EQ(tokens.GetTokenName(), "Hat");
    EXPECT_EQ(tokens.TryGetTokenEnum(), BoardTokenEnum::Hat);
    EXPECT_EQ(Account().Strings().GetValueOrDefault("BoardToken"), "Rocket");
}

TEST_F(Facets, WonAmountsAreThePlayersBeforeTheyAreSeen) {
    const RewardHandler::Items won{std::make_shared<InventoryItem>(Money, 100), nullptr, std::make_shared<InventoryItem>(Money, 20, 2)};
    EXPECT_THAT(game.rewards.HandleRewards(won, RewardHandlingContext::MatchCompleteContext), ElementsAre(nullptr));
    EXPECT_EQ(game.Count(Money), 140);
    EXPECT_EQ(Account().DeferredInventory().GetCurrent(Money), 0);
    Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName("MatchWon");
    EXPECT_EQ(Account().DeferredInventory().GetCurrent(Money), 140);
}

TEST(RewardItems, AreReadByTheirType) {
    const auto items = foundation::Json::Deserialize<engine::List<inventory::ItemPtr>>(
        R"([{"ItemType": "InventoryItem", "InventoryType": "Dice", "Amount": 3}, {"ItemType": "Elephant"},
            {"ItemType": "TimedInventoryItem", "InventoryType": "Lives", "Duration": 60}])");
    ASSERT_EQ(items.size(), 3u);
    EXPECT_EQ(items[0]->ToString(), "Dice:3");
    EXPECT_EQ(items[1], nullptr);
    EXPECT_EQ(items[2]->ToString(), "Lives:00:01:00");
    EXPECT_EQ(foundation::Json::Deserialize<inventory::ItemPtr>(foundation::Json::Serialize(items[2]))->ToString(), "Lives:00:01:00");
    for (const char* wrong : {R"({"Amount": 3})", R"({"ItemType": "InventoryItem", "InventoryType": 24, "Amount": 3})"})
        EXPECT_THROW(foundation::Json::Deserialize<inventory::ItemPtr>(wrong), engine::DataError) << wrong;
}

TEST(RewardItems, ABoostThatThisVersionLacksIsRefusedByItsNumberToo) {
    for (const char* boosts : {R"(["PreGameBoostRocket"])", "[3, 24]"}) {
        const std::string settings = std::string(R"({"PreGameBoostTypes": )") + boosts + "}";
        EXPECT_THROW(foundation::Json::Deserialize<PreGameBoostTypeArray>(settings), engine::DataError) << boosts;
        EXPECT_THROW(foundation::Json::Deserialize<inventory::RetryWithBoostSettingsModel>(settings), engine::DataError) << boosts;
    }
}

}  // namespace
}  // namespace account
