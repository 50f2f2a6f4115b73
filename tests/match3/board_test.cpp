// Cells, entities and modules on a board, without a session.
#include <gmock/gmock.h>

#include "log_lines.h"
#include "match3/core/basics/shared_states.h"
#include "match3/core/entities/entity_fsm.h"
#include "match3/core/grid/board_edges.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_track.h"
#include "match3/core/objectives/objectives.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/spawning/spawning.h"
#include "match3/test_board.h"

namespace match3 {
namespace {

using test::TestBoard;
using testing::ElementsAre;
using testing::IsEmpty;

// Checks the rules of the board on small grids written as text, where 1 is a cell and 0 a gap. The
// first string is the top row, while coordinates count x from the left and y from the bottom. The
// tests place entities by type name, attach modules or state machines by hand, and drive time
// through board.Frame or the grid's own Update. Small recording classes note the calls they
// receive, so that a test can compare order and number and not just the final state.
TEST(Match3Board, AnEntityStandsInAllItsCellsOrInNone) {
    TestBoard board({"111", "101", "111"});
    board.factory.types["Wide"].width = 2;
    // A width of 2 from (0,1) needs (0,1) and (1,1), and (1,1) is the gap. The entity must not
    // keep even the cell that is free.
    IEntity& wide = board.Place("Wide", {0, 1});
    EXPECT_FALSE(wide.AttachedToGrid());
    EXPECT_THAT(board.At(0, 1).AllUnits(), IsEmpty());
    EXPECT_EQ(wide.TryGetEntityOnGridState(), EntityOnGridStateEnum::Off);

    // Coordinates can be set this way only while the entity is off the grid. From (1,2) it covers
    // (1,2) and (2,2), both cells; once it is attached, the same call is refused.
    wide.Position().TrySetUnattachedCoordinates({1, 2});
    EXPECT_TRUE(wide.TryAttachToGrid(EntityAttachmentModeEnum::CheckCollision));
    EXPECT_EQ(board.At(2, 2).ContainedUnits().size(), 1u);
    EXPECT_FALSE(wide.Position().TrySetUnattachedCoordinates({0, 0}));
}

TEST(Match3Board, DestroyingTellsEverybodyInOrderAndOnce) {
    class Hearer : public engine::Living {
    public:
        // While the detached event runs, the entity is still valid but already being destroyed, so
        // a nested TryDestroy must return false. Without that guard a listener could start the
        // destruction again.
        void OnDetached(IEntity& entity) { trace += entity.Valid() && !entity.TryDestroy() ? "detached " : "?"; }
        // By the time of the destroyed event the entity must have let go of its grid.
        void OnDestroyed(IEntity& entity) { trace += entity.Grid() ? "?" : "destroyed "; }
        std::string trace;
    } hearer;
    TestBoard board({"1"});
    IEntity& piece = board.Place("Piece", {0, 0});
    piece.OnEntityDetachedEvent.Add(&hearer, &Hearer::OnDetached);
    piece.OnEntityDestroyedEvent.Add(&hearer, &Hearer::OnDestroyed);
    EXPECT_TRUE(piece.TryDestroy());
    EXPECT_FALSE(piece.TryDestroy());
    EXPECT_EQ(hearer.trace, "detached destroyed ");
    // The reference is still used after the destruction, so destroying ends an entity's validity
    // but does not free its memory at once.
    EXPECT_FALSE(piece.Valid());
    EXPECT_THAT(board.At(0, 0).AllUnits(), IsEmpty());
    EXPECT_THAT(board.grid.AssociatedEntities(), IsEmpty());

    // The entity is destroyed also when a listener throws.
    struct Failing : engine::Living {
        void Hear(IEntity&) { throw engine::Error("a listener fails"); }
    } failing;
    IEntity& other = board.Place("Piece", {0, 0});
    other.OnEntityDestroyedEvent.Add(&failing, &Failing::Hear);
    // The listener's error reaches the caller of TryDestroy, but only after the entity has become
    // invalid.
    EXPECT_THROW(other.TryDestroy(), engine::Error);
    EXPECT_FALSE(other.Valid());
}

TEST(Match3Board, UnitsLieByLayerAndMoveFromCellToCell) {
    TestBoard board({"1", "1"});
    const int layers[] = {1, 3, 3, 2};
    std::vector<IEntityUnit*> units;
    for (const int layer : layers) {
        // The layer is changed on the shared type before each Place, so the four units get the
        // layers 1, 3, 3 and 2 in turn.
        board.factory.types["Piece"].layer = layer;
        units.push_back(board.Place("Piece", {0, 1}).PrimaryUnit().Get());
    }
    IGridLocation& from = board.At(0, 1);
    IGridLocation& to = board.At(0, 0);
    // The highest layer comes first, and units of equal layer keep the order in which they were
    // placed: 3, 3, 2, 1.
    EXPECT_THAT(from.AllUnits(), ElementsAre(units[1], units[2], units[3], units[0]));

    IEntityUnit& unit = *units[3];
    // The unit already stands in this cell, so it cannot begin to enter it.
    EXPECT_FALSE(from.TryBeginEntityUnitEntry(unit));
    // With true the destination is only pending, and neither cell changes until it is confirmed.
    // Confirming lists the unit as outgoing in one cell and incoming in the other.
    unit.TrySetDestination(to, true);
    EXPECT_THAT(to.AllUnits(), IsEmpty());
    unit.TryConfirmPendingDestination();
    EXPECT_THAT(to.IncomingUnits(), ElementsAre(&unit));
    EXPECT_THAT(from.OutgoingUnits(), ElementsAre(&unit));
    EXPECT_TRUE(from.TryCompleteEntityUnitExit(unit));
    EXPECT_TRUE(to.TryCompleteEntityUnitEntry(unit));
    // The move ends in three steps: the old cell lets go, the new cell takes the unit in, and the
    // unit then makes the destination its location.
    unit.TryPromoteDestinationToLocation();
    EXPECT_THAT(to.ContainedUnits(), ElementsAre(&unit));
    EXPECT_EQ(from.AllUnits().size(), 3u);
}

// A modifier that counts how many it has given to entities.
class CountingModifier : public IEntityModifierModule {
public:
    using IEntityModifierModule::IEntityModifierModule;
    bool HasModifiers() const override { return true; }
    bool HasReceivers() const override { return false; }
    // The map starts an unknown entity at 0, so the first call makes it 1. Taking away more than
    // was given would reach -1 and return false below.
    bool TryApplyModifiersToEntity(IEntity& entity) override { return ++applied[&entity] > 0; }
    bool TryRemoveModifiersFromEntity(IEntity& entity) override { return --applied[&entity] >= 0; }
    bool TryAddModifier(IEntityModifier&) override { return false; }
    bool TryRemoveModifier(IEntityModifier&) override { return false; }
    Maybe<ObservableBool> TryGetObservableBoolForModifierType(std::string_view) override { return {}; }

