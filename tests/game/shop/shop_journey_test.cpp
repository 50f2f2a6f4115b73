#include <filesystem>

#include "board_journey.h"
#include "engine/app/folders.h"
#include "engine/ui/button.h"
#include "full_device.h"
#include "game/hud/world_hud.h"
#include "game/shop/buying/purchase_popups.h"
#include "game/shop/sales/sales_medallion.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/analytics/signals/shop_signals.h"
#include "rules/shop/game_iap_service.h"
#include "rules/shop/order_notes.h"
#include "rules/shop/shop_service.h"

namespace {

using OrderState = stand_ins::StandInStore::OrderState;

class ShopJourney : public BoardJourney {
protected:
    // A known balance makes the totals exact: one pack brings it to 100 + 2800 = 2900, and a pack
    // credited twice would show as 5700.
    static constexpr int k_coins = 100;
    static constexpr const char* k_pack = "coins_2";
    static constexpr int k_coinsInPack = 2800;
    // The name of the file that holds the player's saved state. One test puts a folder in its
    // place to make saving fail.
    static constexpr const char* k_savedGame = "Quorvel.GameManager.PlayerState.PlayerStateDataStore.ds";

    void OpenShop() {
        StartOnBoard([](account::GameAccount& account) {
            account.Inventory().SetQuantity(account::InventoryTypeEnum::Money, k_coins, {account::CurrencyChangeReason::Award, "test", 1});
        });
        ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
        ASSERT_TRUE(WaitFor("FSWorldShop"));
        // The screen may be there before its cards can be tapped, so this waits for the pack
        // itself.
        ASSERT_TRUE(Until([&] { return CanTap(k_pack); }));
    }

    int Coins() { return Game().Count(account::InventoryTypeEnum::Money); }
    const auto& Orders() { return Game().Device().store.Orders(); }
    // True for exactly one order, so it also fails when a pack was ordered twice. Tests with
    // several orders look at the coins or at the last order instead.
    bool IsConfirmed() { return Orders().Count() == 1 && Orders()[0].state == OrderState::Confirmed; }
};

TEST_F(ShopJourney, TheWorldsShopShowsAllItsOffersAndIsLeft) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    EXPECT_TRUE(Until([&] { return Sees("$1.99"); })) << "also when the store answers after the shop has opened";
    Wait(1);
    SavePicture("CuratedShop");
    ASSERT_TRUE(Tap("MoreOffersButtonPressed"));
    Wait(1);
    SavePicture("FullShop");
    EXPECT_FALSE(CanTap("MoreOffersButtonPressed"));
    ASSERT_TRUE(Tap("Home"));
    EXPECT_TRUE(WaitFor(k_idle));
}

TEST_F(ShopJourney, CoinsAreBoughtFromInsideALevelAndTheOfferComesBack) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    // With no coins left, the balance at the end is the pack's 2800 alone.
    Game().Set(account::InventoryTypeEnum::Money, 0);
    Game().UseUpMoves();
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    Wait(1);
    SavePicture("PlayOn");
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(WaitFor("FSMatchGameShop"));
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    // The shop has to close by itself after the purchase and give way to the popup it was opened
    // from.
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    EXPECT_EQ(Coins(), k_coinsInPack);
}

