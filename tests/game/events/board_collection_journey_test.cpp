// The calendar's board collections. House Hunt gives 3 a tile, with rewards at 6, 15 (a pouch), 30, 60 and 120.
#include <gmock/gmock.h>

#include "calendar_event_journey.h"
#include "darkness.h"
#include "engine/app/screen.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "game/events/board_collection/board_collection_board_manager.h"
#include "game/events/board_collection/board_collection_popup_view.h"
#include "game/events/ui/event_progress_bar.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "game/world/board/tile_view.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/events/event_items.h"
#include "sent_events.h"

namespace events {
namespace {

using testing::ElementsAre;

class LiveEventJourneyOfBoardCollection : public CalendarEventJourney<BoardCollectionEvent> {
protected:
    static constexpr const char* k_start = "FSBoardCollectionEventStartPopup";
    static constexpr const char* k_rewards = "FSBoardCollectionEventRewardPopup";

    void ScheduleHunt(const char* groups) {
        Schedule("HouseHunt", [&](engine::Value& document) {
            engine::Value payload = *document.Find("custom-payload");
            payload.Set("GroupsOfTileIndices", engine::ParseJson(groups));
            document.Set("custom-payload", payload);
        });
    }
    void BeginHunt(const char* groups = R"({"near": [2], "far": [6], "back": [21, 22, 23, 26]})") {
        ScheduleHunt(groups);
        Begin();
        ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
        ASSERT_TRUE(FinishTurn());
    }
    std::set<int> TilesWithTokens() {
        std::set<int> tiles;
        for (const auto* token : World().stage->FindAll<BoardCollectionEventTileAttachmentMono>()) {
            tiles.insert(token->Object().FindInParents<world::TileView>()->Id());
        }
        return tiles;
    }
    // How many rewards are flying from the end of the event's progress bar.
    int CountFlyingGoods() {
        int count = 0;
        for (const auto* bar : World().stage->FindAll<EventProgressBarWithRewards>()) {
            const auto icons = bar->Object().FindChild("End/Flyer")->FindAllInChildren<rewards::RewardUIElementMono>();
            count += static_cast<int>(std::ranges::count_if(icons, [](const auto* icon) { return icon->IsActiveAndEnabled(); }));
        }
        return count;
    }
    // Counts tokens up to this total, as if the player had passed so many of them.
    void CollectUpTo(int total) {
        while (TheEvent().GetTotalProgress() < total) TheEvent().CollectProgressForToken();
        TheEvent().InvokeOnProgressMade();
    }
};

TEST_F(LiveEventJourneyOfBoardCollection, FromItsIntroductionToTheGrandPrizeWithARestartOnTheWay) {
    BeginHunt();
    Wait(0.5f);
    const std::set<int> first = TilesWithTokens();
    ASSERT_THAT(first, ElementsAre(2, 6, testing::Ge(21)));
    SavePicture("Tokens");

    // The popup's own button rolls: over one token and onto another.
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(GoOnTo(k_start));
    EXPECT_TRUE(Sees("Collect 6 for your next reward"));
    ASSERT_TRUE(Roll(6));
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Dice), k_dice - 1);
    ASSERT_TRUE(Until([&] { return TheEvent().GetTotalProgress() == 3; }));
    EXPECT_LT(TokenTile(), 6);
    ASSERT_TRUE(Until([&] { return TheEvent().GetTotalProgress() == 6; }));
    Wait(0.4f);
    SavePicture("Flying");
    std::set<std::string> screens;
    ASSERT_TRUE(World().boardService->IsBlockingTileActions());
    ASSERT_TRUE(Until([&] {
        if (!World().boardService->IsBlockingTileActions()) return true;
        screens.insert(Screen());
        return false;
    }));
    EXPECT_THAT(screens, ElementsAre("FSAvatarMove", "FSWaitForTileActionBlockers")) << "the tile waits for the tokens";
    ASSERT_TRUE(FinishTurn());
    const std::set<int> refilled{2, *first.rbegin()};
    EXPECT_EQ(TilesWithTokens(), refilled);
    EXPECT_TRUE(Sees("Open"));
    SavePicture("Medallion");

    Restart();
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    ASSERT_TRUE(FinishTurn());
    Wait(0.5f);
    EXPECT_EQ(TilesWithTokens(), refilled);

