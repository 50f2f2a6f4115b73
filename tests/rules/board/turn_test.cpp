/*
 * Checks single turns and the services around them on a headless board: walks and teleports, the
 * order and time of tile events, how dice are biased, what survives a restart, and how a board's
 * status is fetched and applied. Tile events are read from a TileDiary as lines such as "Entered
 * 39". The action service belongs to the app, so what a test sets there isn't tied to the scene
 * that LoadScene or PutTokenOn replaces.
 */
#include "rules/account/facets/ftue_sequences.h"
#include "rules/board/backend/board_status_service.h"
#include "rules/board/board_fixture.h"
#include "rules/board/framework/board_signals.h"
#include "rules/tutorial/game_account_ftue_progress.h"

namespace board {
namespace {

using account::InventoryTypeEnum;
using testing::ElementsAre;

TEST_F(BoardRules, AWalkPastGoHoldsThereAndTellsOfEveryTileInOrder) {
    game->PutTokenOn(38);
    TileDiary diary(*game);
    BoardTraversal& traversal = game->Service().BoardTraversalStrategy();
    // Holds the walk at the line for passing Go and lets it run at any other, since the same call
    // sets the pause both ways.
    diary.afterLine = [&](const std::string& line) { traversal.SetPauseState(line == "Passed 0"); };

    const auto walk = game->Service().MainController().MoveAvatarAsync(3);
    game->Step();
    EXPECT_THAT(diary.lines, ElementsAre("Exited 38", "Entered 39", "Passed 39", "Exited 39", "Entered 0", "Passed 0"));
    // From 38, three steps lead over 39 and 0 to 1. The target is known while the walk is held,
    // but the saved position stays at 38 until the token stops.
    EXPECT_EQ(game->Service().AvatarModel().DestinationTileId, 1);
    EXPECT_EQ(game->Service().GetPlayerTokenPositionOnCurrentBoard(), 38);

    diary.lines.clear();
    traversal.SetPauseState(false);
    game->Finish(walk);
    EXPECT_THAT(diary.lines, ElementsAre("Exited 0", "Entered 1", "Stopped 1"));
    EXPECT_EQ(game->Service().GetPlayerTokenPositionOnCurrentBoard(), 1);
    EXPECT_EQ(game->Scene().views.token.finishedWalks, 1);
}

TEST_F(BoardRules, AnAbortedWalkStopsNowhereAndDoesNotEndTheNext) {
    game->Scene().views.token.seconds = 0.1f;
    TileDiary diary(*game);
    BoardController& controller = game->Service().MainController();
    const auto walk = controller.MoveAvatarAsync(5);
    while (game->TokenTile() < 1) game->Step();
    controller.AbortMoveAvatar();
    game->Finish(walk);
    // The token was on its way to tile 2, which it entered without stopping, so it still counts as
    // on tile 1. The next walk of one step therefore ends on 2.
    EXPECT_EQ(diary.lines.back(), "Entered 2");
    EXPECT_EQ(game->TokenTile(), 1);
    EXPECT_EQ(game->Scene().views.token.finishedWalks, 0);

    game->Finish(controller.MoveAvatarAsync(1));
    EXPECT_EQ(diary.lines.back(), "Stopped 2");
}

TEST_F(BoardRules, ThePlainTraversalWalksTheSameWay) {
    game->PutTokenOn(39);
    TileDiary diary(*game);
    ForwardTraversal plain;
    game->Service().MainController().SetTraversalStrategy(plain);
    game->Finish(game->Service().MainController().MoveAvatarAsync(2));
    EXPECT_THAT(diary.lines, ElementsAre("Exited 39", "Entered 0", "Passed 0", "Exited 0", "Entered 1", "Stopped 1"));
    EXPECT_EQ(game->Service().BoardPresenter().GetDistanceBetweenTiles(38, 2), 4);
    // The plain traversal lives only in this test, so the controller gets back the scene's own one
    // before the local is gone.
    game->Service().MainController().SetTraversalStrategy(game->Service().BoardTraversalStrategy());
}

TEST_F(BoardRules, ATeleportEntersItsTileOnTimeWhileJailKeepsTheTokenHiddenUntilThen) {
    game->Scene().views.token.seconds = 0.2f;
    TileDiary diary(*game);
    std::vector<std::string> timed;
    double start = game->Engine().Time().Now();
    diary.afterLine = [&](const std::string& line) {
        timed.push_back(fmt::format("{} at {:.1f}", line, game->Engine().Time().Now() - start));
    };
    BoardController& controller = game->Service().MainController();
    const BoardPresenter& tiles = game->Service().BoardPresenter();

    // Waits end on whole frames. Small ones keep the error of several waits in a row below the
    // tenth that the times are printed with.
    game->secondsOfStep = 0.01f;
    game->Finish(controller.TeleportAvatarAsync(*tiles.GetTile(12)));
    // A teleport reports the stop before the entry, and jail below the other way round.
    EXPECT_THAT(timed, ElementsAre("Exited 0 at 0.0", "Stopped 12 at 0.4", "Entered 12 at 1.2"));
    EXPECT_EQ(game->Scene().views.token.Forward(), glm::vec3(1, 0, 0));

    timed.clear();
    start = game->Engine().Time().Now();
    int tileWhileHidden = -1;
    game->Finish(controller.SendAvatarToJailAsync(*tiles.GetTile(10), [&] {
        tileWhileHidden = game->TokenTile();
        return engine::GameSeconds(0.3f);
    }));
    EXPECT_THAT(timed, ElementsAre("Exited 12 at 0.0", "Entered 10 at 1.8", "Stopped 10 at 2.0"));
    EXPECT_EQ(tileWhileHidden, 12);
}

TEST_F(BoardRules, TheTutorialsTotalsComeFirstAndAreDoublesOnlyWhereTheyMustBe) {
    // Two dice can't make 30, so the last total is brought down to 12. A total of 4 has to come as
    // 1 and 3, since 2 and 2 would be a double; only 2 and 12 leave no other choice. Repeating 4
    // and 8 makes it less likely that doubles are missing by luck.
    game->Account().CreateFixedFTUESequences({.DiceRollSequence = {2, 4, 4, 4, 8, 8, 8, 12, 30}, .GoSpinnerSequence = {37}});
    BiasableDiceRoller& roller = game->Service().DiceRoller();
    for (const int total : {2, 4, 4, 4, 8, 8, 8, 12, 12}) {
        roller.RollDice();
        const std::vector<int>& shown = game->Scene().views.cup.shown;
        EXPECT_EQ(shown.at(0) + shown.at(1), total);
        EXPECT_EQ(roller.DiceRollsIdentical(), total == 2 || total == 12);
    }
    EXPECT_EQ(game->Scene().actions.BeginSelectSpinnerProperty().Result()->IndexOnBoard(), 37);

    roller.SetNumDice(3);
    roller.RollDice();
    const std::vector<int>& shown = game->Scene().views.cup.shown;
    EXPECT_THAT(shown, ElementsAre(testing::Gt(0), testing::Gt(0), testing::Gt(0)));
    EXPECT_EQ(roller.RolledAmount(), shown.at(0) + shown.at(1) + shown.at(2));
}

TEST_F(BoardRules, APlayerWhoLacksOneDeedAndIsLateIsLedToIt) {
    GiveDeedsButOne();
    game->Account().Board().Stats.SetStat(account::CurrentActiveBoardStatsEnum::DiceRolled, 200);
    // From 33, a total of 8 leads to 41, which is tile 1 on a board of 40. That is where the one
    // missing deed lies.
    game->PutTokenOn(33);
    game->Scene().actions.ExclusivePropertyMode = true;
    for (int roll = 0; roll < 20; ++roll) {
        game->Service().DiceRoller().RollDice();
        EXPECT_EQ(game->Service().DiceRoller().RolledAmount(), 8);
    }

    // The debug level takes the place of the level that the game would choose. The same tile then
    // has to give at least five different totals in 20 rolls.
    game->Scene().actions.DebugBiasingLevel = BiasingLevelEnum::Essential;
    std::set<int> totals;
    for (int roll = 0; roll < 20; ++roll) {
        game->Service().DiceRoller().RollDice();
        totals.insert(game->Service().DiceRoller().RolledAmount());
    }
    EXPECT_GT(totals.size(), 4u);
}

struct OpponentOnTile4 : IBoardOpponents {
    bool IsActive() const override { return true; }
    bool ExtraDieAvailable() const override { return true; }
    void SetExtraDieAvailable(bool) override {}
    bool CanPlayerOvertakeOpponent() const override { return canMeet; }
    engine::List<int> OpponentTileIndices() const override { return {4}; }
    bool canMeet = false;
};

TEST_F(BoardRules, SoonAfterAMeetingTheThirdDieLeadsToNoOtherOpponent) {
    constexpr int k_wayToHim = 11;
    // 4 + 40 - 11 is tile 33, from where 11 steps go over Go to tile 4.
    game->PutTokenOn(4 + game->Info().TileCount() - k_wayToHim);
    OpponentOnTile4 opponent;
    game->Scene().actions.SetOpponents(opponent);
    // Without biasing, as in the league, any total can come up.
    game->Scene().actions.GameBiasingLevel = BiasingLevelEnum::Disabled;
    for (const bool canMeet : {false, true}) {
        opponent.canMeet = canMeet;
        bool isLedToHim = false;
        for (int roll = 0; roll < 100; ++roll) {
            game->Service().DiceRoller().SetNumDice(3);
            game->Service().DiceRoller().RollDice();
            const std::vector<int>& shown = game->Scene().views.cup.shown;
            const int two = shown.at(0) + shown.at(1);
            // Counts a roll where the third die decides: two dice of 9 and a third of 2 reach him
            // with 11. Two dice of 10 don't count, because even a third die of 1 would reach him.
            isLedToHim |= two + 1 < k_wayToHim && two + shown.at(2) >= k_wayToHim;
        }
        EXPECT_EQ(isLedToHim, canMeet);
    }
    // The action service outlives this test's opponent, so it has to let go of him here.
    game->Scene().actions.SetOpponents(nullptr);
}

TEST_F(BoardRules, AGameKilledInMidWalkStartsAgainWhereItLastStoppedWithNothingGivenTwice) {
    game->Set(InventoryTypeEnum::Dice, 5);
    game->PutTokenOn(37);
    // 37 + 4 is 41, so the first turn passes Go, where the spinner gives tile 6, and ends on tile
    // 1.
    game->Account().CreateFixedFTUESequences({.DiceRollSequence = {4, 5}, .GoSpinnerSequence = {6}});
    ASSERT_TRUE(HeadlessPlayer(*game).TryPlayTurn());  // brings a deed from Go, and the one on tile 1
    game->Account().SaveOnDevice();
    const int money = game->Count(InventoryTypeEnum::Money);
    const auto deeds = [&] { return game->Account().PropertyPortfolio().GetTotalNumberOfPropertiesOwnedAtCurrentLevel(game->Info()); };
    ASSERT_EQ(deeds(), 2);

    for (const bool savesOnTheWay : {false, true}) {
        // Set in each round, as Restart builds new views whose token takes no time.
        game->Scene().views.token.seconds = 0.1f;
        ASSERT_TRUE(game->Service().RollActionPurchaseHandler().TryHandleRollActionPurchase());
        const auto walk = game->Service().MainController().MoveAvatarAsync(6);
        while (game->TokenTile() < 4) game->Step();
        ASSERT_FALSE(walk.IsCompleted());
        // Even a save in the middle of the walk must not make the loss of the die or the new place
        // last, since the roll isn't settled yet.
        if (savesOnTheWay) game->Account().SaveOnDevice();

        Restart();
        EXPECT_EQ(game->TokenTile(), 1);
        EXPECT_EQ(game->Scene().views.token.Position(), glm::vec3(1, 0, 0));
        EXPECT_EQ(game->Count(InventoryTypeEnum::Dice), 4);
        EXPECT_EQ(game->Count(InventoryTypeEnum::Money), money);
        EXPECT_EQ(deeds(), 2);
        HeadlessPlayer(*game).RequireShownBalanceToBeReal();
    }
    EXPECT_TRUE(HeadlessPlayer(*game).TryPlayTurn());
}

TEST_F(BoardRules, ASavedPlaceThatTheBoardLacksIsBroughtOntoIt) {
    // Places are brought into 0 to 39 by the remainder of 40: 43 gives 3, and -1 gives 39. The
    // least int is -2147483648, whose remainder is -8, and so 32.
    for (const auto& [saved, tile] : {std::pair(43, 3), {-1, 39}, {std::numeric_limits<int>::min(), 32}}) {
        game->PutTokenOn(saved);
        EXPECT_EQ(game->TokenTile(), tile);
        EXPECT_EQ(game->Service().GetPlayerTokenPositionOnCurrentBoard(), tile);
    }
}

TEST_F(BoardRules, TheHistoryOfABoardEndsWithIt) {
    game->Set(InventoryTypeEnum::Dice, 40);
    for (HeadlessPlayer player(*game); game->Count(InventoryTypeEnum::Dice) > 20;) player.TryPlayTurn();
    // Drawn directly, so that there is a chance card in the history whatever tiles the turns led
    // to.
    game->Scene().chance.ChanceCardProvider().BeginDrawCard(ChanceTileColourEnum::Pink);
    const auto history = [] { return AppService<BoardBackendMock>().GetBoardStatus().Result().ActionHistory; };
    ASSERT_FALSE(history().TileInteractions.empty() || history().ChanceCards.empty());
    game->Account().SaveOnDevice();

    Restart();
    game->Scene().actions.ReleaseTileInteraction();
    ASSERT_FALSE(history().ChanceCards.empty());
    game->Account().Board().SetBoardIndex(1);
    EXPECT_TRUE(history().TileInteractions.empty() && history().ChanceCards.empty());
}

TEST_F(BoardRules, AStatusIsAppliedWholeOrNotAtAll) {
    const auto status = [] { return AppService<BoardBackendMock>().GetBoardStatus().Result(); };
    const BoardStatus atStart = status();
    GiveDeedsButOne();
    game->Finish(game->Service().MainController().MoveAvatarAsync(7));
    const BoardStatus later = status();
    EXPECT_EQ(later.TotalPropertiesOwnedAtAllLevels, 21);
    EXPECT_FALSE(BoardStatusApplier::ApplyToData(game->Account(), game->Info(), later));

    // Each entry damages one thing in a status and names a part of the error it must cause. Tile
    // 40 is one past the last, 39.
    const std::pair<const char*, std::function<void(BoardStatus&)>> faults[] = {
        {"does not match the current board", [](BoardStatus& s) { s.CurrentTileIndex = 40; }},
        {"invalid group data", [](BoardStatus& s) { s.Groups[1].GroupId = "Brown"; }},
        {"invalid property data", [](BoardStatus& s) { s.Properties[0].GroupId = "Blue"; }},
        {"invalid action history", [](BoardStatus& s) { s.ActionHistory.RailwayCards.Set("Ticket", -1); }},
        {"total does not match", [](BoardStatus& s) { ++s.TotalPropertiesOwnedAtAllLevels; }}};
    for (const auto& [message, spoil] : faults) {
        BoardStatus spoilt = atStart;
        spoil(spoilt);
        EXPECT_THAT([&] { BoardStatusApplier::ApplyToData(game->Account(), game->Info(), spoilt); },
                    testing::ThrowsMessage<engine::Error>(testing::HasSubstr(message)));
        // The status from the start has the token on tile 0, so a place applied before the error
        // would show here.
        EXPECT_EQ(game->Service().GetPlayerTokenPositionOnCurrentBoard(), 7);
    }

    EXPECT_TRUE(BoardStatusApplier::ApplyToData(game->Account(), game->Info(), atStart));
    EXPECT_EQ(game->Account().PropertyPortfolio().PropertiesUntilCompletion(game->Info()),
              game->Info().GetTotalPropertiesCountForAllLevels());
    EXPECT_EQ(game->Service().GetPlayerTokenPositionOnCurrentBoard(), 0);
    EXPECT_TRUE(status().ActionHistory.TileInteractions.empty());
}

TEST_F(BoardRules, TheStatusIsAskedForOnlyWhenAllowedAndAfterTheTutorial) {
    struct Settings : GlobalBoardSettings {
        bool EnableRemoteBoardStatus() const override { return true; }
    } allowed;
    struct Course : tutorial::IFTUECourseProgress {
        void TryComplete() override { State = tutorial::FTUECourseStateEnum::Complete; }
        void Destroy() override {}
        int CurrentBlockIndex() const override { return 0; }
        std::optional<int> TryGetBlockIndexFromName(std::string_view) const override { return {}; }
    };
    game->Account().Facet<tutorial::GameAccountFTUEProgress>().AddCourseProgress("Main", std::make_shared<Course>());
    // A service of its own, with settings that allow the request; the app's own service goes by
    // the app's settings and fetches nothing below.
    BoardStatusService service(AppService<BoardBackendMock>(), game->Accounts(), allowed, game->Scene().current);
    service.AppGainedFocus();
    EXPECT_FALSE(service.LastFetchedStatus());

    game->Account().Facet<tutorial::GameAccountFTUEProgress>().TryCompleteAll();
    service.AppGainedFocus();
    EXPECT_EQ(service.LastFetchedStatus().value().BoardId, game->Info().ID());
    AppService<BoardStatusService>().AppGainedFocus();
    EXPECT_FALSE(AppService<BoardStatusService>().LastFetchedStatus());

    game->NewPlayer(1);
    // The status belonged to the account before, so it goes when another is linked.
    EXPECT_FALSE(service.LastFetchedStatus());
}

// Counts how often its tile is triggered.
class CountingBehaviour : public ITileBehaviour {
public:
    explicit CountingBehaviour(std::string type) : m_type(std::move(type)) {}
    int count = 0;