TEST_F(ShopJourney, ThePlayOnBundleIsCountedAtOnceAndPaysForTheMoves) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    // Starting from nothing, the moves can be paid for with the bundle's coins alone.
    Game().Set(account::InventoryTypeEnum::Money, 0);
    Game().UseUpMoves();
    ASSERT_TRUE(Until([&] { return Sees("$3.99"); }));
    ASSERT_TRUE(Tap("playon_bundle_1"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    // Coins still held back as a deferred transaction could not be spent by the next tap.
    EXPECT_TRUE(Account().DeferredInventory().GetDeferredTransactionsWithName("PlayOnPopup").empty());
    ASSERT_TRUE(Tap("PurchasedButtonPressed"));
    ASSERT_TRUE(Game().WaitForLevel());
    // The bundle brings 3000 coins and the moves cost 900, which leaves 2100.
    EXPECT_EQ(Coins(), 3000 - 900);
}

TEST_F(ShopJourney, ThePlayOnBundleIsCountedThoughWhatStillFellHasWonTheLevelMeanwhile) {
    Start();
    ASSERT_TRUE(Game().WaitForLevel());
    Game().UseUpMoves();
    ASSERT_TRUE(Until([&] { return Sees("$3.99"); }));
    ASSERT_TRUE(Tap("playon_bundle_1"));
    // The level is won while the store's dialog is open, so the purchase returns to a popup that
    // no longer has a purpose. The level's end must follow, and the goods must still be counted.
    Game().ReachObjectives();
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(WaitFor("FSLevelCompletedHerald"));
    EXPECT_TRUE(Account().DeferredInventory().GetDeferredTransactionsWithName("PlayOnPopup").empty());
}

TEST_F(ShopJourney, TheStarterBundleIsSoldOnce) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(18); });
    const int coins = Coins();
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(WaitFor("FSWorldShop"));
    Wait(1);
    SavePicture("ShopWithSale");
    ASSERT_TRUE(Tap("starter"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Coins(), coins + 3000);
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    // Waits for another card first; in a shop that isn't drawn yet, the missing starter bundle
    // would prove nothing.
    ASSERT_TRUE(Until([&] { return CanTap(k_pack); }));
    EXPECT_FALSE(CanTap("starter")) << "each player can buy the starter bundle only once";
}

TEST_F(ShopJourney, TheStarterBundleLeavesTheOpenShopWhenAnEarlierOrderIsPaid) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(18); });
    const int coins = Coins();
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    for (const char* button : {"starter", "Defer", "OnContinueButtonPressed"}) ASSERT_TRUE(Tap(button)) << button;
    ASSERT_TRUE(WaitFor("FSWorldShop"));
    // A deferred order is not a sale yet, so the offer must still be there.
    ASSERT_TRUE(Until([&] { return CanTap("starter"); }));
    ASSERT_TRUE(Tap("Approve"));
    ASSERT_TRUE(Until([&] { return Coins() > coins; }));
    // Both are asked in the same moment: the starter card is gone while the rest of the shop can
    // still be used.
    EXPECT_TRUE(Until([&] { return CanTap(k_pack) && !CanTap("starter"); }));
    EXPECT_EQ(Screen(), "FSWorldShop");
    SavePicture("ShopWithoutSale");
}

// A medallion's object may be destroyed before the HUD has dropped it. A screen that opens just then asks all medallions for their
// buttons.
TEST_F(ShopJourney, AMedallionWhoseSaleEndsIsNoButtonAnyMore) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(18); });
    const auto medallions = [&] {
        return World().worldHUDService->View().MedallionViews().GetMedallionsOfType<shop::SalesMedallionView>();
    };
    ASSERT_TRUE(Until([&] { return medallions().Count() == 1; }));
    // No frame runs between this and the next query, so the HUD has had no chance to tidy up. The
    // query itself must leave out the destroyed medallion.
    medallions()[0]->DestroyMedallion();
    EXPECT_TRUE(medallions().empty());
}

TEST_F(ShopJourney, AMedallionSaysWhenItsSaleMustWaitForTheStore) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(18); });
    Start();
    // Set straight after the start, before the wait below runs the game on to the board.
    Game().Device().store.failsToConnect = true;
    ASSERT_TRUE(WaitFor(k_idle));
    World().stage->Find<shop::SalesTimedMedallionMono>()->Button->OnPressed();
    EXPECT_TRUE(Until([&] { return Sees("Waiting for the app store."); }));
    Wait(0.4f);
    SavePicture("WaitingForTheStore");
}

using PurchaseJourney = ShopJourney;

TEST_F(PurchaseJourney, WhoPaysGetsTheGoodsAndSeesThemCounted) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Game().Press(k_pack));
    // The second press follows without a wait, and its result is ignored. What counts is that a
    // single order comes of both, which IsConfirmed checks.
    qa::TryPressFIButtonInSceneByID(Game().Engine().GetStage(), k_pack);
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(StaysDarkUntilCanTap("OK"));
    ASSERT_TRUE(Tap("OK"));
    Wait(2);
    SavePicture("Goods");
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(IsConfirmed()) << "two taps buy once";
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
    // The number on the screen may still be counting up, so it is polled, while the balance is
    // compared at once.
    EXPECT_TRUE(Until([&] { return Sees(std::to_string(Coins())); }));
}