    // The popup closes by itself after a plain reward, and comes back after a pouch.
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return !granted.empty(); }));
    Wait(0.3f);
    EXPECT_EQ(Screen(), k_rewards) << "it is gone before he sees what he has got";
    ASSERT_TRUE(WaitFor(k_idle));
    EXPECT_THAT(granted, ElementsAre("Money 60"));
    EXPECT_FALSE(IsAnythingHeldBack());
    CollectUpTo(18);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return Screen() == k_rewards; }));
    ASSERT_TRUE(Until([&] { return Screen() != k_rewards; }));
    ASSERT_TRUE(GoOnTo(k_rewards));
    EXPECT_THAT(granted, testing::Contains("HouseHuntPouch 2"));
    SavePicture("Tiers");
    ASSERT_TRUE(Tap("FSRewardCardInfoPopup"));
    ASSERT_TRUE(GoOnTo("FSRewardCardInfoPopup"));
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(GoOnTo(k_rewards));
    ASSERT_TRUE(Tap("Info"));
    ASSERT_TRUE(GoOnTo(k_start));
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(GoOnTo(k_rewards));
    ASSERT_TRUE(FinishTurn());

    CollectUpTo(120);
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Ending));
    ASSERT_TRUE(Until([&] { return TilesWithTokens().empty(); }));
    ASSERT_TRUE(Until([&] { return Screen() == k_rewards; })) << "the popup comes up by itself";
    int goodsAtOnce = 0;
    ASSERT_TRUE(Until([&] {
        goodsAtOnce = std::max(goodsAtOnce, CountFlyingGoods());
        return Screen() != k_rewards;
    }));
    EXPECT_EQ(goodsAtOnce, 2) << "the third tier has dice and a line bomb";
    ASSERT_TRUE(FinishTurn());
    for (const char* once : {"Dice 3", "Money 400", "Dice 8"}) EXPECT_EQ(std::ranges::count(granted, once), 1) << once;
    ASSERT_TRUE(WaitForEndReport(/*hasCompleted*/ true));
    EXPECT_FALSE(CanTap("OpenCollection"));

    // Next week's House Hunt begins anew, on the same screens.
    PassTime(engine::TimeSpan::Days(7));
    ASSERT_TRUE(RefreshCatalog());
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    ASSERT_TRUE(FinishTurn());
    CollectUpTo(18);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return Screen() == k_rewards; }));
    ASSERT_TRUE(Until([&] { return Screen() != k_rewards; }));
    ASSERT_TRUE(GoOnTo(k_rewards));
    SavePicture("NextWeek");
    EXPECT_TRUE(Sees("3/15"));
}

