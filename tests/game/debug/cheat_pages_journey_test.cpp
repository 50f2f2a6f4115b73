// What testers change in the menu, and how the game goes on with it.
#include <gmock/gmock.h>

#include "board_journey.h"
#include "engine/app/preferences.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "game/analytics/deep_links/deep_linking_service.h"
#include "kit/debug/debug_menu_page.h"
#include "match3/views/bridge/mono_debug_drawer.h"
#include "rules/account/facets/purchase_history.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/account/saving/game_account_snapshot_service.h"
#include "rules/board/board_info_service.h"
#include "rules/inventory/ad_tracker_service.h"
#include "rules/match_scene/levels/level_library.h"
#include "stand_ins/device/analytics/notification_centre.h"

namespace debug {
namespace {

using enum account::InventoryTypeEnum;
using testing::HasSubstr;

class CheatPagesJourney : public BoardJourney {
protected:
    CheatPagesJourney() { server.SetSwitch("debug-menu", true); }

    testing::AssertionResult Open(const std::string& topic, const std::string& page) {
        for (const std::string& button : {std::string("DebugMenuAccessButton"), topic, page}) {
            if (const auto tapped = Tap(button); !tapped) return tapped;
        }
        Wait(0.3f);
        SavePicture("Cheats " + page);
        return testing::AssertionSuccess();
    }
    testing::AssertionResult Leave() {
        for (const char* const button : {"Back", "Back", "Close"}) {
            if (const auto tapped = Tap(button); !tapped) return tapped;
        }
        return testing::AssertionSuccess();
    }
    // A row of the page that is open.
    engine::SceneObject& Row(const std::string& path) {
        for (DebugMenuPage* page : Game().Engine().GetStage().FindAll<DebugMenuPage>()) {
            if (!page->Object().IsActiveInHierarchy()) continue;
            if (const auto row = page->Object().FindChild("View/Rows/" + path)) return *row;
        }
        throw engine::Error("There is no row " + path);
    }
    void Enter(const std::string& row, const std::string& text) {
        auto& field = *Row(row).FindInChildren<engine::TextField>();
        field.SetText(text);
        field.EditEnded().Raise(text);
    }
    std::string Text(const std::string& row) { return Row(row).Find<engine::Label>()->Text(); }
};

TEST_F(CheatPagesJourney, ATesterGivesDiceAndWinsALevelFromTheList) {
    StartOnBoard();
    const int level = Account().MatchGameProgress().GetLevelIndex();
    ASSERT_TRUE(Open("Account", "Inventory"));
    for (int i = 0; i < 5; ++i) ASSERT_TRUE(Tap("More10"));
    EXPECT_EQ(Game().Count(Dice), k_dice + 50);
    ASSERT_TRUE(Leave());
    EXPECT_TRUE(Sees(std::to_string(k_dice + 50)));

    ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
    ASSERT_TRUE(Tap("EnterLevel"));
    ASSERT_TRUE(Game().WaitForLevel());
    ASSERT_TRUE(Open("Levels", "Level list"));
    ASSERT_TRUE(Tap("ValidateLevels"));
    ASSERT_TRUE(Tap("ToggleFilters"));
    const auto countLevels = [this] {
        const auto& levels = Row("Levels").Children();
        return std::ranges::count_if(levels, [](const engine::SceneObject* level) { return level->IsActive(); });
    };
    const auto all = countLevels();
    Row("Filters/MainLevels").FindInChildren<engine::Toggle>()->SetOn(true);
    EXPECT_EQ(countLevels(), Service<account::MatchGameManagerService>().MainLevels->TryGetLevelCount());
    EXPECT_LT(countLevels(), all) << "samples are no main levels";
    Enter("Filters/Name", "57");
    SavePicture("Cheats level filter");
    ASSERT_TRUE(Tap("ApplyFilters"));
    SavePicture("Cheats filtered levels");
    ASSERT_TRUE(Tap("DangerStartLevel"));
    const auto plays57 = [this] { return Game().Level().sessionService->LevelParameters().levelID == "Level_057"; };
    ASSERT_TRUE(Until([&] { return match_scene::MatchGameSceneMono::Instance() && plays57(); }));
    ASSERT_TRUE(Game().WaitForLevel());
    const auto countMarks = [this] {
        const auto& marks = Game().Engine().GetStage().Find<match3::MonoDebugDrawer>()->Object().Children();
        return std::ranges::count_if(marks, [](const engine::SceneObject* mark) { return mark->IsActive(); });
    };
    ASSERT_TRUE(Open("Levels", "Match game"));
    ASSERT_TRUE(Tap("Graphics"));
    ASSERT_TRUE(Tap("DangerLose"));
    ASSERT_TRUE(TapThrough({"CloseButtonPressed"}, [&] { return Screen() == "FSLevelLostPopup"; }));
    ASSERT_TRUE(WaitFor("FSLevelLostPopup"));
    auto& lives = Service<account::PlayerLivesService>();
    EXPECT_TRUE(lives.LivesFull()) << "nor is the level lost that was left for it";
    while (lives.TryDeductLife()) {
    }
    ASSERT_TRUE(Tap("LevelRetryButtonPressed"));
    ASSERT_TRUE(WaitFor("FSMatchGameSession")) << "it needs no life either";
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_TRUE(plays57());
    lives.RefillLives();
    const auto marks = countMarks();
    EXPECT_GT(marks, 0) << "the board's marks stay on";
    Game().Engine().GetInput().Send({.kind = engine::InputKind::KeyDown, .number = 'm'});
    Wait(0.1f);
    EXPECT_GT(countMarks(), marks) << "possible moves";
    SavePicture("Cheats board marks");
    Game().Engine().GetInput().Send({.kind = engine::InputKind::KeyUp, .number = 'm'});

    ASSERT_TRUE(Open("Levels", "Match game"));
    ASSERT_TRUE(Tap("Graphics"));
    Wait(0.1f);
    EXPECT_EQ(countMarks(), 0);
    ASSERT_TRUE(Tap("Regulator"));
    ASSERT_TRUE(Leave());
    Wait(0.3f);
    SavePicture("Cheats regulator");
    ASSERT_TRUE(Open("Levels", "Match game"));
    ASSERT_TRUE(Tap("DangerWin"));
    ASSERT_TRUE(TapThrough({"LevelWonPopupDismissed", "SkipHeroMode", "Claim"}, [&] { return Screen() == k_idle; }));
    EXPECT_EQ(Account().MatchGameProgress().GetLevelIndex(), level);

    ASSERT_TRUE(Tap("LevelEntryButtonPressed"));
    ASSERT_TRUE(Tap("EnterLevel"));
    ASSERT_TRUE(Game().WaitForLevel());
    EXPECT_EQ(Game().Level().sessionService->LevelParameters().levelIndex, level) << "the player's own";
    Game().ReachObjectives();
    EXPECT_TRUE(Until([&] { return Account().MatchGameProgress().GetLevelIndex() == level + 1; }));
}

TEST_F(CheatPagesJourney, ATesterBringsASaveIntoAConflict) {
    StartOnBoard();
    ASSERT_TRUE(Open("Account", "Saved game"));
    EXPECT_THAT(Text("Information"), HasSubstr("GACMS Conflict State: NoConflictSuspected"));
    ASSERT_TRUE(Tap("SaveAccount"));
    Wait(2);
    Account().MatchGameProgress().SetLevelIndex(8);
    ASSERT_TRUE(Tap("DangerScrambleETag"));
    ASSERT_TRUE(Tap("SaveAccount"));
    ASSERT_TRUE(Leave());

    constexpr const char* k_keepDevice = "Option0";
    ASSERT_TRUE(TapThrough({"Claim"}, [&] { return CanTap(k_keepDevice); }));
    SavePicture("Cheats conflict");
    ASSERT_TRUE(Tap(k_keepDevice));
    ASSERT_TRUE(Tap("OK"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Account().MatchGameProgress().GetLevelIndex(), 8);
    EXPECT_EQ(Service<account::GameAccountConflictMonitoringService>().ConflictState(),
              account::GameAccountConflictStateEnum::NoConflictSuspected);
}

TEST_F(CheatPagesJourney, ATesterPlaysASnapshotAndThenANewGame) {
    StartOnBoard();
    Game().Set(Money, 4321);
    ASSERT_TRUE(Open("Account", "Saved game"));
    ASSERT_TRUE(Tap("SaveSnapshot"));
    ASSERT_TRUE(Leave());
    Game().Set(Money, 7);

    // Under the running game, and as the page does it.
    ASSERT_TRUE(Service<account::GameAccountSnapshotService>().TryLoadSnapshotFromPersistentStorage());
    EXPECT_EQ(Game().Count(Money), 4321);
    ASSERT_TRUE(PlayTurn(5));
    EXPECT_EQ(Game().Count(Dice), k_dice - 1);
    ASSERT_TRUE(Open("Account", "Saved game"));
    ASSERT_TRUE(Tap("DangerLoadSnapshot"));
    EXPECT_TRUE(Game().Engine().IsQuitting());
    Start();
    ASSERT_TRUE(FinishTurn());
    EXPECT_EQ(Game().Count(Money), 4321);
    EXPECT_EQ(Game().Count(Dice), k_dice);

    Account().MatchGameProgress().SetLevelIndex(9);
    ASSERT_TRUE(Open("Account", "Saved game"));
    ASSERT_TRUE(Tap("DangerDeleteSave"));
    ASSERT_TRUE(Until([&] { return Screen() == "FSMatchGameSession"; })) << "where every new player begins";
    EXPECT_EQ(Account().MatchGameProgress().GetLevelIndex(), 1);
    EXPECT_GT(Game().Count(Lives), 0);
}

TEST_F(CheatPagesJourney, ATesterSetsThePlayersProgress) {
    StartOnBoard();
    ASSERT_TRUE(Open("Account", "Progress"));
    Enter("Level", "-3");
    EXPECT_EQ(Account().MatchGameProgress().GetLevelIndex(), 1);
    Enter("Level", "12");
    EXPECT_THAT(Text("Account"), HasSubstr(R"("MGP_LevelIndex": 12)"));
    Enter("Board", "1000");
    EXPECT_TRUE(Service<board::BoardInfoService>().LoadBoardInfo(Account().Board().GetBoardIndex())) << "the last board";
    Enter("Board", "0");
    EXPECT_EQ(Account().Board().GetBoardIndex(), 0);

    // The account keeps the barrier only while it is told to.
    auto& endOfContent = Service<account::EndOfContentService>();
    const auto stored = [&] { return Account().Ints().TryGetValue("EocBarrierOverride"); };
    Enter("Barrier", "30");
    EXPECT_EQ(endOfContent.EndOfContentBarrierLevel(), 30);
    EXPECT_FALSE(stored());
    Row("KeepBarrier").Find<engine::Toggle>()->SetOn(true);
    EXPECT_EQ(stored(), 30);
    ASSERT_TRUE(Tap("SkipToBarrier"));
    EXPECT_EQ(Account().MatchGameProgress().GetLevelIndex(), 30);
    Row("KeepBarrier").Find<engine::Toggle>()->SetOn(false);
    EXPECT_FALSE(stored());
}

TEST_F(CheatPagesJourney, ATesterAddsAPurchaseAndFollowsADeepLink) {
    StartOnBoard();
    ASSERT_TRUE(Open("Shop and adverts", "Purchases"));
    for (const char* const amount : {"much", "nan", "4.99"}) {
        Enter("Amount", amount);
        ASSERT_TRUE(Tap("AddPurchase"));
    }
    EXPECT_EQ(Account().PurchaseHistory().GetNumTimesPackIDPurchased("test_purchase_4.99"), 1);
    EXPECT_EQ(Account().PurchaseHistory().GetNumPurchases(), 1);
    EXPECT_THAT(Text("History"), testing::MatchesRegex(R"(0\)  time: ../../.... ..:..: tx:0  pack: test_purchase_4.99  .*)"));
    ASSERT_TRUE(Leave());
    ASSERT_TRUE(Open("Shop and adverts", "Sales"));
    ASSERT_TRUE(Leave());

    ASSERT_TRUE(Open("Device", "Deep link"));
    const auto fields = Row("Parameters").FindAllInChildren<engine::TextField>();
    ASSERT_EQ(fields.size(), 20u);
    fields[2]->SetText("deep_link_value");
    fields[3]->SetText("FullShop");
    fields[4]->SetText("nothing");
    ASSERT_TRUE(Leave());
    EXPECT_EQ(Game().Engine().GetPreferences().GetText("DebugDeepLinkData"), R"({"deep_link_value":"FullShop"})");
    Start();
    EXPECT_TRUE(TapThrough({"Claim"}, [&] { return Screen().find("Shop") != std::string::npos; })) << "the link leads there";
}

TEST_F(CheatPagesJourney, ATesterCopiesTheIdentityAndSchedulesANotification) {
    StartOnBoard();
    ASSERT_TRUE(Open("Account", "Player identity"));
    ASSERT_TRUE(Tap("CopyRemovalToken"));
    const std::string token = Game().Engine().GetInput().Clipboard();
    EXPECT_FALSE(token.empty());
    EXPECT_FALSE(Sees(token)) << "it is as good as a password";
    ASSERT_TRUE(Tap("CopyId"));
    EXPECT_TRUE(Sees(Game().Engine().GetInput().Clipboard()));
    ASSERT_TRUE(Leave());

    ASSERT_TRUE(Open("Device", "Notifications"));
    EXPECT_TRUE(Sees("Schedule notification 1 minutes from now"));
    ASSERT_TRUE(Tap("ScheduleNotification"));
    EXPECT_TRUE(Sees("Scheduled notification for"));
    SavePicture("Cheats scheduled notification");
    Game().PutAway();
    const auto& scheduled = Game().Device().analytics.notificationCentre->Scheduled();
    EXPECT_EQ(std::ranges::count(scheduled, "Test", [](const auto& each) { return each.channelId; }), 1) << "though it is due so soon";
}

TEST_F(CheatPagesJourney, ATesterWatchesAnAdvert) {
    setup.hasAdverts = true;
    StartOnBoard([](account::GameAccount& account) { account.Bools().Set("ads_HSTACP", true); });
    ASSERT_TRUE(Open("Shop and adverts", "Adverts"));
    ASSERT_TRUE(Tap("CheckAvailability"));
    EXPECT_TRUE(Sees("AdLottery is ready"));
    ASSERT_TRUE(Tap("ShowAd"));
    SavePicture("Cheats advert");
    ASSERT_TRUE(Tap("Watch"));
    EXPECT_TRUE(Until([&] { return Service<inventory::AdTrackerService>().DataModel().AdsSeenWhy.Contains("DebugMenu"); }));
}

}  // namespace
}  // namespace debug