// Throws from each callback that is told of a purchase: of its goods, of its item, and for the studio's figures.
struct TroubledListener : engine::Living {
    [[noreturn]] static void Fail() { throw engine::Error("A listener is in trouble"); }
    void OnGoods(account::InventoryTypeEnum, std::int64_t, std::int64_t, const account::CurrencyTransactionInfo&) { Fail(); }
    void OnItem(const shop::ShopItem&) { Fail(); }
    void OnReport() { Fail(); }
};

TEST_F(PurchaseJourney, NobodyWhoHearsOfItCostsHimAnyOfHisGoods) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(18); });
    AllowError("A listener is in trouble");
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(Tap("starter"));
    ASSERT_TRUE(Until([&] { return CanTap("Pay"); }));
    // Read before the listeners are added, so the expected goods are differences from a balance
    // that no failing callback has touched.
    const int coins = Coins(), shuffles = Game().Count(account::InventoryTypeEnum::InGameBoostShuffle);
    TroubledListener listener;
    // The listeners are added when the store's dialog is already open, so that they fail during
    // this purchase and not while the shop opens.
    Account().Inventory().AddDelegate({&listener, &TroubledListener::OnGoods});
    Service<shop::GameIapService>().OnEventCompleted.Add(&listener, &TroubledListener::OnReport);
    Service<shop::ShopService>().OnPurchaseSucceededEvent.Add(&listener, &TroubledListener::OnItem);
    Service<framework::SignalService>().Subscribe<analytics::PurchaseSignal>(&listener, &TroubledListener::OnReport);
    ASSERT_TRUE(Tap("Pay"));
    EXPECT_TRUE(Tap("OK"));
    EXPECT_TRUE(IsConfirmed());
    EXPECT_EQ(Coins(), coins + 3000);
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::InGameBoostShuffle), shuffles + 2);
    // The bundle also brings something that isn't a quantity: a timer for lives. It must arrive
    // like the 3000 coins and the two shuffles.
    EXPECT_TRUE(Account().Inventory().TryGetTimer(account::InventoryTypeEnum::Lives));
    EXPECT_TRUE(FinishTurn());
}

TEST_F(PurchaseJourney, WhoDoesNotPayGetsNothingAndIsBackInTheShop) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    AllowError("OnPurchaseFailed");
    // All three outcomes run in the same open shop, so each turn also shows that the one before
    // has left it usable.
    for (const char* outcome : {"Cancel", "Decline", "No connection"}) {
        ASSERT_TRUE(Tap(k_pack));
        ASSERT_TRUE(Tap(outcome));
        ASSERT_TRUE(Tap("OnContinueButtonPressed")) << outcome;
        ASSERT_TRUE(WaitFor("FSWorldShop"));
        EXPECT_EQ(Coins(), k_coins) << outcome;
    }
}

TEST_F(PurchaseJourney, WhatTheStoreNeverTookDoesNotFillTheSavedGame) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    AllowError("OnPurchaseFailed");
    for (int attempt = 0; attempt < 4; ++attempt) {
        ASSERT_TRUE(Tap(k_pack));
        ASSERT_TRUE(Tap("No connection"));
        ASSERT_TRUE(Tap("OnContinueButtonPressed"));
        ASSERT_TRUE(WaitFor("FSWorldShop"));
    }
    // Four attempts may leave at most two notes. A note or two may linger, but their number must
    // not grow with the attempts.
    EXPECT_LE(Account().Saved<shop::OrderNotes>().notes.Count(), 2);
}

TEST_F(PurchaseJourney, AStoreThatFailsIsAskedAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    auto& store = Game().Device().store;
    AllowError("The store has hung up");
    AllowError("OnPurchaseFailed");
    // The store throws while it takes the order. The player must still get a popup that he can
    // leave, and the same pack must be for sale afterwards.
    store.failsToPurchase = true;
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    store.failsToPurchase = false;
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    EXPECT_TRUE(Until([&] { return IsConfirmed(); }));

    // The second half concerns the connection instead of the order, and needs a new run in which
    // the store has not been reached yet.
    Start();
    Game().Device().store.failsToConnect = true;
    ASSERT_TRUE(FinishTurn());
    Wait(12);
    EXPECT_FALSE(Service<shop::GameIapService>().IsInitialized());
    Game().Device().store.failsToConnect = false;
    // The game has to try again of its own accord, as nothing is tapped here. The wait gets its
    // own limit, because the next attempt may be some time away.
    EXPECT_TRUE(Until([&] { return Service<shop::GameIapService>().AllProductsFetched(); }, 60 * 60));
}

