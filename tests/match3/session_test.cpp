// The session's frame, its moves, modes, inputs and filters.
#include <fmt/core.h>
#include <gmock/gmock.h>

#include "log_lines.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/core/session/commands.h"
#include "match3/core/session/moves_tracker.h"
#include "match3/core/session/session_mode.h"
#include "match3/core/session/touch_grid_input.h"
#include "match3/dynamics/moves/shuffling.h"
#include "match3/test_game.h"

namespace match3 {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Plays three systems at once, so one object can fill three slots of GridSystems. Matching does
// nothing here; the options and the shuffle arrangement are what a test sets, and the counters
// record what was asked of it.
class TestSystems : public IGridMatchGroups, public IGridMoveOptions, public IShuffleSolver {
public:
    std::string ProfilableName() const override { return "TestSystems"; }
    const std::vector<IEntityMatchGroup*>& MatchGroups() const override { return m_groups; }
    // Has to return a reference and there is no group to give, so a call ends the test with an
    // error.
    IEntityMatchGroup& GetNewGroup() override { throw engine::Error("No groups here"); }
    bool TryDisposeOfGroup(IEntityMatchGroup&) override { return false; }
    bool TryAddGroupToMatchedGroups(IEntityMatchGroup&) override { return false; }
    bool TryMarkMatchedGroupForDispatch(IEntityMatchGroup&) override { return false; }
    void Update(Number) override {}
    int ChainCounter() const override { return 0; }
    void ResetChainCounter() override {}
    void DebugDraw(IDebugDrawer&) override {}

    bool TryAddMoveOption(IMoveOption& option) override { return m_options.push_back(&option), true; }
    bool TryRemoveMoveOption(IMoveOption&) override { return false; }
    void TryReevaluateMoveOption(IMoveOption&) override {}
    // Evaluates nothing and keeps the budget, which tells a test whether the search for moves has
    // been given time yet.
    void EvaluateMoves(int, std::int64_t tickBudget) override { lastTickBudget = tickBudget; }
    bool EvaluationsPending() const override { return false; }
    // Derived from the same list as NoMovesAvailable, so the two answers are always opposite: a
    // test without options has a board without moves from the start.
    bool ValidMovesReported() const override { return !m_options.empty(); }
    bool NoMovesAvailable() const override { return m_options.empty(); }
    std::vector<IMoveOption*> ListValidMoveOptions() const override { return m_options; }

    // An empty arrangement stands for a failed search and carries the reason that the test later
    // looks for in the log.
    ShuffleArrangement TryGetShuffledEntityPositions(bool) override {
        ++searches;
        return {arrangement, arrangement.empty() ? "Nothing moves" : ""};
    }

    std::int64_t lastTickBudget = 0;
    int searches = 0;
    engine::OrderedMap<GridCoordinates, IEntity*> arrangement;

private:
    std::vector<IEntityMatchGroup*> m_groups;
    std::vector<IMoveOption*> m_options;
};

// Keeps the text of each command it hears of, not the command, so the entries stay readable
// however long the command itself lives.
class CommandDiary : public engine::Living {
public:
    void OnCommand(const IGridCommand& command) { texts.push_back(command.ToText()); }
    std::vector<std::string> texts;
};

// A command that runs a test's function and costs a move.
class ScriptedCommand : public IGridCommand {
public:
    // Process hands this result back without touching the grid; the default is the one that makes
    // the session count a move.
    explicit ScriptedCommand(std::string text = "Move", ProcessGridCommandResult result = {true, true})
        : m_text(std::move(text)), m_result(result) {}
    ProcessGridCommandResult Process(IGrid&) override { return m_result; }
    std::string ToText() const override { return m_text; }

private:
    std::string m_text;
    ProcessGridCommandResult m_result;
};

// A base class and not a member of the fixture: bases are constructed in the order they are
// listed, before any member, so the systems exist by the time TestGame's constructor receives
// their addresses. Listing it after TestGame would break that.
struct WithTestSystems {
    TestSystems systems;
};

// A game with a board of one cell.
class SessionTest : public testing::Test, protected WithTestSystems, public test::TestGame<test::TestBoard> {
protected:
    SessionTest() : TestGame(std::vector<std::string>{"1"}, GridSystems{&systems, &systems, nullptr, nullptr, &systems}) {}

