/*
 * Plays through the testers' debug menu on the running game, pressing its buttons and then
 * checking the account, the token, the bot or the open screen. Tests share one fixture, which
 * starts a board, opens a menu page by its title and looks up boards and the bot. Steps that later
 * steps rest on use ASSERT and end the test at once, while plain checks use EXPECT and let it go
 * on. Results that take game time are polled with Until or WaitFor, and a started turn is closed
 * with FinishTurn before the next action.
 */
#include "app/qa/autobot/autobot_service.h"
#include "board_journey.h"
#include "game/debug/test_scene_launcher_debug_page.h"
#include "game/framework/game_transition_service.h"
#include "game/world/autobot/board_auto_bot.h"
#include "game/world/city/building_marker_service.h"
#include "game/world/flow/small_popups.h"
#include "rules/account/game_account.h"
#include "rules/analytics/notices/notice.h"
#include "rules/board/board_info_service.h"
#include "rules/board/runtime/board_service.h"
#include "services/debug/debug_menu.h"
#include "services/debug/debug_menu_service.h"

namespace {

class DebugJourneyOfTheBoard : public BoardJourney {
protected:
    // GoogleTest builds a new fixture for each test, so the switch is on before any test body
    // starts the board.
    DebugJourneyOfTheBoard() { server.SetSwitch("debug-menu", true); }