// The game starts without an answer from the store, and must open its shop when the store answers later.
TEST_F(PurchaseJourney, AStoreThatTellsNoPricesIsAskedForThemAgain) {
    Start();
    stand_ins::StandInStore& store = Game().Device().store;
    store.failsToFetchProducts = true;
    ASSERT_TRUE(Game().WaitForLevel());
    Wait(5);
    Game().UseUpMoves();
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    Wait(1);
    // Without this, the later check would also pass if the price had been there from the
    // beginning.
    EXPECT_FALSE(Sees("$3.99"));
    store.failsToFetchProducts = false;
    // The popup stays open meanwhile, so a price that comes late must find its way into a screen
    // that is already showing.
    EXPECT_TRUE(Until([&] { return Sees("$3.99"); }));
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    EXPECT_TRUE(Until([&] { return Sees("$1.99"); }));
}

TEST_F(PurchaseJourney, WithoutANetworkTheStoreIsNotAsked) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    Game().Network().SetOnline(false);
    Wait(2);
    ASSERT_TRUE(Tap(k_pack));
    EXPECT_TRUE(WaitFor("FSNoInternetConnectionPopup"));
    // The store's dialog must not be open behind the popup, or the player could pay for an order
    // that the game has given up.
    EXPECT_FALSE(CanTap("Pay"));
    EXPECT_EQ(Coins(), k_coins);
}

TEST_F(PurchaseJourney, TheNextPurchaseBeginsWithAWholeCoinThoughTheLastOneEndedAsItWasEdgeOn) {
    AllowError("OnPurchaseFailed");
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Cancel"));
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    // The popup is looked up after its first use, and the second purchase is expected to show the
    // same one. The reference to the coin relies on that.
    const auto popup = Stage().Find<shop::FMWorldShopPurchaseInProgressPopup>();
    engine::SceneObject& coin = *popup->Spinner->Object().FindChild("Coin");
    // A width of 0 is the coin seen edge on, the state in which an animation that was cut short
    // may leave it.
    coin.SetLocalScale({0, 1, 1});
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Until([&] { return coin.IsActiveInHierarchy(); }));
    EXPECT_EQ(coin.LocalScale().x, 1);
}

TEST_F(PurchaseJourney, ASilentStoreCanBeLeft) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Never answer"));
    // The store gives no answer at all, so the popup itself has to offer this way out.
    ASSERT_TRUE(Tap("OnPurchaseDeferred"));
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    EXPECT_TRUE(WaitFor("FSWorldShop"));
    EXPECT_EQ(Coins(), k_coins);
}

TEST_F(PurchaseJourney, WhoHasLeftTheStoreOrWaitsForAnApprovalCanBuySomethingElse) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    // Two minutes keep the deferred order open while the other pack is bought; approved sooner, it
    // would mix its coins into that comparison.
    Game().Device().store.timeUntilApproval = engine::TimeSpan::Minutes(2);
    for (const std::string outcome : {"Never answer", "Defer"}) {
        ASSERT_TRUE(Tap(k_pack));
        ASSERT_TRUE(Tap(outcome));
        // A silent store needs this extra tap, whereas a deferral leads to the continue button by
        // itself.
        if (outcome == "Never answer") ASSERT_TRUE(Tap("OnPurchaseDeferred"));
        ASSERT_TRUE(Tap("OnContinueButtonPressed"));
        const int coins = Coins();
        ASSERT_TRUE(Tap("coins_1"));
        ASSERT_TRUE(Tap("Pay")) << "after " << outcome;
        ASSERT_TRUE(Tap("OK"));
        ASSERT_TRUE(FinishTurn());
        // The fixture doesn't know the size of this pack, so any gain will do.
        EXPECT_GT(Coins(), coins);
        ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    }
    const int coins = Coins();
    // The approval takes two minutes, so the tap gets a longer limit of its own. Then the deferred
    // order adds its 2800 coins, and the unanswered one adds nothing.
    ASSERT_TRUE(Tap("Approve", 3 * 60 * 60));
    EXPECT_TRUE(Until([&] { return Coins() == coins + k_coinsInPack; }));
}