    // Only hands the command over; the tests run a frame afterwards before they look at its
    // effect.
    void MoveOnce() { session.TryAddExternalCommand(std::make_unique<ScriptedCommand>()); }
};

TEST_F(SessionTest, SettlesLooksForMovesAndAsksForAShuffle) {
    Start(0);
    EXPECT_THAT(movesHeard, ElementsAre(-1));
    // Two frames are not enough to settle and the third is. The budget for evaluating moves goes
    // from 0 to 10,000 in that same frame, so no search is paid for while the board may still
    // change.
    Frames(2);
    EXPECT_FALSE(session.GridHasSettled());
    EXPECT_EQ(systems.lastTickBudget, 0);
    Frames(1);
    EXPECT_TRUE(session.GridHasSettled());
    EXPECT_EQ(systems.lastTickBudget, 10'000);
    // No option was added, so the board has no moves. The request still waits: 59 frames after
    // settling the status is Ready, and the 60th turns it to Requested.
    Frames(59);
    EXPECT_EQ(board.grid.ShuffleStatus(), ShuffleStatusEnum::Ready);
    Frames(1);
    EXPECT_EQ(board.grid.ShuffleStatus(), ShuffleStatusEnum::Requested);
    EXPECT_THROW(session.Lose(), engine::Error);
}

TEST_F(SessionTest, AFailedShuffleIsTriedAgainOnceASecondAndReportedOnce) {
    const LogLines log;
    Start(0);
    Frames(3);
    // Asks in each of 15 frames, yet the solver is searched twice: the other calls fail without
    // reaching it. The arrangement is left empty, so both searches fail, but the error is logged
    // once and the board does not stay locked.
    for (int frame = 0; frame < 15; ++frame) {
        EXPECT_FALSE(board.grid.TryShuffle(true));
        Frames(1);
    }
    EXPECT_EQ(systems.searches, 2);
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("Nothing moves")));
    EXPECT_FALSE(board.grid.CommandProcessor().IsLocked());
}

TEST_F(SessionTest, AShuffleLocksTheBoardUntilAllHaveArrived) {
    class Shuffling : public IEntityShufflingModule {
    public:
        using IEntityShufflingModule::IEntityShufflingModule;
        bool Shuffleable() const override { return true; }
        // Keeps the listener instead of calling it, so the piece stays on its way until the test
        // itself reports the arrival.
        void ShuffleTo(GridCoordinates, engine::Listener<IEntity&> onEntityShuffled) override { arrive = onEntityShuffled; }
        std::optional<engine::Listener<IEntity&>> arrive;
    };
    Start(0);
    IEntity& piece = board.Place("Piece", {0, 0});
    Shuffling shuffling(piece);
    piece.SetShuffling(shuffling);
    // The target is the cell the piece already stands on. That is enough, since an arrangement
    // that isn't empty counts as found.
    systems.arrangement.Set({0, 0}, &piece);
    Frames(3);
    EXPECT_TRUE(board.grid.TryShuffle(true));
    EXPECT_TRUE(board.grid.CommandProcessor().IsLocked());
    // A shuffle is under way, so another can't be requested.
    EXPECT_FALSE(board.grid.TryRequestShuffle());
    (*shuffling.arrive)(piece);
    // The one piece on the list has arrived, which ends the shuffle: the status returns to Ready
    // and commands are let in again.
    EXPECT_EQ(board.grid.ShuffleStatus(), ShuffleStatusEnum::Ready);
    EXPECT_FALSE(board.grid.CommandProcessor().IsLocked());
    EXPECT_TRUE(piece.AttachedToGrid());
}

