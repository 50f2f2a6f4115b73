// What boosts and more moves cost, and what comes with them.
#include <gtest/gtest.h>

#include "engine/data/members.h"
#include "engine/data/reader.h"
#include "engine/data/value.h"
#include "engine/platform/files.h"
#include "game/match_scene/popups/boost_purchase_popup.h"
#include "game_on_device.h"
#include "kit/foundation/json.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/inventory/play_on_service.h"
#include "rules/shop/shop_service.h"

namespace inventory {
namespace {

using enum account::InventoryTypeEnum;

TEST(Prices, OfASingleBoost) {
    struct Case {
        account::InventoryTypeEnum type;
        int price;
    };
    BoostPurchaseSettingsSO settings;
    engine::DataReader reader;
    engine::ReadMembers(settings, engine::ParseJson(R"({"BoostPurchaseSettings": {
        "PreGameBoostColourBomb": {"TransactionSettings": {"Cost": {"InventoryType": "Money", "Amount": 900}, "Items": [
            {"ItemType": "InventoryItem", "InventoryType": "PreGameBoostColourBomb", "Amount": 2},
            {"ItemType": "InventoryItem", "InventoryType": "PreGameBoostLineBomb", "Amount": 1}]}},
        "InGameBoostShuffle": {"TransactionSettings": {"Cost": {"InventoryType": "Money", "Amount": 100}, "Items": [
            {"ItemType": "InventoryItem", "InventoryType": "InGameBoostShuffle", "Amount": 3}]}},
        "InGameBoostDamageRow": {"TransactionSettings": {"Cost": {"InventoryType": "Money", "Amount": 100}}}}})"),
                        reader);
    for (const Case& c : {Case{PreGameBoostColourBomb, 450}, {InGameBoostShuffle, 33}, {InGameBoostDamageRow, 0}, {Dice, 0}}) {
        EXPECT_EQ(settings.GetCostOfSingleBoostOfType(c.type), c.price) << static_cast<int>(c.type);
    }
}

template <class Model>
Model FromAfar(std::string_view json) {
    auto model = foundation::Json::Deserialize<Model>(json);
    model.OnPostDeserialisation();
    return model;
}

TEST(Prices, FromAfarNothingIsFreeByMistake) {
    const auto boosts = FromAfar<BoostPurchaseSettingsModel>(R"({"SettingsDict": {
        "PreGameBoostColourBomb": {"Settings": {"TransactionCost": {"InventoryType": "Money", "Amount": 900}, "TransactionItems": [
            {"Type": "Quorvel.Game.JsonInventoryItem", "InventoryType": "PreGameBoostColourBomb", "Amount": 3, "IsUnlimited": true}]}},
        "InGameBoostShuffle": {"Settings": {"TransactionItems": [
            {"Type": "Quorvel.Game.JsonInventoryItem", "InventoryType": "InGameBoostShuffle", "Amount": 3}]}}}})");
    EXPECT_EQ(boosts.GetCostOfSingleBoostOfType(PreGameBoostColourBomb), 300);
    EXPECT_FALSE(boosts.TryGetPurchasePopupSettingsForInventoryType(InGameBoostShuffle));

    for (const char* step :
         {R"({"TransactionItems": []})", R"({"TransactionCost": {}, "TransactionItems": [{"Type": "Quorvel.Game.JsonItemAmount"}]})"}) {
        EXPECT_THROW(FromAfar<PlayOnSettingsDataModel>(std::string(R"({"JsonTransactionSettings": [)") + step + "]}"), engine::DataError)
            << step;
    }
    const auto checkSellingMoves = [](int amount, int easing) {
        FromAfar<PlayOnSettingsDataModel>(fmt::format(R"({{"MaxNumMoves": 10, "LevelEasingNumBaseMoves": {}, "JsonTransactionSettings": [
            {{"TransactionCost": {{"InventoryType": "Money", "Amount": 900}}, "TransactionItems": [
                {{"Type": "Quorvel.Game.JsonExtraMovesItem", "Amount": {}}}]}}]}})",
                                                      easing, amount))
            .Check();
    };
    EXPECT_NO_THROW(checkSellingMoves(5, 5));
    for (const int amount : {-3, 0, 2'000'000'000}) {
        EXPECT_THROW(checkSellingMoves(amount, 5), engine::DataError) << amount;
        EXPECT_THROW(checkSellingMoves(5, amount), engine::DataError) << amount;
    }
}

