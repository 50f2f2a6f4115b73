#include <gmock/gmock.h>

#include "engine/platform/files.h"
#include "event_journey.h"
#include "game/events/offers/chain_offer_event.h"
#include "game/events/offers/chain_offer_tiers.h"
#include "game/inventory/sales_service.h"
#include "kit/framework/scenes/game_transition_service.h"

namespace events::offers_test {

using engine::TimeSpan;
using enum account::InventoryTypeEnum;

class LiveEventJourneyOfOffers : public EventJourney {
protected:
    static constexpr const char* k_popup = "FSChainOfferMainPopup";

    // Of the project's calendar only this one, from today on for three days.
    void Run(const std::string& name, int level) {
        engine::Value event =
            engine::ParseJson(engine::ReadFile(stand_ins::ContentFiles::ProjectFolder() + "/events/" + name + "/event.json").value());
        event.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 3, "every-days": 7, "listed-days-after": 2})"));
        server.Content().Put("events/" + name + "/event.json", engine::WriteJson(event));
        GoToNextMonday();
        setup.hasAdverts = true;
        Prepare([&](account::GameAccount& account) {
            account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
            SkipBoardIntroductions(account);
            account.MatchGameProgress().SetLevelIndex(level);
            account.Bools().Set("ads_HSTACP", true);
        });
        ASSERT_TRUE(WaitForEvents());
    }
    testing::AssertionResult Reach(const char* screen) {
        return TapThrough({"Claim", "Close"}, [&] { return Screen() == screen; });
    }
    // Events introduce themselves, and get their pictures, after a level.
    void WinALevel() {
        ASSERT_TRUE(Reach(k_idle));
        EnterLevel();
        Game().ReachObjectives();
        ASSERT_TRUE(
            TapThrough({"SkipHeroMode", "LevelWonPopupDismissed"}, [] { return world::WorldSceneMono::Instance().Get() != nullptr; }));
    }
    testing::AssertionResult Open(const std::string& name) {
        m_name = name;
        if (const auto running = WaitUntilIn(name, EventStateCategory::Active); !running) return running;
        WinALevel();
        return Reach(k_popup);
    }
    int Progress() { return Find<ChainOfferEvent>(m_name)->GetCurrentProgress(); }
    // When the track has come to rest.
    testing::AssertionResult Claim(int tier) {
        if (const auto open = WaitFor(k_popup); !open) return open;
        Wait(3);
        return Tap("Claim-" + std::to_string(tier));
    }

    std::string m_name;
};

TEST_F(LiveEventJourneyOfOffers, EachKindOfTierIsRefusedOnceAndTakenOnce) {
    AllowError("UserCancelled");
    Run("GoldenStairs", 30);
    ASSERT_TRUE(Open("GoldenStairs"));
    Game().Set(Money, 0);
    ASSERT_TRUE(Claim(1));
    ASSERT_TRUE(Until([&] { return Sees("Take the gifts before it first!"); }));
    const int dice = Game().Count(Dice);
    ASSERT_TRUE(Claim(0));
    ASSERT_TRUE(Tap("Claim-0"));
    Wait(0.4f);
    SavePicture("ChainTaken");
    EXPECT_EQ(Game().Count(Dice), dice + 1);

    ASSERT_TRUE(Claim(1));
    ASSERT_TRUE(Tap("Leave early"));
    ASSERT_TRUE(WaitFor("FSAdLotteryLoadingErrorPopup"));
    ASSERT_TRUE(Reach(k_popup));
    EXPECT_EQ(Progress(), 1);
    ASSERT_TRUE(Claim(1));
    ASSERT_TRUE(Tap("Watch"));

    ASSERT_TRUE(Claim(2));
    ASSERT_TRUE(WaitFor("FSWorldShop"));
    ASSERT_TRUE(TapThrough({"Home", "Close"}, [&] { return Screen() == k_popup; }));
    Game().Set(Money, 150);
    ASSERT_TRUE(Claim(2));
    ASSERT_TRUE(Until([&] { return Progress() == 3; }));
    EXPECT_EQ(Game().Count(Money), 0);

    ASSERT_TRUE(Claim(3));
    ASSERT_TRUE(Tap("Cancel"));
    ASSERT_TRUE(WaitFor("FSBaseShopPurchaseFailedPopup"));
    ASSERT_TRUE(TapThrough({"OnContinueButtonPressed", "OnCloseButtonPressed"}, [&] { return Screen() == k_popup; }));
    EXPECT_EQ(Progress(), 3);
    ASSERT_TRUE(Claim(3));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(WaitFor("FSBaseShopPurchaseSucceededPopup"));
    ASSERT_TRUE(TapThrough({"OK"}, [&] { return Screen() == k_popup; }));
    EXPECT_EQ(Game().Count(Money), 1500);

    ASSERT_TRUE(Claim(4));
    ASSERT_TRUE(Claim(5));
    ASSERT_TRUE(WaitFor("FSChainOfferCompletedPopup"));
    ASSERT_TRUE(Reach(k_idle));
    EXPECT_TRUE(Until([&] { return CountEndReports("GoldenStairs") == 1; }));
}