TEST_F(LiveEventJourneyOfBoardCollection, NobodyRollsOnABoardThatHeHasLeft) {
    BeginHunt();
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(GoOnTo(k_start));
    // The league's board takes the place of the city's, as when the league begins.
    Account().Board().SetEndOfContentBoardActive(true);
    ASSERT_TRUE(Tap("Roll"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(account::InventoryTypeEnum::Dice), k_dice);
}

// The event has begun since the player came to the board. A new building makes the game look for such news, in the midst of his
// turn.
TEST_F(LiveEventJourneyOfBoardCollection, WhoHearsOfItDuringATurnEndsThatFirst) {
    Schedule("HouseHunt");
    GoToNextMonday();
    clock.Advance(engine::TimeSpan::Hours(-10));
    const auto holdAllButOneOfASet = [this](account::GameAccount& account) {
        account.MatchGameProgress().SetLevelIndex(k_level);
        const board::IBoardInfo& board = *Service<board::BoardInfoService>().LoadBoardInfo(0);
        for (const int tile : {6, 7}) account.PropertyPortfolio().TryAddProperty(*board.TryGetPropertyInfo(tile), "test");
    };
    StartOnBoard(holdAllButOneOfASet);
    ASSERT_TRUE(WaitForEvents());
    ASSERT_TRUE(Roll(8));
    PassTime(engine::TimeSpan::Hours(12));
    ASSERT_TRUE(RefreshCatalog());
    ASSERT_TRUE(TapThrough({"Close"}, [&] { return Screen() == k_start && CanTap("Close"); }));
    EXPECT_FALSE(CanTap("Roll"));
    SavePicture("DuringATurn");
    ASSERT_TRUE(FinishTurn());
}

TEST_F(LiveEventJourneyOfBoardCollection, WhoComesBackToTheBoardOfYesterdayHearsWhatHasBegunBeforeHePlaysIt) {
    Schedule("HouseHunt", [](engine::Value& document) {
        document.Set("calendar", engine::ParseJson(R"({"first-day": 1, "days": 3, "every-days": 7, "listed-days-before": 1})"));
    });
    Begin();
    ComeBackAfter(engine::TimeSpan::Days(1));
    ASSERT_TRUE(WaitFor(k_start));
    SavePicture("BackOnTheNextDay");
    ASSERT_TRUE(FinishTurn());
    Restart();  // as after an empty battery
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    bool isToldAgain = false;
    ASSERT_TRUE(TapThrough({"Close"}, [&] {
        isToldAgain |= Screen() == k_start;
        return CanTap("Roll");
    }));
    EXPECT_FALSE(isToldAgain);
}

// After a sign-in the board is loaded anew. An invitation that came up on the old board would count as seen.
TEST_F(LiveEventJourneyOfBoardCollection, WhoHasJustSignedInHearsWhatHasBegunMeanwhile) {
    Schedule("HouseHunt", [](engine::Value& document) {
        document.Set("calendar", engine::ParseJson(R"({"first-day": 1, "days": 3, "every-days": 7, "listed-days-before": 1})"));
    });
    Begin();
    for (const char* button : {"Settings", "Save", "SignInWithGoogle", "Anna"}) ASSERT_TRUE(Tap(button));
    ASSERT_TRUE(Until([&] { return CanTap("Continue"); }));
    PassTime(engine::TimeSpan::Days(1));
    const engine::Ref<world::WorldSceneMono> oldBoard = world::WorldSceneMono::Instance().Get();
    ASSERT_TRUE(Tap("Continue"));
    ASSERT_TRUE(Until([&] { return !oldBoard; }));
    EXPECT_TRUE(WaitFor(k_start));
}

TEST_F(LiveEventJourneyOfBoardCollection, WhoPlaysNoLevelAfterItsEndIsInvitedToTheNextOneAllTheSame) {
    Schedule("HouseHunt", [](engine::Value& document) {
        document.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 3, "every-days": 7, "listed-days-after": 14})"));
    });
    Begin();
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    ASSERT_TRUE(FinishTurn());
    ComeBackAfter(engine::TimeSpan::Days(4));
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(Sees("Ended"));
    ComeBackAfter(engine::TimeSpan::Days(3));
    EXPECT_TRUE(GoOnTo(k_start));
}

// The camera goes on with the player while the collected token rises from its tile.
TEST_F(LiveEventJourneyOfBoardCollection, TokensSetOffFromTheirTileWhereverItIsSeenByThen) {
    BeginHunt(R"({"only": [6]})");
    const engine::Ref<BoardCollectionEventTileAttachmentMono> token = World().stage->Find<BoardCollectionEventTileAttachmentMono>().Get();
    ASSERT_TRUE(Roll(6));
    ASSERT_TRUE(Until([&] { return TheEvent().GetTotalProgress() > 0; }));
    const float near = 0.05f * static_cast<float>(Game().Engine().GetScreen().Size().x);
    const auto isOnToken = [&](const auto* icon) {
        return icon->IsActiveAndEnabled() &&
               glm::distance(glm::vec2(icon->Object().Position()), glm::vec2(token->GetTokenSpawnPosition())) < near;
    };
    ASSERT_TRUE(
        Until([&] { return !token || std::ranges::any_of(World().stage->FindAll<presentation::CurrencyStreamMono>(), isOnToken); }));
    EXPECT_TRUE(token) << "no token has set off from its tile";
}

TEST_F(LiveEventJourneyOfBoardCollection, TheEndOfAHuntGivesEveryRewardThatWaitsAlsoWhenTheProgressWasSeen) {
    BeginHunt();
    CollectUpTo(120);
    TheEvent().TryConsumeProgressChangeMessage();
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Ending));
    ASSERT_TRUE(TapThrough({"Claim", "ContinueTapDetected", "Continue"}, [&] { return Screen() == k_rewards; }));
    ASSERT_TRUE(FinishTurn());
    EXPECT_THAT(granted, testing::IsSupersetOf({"Money 60", "HouseHuntPouch 2", "Dice 3", "Money 400"}));
}

