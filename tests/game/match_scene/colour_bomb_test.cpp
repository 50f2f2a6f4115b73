// A colour bomb in a level, with the beams that the player sees.
#include <gtest/gtest.h>

#include "game/match_scene/boosts/pre_game_boost_placer.h"
#include "game_on_device.h"
#include "match3/core/entities/activatable.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/matching.h"

namespace match_scene {
namespace {

// Makes one of two selected pieces a colour bomb and fires it at the other, then plays on while
// pieces that the bomb has locked are destroyed by something else. The level must still settle
// with the bomb gone.
TEST(ColourBomb, ABeamThatArrivesLateLeavesThePieceToItsEnd) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    match3::IMatchGameSession& session = game.Level().sessionService->Session();
    const auto pieces = PreGameBoostEntitySelector(session.Grid()).SelectEntities(2);
    PreGameBoostEntityPlacer placer(session, PreGameBoostEntityPlacerTypeEnum::PreGameBoost);
    const auto bomb = placer.TryTransformEntityIntoPreGameBoost(*pieces[0], account::PreGameBoostType::PreGameBoostColourBomb);
    // The condition never holds, so this just runs 120 frames.
    game.RunUntil([] { return false; }, 120);
    ASSERT_TRUE(bomb->Activatable()->TryActivate(*pieces[1]));

    // While a beam is on its way to a piece, something else hits that piece.
    int hits = 0;
    EXPECT_TRUE(game.RunUntil([&] {
        // A copy, because ending a piece inside the loop may change the grid's own set.
        const engine::OrderedSet<match3::IEntity*> attached = session.Grid().AttachedEntities();
        for (match3::IEntity* entity : attached) {
            // The bomb is checked first, so a flow lock counts as aimed at only while the bomb
            // still exists.
            const bool isAimedAt = bomb->Valid() && entity->Matching() && entity->FlowLock().Locked.Value();
            if (!isAimedAt || !entity->Lifecycle()->Alive().Value()) continue;
            match3::TryEndLifecycle(*entity, match3::EntityLifecycleEndFlagsEnum::Destroy);
            ++hits;
        }
        return !bomb->Valid() && session.GridHasSettled();
    }));
    // Without a hit the test would pass and show nothing.
    EXPECT_GT(hits, 0);
}

}  // namespace
}  // namespace match_scene
