// Pieces that fall, slide and come to rest.
#include <gtest/gtest.h>

#include "match3/dynamics/lifecycle/modifier_module.h"
#include "match3/moving_board.h"
#include "match3/views/bridge/null_entity_view.h"

namespace match3 {
namespace {

using test::k_frame;
using test::MovingBoard;

// Everything that must hold on a board at rest, whatever happened before.
void ExpectSound(MovingBoard& board) {
    // Counts the units that the cells hold, for comparison at the end with the units of the
    // attached entities. A cell may hold at most one unit here, with none coming, leaving or
    // predicted, so a difference between the totals means that a unit is missing from the cells or
    // was left behind in one.
    std::size_t placed = 0;
    board.grid.ForEachLocation([&](IGridLocation& cell) {
        EXPECT_TRUE(cell.IncomingUnits().empty() && cell.OutgoingUnits().empty()) << cell.ToText();
        EXPECT_LE(cell.ContainedUnits().size(), 1u) << cell.ToText();
        EXPECT_TRUE(cell.PredictedUnits().empty()) << cell.ToText();
        placed += cell.ContainedUnits().size();
    });
    std::size_t units = 0;
    for (IEntity* entity : board.grid.AttachedEntities()) {
        units += entity->Units().size();
        EXPECT_EQ(entity->DebugString().find("<no state>"), std::string::npos) << entity->ToText() << " is parked";
        EXPECT_FALSE(entity->Position().Travelling()) << entity->ToText();
        // One unit with something beneath it is enough to hold a whole entity, since a wide piece
        // may have a hole under one half. Having no neighbour in the flow direction counts as held
        // too, which covers the floor.
        bool isHeld = false;
        for (const IEntityUnit* unit : entity->Units()) {
            // Fatal, because the next lines dereference the location. On failure it leaves
            // ExpectSound at once, so the totals are then not compared.
            ASSERT_TRUE(unit->Location()) << entity->ToText();
            EXPECT_EQ(unit->Location()->Coordinates(), entity->Position().Coordinates() + unit->Offset());
            const Maybe<IGridLocation> below = unit->TryGetNeighbourLocation(entity->FlowDirection());
            isHeld |= !below || !below->ContainedUnits().empty();
        }
        const Maybe<IEntitySupportable> supportable = entity->Supportable();
        if (!supportable) continue;
        EXPECT_FALSE(entity->PrimaryUnit()->Location()->Tunnel()) << entity->ToText() << " rests in a gap";
        EXPECT_TRUE(isHeld) << entity->ToText() << " hangs in the air at " << entity->Position().Coordinates().ToText();
        EXPECT_FALSE(entity->Dynamics()->Cascadable()->CascadeAvailable()) << entity->ToText() << " could slide";
        EXPECT_FALSE(supportable->Supporters().empty()) << entity->ToText();
        // Support is recorded on both sides, and the two records have to agree: whoever holds this
        // entity lists it exactly once, and whatever this entity holds lists its support exactly
        // once. A count of 0 is a link kept on one side, a count of 2 a contact registered twice.
        for (IEntitySupport* support : supportable->Supporters())
            EXPECT_EQ(std::ranges::count(support->Supporting(), supportable.Get()), 1) << entity->ToText();
        for (IEntitySupportable* held : entity->Support()->Supporting())
            EXPECT_EQ(std::ranges::count(held->Supporters(), entity->Support().Get()), 1) << entity->ToText();
    }
    EXPECT_EQ(units, placed);
}

TEST(Match3Movement, PiecesFallAndSlideToWhereTheyBelong) {
    struct Case {
        const char* name;
        std::vector<std::string> before;
        std::vector<std::string> after;
    };
    // The top row comes first. In the third case the piece at (1,0) lies on the floor, and the one
    // above it at (1,1) slides diagonally into (0,0), which gives "oo." at the bottom. In the last
    // case the five pieces of the middle column spread out under the roofs, three in the bottom
    // row and two above.
    const Case cases[] = {
        {"a column closes up under what will feed the others", {"###", "o##", "...", "o..", "..."}, {"###", ".##", "...", "o..", "o.."}},
        {"a stone carries", {"o##", "...", "#..", "...", "..."}, {".##", "o..", "#..", "...", "..."}},
        {"cells that nothing feeds are filled diagonally", {"...", "...", "...", ".o.", ".o."}, {"...", "...", "...", "...", "oo."}},
        {"and so is what lies under a roof", {"#o#", "^o^", ".o.", ".o.", ".o."}, {"#.#", "^.^", "...", "oo.", "ooo"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        MovingBoard board({"111", "111", "111", "111", "111"});
        board.Draw(c.before);
        EXPECT_TRUE(board.Settle());
        EXPECT_EQ(board.Picture(), c.after);
        ExpectSound(board);
    }
}

TEST(Match3Movement, ATunnelLetsThroughWhatThereIsRoomForBelow) {
    MovingBoard board({"1", "1", "1", ".", ".", "1", "1"}, true);
    // The gap covers y 3 and y 2. The tunnel is asked for through the lower cell but names itself
    // by the upper one, where its entrance stands.
    const IGridTunnel& tunnel = *board.At(0, 2).Tunnel();
    EXPECT_EQ(tunnel.ToText(), "Tunnel at (0,3): Open. Exit Capacity: 1. Entities in tunnel: ");
    board.Draw({"o", "o", "o", ".", ".", ".", "."});
    EXPECT_TRUE(board.Settle());
    // Read from y 6 down to y 0, with '-' for the entrance. An exit capacity of 1 still lets two
    // pieces through, because the first falls on to y 0 and leaves y 1 free for the second. The
    // third then stays at y 4, and the tunnel is closed.
    EXPECT_EQ(board.Picture(), (std::vector<std::string>{".", ".", "o", "-", ".", "o", "o"}));
    EXPECT_EQ(tunnel.ToText(), "Tunnel at (0,3): Closed. Exit Capacity: 0. Entities in tunnel: ");
    // With y 0 empty the piece at y 1 drops, which makes room at the exit again, so the third
    // piece comes through and fills y 1.
    board.At(0, 0).ContainedUnits().front()->Entity().TryDestroy();
    EXPECT_TRUE(board.Settle());
    EXPECT_EQ(board.Picture(), (std::vector<std::string>{".", ".", ".", "-", ".", "o", "o"}));
    ExpectSound(board);
}

TEST(Match3Movement, NothingRestsInAGapAboveAnother) {
    MovingBoard board({"1", "1", "1", ".", ".", ".", "1", ".", "1"}, true);
    board.Draw({"o", "o", "o", ".", ".", ".", ".", ".", "."});
    EXPECT_TRUE(board.Settle());
    // Two gaps lie in this column, at y 5 to 3 and at y 1. The first piece passes both and lies at
    // y 0, the second stops at y 2 and the third at y 6. None may stop at y 1, although the cell
    // below it is taken.
    EXPECT_EQ(board.Picture(), (std::vector<std::string>{".", ".", "o", "-", ".", ".", "o", "-", "o"}));
}

TEST(Match3Movement, FollowersKeepTheirDistance) {
    MovingBoard board({"1", "1", "1", "1", "1", "1", "1", "1", "1"});
    std::vector<IEntity*> pieces;
    // Placed from the bottom up, so that pieces[i] lies above pieces[i - 1] in the comparison
    // below. The free cells at y 0, 3 and 6 make the pieces start at different moments and catch
    // up with one another.
    for (const int y : {1, 2, 4, 5, 7, 8}) pieces.push_back(&board.Place("Piece", {0, y}));
    engine::Random random(5);
    for (int frame = 0; frame < 100; ++frame) {
        // Uneven frames, up to three times as long as k_frame, move pieces by different distances,
        // and a follower could run into the one before it if it didn't take that one's movement
        // into account. The limit of 0.9999 leaves room for rounding.
        board.Frame(random.Float(0, 0.05f));
        for (std::size_t i = 1; i < pieces.size(); ++i)
            ASSERT_GE(pieces[i]->Position().Position().y - pieces[i - 1]->Position().Position().y, 0.9999f) << "frame " << frame;
    }
    // Six pieces without gaps fill y 0 to 5, so the topmost ends at 5.
    EXPECT_EQ(pieces.back()->Position().Coordinates().y, 5);
}

TEST(Match3Movement, PiecesWaitForTheirDelayAndStopForALock) {
    MovingBoard board({"1", "1", "1", "1", "1", "1", "1", "1", "1"});
    board.speed->initialDelay = 0.5f;
    IEntity& piece = board.Place("Piece", {0, 8});
    const auto y = [&piece] { return piece.Position().Position().y; };
    // Four frames of 0.125 seconds are exactly the delay of 0.5, and both numbers are exact in
    // binary. The delay uses up the whole time, so the piece hasn't moved yet; the fifth frame is
    // the first to move it.
    for (int frame = 0; frame < 4; ++frame) board.Frame(0.125f);
    EXPECT_EQ(y(), 8);
    board.Frame(0.125f);
    EXPECT_LT(y(), 8);
    EXPECT_TRUE(piece.Position().Travelling());

    struct Locker : IEntityLocker {
    } locker;
    // A lock doesn't count as activity, so Settle returns true although the piece hangs in the
    // column with free cells below it. The same locker has to release it afterwards.
    piece.FlowLock().TryLock(locker);
    EXPECT_TRUE(board.Settle());
    const Number stopped = y();
    EXPECT_EQ(stopped, std::floor(stopped));  // a piece that is locked on its way still completes its step to the next cell
    EXPECT_GT(stopped, 0);
    piece.FlowLock().TryUnlock(locker);
    EXPECT_TRUE(board.Settle());
    EXPECT_EQ(y(), 0);
}

TEST(Match3Movement, AWidePieceRestsUntilItsLastSupportIsGone) {
    MovingBoard board({"11", "11", "11"});
    board.Draw({"..", "##", ".."});
    IEntity& wide = board.Place("Wide", {0, 2});
    ObservableContactTrackerStatusEnum& state = wide.Supportable()->SupportState();
    // The tracker tells how many supports are left: Multiple over both stones and Single over one.
    // It changes as soon as a stone is destroyed, for no frame runs between the two checks.
    EXPECT_EQ(state.Value(), ContactTrackerStatusEnum::Multiple);
    board.At(0, 1).ContainedUnits().front()->Entity().TryDestroy();
    EXPECT_EQ(state.Value(), ContactTrackerStatusEnum::Single);
    EXPECT_TRUE(board.Settle());
    // The left half now hangs over an empty cell, and the stone at (1,1) alone keeps the piece at
    // y 2.
    EXPECT_EQ(wide.Position().Coordinates().y, 2);
    board.At(1, 1).ContainedUnits().front()->Entity().TryDestroy();
    EXPECT_TRUE(board.Settle());
    EXPECT_EQ(wide.Position().Coordinates().y, 0);
    ExpectSound(board);
}

TEST(Match3Movement, AnInhibitedPieceFreezesInMidStep) {
    MovingBoard board({"1", "1", "1", "1", "1", "1"});
    const EntityModifierSpecification receiving{{}, {"Frozen"}};
    const EntityModifierSpecification freezing{{"Frozen"}, {}};
    board.gravity.inhibitingModifiers = {"Frozen"};
    // Created before addModules is replaced below, so the ice doesn't get the receiving module. It
    // is never placed on the grid and serves as the source of the modifier.
    IEntity& ice = *board.factory.TryCreateEntity("Stone");
    EntityModifierModule& modifier = board.match.New<EntityModifierModule>(ice, freezing);
    // The capture copies the former function before the assignment replaces it, so the new one can
    // call it. The modifier module has to be set before that call, because next ends by
    // initialising the entity. The specification is captured by reference and has to outlive the
    // pieces made here.
    board.factory.addModules = [&board, &receiving, next = board.factory.addModules](IEntity& entity) {
        entity.SetModifier(board.match.New<EntityModifierModule>(entity, receiving));
        next(entity);
    };
    IEntity& piece = board.Place("Piece", {0, 5});
    while (piece.Position().TravelProgress() == 0) board.Frame(k_frame);
    // Applied once the piece has left its cell, so it freezes between two cells. A lock would let
    // it complete the step; an inhibiting modifier stops it where it is, which is why the height
    // is compared exactly.
    modifier.TryApplyModifiersToEntity(piece);
    const Number y = piece.Position().Position().y;
    EXPECT_TRUE(board.Settle());
    EXPECT_EQ(piece.Position().Position().y, y);
    modifier.TryRemoveModifiersFromEntity(piece);
    EXPECT_TRUE(board.Settle());
    EXPECT_EQ(piece.Position().Position().y, 0);
    ExpectSound(board);
}

TEST(Match3Movement, ViewsShowHowAPieceFallsAndLands) {
    MovingBoard board({"1", "1", "1", "1"});
    const auto driver = [](const char* name, float priority) {
        EVDAnimationSpecification specification;
        specification.active = priority > 0;
        specification.priority = priority;
        specification.animationName = name;
        specification.animationDuration = 0.1f;
        return specification;
    };
    // The piece falls with the animation of the entry for health 0, "Broken", in place of
    // "Falling" from the base driver. The entry for 3 must not be chosen.
    auto broken = std::make_shared<HealthBasedGravityFlowingSettingsProxy>();
    broken->flowingAnimationOverrides = {{3, "Whole", 1}, {0, "Broken", 1}};  // pieces without health count as having 0
    board.gravity.gravityFlowingSettingsExtra = broken;
    // A priority above 0 also makes a driver active from the start, which here is true of "Idle"
    // alone. The other three begin inactive with priority 0 and have to be raised by the movement
    // itself.
    board.gravity.baseAnimationViewDriver = driver("Idle", 100);
    board.gravity.flowingAnimationViewDriver = driver("Falling", 0);
    board.gravity.landingAnimationViewDriver = driver("Land", 0);
    board.gravity.landedOnAnimationViewDriver = driver("Pushed", 0);
    // As with any function put around the former one, the view has to be set before next, which
    // initialises the entity.
    board.factory.addModules = [&board, next = board.factory.addModules](IEntity& entity) {
        entity.SetView(board.match.New<IEntityViewModule>(entity));
        entity.View()->TrySetView(board.match.New<NullEntityView>());
        next(entity);
    };
    IEntity& lower = board.Place("Piece", {0, 0});
    IEntity& upper = board.Place("Piece", {0, 3});
    // For each piece, the names of its animations in order, with repeats over successive frames
    // written once. The space after each name keeps the comparison with the end of the string to
    // whole words.
    std::string shown[2];
    for (int frame = 0; frame < 60; ++frame) {
        board.Frame(k_frame);
        for (const int i : {0, 1}) {
            IEntityView& view = *(i == 0 ? lower : upper).View()->Main();
            view.Update(k_frame);
            const std::string name = view.Animation()->CurrentValue()->Animation()->Name() + " ";
            if (!shown[i].ends_with(name)) shown[i] += name;
        }
    }
    EXPECT_EQ(shown[0], "Idle Pushed Idle ");
    // The landing animation is set up as "Land" but shown as "LandDown", the name with the
    // direction of the fall added.
    EXPECT_EQ(shown[1], "Broken LandDown Idle ");
}

TEST(Match3Movement, AFallingPieceKnowsWhereAndWhenItWillLie) {
    MovingBoard board({"1.", "1.", "11", "11", "11"});
    board.Draw({"..", "..", "..", ".#", "#."});
    IEntity& piece = board.Place("Piece", {0, 4});
    board.Frame(k_frame);
    board.Frame(k_frame);
    IEntityFlowPrediction& prediction = *piece.Dynamics()->Flow()->Prediction();
    ASSERT_TRUE(prediction.Predicted());
    EXPECT_EQ(board.At(0, 1).PredictedUnits().size(), 1u);
    // The piece falls 3 cells, from y 4 to y 1, at 64 cells per second squared. From distance =
    // acceleration * time² / 2 the time is sqrt(2 * 3 / 64), about 0.31 seconds. It lies on the
    // stone at (0,0) and can't slide on to (1,0), because the stone at (1,1) denies that.
    EXPECT_NEAR(prediction.Time(), std::sqrt(2 * 3 / 64.0), 0.1);
    // A prediction that stands can't be replaced by another cell. Coming to rest clears it.
    EXPECT_FALSE(prediction.TrySetPrediction(board.At(0, 2), 1));
    EXPECT_TRUE(board.Settle());
    EXPECT_EQ(piece.Position().Coordinates(), (GridCoordinates{0, 1}));
    EXPECT_FALSE(prediction.Predicted());
}

TEST(Match3Movement, PiecesOfAChainFollowAsIfTheyHadStartedTogether) {
    MovingBoard board({"1", "1", "1", "1", "1"});
    board.speed->initialDelay = 0.2f;
    EntityContinuousGravitySpawner spawner(board.PlaceSpawner({0, 4}), Direction::Down, board.dispenser);
    const auto spawn = [&spawner]() -> IEntity& {
        spawner.Update();
        return *spawner.TrySpawn();
    };
    // Each new piece waits for the delays of those before it, and for the time that the chain takes to fall its own length.
    EXPECT_FLOAT_EQ(spawn().Speed()->FlowDelay(), 0.2f);
    // The second piece waits for two delays of 0.2 and the time to fall one cell, sqrt(2 * 1 /
    // 64), about 0.58 seconds in all. The third waits for three delays and a fall of two cells,
    // 0.6 + 0.25 = 0.85.
    EXPECT_FLOAT_EQ(spawn().Speed()->FlowDelay(), 0.4f + std::sqrt(2 / 64.0f));
    IEntity& last = spawn();
    EXPECT_FLOAT_EQ(last.Speed()->FlowDelay(), 0.6f + std::sqrt(4 / 64.0f));
    // No frame runs in this test, so the newest piece is put on the floor by hand: detached, given
    // new coordinates, then attached again without a check for collisions.
    last.TryDetachFromGrid();
    last.Position().TrySetUnattachedCoordinates({0, 0});
    last.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    EXPECT_FLOAT_EQ(spawn().Speed()->FlowDelay(), 0.2f);  // the chain has come to rest, so the delay begins anew
}

TEST(Match3Speed, CoversDistancesAndTellsTheTimeTheyTake) {
    const auto settings = std::make_shared<EntitySpeedSettings>();  // speeds from 64 up to 256
    struct Case {
        Number speed, seconds, distance, speedAfter;
    };
    // Speed grows by 64 each second up to 256. From 250 the limit is reached after 6 / 64 =
    // 0.09375 seconds and 23.71875 cells; the remaining 0.15625 seconds at 256 add 40, which makes
    // 63.71875. From 0 it takes 4 seconds and 512 cells, and 0.34375 seconds more add 88, which
    // makes 600.
    for (const Case& c : {Case{0, 0.25f, 2, 16}, {250, 0.25f, 63.71875f, 256}, {256, 0.25f, 64, 256}, {0, 4.34375f, 600, 256}}) {
        IEntitySpeed speed(settings);
        speed.SetFlowSpeed(c.speed);
        EXPECT_FLOAT_EQ(speed.IncrementFlowSpeedAndGetDistanceCovered(c.seconds), c.distance);
        EXPECT_FLOAT_EQ(speed.FlowSpeed(), c.speedAfter);
        // The first call has changed the speed, so it is set back before the same distance is
        // covered the other way round, from distance to time.
        speed.SetFlowSpeed(c.speed);
        EXPECT_NEAR(speed.CoverDistanceAndGetTimeTaken(c.distance), c.seconds, 1e-4);
        EXPECT_NEAR(speed.FlowSpeed(), c.speedAfter, 1e-2);
    }
}

// Boards with holes, tunnels, blockers and spawners, on which things vanish while others move.
TEST(Match3Movement, RandomBoardsComeToRestSoundly) {
    for (int seed = 1; seed <= 500 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        engine::Random random(seed);
        const int width = random.Int(2, 10);
        const int height = random.Int(2, 10);
        const bool hasTunnels = random.Int(2) == 0;
        const bool hasSpawners = random.Int(2) == 0;
        std::vector<std::string> cells(height, std::string(width, '1'));
        std::vector<std::string> contents(height, std::string(width, '.'));
        for (int i = 0; i < width * height; ++i) {
            const int roll = random.Int(20);
            // Out of 20 rolls, 0 and 1 make a hole, 2 a stone, 3 and 4 a roof, 5 to 13 a piece and
            // 14 to 19 an empty cell. Nothing is ever drawn into a hole.
            if (roll < 2) cells[i / width][i % width] = '.';
            if (roll >= 2) contents[i / width][i % width] = roll < 3 ? '#' : roll < 5 ? '^' : roll < 14 ? 'o' : '.';
        }
        MovingBoard board(cells, hasTunnels);
        for (int i = 0; i + 1 < width && !hasTunnels; ++i) {  // no wide pieces where there are tunnels, for they don't fit in
            if (cells[0].substr(i, 2) != "11" || random.Int(4) > 0) continue;
            // Cleared so that Draw, which runs later, puts nothing where the wide piece already
            // stands. Together with the loop's own step, the i++ below skips the cell of its right
            // half, so wide pieces can't overlap.
            contents[0][i] = contents[0][i + 1] = '.';
            board.Place("Wide", {i++, height - 1});
        }
        board.Draw(contents);
        for (int x = 0; hasSpawners && x < width; ++x) {
            if (board.grid.TryGetLocation({x, height - 1})) board.PlaceSpawner({x, height - 1});
        }
        for (int i = 0; i < 10; ++i) {
            // Some pieces are locked and released again, and blockers let pieces slide in or not.
            struct Locker : IEntityLocker {
            } locker;
            // Entities locked in this round. They are released before the victim is destroyed
            // below, so no pointer in the list is used after its entity has gone.
            std::vector<IEntity*> held;
            for (IEntity* entity : board.grid.AttachedEntities()) {
                const int roll = random.Int(40);
                if (roll < 3 && entity->FlowLock().TryLock(locker)) held.push_back(entity);
                // Entrances keep their policy and are never destroyed, for they belong to the
                // tunnels and not to the contents of the board.
                const bool isEntrance = entity->EntityType() == TunnelUtils::k_entranceType;
                auto* const blocker =
                    roll < 8 && !isEntrance ? dynamic_cast<EntityStaticDynamicsModule*>(entity->Dynamics().Get()) : nullptr;
                if (blocker) blocker->SetCascadePolicy(static_cast<GridLocationCascadePolicyEnum>(random.Int(3)));
            }
            // Between 0 and 7 frames of uneven length, so that the destruction below often catches
            // other pieces in the middle of a step.
            for (int frame = random.Int(8); frame > 0; --frame) board.Frame(k_frame * random.Float(0, 3));
            for (IEntity* entity : held) entity->FlowLock().TryUnlock(locker);
            const auto& attached = board.grid.AttachedEntities();
            IEntity* const victim = attached.Count() > 0 ? *(attached.begin() + random.Int(attached.Count())) : nullptr;
            if (victim && victim->EntityType() != TunnelUtils::k_entranceType) victim->TryDestroy();
        }
        EXPECT_TRUE(board.Settle()) << "never comes to rest";
        ExpectSound(board);
        // Prints the board as it came to rest. The seed is in the trace, and the outer loop stops
        // after this one.
        if (HasFailure()) {
            for (const std::string& row : board.Picture()) std::printf("%s\n", row.c_str());
        }
    }
}

}  // namespace
}  // namespace match3