TEST_F(SessionTest, IsLostOnlyWhenNothingCanHappenAnyMore) {
    Start(1);
    Frames(5);
    MoveOnce();
    Frames(1);
    EXPECT_EQ(session.Moves(), 0);
    EXPECT_THAT(movesHeard, ElementsAre(1, 0, -100));
    // Spending the last move stops further moves at once, but the result stays Active for this
    // frame and turns to Lose in the next, so what the last move sets off can still count.
    EXPECT_FALSE(session.AllowMoves());
    EXPECT_EQ(session.ResultState(), MatchGameSession::ResultStateEnum::Active);
    Frames(1);
    EXPECT_EQ(session.ResultState(), MatchGameSession::ResultStateEnum::Lose);
    // A move made after the loss is not counted: movesHeard keeps its three entries.
    MoveOnce();
    Frames(1);
    EXPECT_EQ(movesHeard.size(), 3u);
    // A loss is not final. New moves open the session again, and Win then takes the result from
    // Lose to Complete.
    session.SetMoves(5);
    EXPECT_TRUE(session.AllowMoves());
    session.Win();
    EXPECT_EQ(session.ResultState(), MatchGameSession::ResultStateEnum::Complete);
}

TEST_F(SessionTest, FiltersNestAndDropCommands) {
    CommandDiary diary;
    Start(5);
    session.CommandProcessedEvent.Add(&diary, &CommandDiary::OnCommand);
    MatchGameSessionCommandFilterList list;
    MatchGameSessionCommandStringFilter only;
    session.AddCommandFilter(list);
    // The filter joins the list after the list has joined the session and still takes effect, so
    // the session sees later changes to the list.
    list.AddFilter(only);
    only.SetAllowedStrings({"Swap (3,4) Up"});
    const auto swap = [this](GridCoordinates from, Direction direction) {
        session.TryAddExternalCommand(std::make_unique<SwapCommand>(from, direction));
    };
    // Both swaps concern the same two cells, seen from opposite ends. Filtering goes by the
    // command's text, so just the one written as "Swap (3,4) Up" gets through.
    swap({3, 5}, Direction::Down);
    swap({3, 4}, Direction::Up);
    Frames(1);
    EXPECT_THAT(diary.texts, ElementsAre("Swap (3,4) Up"));
    // No allowed strings means that nothing passes, not that everything does: the swap that passed
    // before is now dropped. Taking the filter out of the list lets commands through again.
    only.SetAllowedStrings({});
    swap({3, 4}, Direction::Up);
    Frames(1);
    list.RemoveFilter(only);
    swap({0, 0}, Direction::Left);
    Frames(1);
    EXPECT_THAT(diary.texts, ElementsAre("Swap (3,4) Up", "Swap (0,0) Left"));
    // The swaps that got through were processed and announced, but cost no move.
    EXPECT_EQ(session.Moves(), 5);
}

TEST_F(SessionTest, ModesTakeOverWhenBothAgree) {
    class Mode : public MatchGameSessionModeBase {
    public:
        Mode(std::string key, std::string& trace) : MatchGameSessionModeBase(std::move(key), nullptr), m_trace(trace) {}
        bool CanActivate() override { return canActivate; }
        bool AllowIncomingMode(IMatchGameSessionMode&) override { return allowsOthers; }
        void OnActivation() override { m_trace += "+" + Key(); }
        void OnDeactivation() override { m_trace += "-" + Key(); }
        bool canActivate = true;
        bool allowsOthers = true;

    private:
        // Shared by the modes of the test, so that it shows the order of calls across them and not
        // just within one.
        std::string& m_trace;
    };
    Start(5);
    std::string trace;
    Mode play("Play", trace);
    Mode boost("Boost", trace);
    Mode copy("Play", trace);
    EXPECT_TRUE(session.TryAddMode(play, true));
    EXPECT_TRUE(session.TryAddMode(boost, false));
    // Refused because its key "Play" is already taken, although it is another object.
    EXPECT_FALSE(session.TryAddMode(copy, true));
    EXPECT_TRUE(session.TrySetMode("Play"));
    EXPECT_FALSE(session.TrySetMode("Nothing"));
    // A change needs two consents: the incoming mode must be able to activate, and the current one
    // must allow it. Each is withheld in turn while the other is given.
    boost.canActivate = false;
    EXPECT_FALSE(session.TrySetMode("Boost"));
    boost.canActivate = true;
    play.allowsOthers = false;
    EXPECT_FALSE(session.TrySetMode("Boost"));
    play.allowsOthers = true;
    EXPECT_TRUE(session.TrySetMode("Boost"));
    // The refused attempts left no mark, and the old mode is deactivated before the new one is
    // activated.
    EXPECT_EQ(trace, "+Play-Play+Boost");
    EXPECT_EQ(session.Mode().Get(), &boost);
}

