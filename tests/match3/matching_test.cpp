// Pieces that find each other, match, are swapped and shuffled.
#include <gmock/gmock.h>
#include <set>

#include "match3/core/grid/grid_tunnel.h"
#include "match3/core/session/commands.h"
#include "match3/dynamics/moves/move_option.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/test_game.h"
#include "match3/token_board.h"

namespace match3 {
namespace {

using test::TokenBoard;
using testing::ElementsAre;
using testing::IsEmpty;

// Swaps two pieces within a frame, as the session does.
bool Swap(TokenBoard& board, GridCoordinates cell, Direction direction) {
    // A swap is processed between the start of a frame and its update, so 0.01 s of its time have
    // already passed when this returns. Tests that measure positions must count them. A refused
    // swap gets its frame as well.
    board.grid.StartNewFrame();
    const bool isAccepted = SwapCommand(cell, direction).Process(board.grid).commandActioned;
    board.grid.Update(0.01f);
    return isAccepted;
}

// Uses the text of the command that the move would send, so that it can be compared with the text
// of a SwapCommand made by hand. The order of the moves is kept.
std::vector<std::string> TextsOf(const std::vector<IMoveOption*>& moves) {
    std::vector<std::string> texts;
    for (const IMoveOption* move : moves) texts.push_back(move->CreateCommand()->ToText());
    return texts;
}

TEST(Matching, NeighboursOfAColourShareOneGroupUntilOneOfThemLeaves) {
    TokenBoard board({"BRG", "RRB", "GGB"});
    board.Frames(1);
    // Rows are written from top to bottom while y counts upwards, so (1,1) is the R in the middle.
    // With (0,1) and (1,2) it makes the group of three.
    IEntityMatchGroup& group = *board.MatchableAt(1, 1).MatchGroup().Value();
    EXPECT_EQ(group.Count(), 3);
    EXPECT_EQ(board.MatchableAt(0, 1).MatchGroup().Value().Get(), &group);
    EXPECT_EQ(board.grid.MatchGroups().MatchGroups().size(), 5u);  // this group, GG, BB and two single pieces

    // The piece that leaves is the one that joined the other two. The group is disposed at once,
    // and the next frame groups the rest anew: (0,1) and (1,2) don't touch, so each is alone.
    board.PieceAt(1, 1)->TryDetachFromGrid();
    EXPECT_TRUE(group.Disposed());
    board.Frames(1);
    EXPECT_EQ(board.MatchableAt(0, 1).MatchGroup().Value()->Count(), 1);
}

TEST(Matching, TheMatchedShapeGoesAndTheRestStays) {
    struct Case {
        std::vector<std::string> before, after;
    };
    // Nothing falls or refills here, so an empty cell is one whose piece was matched. Of six in a
    // row five go and the last stays. An R beside a column of three stays too, as it only touches
    // the match, while a square of four and a whole cross go completely.
    const Case cases[] = {
        {{"RRG"}, {"RRG"}},
        {{"BRRRG"}, {"B...G"}},
        {{"RRRRRR"}, {".....R"}},
        {{"RB", "RR", "RG"}, {".B", ".R", ".G"}},
        {{"RRB", "RRB", "GGB"}, {"...", "...", "GG."}},
        {{"GRG", "RRR", "GRG"}, {"G.G", "...", "G.G"}},
        {{"WWW"}, {"..."}},
    };
    for (const Case& c : cases) {
        TokenBoard board(c.before);
        board.Frames(10);
        EXPECT_EQ(board.Rows(), c.after);
        // What stays of a larger group, like the sixth R, must not keep the mark of the match that
        // took its neighbours.
        for (const IEntityMatchGroup* group : board.grid.MatchGroups().MatchGroups()) EXPECT_FALSE(group->Matched());
    }
}

TEST(Matching, MatchesOfOneMoveAreNumbered) {
    TokenBoard board({"RRR", "GBG", "BBB"});
    board.grid.MatchGroups().OnGroupMatchedEvent.Add(&board, &TokenBoard::OnGroupMatched);
    board.Frames(2);
    ASSERT_THAT(board.matchedGroups, testing::SizeIs(2));
    // Either match may be found first, so the test adds up the numbers: 1 and 2 make 3 in both
    // orders.
    EXPECT_EQ(board.matchedGroups[0]->ChainIndex() + board.matchedGroups[1]->ChainIndex(), 3);
    EXPECT_EQ(board.matchedGroups[0]->Matchables().size() + board.matchedGroups[1]->Matchables().size(), 6u);
}

TEST(Matching, AGroupWaitsForAPieceThatIsAboutToJoinIt) {
    TokenBoard board({"..G", "...", "RRR"});
    IEntity& falling = board.PlaceToken('R', {1, 2});
    // The R above the finished row is on its way to (1,1), right over the row's middle. As long as
    // it is expected the row must not go. Once it has left the grid nothing is awaited, and the
    // row matches.
    falling.PrimaryUnit()->TrySetDestination(board.At(1, 1), false);
    board.Frames(5);
    EXPECT_THAT(board.Rows().back(), "RRR");

    falling.TryDetachFromGrid();
    board.Frames(5);
    EXPECT_THAT(board.Rows().back(), "...");
}

TEST(Matching, AnInhibitedPieceMatchesAsSoonAsItIsFree) {
    TokenBoard board({"RRR"});
    ObservableBool& isFrozen = *board.PieceAt(1, 0)->Modifier()->TryGetObservableBoolForModifierType("Frozen");
    isFrozen.SetValue(true);
    board.Frames(5);
    // The frozen piece in the middle belongs to no group and parts its neighbours, so each of them
    // is alone and the row isn't a match. The frozen piece can't be swapped either.
    EXPECT_EQ(board.MatchableAt(0, 0).MatchGroup().Value()->Count(), 1);
    EXPECT_FALSE(board.MatchableAt(1, 0).MatchGroup().Value());
    EXPECT_FALSE(board.PieceAt(1, 0)->Swapping()->Main()->Ready());
    isFrozen.SetValue(false);
    board.Frames(5);
    EXPECT_THAT(board.Rows(), ElementsAre("..."));
}

// A piece that has just come to life waits with its evaluation for the pieces that are on their way. A piece that comes free
// doesn't.
TEST(Matching, APieceThatWasBornInhibitedIsEvaluatedAtOnceWhenItComesFree) {
    TokenBoard board({".."});
    EXPECT_FALSE(board.PlaceToken('R', {0, 0}).Matching()->Color()->ForceEvaluation());
    IEntity& frozen = board.PlaceToken('Y', {1, 0}, true);
    EXPECT_FALSE(frozen.Matching()->Color()->ForceEvaluation());
    frozen.Modifier()->TryGetObservableBoolForModifierType("Frozen")->SetValue(false);
    // No frame lies between the release and this check, so the change has to reach the piece
    // directly and not with the next update.
    EXPECT_TRUE(frozen.Matching()->Color()->ForceEvaluation());
}

TEST(Swapping, ASwapStandsOnlyWhenItMakesAMatch) {
    struct Case {
        std::vector<std::string> before;
        GridCoordinates cell;
        Direction direction;
        EntitySwapResultEnum result;
        std::vector<std::string> after;
    };
    using enum EntitySwapResultEnum;
    // In the first two rows the same two pieces are swapped from either end: the G goes up or the
    // R goes down, and both complete RRR below. In the last row the R from below closes a line of
    // four above, and the G that came down stays among the B's.
    const Case cases[] = {
        {{"GRB", "RGR"}, {1, 0}, Direction::Up, Accepted, {"GGB", "..."}},
        {{"GRB", "RGR"}, {1, 1}, Direction::Down, Accepted, {"GGB", "..."}},
        {{"GRB", "RGR"}, {0, 0}, Direction::Up, Rejected_NoValidMove, {"GRB", "RGR"}},
        {{"GRB", "RGR"}, {0, 0}, Direction::Left, Rejected_NoLocation, {"GRB", "RGR"}},
        {{".RB", "R.R"}, {1, 1}, Direction::Down, Accepted, {"..B", "..."}},  // moves the piece into an empty cell
        {{".RB", "R.R"}, {1, 1}, Direction::Left, Rejected_NoValidMove, {".RB", "R.R"}},
        {{"RGRR", "BRBB"}, {1, 0}, Direction::Up, Accepted, {"....", "BGBB"}},
    };
    for (const Case& c : cases) {
        TokenBoard board(c.before);
        board.Frames(2);
        SCOPED_TRACE(testing::PrintToString(c.before) + c.cell.ToText());
        // Taken before the swap, because afterwards another piece may stand in the cell.
        IEntitySwappable& active = *board.PieceAt(c.cell.x, c.cell.y)->Swapping()->Main();
        EXPECT_EQ(Swap(board, c.cell, c.direction), c.result == Accepted);
        EXPECT_EQ(active.Swap()->Result(), c.result);
        // The piece is locked even when the swap is refused or leads off the board, since the
        // refusal is shown too. The lock and the swap must both be gone in the end, or the piece
        // could never fall again.
        EXPECT_TRUE(active.Entity().FlowLock().Locked.Value());
        board.Frames(10);
        EXPECT_FALSE(active.Swap());
        EXPECT_FALSE(active.Entity().FlowLock().Locked.Value());
        EXPECT_EQ(board.Rows(), c.after);
    }
}

TEST(Swapping, AMatchWaitsUntilItsSwapHasBeenShown) {
    TokenBoard board({"GRB", "RGR"});
    board.Frames(2);
    ASSERT_TRUE(Swap(board, {1, 0}, Direction::Up));
    IEntitySwappable& active = *board.PieceAt(1, 1)->Swapping()->Main();
    EXPECT_EQ(active.SwapSource(), (GridCoordinates{1, 0}));
    EXPECT_EQ(active.SwapDestination(), (GridCoordinates{1, 1}));
    board.Frames(1);
    // The match is known one frame after the swap, but its pieces don't end yet: they wait for the
    // swap to be seen.
    EXPECT_TRUE(board.MatchableAt(0, 0).Matched().Value());
    EXPECT_FALSE(board.PieceAt(0, 0)->Lifecycle()->ShouldEnd());
    board.Frames(2);
    // By now the piece may already have ended and left its cell, which is as good as being about
    // to end.
    EXPECT_TRUE(board.PieceAt(0, 0) ? board.PieceAt(0, 0)->Lifecycle()->ShouldEnd() : true);
}

TEST(Swapping, IsSeenAsAWayFromTheOldCellToTheNewOne) {
    TokenBoard board({"GRB", "RGR"});
    board.Frames(2);
    // The views belong to the pieces and not to the cells, so they stay the right ones when the
    // pieces change places.
    IEntityView& active = *board.PieceAt(1, 0)->View()->Main();
    IEntityView& passive = *board.PieceAt(1, 1)->View()->Main();
    const auto animationOf = [](IEntityView& view) { return view.Animation()->CurrentValue()->Animation()->Name(); };

    ASSERT_FALSE(Swap(board, {1, 0}, Direction::Left));
    // Swap has already used 0.01 s, so this frame is shortened to stop exactly at 0.125 s.
    board.Frames(1, 0.125f - 0.01f);  // half of the time: the piece has reached its partner's place
    EXPECT_NEAR(active.Position()->CurrentValue().x, 0.5f, 0.001f);
    EXPECT_EQ(animationOf(active), "SwappingLeftActive");
    board.Frames(1, 0.125f);  // the rest of the time: the piece is back
    EXPECT_FLOAT_EQ(active.Position()->CurrentValue().x, 1.5f);

    // There is no cell below, so the piece has no partner, and the swap has an animation of its
    // own.
    ASSERT_FALSE(Swap(board, {1, 0}, Direction::Down));
    EXPECT_EQ(animationOf(active), "SwappingDownInvalid");
    board.Frames(3);

    ASSERT_TRUE(Swap(board, {1, 0}, Direction::Up));  // begins with a frame of 0.01 s
    // One way takes 0.125 s, so 0.01 s is 0.08 of a cell: the active piece goes from 0.5 to 0.58,
    // and its partner comes down from 1.5 to 1.42.
    EXPECT_NEAR(active.Position()->CurrentValue().y, 0.58f, 0.001f);
    EXPECT_NEAR(passive.Position()->CurrentValue().y, 1.42f, 0.001f);
    EXPECT_EQ(animationOf(active), "SwappingUpActive");
    EXPECT_EQ(animationOf(passive), "SwappingDownPassive");
    board.Frames(2);
    EXPECT_FLOAT_EQ(active.Position()->CurrentValue().y, 1.5f);
}

// A hasty player swaps the next pieces while the refused one is still on its way back.
TEST(Swapping, APieceGoesBackStraightThoughItsPartnerIsSwappedAgain) {
    TokenBoard board({"GRB", "RGR"});
    board.Frames(2);
    IEntityView& partner = *board.PieceAt(0, 0)->View()->Main();
    ASSERT_FALSE(Swap(board, {1, 0}, Direction::Left));
    board.Frames(1);
    ASSERT_TRUE(Swap(board, {1, 0}, Direction::Up));
    // The partner is still on its way back, between 0.6 and the place it had reached. Its height
    // stays at 0.5: it must not follow the G, which is now going up.
    EXPECT_GT(partner.Position()->CurrentValue().x, 0.6f);
    EXPECT_FLOAT_EQ(partner.Position()->CurrentValue().y, 0.5f);
}

// A bomb that takes part in every swap.
class Bomb : public IEntitySpecialModule {
public:
    using IEntitySpecialModule::IEntitySpecialModule;
    ObservableBool& IsSwappable() override { return m_isSwappable; }
    bool IsGoingOff() const override { return false; }
    bool Volatile() const override { return false; }
    void SetVolatile(bool) override {}
    Maybe<IEntityTracker> EntityTracker() const override { return {}; }
    void SetEntityTracker(Maybe<IEntityTracker>) override {}
    // A reference can't be empty, so a bomb without damage has to throw. A test that makes it go
    // off by mistake then fails clearly.
    EntityDamageBase& Damage() const override { throw engine::Error("It does not go off"); }
    void SetDamage(EntityDamageBase&) override {}
    const match3::DamagePattern& DamagePattern() const override { throw engine::Error("It does not go off"); }
    Maybe<IEntity> MergedEntityActive() const override { return {}; }
    Maybe<IEntity> MergedEntityPassive() const override { return {}; }
    bool IsPassenger() const override { return false; }
    void SetIsPassenger(bool) override {}
    void SetSkipToActivated(bool) override {}
    void SetSuspendFunctionality(bool) override {}
    Maybe<const IPassengerEntityDamageSettings> PassengerEntityDamageSettings() const override { return {}; }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }
    Maybe<IEntityCreditTaker> CreditTaker() const override { return {}; }
    void TrySetCreditTaker(Maybe<IEntityCreditTaker>) override {}

private:
    ObservableBool m_isSwappable{true};
};

// Finds every swap valid, before and after it is made and with or without a partner, so no match
// is needed. It also keeps the partner that the completed swap reports.
class BombSwappable : public EntityColorSwappable {
public:
    using EntityColorSwappable::EntityColorSwappable;
    EntitySwapValidationEnum ValidatePreSwap(Maybe<IEntitySwappable> other) override { return ValidatePostSwap(other); }
    EntitySwapValidationEnum ValidatePostSwap(Maybe<IEntitySwappable>) override { return EntitySwapValidationEnum::Validate; }
    void OnCompleted(Maybe<IEntitySwappable> other) { completedWith = other; }
    Maybe<IEntitySwappable> completedWith;
};

// Turns a piece that is already on the board into a bomb. The special module comes first, then the
// swapping module that replaces the piece's own; Initialise runs when the piece carries both. The
// updates are scheduled last, so that they cover the new modules.
BombSwappable& MakeBomb(TokenBoard& board, IEntity& piece) {
    piece.SetSpecial(board.match.New<Bomb>(piece));
    BombSwappable& bomb = board.match.New<BombSwappable>(piece, board.swappable);
    piece.SetSwapping(board.match.New<EntitySwappingModule>(piece, bomb));
    bomb.Initialise();
    piece.ScheduleUpdatesForModules();
    return bomb;
}

TEST(Swapping, ASpecialMovesOntoAnotherAndItsCellStaysTaken) {
    TokenBoard board({"GB"});
    // The cell that the special leaves is filled with a piece of this type, so the factory has to
    // know it.
    board.factory.types["Placeholder"].entityType = "Placeholder";
    board.swappable.animationViewDriver.animationDuration = 0.3f;
    board.Frames(2);
    std::vector<BombSwappable*> bombs;
    for (int x : {0, 1}) {
        bombs.push_back(&MakeBomb(board, *board.PieceAt(x, 0)));
        bombs.back()->OnSwapCompletedEvent.Add(bombs.back(), &BombSwappable::OnCompleted);
    }
    ASSERT_TRUE(Swap(board, {0, 0}, Direction::Right));
    // Both specials share the target cell, while the cell that the first one left must look taken,
    // so that nothing falls into it.
    EXPECT_EQ(board.At(1, 0).ContainedUnits().size(), 2u);
    EXPECT_EQ(bombs[0]->SwapSource(), (GridCoordinates{0, 0}));
    board.Frames(2);
    EXPECT_EQ(board.PieceAt(0, 0)->EntityType(), "Placeholder");
    // After two frames the swap is complete and names its partner, yet the placeholder still
    // stands. Three frames later it has gone and the cell is empty.
    EXPECT_EQ(bombs[0]->completedWith.Get(), bombs[1]);
    board.Frames(3);
    EXPECT_FALSE(board.PieceAt(0, 0));
}

TEST(Moves, AreKnownAndFollowTheBoard) {
    TokenBoard board({"GRBG", "RGRB"});
    board.Frames(2);
    // The R at (1,1) goes down between two R's and completes the lower row. It is the only move on
    // this board.
    EXPECT_THAT(TextsOf(board.ValidMoves()), ElementsAre("Swap (1,1) Down"));
    EXPECT_FALSE(board.grid.MoveOptions()->NoMovesAvailable());

    // Takes away one of the three R's that the move needs, which leaves the board without a move.
    board.PieceAt(2, 0)->TryDestroy();
    board.Frames(2);
    EXPECT_THAT(board.ValidMoves(), IsEmpty());
    EXPECT_TRUE(board.grid.MoveOptions()->NoMovesAvailable());

    board.PlaceToken('R', {2, 0});
    // Asked before the next frame: a new piece must withdraw the verdict at once, or the game
    // could ask for a shuffle although a move has just come up.
    EXPECT_FALSE(board.grid.MoveOptions()->NoMovesAvailable());
    board.Frames(2);
    const std::vector<IMoveOption*> moves = board.ValidMoves();
    ASSERT_THAT(TextsOf(moves), ElementsAre("Swap (1,1) Down"));
    EXPECT_EQ(dynamic_cast<IMoveOptionMatchResult*>(moves[0])->MatchResult()->PrimarySpecification()->id, "Line3H");
}

TEST(Moves, AnnounceNoMatchWhereOnlyASpecialMakesThemValid) {
    TokenBoard board({"GRBG", "RGRB"});
    board.Frames(2);
    // The option is kept by its address. The board must change this same object when its pieces
    // change, as the check below looks for the same pointer.
    const auto* const move = dynamic_cast<ColorMatchSwapMoveOption*>(board.ValidMoves().at(0));
    ASSERT_TRUE(move->MatchResult()->HasMatch());

    board.PieceAt(1, 0)->TryDestroy();
    MakeBomb(board, board.PlaceToken('Y', {1, 0}));
    board.Frames(2);
    EXPECT_THAT(board.ValidMoves(), testing::Contains(move));
    // With a bomb as its partner the move is valid, but it has no match result at all, so whoever
    // reads the result must expect none.
    EXPECT_FALSE(move->MatchResult());
}

TEST(Moves, AreEvaluatedInSlices) {
    TokenBoard board({"GRBG", "RGRB"});
    board.Frames(2);
    IGridMoveOptions& moves = *board.grid.MoveOptions();
    int slices = 0;
    for (; moves.EvaluationsPending(); ++slices) moves.EvaluateMoves(1000, 0);  // with no time left, each call evaluates one move
    // Eight cells with four directions each make 32 moves. Those that lead off the board are
    // evaluated as well, and none was evaluated before the loop.
    EXPECT_EQ(slices, 8 * 4);
    EXPECT_EQ(moves.ListValidMoveOptions().size(), 1u);
}

// Draws each cell on its own from the given characters. A '.' among them makes empty cells, and a
// character given twice would come up twice as often. The rows may contain matches, so callers let
// the board settle first.
std::vector<std::string> RandomRows(engine::Random& random, int width, int height, const std::string& colours) {
    std::vector<std::string> rows(height, std::string(width, '.'));
    for (std::string& row : rows) {
        for (char& piece : row) piece = colours[random.Int(static_cast<int>(colours.size()))];
    }
    return rows;
}

// Every move that the board announces can be made, and no other: tried one by one.
TEST(Moves, AreExactlyTheSwapsThatTheBoardAccepts) {
    // The fixed seed gives the same boards in every run, so that a failure can be repeated.
    engine::Random random(7);
    for (int round = 0; round < 12; ++round) {
        TokenBoard board(RandomRows(random, 6, 6, "RYBG."));
        board.Frames(12);
        const std::vector<std::string> rows = board.Rows();
        std::set<std::string> announced, accepted;
        for (const std::string& text : TextsOf(board.ValidMoves())) announced.insert(text);
        // One number counts through cells and directions: i = 31 is cell (1,1) with direction 3 *
        // 2 = 6. The factor 2 takes every second value of Direction, which gives four directions.
        for (int i = 0; i < 36 * 4; ++i) {
            const GridCoordinates cell{i / 4 % 6, i / 24};
            const auto direction = static_cast<Direction>(i % 4 * 2);
            // Each swap gets a fresh board, since an accepted one changes it. The rows were taken
            // after the board had settled; if they changed again here, the comparison would mean
            // nothing.
            TokenBoard trial(rows);
            trial.Frames(12);
            ASSERT_EQ(trial.Rows(), rows);
            const Maybe<IEntity> piece = trial.PieceAt(cell.x, cell.y);
            // Only the swapped piece's own match counts: its partner's is listed as the move in the opposite direction.
            if (piece && Swap(trial, cell, direction) && piece->Matching()->Matched()) {
                accepted.insert(SwapCommand(cell, direction).ToText());
            }
        }
        EXPECT_EQ(announced, accepted) << testing::PrintToString(rows);
    }
}

// Puts the pieces into the places that the solver has found.
void Shuffle(TokenBoard& board) {
    const auto places = ShuffleSolver(board.grid).TryGetShuffledEntityPositions(true).places;
    // All pieces leave the grid before the first one enters its new cell. If they were moved one
    // by one, a piece could meet another that hasn't left yet, as when two change places.
    for (const auto& [cell, entity] : places) entity->TryDetachFromGrid();
    for (const auto& [cell, entity] : places) {
        entity->Position().TrySetUnattachedCoordinates(cell);
        EXPECT_TRUE(entity->TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision));
    }
    board.Frames(2);
}

