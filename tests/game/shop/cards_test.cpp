/*
 * Plays the shop through the running game while a dig event is active, and checks which cards are
 * offered, what a purchase pays out and how sales share a popup. The fixture schedules the dig,
 * starts a player at level index 52 and ends the first turn; its tests then open the full shop or
 * push a popup, tap a card by its pack name and go through the store's buttons. Two tests do
 * without the fixture: one converts an event's token into a payout, the other lays out a card's
 * ticket line in two languages.
 */
#include "calendar_event_journey.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/events/dig/minigame_dig_event.h"
#include "game/rewards/ceremonies/reward_popup.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/shop/cards/shop_item_monos.h"
#include "game/shop/sales/sales_popup.h"
#include "game/shop/shop.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "test_engine.h"

namespace shop::cards_test {

// A player far enough to be offered everything, while a dig runs.
class ShopJourneyOfAVeteran : public CalendarEventJourney<events::MinigameDigEvent> {
protected:
    // The dig is scheduled before the game begins, and the turn is finished only once the event is
    // active. A failed assertion in here keeps the test's body from running.
    void SetUp() override {
        Schedule("RailwayDig");
        Begin([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(52); });
        ASSERT_TRUE(WaitUntilEventIs(events::EventStateCategory::Active));
        ASSERT_TRUE(FinishTurn());
    }