TEST_F(LiveEventJourneyOfBoardCollection, APouchAndTheGrandPrizeComeOverABoardThatStaysDark) {
    BeginHunt();
    CollectUpTo(120);
    const auto shownCoins = [&] { return Account().DeferredInventory().GetQuantity(account::InventoryTypeEnum::Money); };
    int timesDark = 0, coins = shownCoins(), coinsAtOnce = 0;
    bool isDark = false, isToOpenAgain = false;
    ASSERT_TRUE(TapThrough({"Claim", "ContinueTapDetected", "Continue"}, [&] {
        if (!std::exchange(isDark, Darkness(Stage()) > 0.5f) && isDark) ++timesDark;
        isToOpenAgain |= testing::Matches(testing::Contains("Money 400"))(granted) && Sees("Open");
        coinsAtOnce = std::max(coinsAtOnce, shownCoins() - std::exchange(coins, shownCoins()));
        return !granted.empty() && CanTap("Roll");
    }));
    EXPECT_THAT(granted, testing::IsSupersetOf({"HouseHuntPouch 2", "Money 400"}));
    EXPECT_EQ(timesDark, 1);
    EXPECT_FALSE(isToOpenAgain) << "the medallion offers to open an event that is just ending";
    EXPECT_LT(coinsAtOnce, 400) << "the grand prize is counted before it flies";
}

TEST_F(LiveEventJourneyOfBoardCollection, TheBarCountsFromWhatHeHasReachedWhenTheStudioMovesARewardPastHim) {
    BeginHunt();
    CollectUpTo(6);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return !granted.empty() && Screen() == k_idle; }));
    MoveGoal("HouseHunt", 6, 20);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(GoOnTo(k_start));
    EXPECT_TRUE(Sees("6/15"));
}

TEST_F(LiveEventJourneyOfBoardCollection, WhoHasWonTheGrandPrizeGetsTheRewardThatTheStudioAddsAfterwards) {
    BeginHunt();
    CollectUpTo(120);
    const auto hunt = Hold(TheEvent());
    ASSERT_TRUE(
        TapThrough({"Claim", "ContinueTapDetected", "Continue"}, [&] { return hunt->StateCategory() == EventStateCategory::Terminated; }));
    ASSERT_TRUE(FinishTurn());

    const std::string path = "events/HouseHunt/event.json";
    std::string file = engine::WriteJson(server.Content().ReadJson(path));
    const auto insertAfter = [&](const std::string& place, const std::string& added) {
        file.insert(file.find(place) + place.size(), added);
    };
    insertAfter(R"("goals":[)", R"({"type": "goal-v3", "rel": "goal-6", "data": {"rules": [{"collectable-item-rel": "tokens",
        "type": "collectible-item", "comparator": ">=", "formula-type": "constant-type", "values": [{"value": 126}]}]}},)");
    insertAfter(R"("rewards":[)", R"({"type": "reward-v2", "rel": "reward-6", "data": {"type": "goal", "reward-view-rel": "view",
        "rules": [{"comparator": "isGoalComplete", "goal-rel": "goal-6"}],
        "credits": [{"creditType": "Money", "currency": "Money", "quantity": 7}]}},)");
    server.Content().Put(path, file);
    Restart();
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    ASSERT_TRUE(FinishTurn());
    CollectUpTo(126);
    EXPECT_TRUE(TapThrough({"Claim", "ContinueTapDetected", "Continue"}, [&] { return std::ranges::count(granted, "Money 7") == 1; }));
    EXPECT_EQ(std::ranges::count(granted, "Money 400"), 1) << "the grand prize";
}