TEST(Shuffling, LeavesAMove) {
    engine::Random random(3);
    for (int round = 0; round < 20; ++round) {
        TokenBoard board(RandomRows(random, 7, 8, "RYBG"));
        board.patterns = board.ReadPatterns();
        board.Frames(12);
        ShuffleSolver solver(board.grid);
        const auto places = solver.TryGetShuffledEntityPositions(true).places;
        // The solver must give the same answer twice for the same board. Shuffle relies on this
        // too, as it solves anew with a solver of its own. The number of places shows that no
        // piece is left out.
        EXPECT_EQ(places, solver.TryGetShuffledEntityPositions(true).places);
        EXPECT_EQ(places.Count(), board.grid.AttachedEntities().Count());
        Shuffle(board);
        EXPECT_THAT(board.ValidMoves(), testing::Not(IsEmpty()));
    }
}

// A move into the gap doesn't count: pieces fall through it, but nobody can swap one into it.
TEST(Shuffling, LeavesAMoveBesideAGap) {
    // The R at (2,1) would complete the lower row if it were swapped into the gap. This is the
    // move that the solver must not take for an answer.
    TokenBoard board({"GBR", "RR."});
    board.patterns = TokenBoard::ReadPatterns();
    IGridLocation& gap = board.At(2, 0);
    gap.SetTunnel(board.match.New<IGridTunnel>(gap, gap));
    Shuffle(board);
    EXPECT_THAT(board.ValidMoves(), testing::Not(IsEmpty())) << testing::PrintToString(board.Rows());
}