TEST_F(PurchaseJourney, WhoHasPaidGetsTheGoodsThoughTheStoresAnswerIsLost) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    // The store takes the money but doesn't announce it, so the game has to find the paid order by
    // asking.
    Game().Device().store.losesAnswers = true;
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    EXPECT_TRUE(IsConfirmed());
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
}

// The store announces the payment while the game can't hear it.
TEST_F(PurchaseJourney, WhatIsApprovedWhileTheGameSleepsOrHasNoNetworkIsThereAfterwards) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    Game().Device().store.losesAnswers = true;
    for (const bool sleeps : {true, false}) {
        SCOPED_TRACE(sleeps);
        // Read anew in each turn, as the first one has already raised the balance from 100 to
        // 2900.
        const int coins = Coins();
        ASSERT_TRUE(Tap(k_pack));
        ASSERT_TRUE(Tap("Defer"));
        ASSERT_TRUE(Tap("OnContinueButtonPressed"));
        if (!sleeps) Game().Network().SetOnline(false);
        ASSERT_TRUE(Tap("Approve"));
        Wait(1);
        // Shows that the game really hasn't heard of the payment; otherwise the arrival below
        // would prove nothing about waking up or going online.
        ASSERT_EQ(Coins(), coins);
        if (sleeps) Game().PutAway();
        if (sleeps) Game().BringBack();
        // This changes nothing in the first turn, where the network was on throughout.
        Game().Network().SetOnline(true);
        EXPECT_TRUE(Until([&] { return Coins() == coins + k_coinsInPack; }));
    }
}

TEST_F(PurchaseJourney, WhoHasPaidGetsTheGoodsThoughTheStoreCouldNotValidateTheOrder) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    AllowError("ValidationFailure");
    stand_ins::StandInStore& store = Game().Device().store;
    // With its own answer held back, the failure that the test announces below is the first thing
    // the game hears about this order.
    store.losesAnswers = true;
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    const auto& order = store.Orders().back();
    store.PurchaseFailed({{*store.FindProduct(order.productId)}, {order.transactionId}},
                         inventory::PurchaseFailureReason::ValidationFailure);
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    // The player has been told of a failure, yet the order is paid. The goods must arrive later
    // without another tap.
    EXPECT_TRUE(Until([&] { return Coins() == k_coins + k_coinsInPack; }));
    EXPECT_TRUE(IsConfirmed());
}

TEST_F(PurchaseJourney, APackWhoseConfirmationIsLostCanBeBoughtAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    AllowError("ExistingPurchasePending");
    stand_ins::StandInStore& store = Game().Device().store;
    store.losesConfirmations = true;
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(FinishTurn());
    // The goods are credited, but the store still counts the order as open. That is the state the
    // rest of the test needs.
    ASSERT_FALSE(IsConfirmed());
    store.losesConfirmations = false;

    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("OnContinueButtonPressed")) << "the store still has the first order open";
    // The refused second attempt must lead to the first order being confirmed. It may not credit
    // it again, so the balance stays at 2900.
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    // A real second order now makes it 100 + 2 * 2800 = 5700. IsConfirmed is of no use here,
    // because it expects a single order.
    EXPECT_TRUE(Until([&] { return Coins() == k_coins + 2 * k_coinsInPack; }));
}

// Keeps copies of the orders that the store announces as paid, so that a test can announce them
// again, and counts the service's completed events.
struct StoreDiary : engine::Living {
    void OnPaid(const inventory::Order& order) { orders.push_back(order); }
    void OnVerdict() { ++verdicts; }

    std::vector<inventory::Order> orders;
    int verdicts = 0;
};

// A store may report a paid order again after the game has confirmed it.
TEST_F(PurchaseJourney, AnOrderThatTheStoreRepeatsIsNotTakenForTheNextOne) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    StoreDiary diary;
    Game().Device().store.PurchasePending.Add(&diary, &StoreDiary::OnPaid);
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));

    // The old order is repeated first in the run that bought it and then after a new start, where
    // the game can know it from its saved state alone.
    for (const bool isInNextRun : {false, true}) {
        SCOPED_TRACE(isInNextRun);
        if (isInNextRun) Start();
        ASSERT_TRUE(FinishTurn());
        const int coins = Coins();
        ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
        ASSERT_TRUE(Tap(k_pack));
        ASSERT_TRUE(Until([&] { return CanTap("Pay"); }));
        Wait(11);
        // Announces the old order while a new one for the same pack waits for payment. Matching by
        // product alone would take it for the new order and end the wait too early.
        Game().Device().store.PurchasePending(diary.orders.at(0));
        Wait(1);
        ASSERT_TRUE(Tap("Pay"));
        EXPECT_TRUE(Tap("OK")) << "the goods are counted before his eyes";
        // Just the new order counts: the repeated one must add nothing to the 2800 coins.
        EXPECT_EQ(Coins(), coins + k_coinsInPack);
    }
}