    std::map<IEntity*, int> applied;
};

TEST(Match3Board, APieceRemovedInMidFallTakesItsModifiersAlong) {
    TestBoard board({"1", "1"});
    IEntity& resting = board.Place("Piece", {0, 0});
    IEntity& falling = board.Place("Piece", {0, 1});
    auto& modifier = board.match.New<CountingModifier>(falling);
    falling.SetModifier(modifier);
    // With false the destination counts at once, without a confirmation. The falling piece's
    // modifier therefore reaches the resting piece before the fall is over.
    falling.PrimaryUnit()->TrySetDestination(board.At(0, 0), false);
    EXPECT_EQ(modifier.applied[&resting], 1);
    falling.TryDestroy();
    // The fall was never completed, so the destruction itself has to take the modifier back from
    // the cell it was heading for.
    EXPECT_EQ(modifier.applied[&resting], 0);
}

TEST(Match3Board, TracksCarryTheCascadeStatusDown) {
    struct Spawner : IEntitySpawner {
        IEntity& Entity() const override { throw engine::Error("unused"); }
        Maybe<IGridLocation> PrimaryEntryLocation() const override { return {}; }
        void SetPrimaryEntryLocation(IGridLocation&) override {}
        match3::Direction Direction() const override { return Direction::Down; }
        void SetSpawnDirection(match3::Direction) override {}
        GridCoordinates SpawnCoordinates() const override { return {}; }
        void Update() override {}
        Maybe<IEntity> TrySpawn() override { return {}; }
    } spawner;
    TestBoard board({"1", "1", "1", "1"});
    const auto statuses = [&board] {
        std::string text;
        // The track lists its cells from the top down, so the first letter belongs to (0,3) and
        // the last to (0,0).
        for (const IGridLocation* location : board.grid.Tracks().front()->Locations()) {
            text += location->CascadeStatus() == GridLocationCascadeStatusEnum::Permitted ? 'P' : 'D';
        }
        return text;
    };
    ASSERT_EQ(board.grid.Tracks().size(), 1u);
    EXPECT_EQ(board.At(0, 3).TrackIndex(), 0);
    EXPECT_EQ(statuses(), "PPPP");
    board.At(0, 3).TryAddSpawner(spawner);
    // One spawner at the top changes the status of the whole track, as its pieces can fall all the
    // way down.
    EXPECT_EQ(statuses(), "DDDD");

    IEntity& blocker = board.Place("Piece", {0, 1});
    auto& dynamics = board.match.New<test::TestDynamics>(blocker);
    blocker.SetDynamics(dynamics);
    dynamics.policy = GridLocationCascadePolicyEnum::PermitCascades;
    // Setting the policy field tells nobody, so the cell has to be notified by hand before the
    // track works out its statuses again.
    board.At(0, 1).OnEntityUnitCascadePolicyChanged(*blocker.PrimaryUnit());
    // The blocker in (0,1) cuts the track: its own cell and the one below permit cascades, while
    // the two above are still fed by the spawner.
    EXPECT_EQ(statuses(), "DDPP");
    blocker.TryDestroy();
    // Here no notification is sent by hand; the blocker's removal must bring the statuses up to
    // date.
    EXPECT_EQ(statuses(), "DDDD");
}

TEST(Match3Board, ConnectionsFollowTheCellsUntilARedirectorChangesThem) {
    TestBoard board({"101", "111"});
    // The cell above (1,0) is the gap in the upper row.
    EXPECT_FALSE(board.At(1, 0).TryGetConnection(Direction::Up));
    EXPECT_EQ(board.At(0, 1).TryGetConnection(Direction::Down)->Destination().Get(), &board.At(0, 0));
    EXPECT_EQ(board.At(1, 0).CascadeSources().size(), 2u);

    auto& redirector = board.match.New<TunnelRedirector>(board.At(0, 1), Direction::Down, board.At(2, 0), Direction::Right);
    redirector.TryApplyToGrid(board.grid);
    const Maybe<IGridConnection> redirected = board.At(0, 1).TryGetConnection(Direction::Down);
    EXPECT_TRUE(redirected->Redirection());
    // The way down from (0,1) led to (0,0) before; now it comes out in (2,0).
    EXPECT_EQ(redirected->Destination().Get(), &board.At(2, 0));
    EXPECT_EQ(redirected->Obstruction()->SupportRedirect().Get(), &redirector);
}

TEST(Match3Board, ItsOutlineFollowsTheCellsThatCanBeSeen) {
    TestBoard board({"11", "10"});
    BoardEdgeSegment fill{.segmentType = BoardEdgeSegmentTypeEnum::TileFill};
    // This segment lies outside the shape and needs a cell below it, so it lands at (0,2) and
    // (1,2), one row above the board.
    BoardEdgeSegment above{.segmentType = BoardEdgeSegmentTypeEnum::TileEdgeUpMid,
                           .boardEdgeSegmentTypeDirectionRequirements = {Direction::Down}};
    // This one needs gaps below and to the right, and the border counts as a gap. That fits (0,0)
    // and (1,1), but not (0,1), which has cells on both sides.
    BoardEdgeSegment corner{.segmentType = BoardEdgeSegmentTypeEnum::TileInnerCornerDownRight,
                            .innerBoardEdgeSegmentTypeGapDirectionRequirements = {Direction::Down, Direction::Right}};
    std::string text;
    const std::vector<BoardEdgeSegment> settings = {fill, above, corner};
    for (const PlacedBoardEdgeSegment& placed : PlaceBoardEdgeSegments(board.grid, settings)) {
        // The subtraction gives the index of the setting, which works only because the placed
        // segments point into this very vector. The text reads as index and coordinates, from the
        // bottom row up.
        text += std::to_string(placed.segment - settings.data()) + placed.coordinates.ToText() + " ";
    }
    EXPECT_EQ(text, "0(0,0) 2(0,0) 0(0,1) 0(1,1) 2(1,1) 1(0,2) 1(1,2) ");
}

// A module that runs a test's function at each update.
class ScriptedModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    void Update() override {
        // Counted before the script runs, so a script that reads updates sees the present one
        // included.
        ++updates;
        if (script) script(*this);
    }
    int updates = 0;
    std::function<void(ScriptedModule&)> script;
};

TEST(Match3Modules, AModuleThatNeverRestsDoesNotSilenceThoseBehindIt) {
    const LogLines log;
    TestBoard board({"1"});
    IEntity& piece = board.Place("Piece", {0, 0});
    ScriptedModule restless(piece), first(piece), second(piece);
    // All three ask again for the same frame, so the frame can end only by being cut off.
    restless.script = first.script = second.script = [](ScriptedModule& self) { self.ScheduleUpdateThisFrame(); };
    for (ScriptedModule* module : {&restless, &first, &second}) module->ScheduleUpdateNextFrame();
    engine::Guarded("A frame", [&] { board.Frame(); });
    EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr("does not settle")));

    restless.script = first.script = second.script = {};
    board.Frame();
    // The frame that was cut off must not leave a module marked as waiting, or its next request
    // would be ignored. One request must give exactly one more update, for the modules behind the
    // restless one too.
    for (ScriptedModule* module : {&restless, &first, &second}) {
        const int before = module->updates;
        module->ScheduleUpdateThisFrame();
        board.grid.Update(0.1f);
        EXPECT_EQ(module->updates, before + 1);
    }
}

