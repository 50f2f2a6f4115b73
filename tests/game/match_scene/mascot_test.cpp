// The mascot takes part in the game.
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "game/match_scene/hud/mr_parcello.h"
#include "game_on_device.h"
#include "match3/core/grid/grid.h"

namespace match_scene {
namespace {

TEST(Mascot, FearsTheLastMovesAndCelebratesAWin) {
    const TempFolder device;
    GameOnDevice game(device);
    ASSERT_TRUE(game.WaitForLevel());
    MrParcelloMono* mascot = game.Engine().GetStage().FindAll<MrParcelloMono>().at(0);
    const engine::Animator& animator = *mascot->Object().Find<engine::Animator>();
    const auto comesTo = [&](std::string_view state) { return game.RunUntil([&] { return animator.CurrentState() == state; }, 300); };

    match3::MatchGameSession& session = game.Level().sessionService->Session();
    session.SetMoves(3);
    EXPECT_TRUE(comesTo("Peek"));
    session.SetMoves(8);
    EXPECT_TRUE(comesTo("Idle"));

    match3::IGrid& grid = session.Grid();
    match3::IEntity& piece = **grid.AttachedEntities().begin();
    mascot->EntitiesConsideredImpressive = {piece.EntityType()};
    grid.OnEntityAttachedEvent(piece);
    EXPECT_TRUE(comesTo("Eager"));
    grid.OnEntityDetachedEvent(piece);
    EXPECT_TRUE(comesTo("Idle"));

    game.ReachObjectives();
    EXPECT_TRUE(comesTo("Celebrate"));
}

}  // namespace
}  // namespace match_scene