TEST_F(SessionTest, AutoplayTakesTheBestMoveAndThenWaits) {
    class Move : public IMoveOption {
    public:
        explicit Move(std::string text) : m_text(std::move(text)) {}
        MoveOptionStatusEnum Status() const override { return MoveOptionStatusEnum::EvaluatedValid; }
        bool TryEvaluateMove() override { return true; }
        std::unique_ptr<IGridCommand> CreateCommand() const override { return std::make_unique<ScriptedCommand>(m_text); }
        Maybe<IGridMoveOptions> GridMoveOptions() const override { return {}; }
        void SetGridMoveOptions(Maybe<IGridMoveOptions>) override {}

    private:
        std::string m_text;
    };
    // A move that also carries a match result, which is where its priority comes from. A plain
    // Move has none to be ranked by.
    class Match : public Move, public IMoveOptionMatchResult {
    public:
        // The result is filled in the body, once both members exist; the specification is declared
        // first because the result is built from it.
        Match(std::string text, int priority) : Move(std::move(text)), m_specification{"", priority, {}} {
            m_result.TrySetPrimaryMatch(m_specification, {}, GridPatternComparisonResultEnum::Matches);
        }
        const EntityMatchResult* MatchResult() const override { return &m_result; }

    private:
        EntityMatchSpecification m_specification;
        EntityMatchResult m_result{GridBounds{}};
    };
    CommandDiary diary;
    Start(5);
    session.CommandProcessedEvent.Add(&diary, &CommandDiary::OnCommand);
    input.SetMinimumTimeBetweenPickingMoves(0.45f);
    Move press("Press");
    Match low("Low", 1);
    Match high("High", 3);
    // High comes last, so it can't be picked for being first in the list. The list's type is
    // spelled out because the pointers differ in type and could not be deduced.
    for (Move* move : std::initializer_list<Move*>{&press, &low, &high}) systems.TryAddMoveOption(*move);
    // Long enough for two picks at this spacing, with the rest of the frames spent waiting. High
    // is picked twice because nothing takes it off the list of options.
    Frames(11);
    EXPECT_THAT(diary.texts, ElementsAre("High", "High"));
}

class Pointers : public IBoardPointers {
public:
    std::vector<Touch> Touches() const override { return touches; }
    Mouse MouseState() const override { return mouse; }
    std::vector<Touch> touches;
    Mouse mouse{};
};

// Plays one frame of input: Update reads the pointers, then the commands are collected. Each text
// ends in a blank, and an empty string means that no command came out.
std::string Collect(TouchGridInput& input) {
    input.Update();
    GridCommands commands;
    input.CollectCommands(commands);
    std::string texts;
    for (const auto& command : commands) texts += command->ToText() + " ";
    return texts;
}

TEST(Match3TouchInput, TellsTapsFromDrags) {
    const struct {
        NumberVector2 end;
        const char* whileDown;
        // Each touch starts at (2.5, 0.5), the middle of cell (2,0). Moved by up to 0.25 it is
        // still a tap and presses again when lifted; by 0.5 it is neither tap nor drag; by 0.75 it
        // swaps at once, and lifting adds nothing. For the even diagonal (1, 1) the vertical
        // direction wins.
        const char* afterwards;
    } cases[] = {
        {{2.6f, 0.5f}, "", "Press (2,0) "},       {{2.75f, 0.5f}, "", "Press (2,0) "},     {{3.0f, 0.5f}, "", ""},
        {{3.25f, 0.5f}, "Swap (2,0) Right ", ""}, {{2.5f, -0.5f}, "Swap (2,0) Down ", ""}, {{3.5f, 1.5f}, "Swap (2,0) Up ", ""},
    };
    OpenPlayInputCommandTranslator translator;
    for (const auto& expected : cases) {
        Pointers pointers;
        TouchGridInput input(pointers);
        input.SetInputCommandTranslator(translator);
        pointers.touches = {{0, {2.5f, 0.5f}}};
        EXPECT_EQ(Collect(input), "Press (2,0) ");
        pointers.touches = {{0, expected.end}};
        EXPECT_EQ(Collect(input), expected.whileDown) << ToText(expected.end);
        pointers.touches[0].isLifted = true;
        EXPECT_EQ(Collect(input), expected.afterwards) << ToText(expected.end);
        // The lifted touch is still listed, but has been dealt with and gives nothing more.
        EXPECT_EQ(Collect(input), "");
    }
}