TEST(Match3Modules, AnObjectiveThatIsJunkLeavesThePieceWithoutOne) {
    const LogLines log;
    TestBoard board({"1"});
    ObjectiveSpecification specification;
    specification.hasSubObjective = true;
    for (const auto& [text, isRead] : {std::pair{R"({"Context": "Plot", "Quantity": 2})", true}, {"junk{", false}}) {
        const EntityData data("Piece", {{0, 0}}, {{"Objective", text}}, 0);
        const IEntityObjectiveModule module(board.Place("Piece", {0, 0}), specification, &data);
        EXPECT_EQ(static_cast<bool>(module.SubObjectiveData()), isRead) << text;
    }
    // Text that cannot be read is an ordinary case here: the module goes without a sub-objective,
    // and no error is logged.
    EXPECT_THAT(log.errors, IsEmpty());
}

TEST(Match3Modules, RunInTheFramesTheyAskedFor) {
    TestBoard board({"1"});
    IEntity& piece = board.Place("Piece", {0, 0});
    ScriptedModule module(piece);
    module.ScheduleUpdateNextFrame();
    // Asking twice for the next frame must give one update and not two.
    module.ScheduleUpdateNextFrame();
    EXPECT_EQ(module.updates, 0);
    // A module that asks for an update in this frame while it is being updated is updated again at once.
    module.script = [](ScriptedModule& self) {
        if (self.updates < 3) self.ScheduleUpdateThisFrame();
    };
    board.Frame();
    // Updates 1 and 2 ask for another in the same frame and update 3 does not, so the count stops
    // at 3.
    EXPECT_EQ(module.updates, 3);
    board.Frame();
    EXPECT_EQ(module.updates, 3);

    module.ScheduleUpdateNextFrame();
    // The module itself lives on in this test, but its waiting update must be dropped along with
    // its entity.
    piece.TryDestroy();
    board.Frame();
    EXPECT_EQ(module.updates, 3);
}