// The popup's progress bar takes three seconds for each tier.
TEST_F(LiveEventJourneyOfBoardCollection, WhoWaitsForNoBarClosesItAndHasHisRewards) {
    BeginHunt();
    CollectUpTo(9);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return Screen() == k_rewards && CanTap("Close"); }));
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(Until([&] { return Screen() == k_idle; }, 60));
    EXPECT_THAT(granted, ElementsAre("Money 60"));
    EXPECT_TRUE(HasSentWith(Game(), "event_interaction", R"("outcome": "PopupClosed")"));

    CollectUpTo(18);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return Screen() == k_rewards && CanTap("Close"); }));
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(Until([&] { return Screen() != k_rewards; }, 60)) << "the pouch comes next";
    ASSERT_TRUE(GoOnTo(k_rewards));
    SavePicture("BackFromThePouch");
    ASSERT_TRUE(Tap("Close"));
    ASSERT_TRUE(Until([&] { return Screen() == k_idle; }, 60));
    EXPECT_THAT(granted, testing::Contains("HouseHuntPouch 2"));
    EXPECT_FALSE(IsAnythingHeldBack());
}

TEST_F(LiveEventJourneyOfBoardCollection, AHuntRunsOutWithARewardUnclaimed) {
    BeginHunt();
    CollectUpTo(6);
    PassTime(engine::TimeSpan::Days(3));
    ASSERT_TRUE(Until([&] { return !granted.empty(); }));
    ASSERT_TRUE(WaitForEndReport(/*hasCompleted*/ false));
    EXPECT_THAT(granted, ElementsAre("Money 60"));
}

TEST_F(LiveEventJourneyOfBoardCollection, WithNothingLeftToClaimAHuntEndsWithoutAWord) {
    BeginHunt();
    CollectUpTo(6);
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(Until([&] { return !granted.empty() && Screen() == k_idle; }));
    PassTime(engine::TimeSpan::Days(3));
    const auto hunt = Hold(TheEvent());
    ASSERT_TRUE(Until([&] { return hunt->StateCategory() == EventStateCategory::Ending; }));
    WinLevel();
    std::set<std::string> screens;
    ASSERT_TRUE(TapThrough({"Claim", "ContinueTapDetected", "Continue", "Close"}, [&] {
        screens.insert(Screen());
        return hunt->StateCategory() == EventStateCategory::Terminated && Screen() == k_idle && CanTap("Roll");
    }));
    EXPECT_FALSE(screens.contains(k_rewards));
    EXPECT_THAT(granted, ElementsAre("Money 60"));
}

// An event that began after its end would also take the place of the next one.
TEST_F(LiveEventJourneyOfBoardCollection, AHuntThatIsOverDoesNotBeginWhenTheCalendarArrivesUnderAnOpenScreen) {
    ScheduleHunt(R"({"near": [2]})");
    GoToNextMonday();
    clock.Advance(engine::TimeSpan::Days(4));
    setup.isOnline = false;
    StartOnBoard([](account::GameAccount& account) { account.MatchGameProgress().SetLevelIndex(k_level); });
    ASSERT_TRUE(Tap("Settings"));
    Game().Network().SetOnline(true);
    ASSERT_TRUE(Until([&] { return Find("HouseHunt") != nullptr; }));
    Wait(3);
    EXPECT_EQ(TheEvent().StateCategory(), EventStateCategory::Loading);
    ASSERT_TRUE(Tap("Close"));
    EXPECT_TRUE(WaitUntilEventIs(EventStateCategory::Terminated));
}

TEST_F(LiveEventJourneyOfBoardCollection, AHuntThatIsLengthenedIntoTheNextTakesNoneOfItsTokensAway) {
    ScheduleHunt(R"({"near": [2], "far": [6], "back": [21, 22, 23, 26]})");
    Reschedule("HouseHunt", {{"every-days", 3}, {"listed-days-after", 9}});
    Begin();
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    ASSERT_TRUE(FinishTurn());
    // The backend must not hear of the event's end.
    server.AddFault({.path = "/events/", .method = "PUT", .times = -1, .status = 503});
    PassTime(engine::TimeSpan::Days(3));
    Service<account::MatchGameManagerService>().OnMatchStartEvent();  // as when the player begins a level
    ASSERT_TRUE(RefreshCatalog());
    ASSERT_TRUE(Until([&] { return TilesWithTokens().size() == 3; }));
    ASSERT_TRUE(FinishTurn());

    const auto isRunning = [&, running = Events().GetEventsInStateCategory(EventStateCategory::Active).begin()->first] {
        const EventPtr event = Events().GetEventById(running);
        return event && event->StateCategory() == EventStateCategory::Active && TilesWithTokens().size() == 3;
    };
    Reschedule("HouseHunt", {{"days", 5}});
    ASSERT_TRUE(RefreshCatalog());
    WinLevel();
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(Until(isRunning));
    for (const double days : {5., 5.5}) {
        Reschedule("HouseHunt", {{"days", days}});
        Restart();
        ASSERT_TRUE(WaitForEvents());
        ASSERT_TRUE(FinishTurn());
        EXPECT_TRUE(Until(isRunning)) << "after a restart, of " << days << " days";
    }
}

