#include "board_journey.h"
#include "rules/shop/game_iap_service.h"
#include "services/inventory/store/exchange_rates.h"

namespace inventory::store_service_test {

// Tests of the store service's functions that no screen of the game uses.
class StoreService : public BoardJourney, public engine::Living {
protected:
    void Connect() {
        StartOnBoard();
        ASSERT_TRUE(Until([&] { return Store().AllProductsFetched(); }));
    }
    shop::GameIapService& Store() { return Service<shop::GameIapService>(); }
    bool Restore() { return Store().RestoreProducts({this, &StoreService::OnRestored}, {this, &StoreService::OnNotRestored}); }

    std::string heard;

private:
    void OnRestored() { heard += "restored "; }
    void OnNotRestored() { heard += "failed "; }
};

TEST_F(StoreService, OneRestoreRunsAtATimeAndTellsHowItWent) {
    ASSERT_NO_FATAL_FAILURE(Connect());
    for (const char* outcome : {"Fail", "Restore"}) {
        ASSERT_TRUE(Restore());
        EXPECT_FALSE(Restore());
        ASSERT_TRUE(Tap(outcome));
        ASSERT_TRUE(Until([&] { return !Store().IsPurchaseOrRestoreInProgress(); }));
    }
    EXPECT_EQ(heard, "failed restored ");
}

TEST_F(StoreService, AParkedOrderIsCreditedAndConfirmedOnlyWhenItIsLetGo) {
    ASSERT_NO_FATAL_FAILURE(Connect());
    const auto& orders = Game().Device().store.Orders();
    const int coins = Game().Count(account::InventoryTypeEnum::Money);
    Store().ProcessPurchaseAsPending = true;
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(Tap("coins_2"));
    ASSERT_TRUE(Tap("Pay"));
    Wait(2);
    ASSERT_EQ(orders.Count(), 1);
    EXPECT_EQ(orders[0].state, stand_ins::StandInStore::OrderState::Paid);
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Money), coins);

    Store().ProcessPurchaseAsPending = false;
    ASSERT_TRUE(Until([&] { return orders[0].state == stand_ins::StandInStore::OrderState::Confirmed; }));
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Money), coins + 2800);
}

TEST_F(StoreService, RatesAreFetchedOnceADayAndAGarbledAnswerLeavesTheOldOnes) {
    const auto fetches = [&] { return server.CountCalls("GET", "/latest.json"); };
    const auto restart = [&] {
        Start();
        ASSERT_TRUE(WaitFor(k_idle));
        ASSERT_TRUE(Until([&] { return Store().AllProductsFetched(); }));
        Wait(1);
    };
    ASSERT_NO_FATAL_FAILURE(Connect());
    ASSERT_TRUE(Until([&] { return Store().CurrencyExchangeRates().has_value(); }));
    EXPECT_NEAR(Store().ConvertCurrency("JPY", 300, "USD").value(), 2, 1e-6);
    EXPECT_FALSE(Store().ConvertCurrency("XXX", 300, "USD"));

    const int before = fetches();
    ASSERT_NO_FATAL_FAILURE(restart());
    EXPECT_EQ(fetches(), before);

    clock.Advance(engine::TimeSpan::Hours(25));
    server.AddFault({.path = "/latest.json", .status = 200, .body = "<html>"});
    ASSERT_NO_FATAL_FAILURE(restart());
    EXPECT_EQ(fetches(), before + 1);
    EXPECT_NEAR(Store().ConvertCurrency("JPY", 300, "USD").value(), 2, 1e-6);
}

}  // namespace inventory::store_service_test