TEST(Shuffling, ADeadBoardComesBackWithAMove) {
    test::TestGame<TokenBoard> game(std::vector<std::string>{"RGBY", "BYRG", "RGBY", "BYRG"});
    IGrid& grid = game.board.grid;
    game.board.patterns = TokenBoard::ReadPatterns();
    // Far longer than the 84 frames of this test, so that no move is picked meanwhile.
    game.input.SetMinimumTimeBetweenPickingMoves(1000);
    game.board.shuffling.shuffleDuration = 0.45f;
    game.Start(0);
    game.Frames(70);
    // The game only asks for the shuffle when it finds no move. The board stays as it is until
    // TryShuffle is called.
    ASSERT_EQ(grid.ShuffleStatus(), ShuffleStatusEnum::Requested);
    ASSERT_TRUE(grid.TryShuffle(true));
    game.Frames(4);
    EXPECT_EQ(grid.ShuffleStatus(), ShuffleStatusEnum::Shuffling);
    EXPECT_EQ(game.board.Rows()[0], "RGBY");  // the board is rearranged at once, and only the pictures still move
    // Four frames are still within the 0.45 s of the shuffle, and fourteen are beyond it.
    game.Frames(10);
    EXPECT_EQ(grid.ShuffleStatus(), ShuffleStatusEnum::Ready);
    EXPECT_THAT(game.board.ValidMoves(), testing::Not(IsEmpty()));
}