TEST(Match3TouchInput, AThumbThatRestsOnTheBoardPlacesNoBoost) {
    OpenPlayInputCommandTranslator openPlay;
    BoostPlacementInputCommandTranslator placement;
    // The thumb lands either under open play or before there is any translator; in both cases it
    // was down before placement began.
    for (const bool restsSinceTheStart : {false, true}) {
        Pointers pointers;
        TouchGridInput input(pointers);
        if (!restsSinceTheStart) input.SetInputCommandTranslator(openPlay);
        pointers.touches = {{0, {2.5f, 0.5f}}};
        Collect(input);
        input.SetInputCommandTranslator(openPlay);
        Collect(input);
        input.SetInputCommandTranslator(placement);
        // In one frame the thumb lifts and a second finger lands. Neither places: the thumb's
        // touch is older than the placement translator, and a new finger places when it lifts, as
        // the next frame shows at (1,1).
        pointers.touches = {{0, {2.5f, 0.5f}, true}, {1, {1.5f, 1.5f}}};
        EXPECT_EQ(Collect(input), "");
        pointers.touches = {{1, {1.5f, 1.5f}, true}};
        EXPECT_EQ(Collect(input), "Place pending placeable at (1,1) ");
    }
}

TEST(Match3TouchInput, TheMousePlaysToo) {
    Pointers pointers;
    MouseSimulatedTouchGridInput input(pointers);
    BoostPlacementInputCommandTranslator translator;
    input.SetInputCommandTranslator(translator);
    const auto click = [&](bool cancel) {
        pointers.mouse = {.position = {1.5f, 1.5f}, .leftWentDown = true, .isLeftHeld = true};
        Collect(input);
        // The button comes up where it went down, so this is a click. Holding the right button at
        // that moment cancels it.
        pointers.mouse = {.position = {1.5f, 1.5f}, .leftWentUp = true, .isRightHeld = cancel};
        return Collect(input);
    };
    EXPECT_EQ(click(false), "Place pending placeable at (1,1) ");
    EXPECT_EQ(click(true), "");

    OpenPlayInputCommandTranslator openPlay;
    input.SetInputCommandTranslator(openPlay);
    // Clears the state left by the last click, so that what follows comes from the finger alone.
    pointers.mouse = {};
    pointers.touches = {{0, {2.5f, 0.5f}}};
    EXPECT_EQ(Collect(input), "Press (2,0) ") << "a finger presses down beside it";
    EXPECT_EQ(Collect(input), "");
}

TEST(Match3Configuration, ReadsFlagsAsTheyStand) {
    // A flag without a value exists but has no boolean, and 1.5 is not cut down to an int. Blanks
    // are kept, so the key is " Space" with its blank, and an entry with two equals signs is
    // dropped whole.
    const MatchGameConfiguration configuration("Fix2266;Speed=1.5; Space=False;a=b=c");
    EXPECT_TRUE(configuration.Exists(MatchGameConfiguration::k_Fix2266));
    EXPECT_EQ(configuration.TryGetBoolean("Fix2266"), std::nullopt);
    EXPECT_EQ(configuration.TryGetFloat("Speed"), 1.5f);
    EXPECT_EQ(configuration.TryGetInt("Speed"), std::nullopt);
    EXPECT_FALSE(configuration.Exists("Space"));
    EXPECT_EQ(configuration.TryGetBoolean(" Space"), false);
    EXPECT_FALSE(configuration.Exists("a"));
    EXPECT_FALSE(configuration.Exists(""));
    EXPECT_TRUE(MatchGameConfiguration("a;").Exists(""));
}

