/*
 * Builds boards from text with pieces that can match, swap, shuffle and be frozen, but that stay
 * where they are put. The constructor fills the shared specifications first and then places one
 * token for each letter, since PlaceToken hands these specifications to the modules of the entity.
 * A test then runs Frames or asks for ValidMoves, and reads the board back with Rows in the same
 * text form that it was built from.
 */
#pragma once

#include "engine/assets/assets.h"
#include "engine/data/value.h"
#include "kit/foundation/json_utils.h"
#include "match3/dynamics/lifecycle/lifecycle_module.h"
#include "match3/dynamics/lifecycle/modifier_module.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/matching/matching_specification.h"
#include "match3/dynamics/moves/move_options.h"
#include "match3/dynamics/moves/shuffle_solver.h"
#include "match3/dynamics/moves/shuffling_module.h"
#include "match3/dynamics/moves/swappable.h"
#include "match3/test_board.h"
#include "match3/views/bridge/null_entity_view.h"

namespace match3::test {

// Dynamics of a piece that rests wherever it is put, until the test says that it falls.
class RestingDynamics : public TestDynamics, public IEntitySupportable {
public:
    using TestDynamics::TestDynamics;

    // Hands out this object itself, where TestDynamics says that there is nothing to support.
    Maybe<IEntitySupportable> Supportable() override { return *this; }
    // The qualified name is needed: a plain call of Entity() would come back to this override and
    // never end.
    IEntity& Entity() const override { return TestDynamics::Entity(); }
    const std::vector<IEntitySupport*>& Supporters() const override { return m_supporters; }
    // The state is given out by reference and starts as Single, so the piece counts as supported
    // although its list of supporters is empty. A test lets it fall by writing another value here;
    // the calls below that add or remove support leave the state alone.
    ObservableContactTrackerStatusEnum& SupportState() override { return m_state; }
    int SupportableCollisionFlags() const override { return 1; }
    void SetSupportableCollisionFlags(int) override {}
    void EstablishSupport() override {}
    bool TryAddSupportWithSource(IEntitySupport&, IEntitySupportRedirect&) override { return false; }
    bool TryRemoveSupportWithSource(IEntitySupport&, IEntitySupportRedirect&) override { return false; }
    bool TryRemoveSupportAllSources(IEntitySupport&) override { return false; }
    void TryRemoveAllSupport() override {}

private:
    std::vector<IEntitySupport*> m_supporters;
    ObservableContactTrackerStatusEnum m_state{ContactTrackerStatusEnum::Single};
};

// A board with coloured pieces that do not fall, drawn as text with the top row first: "R" is a red one, "." an empty
// cell. It knows the game's patterns.
class TokenBoard : public TestBoard, public engine::Living {
public:
    // The base gets a board of the same size that is all '1', so a "." still becomes a cell, only
    // without a piece: {"R.", ".Y"} makes {"11", "11"}. With std::nullopt for the systems,
    // CreateSystems falls back on those of GridFactory.
    explicit TokenBoard(const std::vector<std::string>& rows)
        : TestBoard(std::vector<std::string>(rows.size(), std::string(rows.front().size(), '1')), std::nullopt) {
        // The base has already passed this evaluator on while it had no patterns, so the new one
        // is assigned to the same object. It happens before any piece is placed.
        evaluator = EntityMatchEvaluator(ReadMatchPatterns(), {});
        factory.types["Piece"].position.positionViewDriver.additive = swappable.positionViewDriver.additive = 1;
        matchable.matchAnimation = EntityViewAnimation("Match", 0.2f, false);
        // Must come before the first PlaceToken, which looks up the "Frozen" modifier and uses the
        // result without a check.
        modifiers.receivers = {"Frozen"};
        // A frozen piece can't be matched, swapped or shuffled, as all three specifications name
        // the same modifier.
        matchable.inhibitingModifiers = swappable.inhibitingModifiers = shuffling.inhibitingModifiers = {"Frozen"};
        for (int y = 0; y < grid.Height(); ++y) {
            for (int x = 0; x < grid.Width(); ++x) {
                // The text has its top row first but y counts from the bottom, so with three rows
                // y = 0 reads rows[2].
                const char piece = rows[rows.size() - 1 - y][x];
                if (piece != '.') PlaceToken(piece, {x, y});
            }
        }
    }

