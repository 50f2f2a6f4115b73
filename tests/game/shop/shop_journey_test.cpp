#include "board_journey.h"
#include "engine/ui/button.h"
#include "game/shop/shop_service.h"

namespace {

using OrderState = stand_ins::StandInStore::OrderState;

class ShopJourney : public BoardJourney {
protected:
    static constexpr int k_coins = 100;

    void OpenShop() {
        StartOnBoard([](account::GameAccount& account) {
            account.Inventory().SetQuantity(account::InventoryTypeEnum::Money, k_coins, {account::CurrencyChangeReason::Award, "test", 1});
        });
        ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
        ASSERT_TRUE(WaitFor("FSWorldShop"));
        ASSERT_TRUE(Until([&] { return CanTap("Buy"); }));
    }

    int Coins() { return Game().Count(account::InventoryTypeEnum::Money); }
    const auto& Orders() { return Game().Device().store.Orders(); }
    bool IsConfirmed() { return Orders().Count() == 1 && Orders()[0].state == OrderState::Confirmed; }
    // What the shop's settings promise for the first order.
    int CoinsOrdered() {
        auto& shop = Service<shop::ShopService>();
        for (const shop::ShopItemPtr& item : shop.GetShopSettingsModel().GetAllShopItems()) {
            if (shop.ProductID(*item) != Orders()[0].productId) continue;
            for (const shop::ShopItemPayout& payout : item->payouts) {
                if (payout.Type() == account::InventoryTypeEnum::Money) return payout.quantity;
            }
        }
        throw engine::Error("The order brings no coins");
    }
};

TEST_F(ShopJourney, TheWorldsShopShowsAllItsOffersAndIsLeft) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    SavePicture("CuratedShop");
    for (int swipe = 0; swipe < 6 && !CanTap("MoreOffersButtonPressed"); ++swipe) Swipe({60, 300}, {60, 700});
    Wait(1);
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
    Game().Set(account::InventoryTypeEnum::Money, 0);
    Game().UseUpMoves();
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(WaitFor("FSMatchGameShop"));
    ASSERT_TRUE(Tap("Buy"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(WaitFor("FSPlayOnPopup"));
    EXPECT_EQ(Coins(), CoinsOrdered());
}

TEST_F(ShopJourney, ASaleIsOfferedOnTheBoardAndSold) {
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(12); });
    const int coins = Coins();
    ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
    ASSERT_TRUE(WaitFor("FSWorldShop"));
    ASSERT_TRUE(Tap("Buy"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Orders()[0].productId, "com.quorvel.game.starter");
    EXPECT_EQ(Coins(), coins + 1500);
}

using PurchaseJourney = ShopJourney;

TEST_F(PurchaseJourney, WhoPaysGetsTheGoodsAndSeesThemCounted) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Game().Press("Buy"));
    qa::TryPressFIButtonInSceneByID(Game().Engine().GetStage(), "Buy");
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(IsConfirmed()) << "two taps buy once";
    EXPECT_EQ(Coins(), k_coins + CoinsOrdered());
    EXPECT_TRUE(Until([&] { return Sees(std::to_string(Coins())); }));
}

TEST_F(PurchaseJourney, WhoDoesNotPayGetsNothingAndIsBackInTheShop) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    AllowError("OnPurchaseFailed");
    for (const char* outcome : {"Cancel", "Decline", "No connection"}) {
        ASSERT_TRUE(Tap("Buy"));
        ASSERT_TRUE(Tap(outcome));
        ASSERT_TRUE(Tap("OnContinueButtonPressed")) << outcome;
        ASSERT_TRUE(WaitFor("FSWorldShop"));
        EXPECT_EQ(Coins(), k_coins) << outcome;
    }
}

TEST_F(PurchaseJourney, ASilentStoreCanBeLeft) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap("Buy"));
    ASSERT_TRUE(Tap("Never answer"));
    ASSERT_TRUE(Tap("OnPurchaseDeferred"));
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    EXPECT_TRUE(WaitFor("FSWorldShop"));
    EXPECT_EQ(Coins(), k_coins);
}

TEST_F(PurchaseJourney, ADeferredOrderIsCreditedWhenItIsApproved) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap("Buy"));
    ASSERT_TRUE(Tap("Defer"));
    ASSERT_TRUE(Tap("OnContinueButtonPressed"));
    EXPECT_EQ(Coins(), k_coins);
    ASSERT_TRUE(Tap("Approve"));
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + CoinsOrdered());
}

TEST_F(PurchaseJourney, AnOrderWhoseConfirmationIsLostIsNotCreditedAgain) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    Game().Device().store.losesConfirmations = true;
    ASSERT_TRUE(Tap("Buy"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_FALSE(IsConfirmed());
    Start();
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + CoinsOrdered());
}

// By the frames that the game still has once the store has the money.
class InterruptedPurchaseJourney : public ShopJourney, public testing::WithParamInterface<int> {};

TEST_P(InterruptedPurchaseJourney, TheGoodsAreThereOnceAfterTheNextStart) {
    ASSERT_NO_FATAL_FAILURE(OpenShop());
    ASSERT_TRUE(Tap("Buy"));
    ASSERT_TRUE(Until([&] { return CanTap("Pay"); }));
    auto buttons = Game().Engine().GetStage().FindAll<engine::Button>();
    const auto pay = std::ranges::find_if(buttons, [](const auto& button) { return button->Object().Name() == "Pay"; });
    (*pay)->Clicked().Raise();
    ASSERT_TRUE(Game().RunUntil([&] { return !Orders().empty(); }));
    for (int frame = 0; frame < GetParam(); ++frame) Game().RunFrame();

    Start();
    ASSERT_TRUE(WaitFor(k_idle));
    ASSERT_TRUE(Until([&] { return IsConfirmed(); }));
    EXPECT_EQ(Coins(), k_coins + CoinsOrdered());
}

INSTANTIATE_TEST_SUITE_P(Frames, InterruptedPurchaseJourney, testing::Values(0, 1, 2, 30));

}  // namespace