    // The loaded board is dereferenced unchecked, so the index must be one the service knows.
    // Indexes start at 0, and the last is BoardCount() - 1.
    const board::IBoardInfo& BoardOf(int index) { return *Service<board::BoardInfoService>().LoadBoardInfo(index); }
    // Looks the bot up anew on each call and dereferences the result, so a bot must already be on
    // the stage. The tests call this only after opening the "Dice and bot" page.
    world::BoardAutoBot& Bot() { return *Game().Engine().GetStage().Find<world::BoardAutoBot>(); }
};

TEST_F(DebugJourneyOfTheBoard, ATesterMovesPastGoBuildsForAGroupAndPlaysACard) {
    StartOnBoard({}, 38);
    ASSERT_TRUE(OpenPage("Dice and bot"));
    ASSERT_TRUE(Tap("DebugDice"));
    ASSERT_TRUE(LeaveMenu());
    SavePicture("DebugDice");
    ASSERT_TRUE(Tap("Die5"));
    ASSERT_TRUE(WaitFor("FSGo"));  // the token passes Go on its way
    // The token starts on tile 38 of 40, so a five gives 38 + 5 = 43, which wraps to tile 3. The
    // labels are those of the screens that passing Go may put in the way.
    ASSERT_TRUE(TapThrough({"Spin", "Claim", "Close"}, [&] { return TokenTile() == 3; }));
    // The die is locked while its own turn runs and comes back once the turn is finished.
    EXPECT_FALSE(CanTap("Die5"));
    ASSERT_TRUE(FinishTurn());
    EXPECT_TRUE(CanTap("Die5"));

    const board::IPropertyGroupInfo& red = *BoardOf(0).TryGetPropertyGroupInfo(board::PropertyGroupColorEnum::Red);
    ASSERT_TRUE(OpenPage("Buildings"));
    ASSERT_TRUE(Press("DangerRed"));
    EXPECT_TRUE(Account().PropertyPortfolio().HasPropertyGroupAtCurrentLevel(red));
    // The account owns the group at once, but the markers appear later, so this check has to wait.
    ASSERT_TRUE(Until([&] { return World().buildingMarkerService->NumberActiveControllers() > 0; })) << "nothing is built";
    EXPECT_FALSE(CanTap("Roll"));
    ASSERT_TRUE(FinishTurn());

    // Read before the card is played, because the expected tile is counted from here. The card
    // moves three tiles on, and the remainder covers a pass over Go: from 38 it would lead to 1.
    const int start = TokenTile();
    ASSERT_TRUE(OpenPage("Chance cards"));
    ASSERT_TRUE(Tap("DangerChanceCard"));  // the first card of the list, "Tailwind"
    ASSERT_TRUE(Until([&] { return TokenTile() == (start + 3) % 40; }));
    ASSERT_TRUE(FinishTurn());
}

TEST_F(DebugJourneyOfTheBoard, ATesterStartsAndStopsTheBot) {
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Dice and bot"));
    EXPECT_FALSE(Bot().IsEnabled());
    ASSERT_TRUE(Tap("DangerBot"));
    Wait(0.2f);
    SavePicture("BotPlays");
    // A second roll shows that the bot finishes a turn and begins another by itself.
    ASSERT_TRUE(Until([&] { return Bot().NumberRolls() >= 2; }));
    // This flag is static and so is not tied to one bot or page. It must go on with the bot and
    // off with it, as checked again below.
    EXPECT_TRUE(board::BoardInfoService::ShouldLoopBoards);

    // The testers' menu is built anew while the bot plays, and must still be able to stop the bot.
    Game().Engine().GetStage().Find<debug::DebugMenu>()->Init(Service<debug::DebugMenuService>().Settings(), {});
    // The page is left and opened again so that the next tap lands on a button of the rebuilt
    // menu.
    ASSERT_TRUE(LeaveMenu());
    ASSERT_TRUE(OpenPage("Dice and bot"));
    ASSERT_TRUE(Tap("DangerBot"));
    EXPECT_FALSE(Bot().IsEnabled());
    EXPECT_FALSE(board::BoardInfoService::ShouldLoopBoards);
    // Rebuilding the menu must find the running bot again; a second one would go on playing after
    // the first was stopped.
    EXPECT_EQ(Game().Engine().GetStage().FindAll<world::BoardAutoBot>().size(), 1u);

    // The test of a whole board can also begin while the bot plays already.
    ASSERT_TRUE(Tap("DangerBot"));
    Account().Board().SetBoardIndex(2);
    ASSERT_TRUE(LeaveMenu());
    ASSERT_TRUE(OpenPage("Dice and bot"));
    ASSERT_TRUE(Press("DangerBoardTest"));
    // The board test needs both the bot and the exclusive property mode on. After a stop, the
    // checks below demand that both are off, so one left on fails them.
    EXPECT_TRUE(Bot().IsEnabled() && world::BoardAutoBot::GetExclusivePropertyMode());
    const auto& board = BoardOf(2);
    ASSERT_TRUE(Until([&] { return Account().PropertyPortfolio().GetTotalNumberOfPropertiesOwnedAtCurrentLevel(board) >= 2; }));
    ASSERT_TRUE(OpenPage("Dice and bot"));
    EXPECT_TRUE(Sees("STOP"));
    ASSERT_TRUE(Press("DangerBoardTest"));
    EXPECT_TRUE(Sees("START"));
    EXPECT_FALSE(Bot().IsEnabled() || world::BoardAutoBot::GetExclusivePropertyMode());

    // The bot's own switch ends the test as well.
    ASSERT_TRUE(Press("DangerBoardTest"));
    ASSERT_TRUE(Until([&] { return Bot().NumberRolls() >= 1; }));
    ASSERT_TRUE(OpenPage("Dice and bot"));
    ASSERT_TRUE(Press("DangerBot"));
    EXPECT_TRUE(Sees("START"));
    EXPECT_FALSE(Bot().IsEnabled() || world::BoardAutoBot::GetExclusivePropertyMode());
}

TEST_F(DebugJourneyOfTheBoard, TheBotLeavesWhatComesUnasked) {
    StartOnBoard();
    const auto notice = std::make_shared<analytics::Notice>(Account().AccountNotices(), "Sorry");
    notice->Title = "Sorry!";
    notice->Body = "The trains were late yesterday.";
    Account().AccountNotices().TryStoreNotice(notice, true);
    Service<framework::GameTransitionService>().LoadSceneWithTransition(framework::SceneNames::k_world);
    // The bot is created only once the notice is on screen, so a roll proves that it got past the
    // notice.
    ASSERT_TRUE(WaitFor("FSOfferDerivedNotice"));
    auto& bot = world::BoardAutoBot::Create(Stage());
    bot.SetEnabled(true);
    EXPECT_TRUE(Until([&] { return bot.NumberRolls() > 0; }));

    // The bot is switched off first so that it doesn't play on while the test finishes the turn
    // and puts up the next screen.
    bot.SetEnabled(false);
    ASSERT_TRUE(FinishTurn());
    world::WorldSceneMono::Instance()->GetFlowStack().Push(World().life->New<world::FSLevelsContentCompleted>(World()));
    ASSERT_TRUE(WaitFor("FSLevelsContentCompleted"));
    bot.SetEnabled(true);
    EXPECT_TRUE(Until([&] { return bot.NumberRolls() > 0; }));
}

TEST_F(DebugJourneyOfTheBoard, TheLevelBotFindsItsWayOutOfAMenu) {
    StartOnBoard();
    ASSERT_TRUE(Tap("ProfileButtonPressed"));
    // Waits until the menu has really replaced the idle board; otherwise the bot could start
    // without a menu to leave.
    ASSERT_TRUE(Until([&] { return Screen() != k_idle; }));
    const int level = Account().MatchGameProgress().GetLevelIndex();
    auto& bot = Service<qa::AutobotService>();
    bot.Settings().mode = qa::AutobotGameplayMode::Skip;
    bot.Settings().iterationStartLevel = level;
    // The range reaches ten levels on, but the test needs only one: starting at level 4, it passes
    // on reaching 5.
    bot.Settings().iterationEndLevel = level + 10;
    bot.Start();
    EXPECT_TRUE(Until([&] { return Account().MatchGameProgress().GetLevelIndex() > level; }));
}

TEST_F(DebugJourneyOfTheBoard, ATesterComesToTheLastDeedOfTheLastBoard) {
    StartOnBoard();
    ASSERT_TRUE(OpenPage("Dice and bot"));
    ASSERT_TRUE(Press("DangerSkip"));
    ASSERT_TRUE(LeaveMenu());
    const int lastBoard = Service<board::BoardInfoService>().BoardCount() - 1;
    EXPECT_EQ(Account().Board().GetBoardIndex(), lastBoard);
    EXPECT_EQ(Account().PropertyPortfolio().PropertiesUntilCompletion(BoardOf(lastBoard)), 1);
    // One deed is missing and the board stands one level below its target, so with a target of 5
    // the level here is 4.
    EXPECT_EQ(Account().PropertyPortfolio().GetBoardLevel(BoardOf(lastBoard)), BoardOf(lastBoard).TargetPropertyLevel() - 1);
    // The account changes at once, while the scene still has to show the new board.
    ASSERT_TRUE(Until([&] { return Screen() == k_idle && World().boardService->IsCurrentBoardShown(); }));
}

TEST_F(DebugJourneyOfTheBoard, ATesterBringsUpTheBoardsScreens) {
    StartOnBoard();
    Game().Set(account::InventoryTypeEnum::Money, 1000);  // enough to pay the toll
    // Only the first entry names std::pair. It fixes the element type for the list, and the bare
    // braces after it convert to that type.
    for (const auto& [button, screen] : {std::pair("LaunchTaxPopup", "FSTaxPopup"),
                                         {"LaunchFreeParkingPopup", "FSFreeParkingPopup"},
                                         {"LaunchGoPopup", "FSAvatarTeleport"},
                                         {"GoToTreasureCrate", "FSPropertyTile"},
                                         {"GoToJail", "FSGoToJailTileHerald"},
                                         {"LaunchSetCompletePopup", "FSCollectionComplete"},
                                         {"LaunchRateUsPopup", "FSRateUsPopup"},
                                         {"LaunchBoardCompletePopup", "FSBoardComplete"}}) {
        SCOPED_TRACE(button);
        ASSERT_TRUE(OpenPage("Board screens"));
        ASSERT_TRUE(Press(std::string("Danger") + button));
        ASSERT_TRUE(WaitFor(screen));

        // During a turn the page's buttons do nothing.
        ASSERT_TRUE(OpenPage("Board screens"));
        ASSERT_TRUE(Press("DangerGoToJail"));
        // The page still being open is the sign that the press was ignored.
        EXPECT_TRUE(Sees("Board screens"));
        ASSERT_TRUE(LeaveMenu());
        // This popup is closed by its own button before the turn is finished.
        if (Screen() == "FSRateUsPopup") ASSERT_TRUE(Tap("CloseButtonPressed"));
        ASSERT_TRUE(FinishTurn());
    }
    // Completing the board moved the account from board 0 to board 1, so the property below is
    // looked up on board 1.
    EXPECT_EQ(Account().Board().GetBoardIndex(), 1);

    ASSERT_TRUE(OpenPage("Properties"));
    ASSERT_TRUE(Tap("DangerProperty"));
    ASSERT_TRUE(WaitFor("FSPropertyTile"));
    EXPECT_TRUE(Account().PropertyPortfolio().HasPropertyAtCurrentLevel(*BoardOf(1).GetPropertyGroupInfo(0)->GetPropertyInfo(0)));
    ASSERT_TRUE(FinishTurn());
    // The card's reward flies to its counter over the idle board.
    const auto riches = [&] { return Game().Count(account::InventoryTypeEnum::Money) + Game().Count(account::InventoryTypeEnum::Dice); };
    const int before = riches();
    ASSERT_TRUE(OpenPage("Treasure crate cards"));
    ASSERT_TRUE(Tap("DangerTreasureCrateCard"));
    ASSERT_TRUE(Until([&] { return riches() > before; }));
    ASSERT_TRUE(FinishTurn());
}

TEST_F(DebugJourneyOfTheBoard, ATesterGoesToATestSceneAndBack) {
    StartOnBoard();
    engine::Stage& stage = Game().Engine().GetStage();
    ASSERT_TRUE(OpenPage("Scenes"));
    const auto page = stage.Find<debug::TestSceneLauncherDebugPage>();
    // Called on the page itself to choose a scene by name, whereas the button tapped later is
    // simply the first in the list.
    page->LoadScene("SharedStateTest");
    ASSERT_TRUE(Until([&] { return Sees("Shared states"); }));
    // The menu must open inside the test scene too, as it is the way back to the board.
    ASSERT_TRUE(OpenPage("Scenes"));
    ASSERT_TRUE(Tap("DangerScene"));  // the first scene of the list, "WorldScene"
    ASSERT_TRUE(WaitFor(k_idle));
}

}  // namespace