    // A test can name a swappable class of its own here, if it can be made from an entity and the
    // swappable specification.
    template <class Swappable = EntityColorSwappable>
    IEntity& PlaceToken(char colour, GridCoordinates cell, bool isFrozen = false) {
        // The factory knows just the type "Piece", so the entity is made as one and then renamed
        // to its letter, which Rows prints later.
        auto& entity = *factory.TryCreateEntity("Piece");
        entity.SetEntityType(std::string(1, colour));
        entity.SetLifecycle(match.New<EntityLifecycleModule>(entity, nullptr));
        entity.SetDynamics(match.New<RestingDynamics>(entity));
        entity.SetModifier(match.New<EntityModifierModule>(entity, modifiers));
        entity.Modifier()->TryGetObservableBoolForModifierType("Frozen")->SetValue(isFrozen);
        EntityMatchingModule& matching = match.New<EntityMatchingModule>(entity, matchable);
        // The place of the letter in the string becomes the value of the enum: 'W' gives 0, 'R'
        // gives 1 and 'G' gives 4. The letters must therefore keep the order of MatchColorEnum,
        // and `colour` has to be one of them.
        matching.Color()->SetMatchType(static_cast<MatchColorEnum>(std::string("WRYBG").find(colour)));
        entity.SetMatching(matching);
        entity.SetSwapping(match.New<EntitySwappingModule>(entity, match.New<Swappable>(entity, swappable)));
        entity.SetShuffling(match.New<EntityShufflingModule>(entity, shuffling));
        entity.SetView(match.New<IEntityViewModule>(entity));
        entity.View()->TrySetView(match.New<NullEntityView>());
        // Comes after all modules are set, so that each of them is there when the entity
        // initialises.
        entity.Initialise();
        entity.Lifecycle()->Update();  // begins its life before the first frame
        entity.TryAssociateToGrid(grid);
        // The cell is set while the entity belongs to the grid but isn't attached yet; attaching
        // then puts it there without a check for collisions.
        entity.Position().TrySetUnattachedCoordinates(cell);
        entity.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
        return entity;
    }

    // Gives the entity of the first unit in the cell, or null when the cell is empty. The location
    // itself must exist, because At dereferences it unchecked.
    Maybe<IEntity> PieceAt(int x, int y) {
        const std::vector<IEntityUnit*>& units = At(x, y).ContainedUnits();
        return units.empty() ? nullptr : &units.front()->Entity();
    }
    // Works only for a cell that holds a piece with a matching module.
    IEntityMatchable& MatchableAt(int x, int y) { return *PieceAt(x, y)->Matching()->Color(); }
    // Goes from the highest y down, the reverse of how the constructor reads its text, so an
    // untouched board gives back the rows it was made from.
    std::vector<std::string> Rows() {
        std::vector<std::string> rows;
        for (int y = grid.Height() - 1; y >= 0; --y) {
            std::string& row = rows.emplace_back();
            for (int x = 0; x < grid.Width(); ++x) row += PieceAt(x, y) ? PieceAt(x, y)->EntityType() : ".";
        }
        return rows;
    }

    // Runs frames as the session does.
    void Frames(int count, Number dt = 0.1f) {
        for (int i = 0; i < count; ++i) {
            grid.ResetActivityLevel();
            Frame(dt);
            // The match groups get the same `dt` as the grid and come after it, so Frames(5) moves
            // both on by half a second.
            grid.MatchGroups().Update(dt);
        }
    }
    std::vector<IMoveOption*> ValidMoves() {
        // The moves are evaluated anew on each call, before the list is read, so that pieces moved
        // since the last call are taken into account.
        grid.MoveOptions()->EvaluateMoves(100000, -1);
        return grid.MoveOptions()->ListValidMoveOptions();
    }

    // The patterns of the game's own matches.
    static EntityMatchEvaluatorConfig ReadMatchPatterns() {
        return JsonEntityMatchEvaluatorConfigProvider::Parse(*engine::FolderSource("assets").Read("EntityMatchEvaluatorConfig.json"));
    }
    // The patterns lie under "Data" in the file, and OnLoaded runs once they are filled in. The
    // constructor doesn't call this: a test that wants these patterns has to fetch them itself.
    static LookAheadPatternsSO ReadPatterns() {
        LookAheadPatternsSO patterns;
        const engine::Value data = engine::ParseJson(*engine::FolderSource("assets").Read("Match/LookAheadPatterns.json"));
        foundation::JsonUtils::Populate(*data.Find("Data"), patterns);
        patterns.OnLoaded();
        return patterns;
    }

    // A handler that a test can subscribe to an event of matched groups. Nothing in this class
    // subscribes it, so the list stays empty until a test does.
    void OnGroupMatched(IEntityMatchGroup& group, EntityMatchResult&) { matchedGroups.push_back(&group); }
    std::vector<IEntityMatchGroup*> matchedGroups;

    // One set of specifications serves all tokens of the board.
    EntityModifierSpecification modifiers;
    MatchableSpecification matchable;
    EntitySwappableSpecification swappable;
    EntityShufflingSpecification shuffling;
};

}  // namespace match3::test