TEST_F(LiveEventJourneyOfOffers, APaidTierOutlivesTheGameAndTheLastChanceCanBeUsed) {
    Run("WindingWay", 30);
    ASSERT_TRUE(Open("WindingWay"));
    Game().Set(Money, 0);
    ASSERT_TRUE(Claim(0));
    ASSERT_TRUE(Claim(1));
    ASSERT_TRUE(Tap("Pay"));
    ASSERT_TRUE(Until([&] { return !Game().Device().store.Orders().empty(); }));
    Start();
    ASSERT_TRUE(WaitForEvents());
    ASSERT_TRUE(Until([&] { return Game().Count(Money) > 0; }));
    EXPECT_EQ(Game().Count(Money), 1200);
    EXPECT_EQ(Progress(), 2);
    ASSERT_TRUE(Reach(k_idle));
    SavePicture("ChainMedallion");

    PassTime(TimeSpan::Days(3));
    WinALevel();
    ASSERT_TRUE(Reach(k_popup));
    EXPECT_TRUE(Sees("Last chance"));
    ASSERT_TRUE(Claim(2));
    EXPECT_TRUE(Until([&] { return Progress() == 3; }));
    EXPECT_EQ(CountEndReports("WindingWay"), 0);
    ASSERT_TRUE(Reach(k_idle));
    EXPECT_TRUE(Until([&] { return CountEndReports("WindingWay") == 1; }));
}

TEST_F(LiveEventJourneyOfOffers, ASaleWearsItsEventsArtAndEndsWithIt) {
    Run("LanternNight", 35);
    WinALevel();
    ASSERT_TRUE(WaitUntilIn("LanternNight", EventStateCategory::Active));
    WinALevel();
    ASSERT_TRUE(TapThrough({"Claim", "Close"}, [&] { return Screen() == "FSSalesPopup" && Sees("Lantern Night"); }));
    Wait(1);
    SavePicture("DressedSale");
    ASSERT_TRUE(Reach(k_idle));
    SavePicture("DressedMedallion");

    PassTime(TimeSpan::Days(3));
    EXPECT_FALSE(Service<inventory::SalesService>().TryGetGMCEventForSale("Festival"));
}

TEST(ChainOfferTrack, ASlideMovesEachRowOneSlotOnAndSwapsTheOuterTwo) {
    ChainOfferTrackLayout track;
    track.TierDisplayPositions = {{0, 1}, {0, 0}, {1, 0}, {1, -1}};
    track.TierDisplayPositionsStart = 1;
    track.TierDisplayPositionsCount = 2;
    track.ElementSize = {100, 10};
    track.ScaleUpCurve = track.ScaleDownCurve = engine::Curve::Linear(0, 0, 1, 1);
    struct Case {
        int row;
        glm::vec2 position;
        float scale;
    };
    for (const Case& expected :
         {Case{1, {0, 12.5f}, 0}, {2, {0, 2.5f}, 0.75f}, {3, {75, 0}, 1}, {4, {100, -7.5f}, 0.25f}, {5, {0, -27.5f}, 0}}) {
        EXPECT_EQ(track.PositionOf(expected.row, 2.25f), expected.position) << expected.row;
        EXPECT_FLOAT_EQ(track.ScaleOf(expected.row, 2, 2.25f), expected.scale) << expected.row;
    }

    track.IndividualItemScrollOptions = {.Enabled = true, .OverlapFactor = 0.2f};
    EXPECT_GT(track.SlideOf(2, 2.25f), 0);
    EXPECT_EQ(track.SlideOf(4, 2.25f), 0) << "its turn has not come";
}

}  // namespace events::offers_test