TEST_F(PurchaseJourney, AStoreThatRefusesAConfirmationIsNotAskedForTheOrderAtOnce) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    stand_ins::StandInStore& store = Game().Device().store;
    store.losesConfirmations = true;
    StoreDiary diary;
    store.PurchasePending.Add(&diary, &StoreDiary::OnPaid);
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    // Added after the purchase, so the count begins at 0 and the purchase's own event isn't in it.
    Service<shop::GameIapService>().OnEventCompleted.Add(&diary, &StoreDiary::OnVerdict);
    // The store refuses the confirmation as a duplicate. If the game fetched the order at once, it
    // would confirm it again and be refused again.
    store.PurchaseFailed(diary.orders.at(0), inventory::PurchaseFailureReason::DuplicateTransaction);
    Wait(1);
    EXPECT_EQ(diary.verdicts, 0) << "the game and the store would repeat the order for ever";
}

TEST_F(PurchaseJourney, ADeferredOrderIsCreditedWhenItIsApproved) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Defer"));
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    EXPECT_EQ(Coins(), k_coins);
    ASSERT_TRUE(Tap("Approve"));
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
    // The approval came while the shop was open, where the coins were credited without a word. The
    // message has to wait for the board.
    ASSERT_TRUE(Tap("Home"));
    EXPECT_TRUE(Until([&] { return Sees("Thank you!"); })) << "he is told of it when he is back on the board";
    Wait(1);
    SavePicture("LateGoods");
    ASSERT_TRUE(FinishTurn());
    Wait(1);
    EXPECT_EQ(Screen(), k_idle) << "once";
}

TEST_F(PurchaseJourney, AnOrderThatIsApprovedDuringARollComesWhenTheTurnIsOver) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    // The order is approved after six seconds, and the roll below starts once more than five have
    // passed. So the approval falls into the turn that is being played.
    Game().Device().store.timeUntilApproval = engine::TimeSpan::Seconds(6);
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Defer"));
    const engine::DateTime deferred = clock.now;
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    ASSERT_TRUE(Tap("Home"));
    ASSERT_TRUE(Until([&] { return CanTap("Roll") && (clock.now - deferred).TotalSeconds() > 5; }));
    ASSERT_TRUE(Roll(5));
    ASSERT_TRUE(Tap("Approve"));
    Wait(0.5f);
    EXPECT_TRUE(Account().IsInExchange()) << "the approved order must not end the turn";
    // Nothing may be credited while the exchange of the turn is open.
    EXPECT_EQ(Coins(), k_coins);
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    // The turn may bring coins of its own, so this is a lower limit and not an exact sum.
    EXPECT_GE(Coins(), k_coins + k_coinsInPack);
}

TEST_F(PurchaseJourney, AnOrderWhoseConfirmationIsLostIsNotCreditedAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    Game().Device().store.losesConfirmations = true;
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_FALSE(IsConfirmed());
    // The new run meets an order that the store holds open and whose goods are already in the
    // saved game. It must confirm it and leave the balance at 2900.
    Start();
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
}

TEST_F(PurchaseJourney, AnOrderStaysOpenUntilTheDeviceHasTakenItsGoods) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap(k_pack));
    // The saved file is replaced only after the order has reached the store's dialog, so that the
    // save with the goods is the one that fails.
    ASSERT_TRUE(Until([&] { return CanTap("Pay"); }));
    AllowError("Can't write");
    const std::string record = Game().Engine().GetFolders().PersistentData() + "/Datastores/" + k_savedGame;
    // An earlier save may still be on its way to the device, so this tries until a folder has taken the file's place.
    std::error_code isThere;
    // A folder under the file's name makes writing fail. If a late save has put the file back,
    // create_directory returns false and the loop removes it again.
    do std::filesystem::remove(record);
    while (!std::filesystem::create_directory(record, isThere));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    Wait(2);
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
    // The coins are there for the player, but not on the device. Confirming now would close the
    // order, and a crash would lose goods that were paid for.
    EXPECT_FALSE(IsConfirmed());

    // The way is free again. The coins of the last run were not saved, so the open order has to
    // bring them once more, and the sum is again 2900.
    std::filesystem::remove(record);
    Start();
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
}