    // A failed assertion ends just this helper, so callers wrap it in ASSERT_NO_FATAL_FAILURE to
    // stop as well.
    void OpenFullShop() {
        ASSERT_TRUE(Tap("AddMoneyButtonPressed"));
        ASSERT_TRUE(WaitFor("FSWorldShop"));
        SavePicture("CuratedShopWithTwoSales");
        ASSERT_TRUE(Tap("MoreOffersButtonPressed")) << "even two sales leave room for it";
    }
    // Scrolls the shop down until the button can be tapped.
    bool ScrollTo(const char* button) {
        // The position falls towards 0 at the bottom, so a way from 1 takes 25 steps of 0.04 with
        // a frame after each. The list moves in one direction, which means that cards must be
        // asked for from top to bottom.
        engine::ScrollView& list = *World().stage->Find<FMWorldShop>()->ScrollRect;
        Wait(0.2f);
        while (!CanTap(button) && list.NormalisedPosition().y > 0.001f) {
            list.SetVerticalPosition(std::max(0.f, list.NormalisedPosition().y - 0.04f));
            Game().RunFrame();
        }
        // Asked once more, because the loop also ends at the bottom, where the last step may have
        // brought the button within reach.
        return CanTap(button);
    }
};

TEST_F(ShopJourneyOfAVeteran, EveryPriceOfTheFullShopCanBeReachedInItsOrder) {
    ASSERT_NO_FATAL_FAILURE(OpenFullShop());
    // The names stand in the order in which the cards are expected on the screen. After a card is
    // missed the list rests at its bottom, so failures further down may merely follow from the
    // first.
    for (const char* card : {"market_day", "starter", "second_helping", "bundle_small", "bundle_medium", "bundle_large", "bundle_veteran",
                             "bundle_dig", "coins_1", "coins_2", "coins_3", "coins_4", "coins_5", "coins_6"}) {
        EXPECT_TRUE(ScrollTo(card)) << card;
        SavePicture(std::string("Card_") + card);
    }
}

TEST_F(ShopJourneyOfAVeteran, TheDigsBundleBringsItsSpadesToTheDigAndGoesWithIt) {
    // The dig may hold spades already, so the test compares with this count and expects 20 more.
    const int spades = TheEvent().GetEventCurrency();
    ASSERT_NO_FATAL_FAILURE(OpenFullShop());
    ASSERT_TRUE(ScrollTo("bundle_dig"));
    ASSERT_TRUE(Tap("bundle_dig"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    Wait(2);
    SavePicture("DigGoods");
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(TheEvent().GetEventCurrency(), spades + 20);

    // By now the dig is over, and its bundle must have left the catalogue with it.
    PassTime(engine::TimeSpan::Days(3));
    for (const ShopItemPtr& item : Service<ShopService>().GetAllAvailableShopItems()) EXPECT_NE(item->packID, "bundle_dig");
}

TEST_F(ShopJourneyOfAVeteran, AllThatTheLargestBundleBringsIsSeenAlsoWhenItIsPaidLate) {
    // Counts the places that are visible and have grown to full size; a reward that is still
    // scaling up is left out.
    const auto seenGoods = [this] {
        return std::ranges::count_if(World().stage->Find<rewards::FMReward>()->RewardMonos, [](const auto& place) {
            return place->Object().IsActiveInHierarchy() && place->Object().LocalScale().x >= 1;
        });
    };
    // The second way has the order approved later and leaves the shop by Home before the goods are
    // shown. The first button also names the trace and the picture.
    const std::vector<const char*> waysToPay[] = {{"Pay", "OK"},
                                                  {"Defer", "OnContinueButtonPressed", "Approve", "Home", "ContinueTapDetected"}};
    for (const auto& buttons : waysToPay) {
        SCOPED_TRACE(buttons[0]);
        ASSERT_NO_FATAL_FAILURE(OpenFullShop());
        ASSERT_TRUE(ScrollTo("bundle_veteran"));
        ASSERT_TRUE(Tap("bundle_veteran"));
        for (const char* button : buttons) ASSERT_TRUE(Tap(button));
        // The rewards grow over several frames, so the count is polled until it is exactly 13.
        EXPECT_TRUE(Until([&] { return seenGoods() == 13; }));
        Wait(0.5f);
        SavePicture(std::string("Veteran_") + buttons[0]);
        Restart();
        ASSERT_TRUE(FinishTurn());
    }
}

TEST_F(ShopJourneyOfAVeteran, SpadesThatArePaidForWhenTheDigIsOverWaitForTheNextOne) {
    ASSERT_NO_FATAL_FAILURE(OpenFullShop());
    ASSERT_TRUE(ScrollTo("bundle_dig"));
    for (const char* button : {"bundle_dig", "Defer", "OnContinueButtonPressed"}) ASSERT_TRUE(Tap(button));
    // The dig ends between the order and its approval, so the spades find no running event and
    // have to stay in the inventory.
    PassTime(engine::TimeSpan::Days(3));
    ASSERT_TRUE(Tap("Approve"));
    const auto waiting = [this] { return Game().Count(account::InventoryTypeEnum::MinigameDigToken); };
    ASSERT_TRUE(Until([&] { return waiting() == 20; }));

    // The dig before this one has spades left, too, and goes through its last chance and its end.
    ASSERT_TRUE(FinishTurn());
    TheEvent().MarkLastChanceHandled();
    ASSERT_TRUE(WaitForEndReport(/*hasCompleted*/ false));
    Restart();
    ASSERT_TRUE(WaitUntilEventIs(events::EventStateCategory::Terminated));
    // The end of the old dig must leave the 20 waiting spades alone.
    EXPECT_EQ(waiting(), 20);

    PassTime(engine::TimeSpan::Days(4));
    ASSERT_TRUE(RefreshCatalog());
    ASSERT_TRUE(WaitUntilEventIs(events::EventStateCategory::Active));
    // The waiting spades come on top of the dig's 5, which makes 25; the old dig's remaining ones
    // must not be added.
    EXPECT_EQ(TheEvent().GetEventCurrency(), 5 + 20);
}

TEST(Payouts, AnEventsTokensCanBeSoldByAnotherEvent) {
    ShopItemPayout payout;
    // The first argument is null, so type and quantity have to come from the item's own values.
    payout.FromItemBase(events::EventCurrencyItem(nullptr, account::InventoryTypeEnum::MinigameDigToken, "minigame-dig-tokens", 5));
    EXPECT_EQ(payout.Type(), account::InventoryTypeEnum::MinigameDigToken);
    EXPECT_EQ(payout.quantity, 5);
}

TEST(BundleWithTickets, TellsOfThemInReadingOrder) {
    const LogLines log;
    TestEngine game;
    game->GetAssets().AddSource(std::make_unique<engine::FolderSource>("assets"));
    engine::SceneObject& screen = game->GetStage().Create("Screen");
    screen.SetActive(false);
    for (const auto& [language, order] : {std::pair{"en", "Count Glyph What Free "}, {"ar", "Free What Glyph Count "}}) {
        engine::SceneObject& card = game->GetStage().Create(*game->GetAssets().Load<engine::Template>("Shop/Cards/WithTickets"), &screen);
        // The language is set before the ticket texts, since the order of the parts is checked for
        // the language in force then.
        for (auto* label : card.FindAllInChildren<foundation::LocalisedTextLabel>()) label->SetLocaleKey(language);
        card.Find<BundleSweepStakesVariantMono>()->SetSweepStakeTicketExtensionLabels({"+3", "tickets", "free"});
        std::string names;
        // Joins the names in child order, with a space after each; hence the space at the end of
        // the expected texts. Arabic expects the exact reverse of English.
        for (const engine::SceneObject* part : card.FindChild("Tickets")->Children()) names += part->Name() + " ";
        EXPECT_EQ(names, order);
    }
}

TEST_F(ShopJourneyOfAVeteran, SalesThatShareAPopupEachShowAndSellTheirOwn) {
    struct Sale {
        const char *id, *pack, *price;
        bool hasTimer;
    };
    const Sale sales[] = {{"StarterBundle", "starter", "$2.99", true},
                          {"SecondHelping", "second_helping", "$3.99", false},
                          {"MarketDay", "market_day", "$7.99", true}};
    for (const Sale& sale : sales) {
        ASSERT_TRUE(WaitFor(k_idle));
        world::WorldSceneMono::Instance()->GetFlowStack().Push(World().life->New<FSSalesPopup>(World(), sale.id, "AutoPopup"));
        ASSERT_TRUE(Until([&] { return CanTap(sale.pack) && Sees(sale.price); })) << sale.id;
        // Both references point into the same array, so comparing addresses tells whether this is
        // the sale on show. For StarterBundle, $2.99 must be seen, and $3.99 and $7.99 must not.
        for (const Sale& other : sales) EXPECT_EQ(Sees(other.price), &other == &sale) << sale.id;
        // The search may also find popups that are not active; their timers say nothing about this
        // sale.
        for (FMSalesPopup* popup : World().stage->FindAll<FMSalesPopup>()) {
            if (popup->Object().IsActive()) EXPECT_EQ(popup->TimerParent->IsActive(), sale.hasTimer) << sale.id;
        }
        Wait(0.5f);
        SavePicture(sale.id);
        // The last popup stays open, because the purchase below is made in it.
        if (&sale != &sales[2]) ASSERT_TRUE(Tap("Close"));
    }
    const int coins = Game().Count(account::InventoryTypeEnum::Money);
    ASSERT_TRUE(Tap("market_day"));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Tap("OK"));
    EXPECT_TRUE(TapThroughWithoutMedallions({}, [&] { return CanTap("ContinueTapDetected"); }));
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Money), coins + 6000);
}

}  // namespace shop::cards_test