    std::string Type() const override { return m_type; }
    engine::Task<> Activate() override {
        ++count;
        return engine::CompletedTask();
    }

private:
    std::string m_type;
};

TEST_F(BoardRules, ThePotAppearsWithItsFirstCoins) {
    CountingBehaviour shown(Behaviours::ShowFreeParking);
    game->Service().BoardPresenter().GetTile(20)->AddBehaviour(shown);
    FreeParkingService& pot = game->Scene().pot;
    pot.IncreaseFreeParkingRewardAmount(250);
    // The second amount finds a pot that isn't empty, so the tile isn't told again; the amounts
    // still add up to 300.
    pot.IncreaseFreeParkingRewardAmount(50);
    EXPECT_EQ(shown.count, 1);
    EXPECT_EQ(game->Scene().actions.CreateDiceRollSnapshot().Tiles[20].FreeParkingRewardAmount, 300);
}

TEST_F(BoardRules, ATileFiresItsSignalAtThoseWhoListenOnItsBoard) {
    struct Receiver : SignalReceiver<Signal> {
        int heard = 0;
        void ProcessSignal(const Signal&) override { ++heard; }
    } receiver;
    // Apart from the app's own signal service, so the receiver hears this trigger alone. After
    // Dispose the second trigger must not reach it.
    SignalService signals;
    SignalTriggerBehaviour<Signal> trigger;
    receiver.Initialise(signals);
    trigger.Initialise(signals);
    EXPECT_TRUE(trigger.Activate().IsCompleted());
    receiver.Dispose();
    trigger.Activate();
    EXPECT_EQ(receiver.heard, 1);
}

}  // namespace
}  // namespace board