TEST(Match3Modules, AnErrorOrAnEndlessLoopStopsOnlyItself) {
    TestBoard board({"1"});
    IEntity& piece = board.Place("Piece", {0, 0});
    ScriptedModule failing(piece);
    ScriptedModule healthy(piece);
    failing.script = [](ScriptedModule&) { throw engine::Error("broken"); };
    failing.ScheduleUpdateNextFrame();
    healthy.ScheduleUpdateNextFrame();
    // The error of the failing module does not leave the frame, and the healthy one is still
    // updated.
    board.Frame();
    EXPECT_EQ(healthy.updates, 1);

    healthy.script = [](ScriptedModule& self) { self.ScheduleUpdateThisFrame(); };
    healthy.ScheduleUpdateNextFrame();
    EXPECT_THROW(board.Frame(), engine::Error);
    // The script would loop again if it were run, so this frame passes only if nothing is left
    // over from the one that was cut off.
    board.Frame();
}

TEST(Match3Modules, ALifetimeEndsItsEntity) {
    TestBoard board({"1"});
    IEntity& piece = board.Place("Piece", {0, 0});
    auto& lifetime = board.match.New<EntityLifetimeModule>(piece);
    piece.SetLifetime(lifetime);
    lifetime.SetLifetime(0.5f);
    // Two frames add up to 0.4, which is short of 0.5; the third reaches 0.6 and ends the piece.
    for (int frame = 0; frame < 2; ++frame) board.Frame(0.2f);
    EXPECT_TRUE(piece.Valid());
    board.Frame(0.2f);
    EXPECT_FALSE(piece.Valid());
}