TEST(Shuffling, FailsWhenPiecesShareACellOrNoneMayMove) {
    TokenBoard board({"RGB"});
    ShuffleSolver solver(board.grid);
    EXPECT_EQ(solver.TryGetShuffledEntityPositions(true).places.Count(), 3);
    // Puts a second piece into a cell that is taken. Two pieces in one cell can't be dealt out to
    // places, so the solver names the problem instead.
    IEntity& intruder = board.PlaceToken('G', {0, 0});
    EXPECT_THAT(solver.TryGetShuffledEntityPositions(true).problem, testing::HasSubstr("share a cell"));
    intruder.Lifecycle()->TryEndLifecycle();
    EXPECT_EQ(solver.TryGetShuffledEntityPositions(true).places.Count(), 3) << "a piece that is ending must not count";
    // Freezes whatever is still attached, so that no piece is left that may be moved.
    for (IEntity* entity : board.grid.AttachedEntities()) entity->Modifier()->TryGetObservableBoolForModifierType("Frozen")->SetValue(true);
    EXPECT_THAT(solver.TryGetShuffledEntityPositions(true).problem, testing::HasSubstr("Could not retrieve any shuffleable entities"));
}

TEST(Shuffling, AuthoredPatternsGiveEachVariantOnce) {
    const LookAheadPatternsSO patterns = TokenBoard::ReadPatterns();
    // An authored pattern is turned four ways and mirrored, which gives eight variants. Where the
    // mirrored ones equal the turned ones, only four remain, so the three patterns make 16.
    EXPECT_EQ(patterns.Patterns().size(), 8u + 4u + 4u);
    const LookAheadPattern& turned = patterns.Patterns()[1];
    // The piece at (0,1) goes down to (0,0) and completes the line with (1,0) and (2,0). The
    // points name where the pieces stand before the swap.
    EXPECT_THAT(turned.Points(), ElementsAre(GridCoordinates{2, 0}, GridCoordinates{1, 0}, GridCoordinates{0, 1}));
    EXPECT_EQ(turned.SwapSource(), (GridCoordinates{0, 1}));
    EXPECT_EQ(turned.SwapDirection(), Direction::Down);
    EXPECT_EQ(turned.SurroundingPoints().size(), 8u);
}

}  // namespace
}  // namespace match3