TEST_F(PurchaseJourney, WhatIsOrderedOnAFullDeviceBringsWhatWasPromised) {
    // The answers are slow, so that the device is already full when the game first saves at the backend.
    server.AddFault({.path = "/", .times = -1, .delivery = {.delaySeconds = 0.6}});
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    AllowError("Can't write");
    {
        // The device is full until the end of this block, so what is ordered within it can't be
        // kept there.
        const FullDevice full(phone);
        ASSERT_TRUE(Tap(k_pack));
        ASSERT_TRUE(Tap("Defer"));
        ASSERT_TRUE(Tap("OnContinueButtonPressed"));
        // Waits until the backend's copy names the pack, because that is the copy the next run
        // must learn of the order from.
        ASSERT_TRUE(Until([&] {
            const auto saved = server.Db().First("SELECT data FROM player_states");
            return saved && saved->Text("data").find(k_pack) != std::string::npos;
        }));
        // The game ends while the device is still full; with room again, it could save the order
        // locally after all.
        SwitchOff();
    }
    Start();
    // The pack is now worth a single coin. A game that looked up the quantity on approval would
    // end at 101 instead of 2900. The second start makes it run with the changed settings.
    ChangeSettings("Quorvel.Game.Shop.ShopSettingsModel", R"("quantity":2800)", R"("quantity":1)");
    Start();
    ASSERT_TRUE(WaitFor(k_idle));
    ASSERT_TRUE(Tap("Approve"));
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
}

// The player has paid for an order, and the game hasn't heard of it.
class UnheardPurchaseJourney : public ShopJourney {
protected:
    void PayWithoutAnAnswer() {
        Game().Device().store.losesAnswers = true;
        for (const char* button : {"AddMoneyButtonPressed", k_pack, "Pay"}) ASSERT_TRUE(Tap(button)) << button;
        // Paid and not confirmed: the store has the money, and the game hasn't taken the order.
        ASSERT_EQ(Orders().back().state, OrderState::Paid);
    }
    std::filesystem::path GameFolder() { return Game().Engine().GetFolders().PersistentData(); }
    // The store's file lies beside the game's folder and not in it, so the orders survive when
    // InstallAnew deletes that folder.
    std::filesystem::path StoresOrders() { return GameFolder().parent_path() / "StandInStore.json"; }
    // The path is read while the game runs, and the game is switched off before its folder goes,
    // so that no late save can bring part of it back.
    void InstallAnew() {
        const std::filesystem::path game = GameFolder();
        SwitchOff();
        std::filesystem::remove_all(game);
        Start();
        ASSERT_TRUE(Game().WaitForLevel());
    }
};

TEST_F(UnheardPurchaseJourney, WhoInstallsTheGameAnewGetsTheGoodsInTheNewOne) {
    StartOnBoard();
    ASSERT_NO_FATAL_FAILURE(PayWithoutAnAnswer());
    ASSERT_NO_FATAL_FAILURE(InstallAnew());
    const int coins = Coins();
    Wait(15);
    EXPECT_EQ(Coins(), coins) << "the player may still sign in, and find the goods in that game";
    // After two days the game stops waiting for a sign-in and takes the order itself.
    Game().Sleep(engine::TimeSpan::Days(2));
    EXPECT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), coins + k_coinsInPack);
}

TEST_F(UnheardPurchaseJourney, WhoInstallsTheGameAnewWaitsNoYearWhenThePhonesClockWasAYearAhead) {
    StartOnBoard();
    ASSERT_NO_FATAL_FAILURE(PayWithoutAnAnswer());
    // The clock is put a year ahead before the new game first sees the order, so a waiting time
    // that it notes then starts in the future.
    clock.Sleep(engine::TimeSpan::Days(365));
    ASSERT_NO_FATAL_FAILURE(InstallAnew());
    const int coins = Coins();
    Wait(15);
    // The clock is put right by going back a year. Measured from the noted time, the wait would
    // now last more than a year, but two days must be enough.
    Game().Sleep(engine::TimeSpan::Days(-365));
    Wait(15);
    EXPECT_EQ(Coins(), coins) << "the player may still sign in, and find the goods in that game";
    Game().Sleep(engine::TimeSpan::Days(2));
    EXPECT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), coins + k_coinsInPack);
}

