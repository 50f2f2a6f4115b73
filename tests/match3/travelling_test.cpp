// Pieces that fly over the board to others.
#include "match3/specials/behaviours/travelling.h"

#include <gmock/gmock.h>

#include "match3/core/objectives/target.h"
#include "match3/specials/behaviours/travel_settings.h"
#include "match3/test_board.h"

namespace match3 {
namespace {

using test::TestBoard;
using testing::ElementsAre;

// Takes the place of the search for a new target: the test says beforehand which entity comes
// next.
class Flyer : public TravellingBehaviourModule {
public:
    using TravellingBehaviourModule::TravellingBehaviourModule;

    // Works once for each target that the test sets. The exchange empties `otherTarget` and tells
    // whether there was one, so a second call sets an empty target and returns false.
    bool TryRedirect() override {
        SetTargetedEntity(otherTarget);
        return static_cast<bool>(std::exchange(otherTarget, nullptr));
    }

    Maybe<IEntity> otherTarget;
};

// Launches one piece over a board of nine by nine cells and notes where damage is attempted. The
// piece isn't attached to a cell of its own.
class TravellingTest : public testing::Test, public engine::Living {
protected:
    TravellingTest() {
        entity.SetBehaviour(flyer);
        settings.destroyAnimationSpecification = {{}, "Destroy", 0.2f};
        // All 81 cells are listened to, so a hit on a wrong cell or a second hit shows up in
        // `hits` too.
        board.grid.ForEachLocation(
            [this](IGridLocation& location) { location.OnDamageAttempted.Add(this, &TravellingTest::OnDamageAttempted); });
    }

    void Launch(IEntity& target, bool destroyOnLanding = true) {
        entity.TryAssociateToGrid(board.grid);
        flyer.SetupTravel({.settings = settings,
                           .targetedEntity = target,
                           .damageOnLanding = TravellingBehaviourModule::DamageOnLandingType::Direct,
                           .destroyOnLanding = destroyOnLanding});
    }
    // Runs frames until the piece is gone, and returns their number.
    int Fly(int limit = 600) {
        // The limit of 600 frames is ten seconds of flight. A piece that never lands then fails
        // the test rather than keeping it running.
        int frames = 0;
        for (; entity.Valid() && frames < limit; ++frames) {
            board.Frame(1 / 60.f);
            const NumberVector2 place = entity.Position().Position();
            // Cells run from 0 to 8, so the path may swing out by less than two cells on each
            // side.
            EXPECT_TRUE(place.x > -2 && place.x < 10 && place.y > -2 && place.y < 10) << ToText(place);
        }
        EXPECT_LT(frames, limit);
        return frames;
    }
    void OnDamageAttempted(IGridLocation& location, EntityDamageBase&) { hits.push_back(location.Coordinates()); }

    TestBoard board{{"111111111", "111111111", "111111111", "111111111", "111111111", "111111111", "111111111", "111111111", "111111111"}};
    TravelSettings settings;
    TravellingBehaviourExtra drivers;
    // The entity needs the board, and the flyer needs the entity and the drivers, so these members
    // must keep their order.
    IEntity& entity = *board.factory.TryCreateEntity("Piece");
    Flyer& flyer = board.match.New<Flyer>(entity, drivers);
    std::vector<GridCoordinates> hits;
};

TEST_F(TravellingTest, ItHitsItsTargetOnceAndIsGone) {
    Launch(board.Place("Piece", {7, 5}));
    Fly();
    EXPECT_THAT(hits, ElementsAre(GridCoordinates{7, 5}));
}

TEST_F(TravellingTest, ItFollowsATargetThatMoves) {
    IEntity& target = board.Place("Piece", {7, 5});
    Launch(target);
    // One second passes before the target moves. A piece that flew to the cell where its target
    // first stood would hit {7, 5}.
    for (int i = 0; i < 60; ++i) board.Frame(1 / 60.f);
    target.TryDetachFromGrid();
    target.Position().TrySetUnattachedCoordinates({1, 8});
    target.TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    Fly();
    EXPECT_THAT(hits, ElementsAre(GridCoordinates{1, 8}));
}

TEST_F(TravellingTest, ItLooksForAnotherTargetWhenItsOwnIsGone) {
    IEntity& target = board.Place("Piece", {7, 5});
    // Set before the launch, so that it is ready when TryRedirect is called after the first target
    // is destroyed.
    flyer.otherTarget = board.Place("Piece", {2, 6});
    Launch(target);
    board.Frame();
    target.TryDestroy();
    Fly();
    EXPECT_THAT(hits, ElementsAre(GridCoordinates{2, 6}));
}

TEST_F(TravellingTest, WithoutATargetItGoesUnused) {
    IEntity& target = board.Place("Piece", {7, 5});
    Launch(target);
    board.Frame();
    target.TryDestroy();
    // With `otherTarget` empty, TryRedirect returns false. The piece must then be gone within half
    // a second, 30 frames of 1/60, without attempting any damage.
    EXPECT_LT(Fly(), 30);
    EXPECT_TRUE(hits.empty());
}

}  // namespace
}  // namespace match3