TEST(Match3Profiler, MeasuresLegsAndNestedWork) {
    test::TestBoard board({"1"});
    MatchGameProfiler profiler(board.match);
    EXPECT_EQ(profiler.NextLeg(), 0);
    profiler.Start();
    board.clock.ticks = 30;
    EXPECT_EQ(profiler.NextLeg(), 30);
    profiler.OnWorkStarted(board.grid);
    // Nested work of the same object: the time runs from the outer start at 30 to the outer end at
    // 50, giving 20 ticks and one call, not two.
    profiler.OnWorkStarted(board.grid);
    board.clock.ticks = 50;
    profiler.OnWorkEnded(board.grid);
    profiler.OnWorkEnded(board.grid);
    EXPECT_EQ(profiler.BuildReport(), "Grid: 20 ticks / 1 calls\n");
    profiler.End();
    board.clock.ticks = 90;
    // End froze the total at 50, though the clock has moved on to 90.
    EXPECT_EQ(profiler.ProfilingTicks(), 50);
    // An end without a matching start makes the profile invalid, and it is then listed among the
    // faulty ones.
    profiler.OnWorkEnded(board.grid);
    EXPECT_EQ(profiler.FindIncompleteOrInvalidWorkProfiles().size(), 1u);
    EXPECT_EQ(profiler.WorkProfiles().At(&board.grid).Status(), WorkProfileStatusEnum::Invalid);
}

TEST_F(SessionTest, TheSupervisorLooksOnceEachTimeTheBoardHasSettled) {
    MGSCMultipleEntitiesOnSameLocation check("Crowd", [](const IEntity&) { return true; }, 1);
    Start(5);
    board.Place("Piece", {0, 0});
    Frames(1);
    EXPECT_EQ(check.Check(session).result, MatchGameSupervisorCheckResultEnum::NotReady);
    Frames(3);
    EXPECT_EQ(check.Check(session).result, MatchGameSupervisorCheckResultEnum::OK);
    // The board has not changed since the last look, so the check does not repeat it.
    EXPECT_EQ(check.Check(session).result, MatchGameSupervisorCheckResultEnum::AlreadyChecked);
    board.Place("Piece", {0, 0});
    board.grid.ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::None);
    // A fresh check has no earlier look to remember. Its filter accepts every entity, so both
    // pieces on (0,0) count, one more than the limit of 1.
    MGSCMultipleEntitiesOnSameLocation again("Crowd", [](const IEntity&) { return true; }, 1);
    EXPECT_EQ(again.Check(session).message, "location (0,0) has 2 entities that pass the filter. Max per location is 1");
}

TEST(Match3DebugDraw, TurnsAndScalesShapesAboutTheirCentre) {
    std::string lines;
    EditorVectorDebugDrawer drawer([&lines](NumberVector3 from, NumberVector3 to, engine::Colour) {
        // Writes coordinates in tenths without a separator: "155-1515" is the line from (1.5, 0.5)
        // to (1.5, 1.5).
        lines += fmt::format("{:.0f}{:.0f}-{:.0f}{:.0f} ", from.x * 10, from.y * 10, to.x * 10, to.y * 10);
    });
    drawer.DrawWireShape(DebugDrawShapeEnum::Tick, {}, {1, 1}, 0, {}, 1);
    EXPECT_EQ(lines, "");
    // The box spans (0,0) to (2,2), so its centre is (1,1), and at half scale its corners lie at
    // 0.5 and 1.5. A square turned by 90 degrees covers the same place, so the turn shows just in
    // the corner where drawing starts, (1.5, 0.5).
    drawer.DrawWireShape(DebugDrawShapeEnum::Box, {0, 0, 0}, {2, 2}, 90, {}, 0.5f);
    EXPECT_EQ(lines, "155-1515 1515-515 515-55 55-155 ");
}

}  // namespace
}  // namespace match3