// A woman and a man share the store's account. Her phone is put away, so his tablet hears of her order first. The same happens
// again when she buys something weeks later.
TEST_F(UnheardPurchaseJourney, WhoSharesTheStoresAccountDoesNotGetHers) {
    const TempFolder tablet;
    // His game is started first, so that it exists with its own balance and its store's file
    // before she buys anything.
    StartOn(tablet);
    ASSERT_TRUE(Game().WaitForLevel());
    Wait(2);
    const int his = Coins();
    const std::filesystem::path onTablet = StoresOrders();
    StartOnBoard();
    for (const char* order : {"first", "second"}) {
        SCOPED_TRACE(order);
        const int hers = Coins();
        ASSERT_NO_FATAL_FAILURE(PayWithoutAnAnswer());
        const std::filesystem::path onPhone = StoresOrders();
        SwitchOff();
        // Copying the file gives his store her paid order, as a shared account would. The second
        // time a file is already there, hence the overwriting.
        std::filesystem::copy(onPhone, onTablet, std::filesystem::copy_options::overwrite_existing);
        StartOn(tablet);
        ASSERT_TRUE(Game().WaitForLevel());
        // Checked at once and again after 26 hours: a game that took orders it doesn't know after
        // a day would credit hers to him.
        for (const int hours : {0, 26}) {
            Game().Sleep(engine::TimeSpan::Hours(hours));
            Wait(5);
            EXPECT_EQ(Coins(), his) << "after " << hours << " hours";
        }
        // Back on her phone, whose own store still has the order as paid. The goods must be hers
        // although the tablet saw the order first.
        Start();
        ASSERT_TRUE(Until([&] { return Orders().back().state == OrderState::Confirmed; }));
        EXPECT_EQ(Coins(), hers + k_coinsInPack);
        // The second order comes ten days later, so what the tablet has learnt from the first one
        // is old by then.
        Game().Sleep(engine::TimeSpan::Days(10));
        const auto isOnBoard = [&] { return Screen() == k_idle && CanTap("AddMoneyButtonPressed"); };
        // After such a break other screens may come first; they are tapped away until the shop can
        // be opened from the board.
        ASSERT_TRUE(TapThrough({"Claim", "ContinueTapDetected", "OK", "Close"}, isOnBoard));
    }
}

// The parameter: how many frames the game still runs once the store has the money.
class InterruptedPurchaseJourney : public ShopJourney, public testing::WithParamInterface<int> {};

TEST_P(InterruptedPurchaseJourney, TheGoodsAreThereOnceAfterTheNextStart) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap(k_pack));
    ASSERT_TRUE(Until([&] { return CanTap("Pay"); }));
    // The button is raised directly, so that the test itself runs the frames from here on and can
    // stop at a chosen one.
    auto buttons = Game().Engine().GetStage().FindAll<engine::Button>();
    const auto pay = std::ranges::find_if(buttons, [](const auto& button) { return button->Object().Name() == "Pay"; });
    (*pay)->Clicked().Raise();
    ASSERT_TRUE(Game().RunUntil([&] { return !Orders().empty(); }));
    for (int frame = 0; frame < GetParam(); ++frame) Game().RunFrame();

    // The new start cuts the purchase off, wherever those frames have brought it.
    Start();
    // With no frame after the order, the player can't have seen his goods yet, so the message must
    // come. For the other values he may have been told already, and it isn't checked.
    if (GetParam() == 0) EXPECT_TRUE(Until([&] { return Sees("Thank you!"); })) << "nobody has told him yet";
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + k_coinsInPack);
}

// The first values stop the game right after the order, where crediting, saving and confirming may
// each be half done; 30 frames let it get further.
INSTANTIATE_TEST_SUITE_P(Frames, InterruptedPurchaseJourney, testing::Values(0, 1, 2, 30));

}  // namespace