// NoTransition means staying in the state. Unknown has no row in the transition table on purpose,
// so that a test can return a step that leads nowhere.
enum class Steps { NoTransition, Go, Wait, Unknown };

// A state machine that writes down each of its calls.
class TracingFSM : public EnumeratedTransitionEntityFSMBase<TracingFSM, Steps> {
public:
    explicit TracingFSM(EntityUpdatingModuleBase& module) : EnumeratedTransitionEntityFSMBase(module, k_transitions) {}
    void Init() { TryStart(k_first); }

    std::string trace;
    // What UpdateFirst will return; a test sets it to steer the machine.
    Steps next = Steps::NoTransition;

private:
    void EnterFirst() { trace += "+1 "; }
    void LeaveFirst() { trace += "-1 "; }
    Steps UpdateFirst() {
        trace += "1 ";
        return next;
    }
    void EnterSecond() { trace += "+2 "; }
    Steps UpdateSecond() {
        trace += "2 ";
        return Steps::NoTransition;
    }

    static const State k_first, k_second, k_late;
    static const Transition k_transitions[2];
};

constexpr TracingFSM::State TracingFSM::k_first = {.name = "First",
                                                   .onEntry = &TracingFSM::EnterFirst,
                                                   .onUpdate = &TracingFSM::UpdateFirst,
                                                   .onExit = &TracingFSM::LeaveFirst,
                                                   .activityLevel = GridActivityLevelEnum::None};
// No activity level is given here, and the test below expects the default to be Positive.
constexpr TracingFSM::State TracingFSM::k_second = {
    .name = "Second", .onEntry = &TracingFSM::EnterSecond, .onUpdate = &TracingFSM::UpdateSecond, .activityFlags = GridActivityFlags::Flow};
// Shares its functions with Second, so both leave the same trace. The difference is the yield,
// which puts off the entry to a later update.
constexpr TracingFSM::State TracingFSM::k_late = {.name = "Late",
                                                  .onEntry = &TracingFSM::EnterSecond,
                                                  .onUpdate = &TracingFSM::UpdateSecond,
                                                  .transitionYield = EntityFSMStateTransitionYieldEnum::YieldBeforeEntry};
constexpr TracingFSM::Transition TracingFSM::k_transitions[2] = {{Steps::Go, &k_first, &k_second}, {Steps::Wait, &k_first, &k_late}};