TEST(Prices, NobodyPaysForBoostsOrMovesThatHeDoesNotGet) {
    constexpr const char* k_item = R"({{"Type": "Quorvel.Game.{}", "InventoryType": "{}", "Amount": {}}})";
    const auto deal = [](const std::string& currency, const std::string& items) {
        return fmt::format(R"({{"TransactionCost": {{"InventoryType": "{}", "Amount": 300}}, "TransactionItems": [{}]}})", currency, items);
    };
    const auto isSold = [&](const std::string& items) {
        return FromAfar<BoostPurchaseSettingsModel>(R"({"SettingsDict": {"InGameBoostShuffle": {"Settings": )" + deal("Money", items) +
                                                    "}}}")
            .TryGetPurchasePopupSettingsForInventoryType(InGameBoostShuffle)
            .has_value();
    };
    const auto shuffles = [&](int amount) { return fmt::format(k_item, "JsonInventoryItem", "InGameBoostShuffle", amount); };
    EXPECT_TRUE(isSold(shuffles(2)));
    for (const std::string& items : {shuffles(0), shuffles(-2), fmt::format(k_item, "JsonInventoryItem", "InGameBoostDamageRow", 2)})
        EXPECT_FALSE(isSold(items)) << items;

    const auto check = [&](const std::string& currency, const std::string& items) {
        FromAfar<PlayOnSettingsDataModel>(R"({"JsonTransactionSettings": [)" + deal(currency, items) + "]}").Check();
    };
    const std::string moves = fmt::format(k_item, "JsonExtraMovesItem", "Money", 5);
    const std::string bomb = fmt::format(k_item, "JsonInventoryItem", "PreGameBoostLineBomb", 1);
    const std::string dice = fmt::format(k_item, "JsonInventoryItem", "Dice", 5);
    EXPECT_NO_THROW(check("Money", moves + "," + bomb));
    EXPECT_THROW(check("Money", moves + "," + dice), engine::DataError) << "a level has no use for them";
    EXPECT_THROW(check("Money", bomb), engine::DataError) << "without a move he can't go on";
    EXPECT_THROW(check("Dice", moves), engine::DataError) << "the popup names coins";
}

TEST(Prices, NobodyPaysForGoodsThatTheGameCanNotGive) {
    const auto settings = FromAfar<PlayOnSettingsDataModel>(R"({"PlayOnItems": [
        {"PlayOnBundle": {"packID": "later", "payouts": [{"currency": "Money", "quantity": 5}, {"currency": "OfALaterVersion", "quantity": 1}]}},
        {"PlayOnBundle": {"packID": "none", "payouts": [{"currency": "Money"}]}}, {"PlayOnBundle": {"packID": "empty"}},
        {"PlayOnBundle": {"packID": "fewer", "payouts": [{"currency": "Money", "quantity": -5}]}},
        {"PlayOnBundle": {"packID": "present", "payouts": [{"currency": "Money", "quantity": 5}]}},
        {"PlayOnBundle": {"packID": "without coins", "payouts": [{"currency": "Money"}, {"currency": "Dice", "quantity": 5}]}}]})");
    ASSERT_EQ(settings.PlayOnItems.Count(), 2);
    EXPECT_EQ(settings.PlayOnItems[0].PlayOnBundle.packID, "present");
}