TEST_F(LiveEventJourneyOfBoardCollection, AVariationWearsItsOwnPicturesToItsEnd) {
    Schedule("HouseHunt", [](engine::Value& document) {
        document.Set("calendar", engine::ParseJson(R"({"first-day": 4, "days": 3, "every-days": 7, "listed-days-before": 4})"));
    });
    Schedule("BalloonParade");
    Begin();
    WinLevel();
    ASSERT_TRUE(WaitUntilEventIs(EventStateCategory::Active));
    ASSERT_TRUE(
        TapThrough({"Claim", "ContinueTapDetected", "Close", "OpenCollection"}, [&] { return Screen() == k_start && CanTap("Roll"); }));
    const auto banner = [&] { return World().stage->Find<FMBoardCollectionEventPopup>()->TitleBannerImage->GetSprite(); };
    EXPECT_EQ(banner()->Size(), glm::vec2(760, 190));
    EXPECT_EQ(World().stage->Find<BoardCollectionEventTileAttachmentMono>()->Object().Name(), "EventBalloon");
    const auto icons = Game().Engine().GetAssets().Load<rewards::InventoryItemSpriteAtlas>("Icons/InventoryItems");
    const EventCurrencyItem tokens = TheEvent().GetEventCurrencyItem();
    EXPECT_EQ(icons->GetSpriteForItem(tokens), TheEvent().ComponentProxyEvent().TryGetTokenImage()) << "one picture, from the cache";
    ASSERT_TRUE(FinishTurn());
    SavePicture("Balloons");

    PassTime(engine::TimeSpan::Days(3));
    ASSERT_TRUE(Tap("OpenCollection"));
    ASSERT_TRUE(GoOnTo("FSBoardCollectionEventEndPopup"));
    ASSERT_TRUE(FinishTurn());
    ASSERT_TRUE(WaitForEndReport(/*hasCompleted*/ false));

    // The next hunt brings no pictures of its own.
    PassTime(engine::TimeSpan::Days(1));
    ASSERT_TRUE(GoOnTo(k_start));
    EXPECT_NE(banner()->Size(), glm::vec2(760, 190));
    SavePicture("HuntAfterBalloons");
}

TEST_F(LiveEventJourneyOfBoardCollection, AnEventThatGoesWhileItsTokensFlyDoesNotHoldTheBoardUp) {
    BeginHunt();
    ASSERT_TRUE(Roll(6));
    ASSERT_TRUE(Until([&] { return TheEvent().GetTotalProgress() == 6; }));
    Events().Reset();
    ASSERT_TRUE(FinishTurn());
    EXPECT_THAT(TilesWithTokens(), testing::IsEmpty());
}

// A player who is taken to another tile can roll again before the tokens have arrived.
TEST_F(LiveEventJourneyOfBoardCollection, TokensThatAreStoppedOnTheirWayDoNotHoldTheBoardUp) {
    BeginHunt();
    ASSERT_TRUE(Roll(6));
    rewards::InventoryStreamService& streams = *World().inventoryStreamService;
    ASSERT_TRUE(Until([&] { return streams.NumberActiveStreamSequences() > 0; }));
    streams.StopAllActiveStreams();
    ASSERT_TRUE(FinishTurn());
}

TEST_F(LiveEventJourneyOfBoardCollection, ATileThatIsNamedTwiceLeavesOnlyThatEventOut) {
    Schedule("RailwayDig");
    ScheduleHunt(R"({"a": [1, 2], "b": [2]})");
    AllowError("Index 2 found in multiple groups");
    Begin();
    ASSERT_TRUE(WaitUntilIn("RailwayDig", EventStateCategory::Active));
    EXPECT_FALSE(Find("HouseHunt"));
}

}  // namespace
}  // namespace events