TEST(Match3StateMachine, EntersItsStartTwiceAndChainsTransitions) {
    TestBoard board({"1"});
    ScriptedModule module(board.Place("Piece", {0, 0}));
    TracingFSM machine(module);
    machine.Init();
    // A machine that is already in a state refuses to be started again.
    EXPECT_THROW(machine.Init(), engine::Error);
    machine.Update(true);
    EXPECT_EQ(board.grid.ActivityLevel(), GridActivityLevelEnum::None);
    machine.next = Steps::Go;
    machine.Update(true);
    // By the end of the first update the start has been entered twice and updated once. The second
    // update runs First, leaves it, enters Second and updates that too, all in one call.
    EXPECT_EQ(machine.trace, "+1 +1 1 1 -1 +2 2 ");
    machine.Update(true);
    EXPECT_EQ(board.grid.ActivityLevel(), GridActivityLevelEnum::Positive);
    EXPECT_EQ(board.grid.ActivityFlags(), GridActivityFlags::Flow);
}

TEST(Match3StateMachine, YieldsAndParksOnErrors) {
    TestBoard board({"1"});
    ScriptedModule module(board.Place("Piece", {0, 0}));
    TracingFSM machine(module);
    machine.Init();
    machine.next = Steps::Wait;
    machine.Update(true);
    // The yield ends the update after First has been left; Late is entered and updated only by the
    // next call.
    EXPECT_EQ(machine.trace, "+1 +1 1 -1 ");
    machine.Update(true);
    EXPECT_EQ(machine.trace, "+1 +1 1 -1 +2 2 ");

    TracingFSM broken(module);
    broken.Init();
    broken.next = Steps::Unknown;
    // A step without a transition does not throw out of Update. The machine is left with no state,
    // and updating it again is harmless.
    EXPECT_TRUE(broken.Update(true));
    EXPECT_EQ(broken.DebugString(), "<no state>");
    EXPECT_TRUE(broken.Update(true));
    // Having no state, the machine may be started afresh, whereas a running one throws.
    broken.Init();
}

TEST(Match3SharedStates, LimboLocksTheBoardWhileItLasts) {
    struct Owner : ILimboSharedStateOwner {
        std::string Name() const override { return "Blocker"; }
        bool Valid() const override { return isValid; }
        void OnSignalValueChanged(bool value) override { heard.push_back(value); }
        bool isValid = true;
        std::vector<bool> heard;
    } owner;
    struct FailingOwner : Owner {
        void OnSignalValueChanged(bool) override { throw engine::Error("an owner fails"); }
    } failing;
    const LogLines log;
    TestBoard board({"1"});
    GridSharedStates& states = board.grid.SharedStates();
    // With no state stored and an empty function to make one, nothing is returned.
    EXPECT_FALSE(states.TryGetSharedState<LimboSharedState>({}));
    int made = 0;
    const auto make = [&]() -> Maybe<LimboSharedState> {
        ++made;
        return board.match.New<LimboSharedState>(board.grid);
    };
    // The failing owner is added first, so the other one hears the signal only if the error is
    // contained.
    states.TryGetSharedState<LimboSharedState>(make)->AddOwner(failing);
    states.TryGetSharedState<LimboSharedState>(make)->AddOwner(owner);
    EXPECT_TRUE(states.TryGetSharedState<LimboSharedState>(make));
    // The function runs only when the state is missing, so three requests make a single one.
    EXPECT_EQ(made, 1);

    const auto frame = [&board](GridActivityFlags flags) {
        // Clearing the activity first means that a frame sees only the flags passed in here, not
        // those of the call before.
        board.grid.ResetActivityLevel();
        board.grid.ReportActivity(GridActivityLevelEnum::Positive, flags);
        board.Frame();
        return board.grid.CommandProcessor().IsLocked();
    };
    EXPECT_FALSE(frame(GridActivityFlags::Match));
    EXPECT_TRUE(frame(GridActivityFlags::Special));
    EXPECT_TRUE(frame(GridActivityFlags::ExecutiveMatch));
    EXPECT_FALSE(frame(GridActivityFlags::None));
    // Owners are told of changes only: true when the lock begins and false when it ends. The
    // second locked frame adds nothing.
    EXPECT_EQ(owner.heard, (std::vector<bool>{true, false}));
    owner.isValid = false;
    frame(GridActivityFlags::Special);
    // The signal turns on once more, but an owner that is no longer valid is not told.
    EXPECT_EQ(owner.heard.size(), 2u);
}

}  // namespace
}  // namespace match3