TEST(Prices, MoneyComesBackWhenNothingIsGranted) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    game.Set(Money, 1000);
    const PurchasePopupSettings offer{
        {}, {}, {account::InventoryItem(Money, 300), {std::make_shared<account::InventoryItem>(InGameBoostShuffle, 3)}}};
    account::RewardHandler nobody({});
    EXPECT_FALSE(match_scene::TryPurchaseBoost(game.Account(), nobody, offer, InGameBoostShuffle));
    EXPECT_EQ(game.Count(Money), 1000);
}

// Two settings files state a boost's price, and the game sells the boost for that in the shop's file.
TEST(Prices, OfABoostAreTheSameInBothFiles) {
    const auto read = [](const char* path) { return engine::ParseJson(engine::ReadFile(path).value()); };
    const engine::Value prices = read("assets/Settings/BoostPurchase.json"), boosts = read("assets/DATA/BoostSettings.json");
    const engine::Value& offers = *prices.Find("Data")->Find("BoostPurchaseSettings");
    for (const engine::Value::Member& group : boosts.AsObject()) {
        for (const auto& [name, boost] : group.value.AsObject()) {
            SCOPED_TRACE(name);
            const engine::Value& bundle = *boost.Find("PurchaseBundle");
            const engine::Value& offer =
                *offers.Find(boost.Find("IntroductionReward")->Find("Currency")->AsText())->Find("TransactionSettings");
            EXPECT_EQ(*bundle.Find("Cost"), *offer.Find("Cost")->Find("Amount"));
            EXPECT_EQ(*bundle.Find("Currency"), *offer.Find("Cost")->Find("InventoryType"));
            EXPECT_EQ(*bundle.Find("Amount"), *offer.Find("Items")->AsArray().front().Find("Amount"));
        }
    }
}

// A player gets more moves the more often he has tried the level, and pays more the more often he has played on.
TEST(Prices, OfPlayingOn) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    const auto settings = std::make_shared<PlayOnServiceSettingsSO>();
    engine::DataReader reader;
    engine::ReadMembers(*settings, engine::ParseJson(R"({"LevelEasingLevelAttemptsTrigger": 2, "LevelEasingNumBaseMoves": 5,
        "LevelEasingNumMovesPerLevelAttempt": 2, "MaxNumMoves": 10, "TransactionSettings": [
            {"Cost": {"InventoryType": "Money", "Amount": 100}, "Items": [{"ItemType": "ExtraMovesItem", "Amount": 4}]},
            {"Cost": {"InventoryType": "Money", "Amount": 200}, "Items": [{"ItemType": "ExtraMovesItem", "Amount": 4}]},
            {"Cost": {"InventoryType": "Money", "Amount": 300}, "Items": [{"ItemType": "ExtraMovesItem", "Amount": 8}]}]})"),
                        reader);
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    const PlayOnTransactionSettingsProvider provider(settings);
    const PlayOnService service(*game.Level().accountService, *game.Level().gameAdService, *game.Level().gameConfigurationService,
                                *app.GetService<shop::ShopService>(), provider);
    struct Case {
        int purchases, attempts, price, moves;
    };
    auto& statistics = game.Account().CurrentMatchLevelStatsCounter();
    for (const Case& c : {Case{0, 1, 100, 4},
                          {0, 2, 100, 4},
                          {1, 3, 200, 7},
                          {1, 4, 200, 9},
                          {1, 5, 200, 10},
                          {1, 50, 200, 10},
                          {2, 3, 300, 8},
                          {9, 4, 300, 9}}) {
        statistics.SetStat(account::CurrentMatchGameLevelStatsEnum::NumPlayOnsPurchased, c.purchases);
        statistics.SetStat(account::CurrentMatchGameLevelStatsEnum::NumLevelAttempts, c.attempts);
        EXPECT_EQ(service.GetPurchaseCost().Amount(), c.price);
        EXPECT_EQ(dynamic_cast<const ExtraMovesItem&>(*service.GetPlayOnRewards()[0]).Amount(), c.moves) << c.attempts;
    }
}

}  // namespace
}  // namespace inventory
