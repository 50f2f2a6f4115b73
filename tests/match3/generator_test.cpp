// Generators whose pieces arrive late.
#include <gtest/gtest.h>

#include "match3/core/objectives/objectives_progress.h"
#include "match3/small_level.h"
#include "match3/test_game.h"

namespace match3 {
namespace {

int CountOn(HeadlessMatch& match, const std::string& type) {
    return static_cast<int>(std::ranges::count(match.Session().Grid().AssociatedEntities(), type, &IEntity::EntityType));
}

void PlayOneMove(HeadlessMatch& match, const std::string& command) {
    while (!match.IsWaitingForMove()) match.RunFrame();
    match.Play(ParseGridCommand(command));
    for (int frame = 0; frame < 400 && match.Outcome() == MatchOutcome::Playing; ++frame) match.RunFrame();
}

TEST(Generator, ALevelIsNotLostWhileAVanIsAboutToDeliver) {
    const test::GameContent content;
    LevelData level = test::MakeLevel({.board = {"YGBYG", "RBRRY", "M.GBG"}, .objective = "Letter"});
    level.numMoves = 1;
    HeadlessMatch match(*content, level, {.autoplay = false});
    PlayOneMove(match, "Swap (0,1) Right");
    EXPECT_EQ(CountOn(match, "Letter"), 4);
}

TEST(Generator, AVanDeliversWhenAnEmptiedBoardHasFilledAgain) {
    const test::GameContent content;
    LevelData level = ReadLevel(*engine::FolderSource("assets").Read("DATA/MATCH/LEVELS/Level_034.json"));
    for (EntityData& entity : level.grids[0].entities) {
        const GridCoordinates cell = entity.Coordinates()[0];
        if (cell.y == 3 && (cell.x == 3 || cell.x == 4)) entity = EntityData("EntitySpecialColorBomb", {cell}, {}, 1);
    }
    HeadlessMatch match(*content, level, {.autoplay = false});
    const int needed = match.Session().Objectives().GetRemainingQuantityForObjectiveType("Letter");
    PlayOneMove(match, "Swap (3,3) Right");
    EXPECT_EQ(CountOn(match, "Letter"), match.Session().Objectives().GetRemainingQuantityForObjectiveType("Letter"));
    EXPECT_EQ(needed, 12);
}

// On a slow phone the hydrant is gone before its puddles have landed.
TEST(Generator, PuddlesCountAlsoWhenTheirHydrantIsGone) {
    const test::GameContent content;
    const LevelData level = test::MakeLevel({.board = {".....", ".Q...", "RRGRY"}, .objective = "Puddle"});
    HeadlessMatch match(*content, level, {.frame = 0.1f, .autoplay = false});
    PlayOneMove(match, "Swap (2,0) Right");
    const ObjectivesProgress& objectives = match.Session().Objectives();
    EXPECT_EQ(objectives.GetRemainingQuantityForObjectiveType("Puddle"), 50 + 9);
    EXPECT_FALSE(objectives.IsCompletionLocked("Puddle"));
}

// The third hydrant's puddles are sent to cells to which those of two others are still on their way.
TEST(Generator, ThereIsAPuddleForEachThatHydrantsSideBySideAskFor) {
    const test::GameContent content;
    const LevelData level = test::MakeLevel({.board = {"YGBYG", "QQQ-R", "YGBYG"}, .objective = "Puddle"});
    HeadlessMatch match(*content, level, {.autoplay = false});
    PlayOneMove(match, "Swap (3,1) Right");
    EXPECT_EQ(CountOn(match, "Puddle"), 12);
    EXPECT_EQ(match.Session().Objectives().GetRemainingQuantityForObjectiveType("Puddle"), 50 + 12);
    EXPECT_FALSE(match.Session().Objectives().IsCompletionLocked("Puddle"));
}

TEST(Generator, ALevelIsNotWonWhileTheLastHydrantBursts) {
    const test::GameContent content;
    LevelData level = test::MakeLevel({.board = {".....", ".Q...", "RRGRY"}});
    level.objectives = {std::make_shared<ObjectiveData>("Puddle", 0)};
    HeadlessMatch match(*content, level, {.autoplay = false});
    PlayOneMove(match, "Swap (2,0) Right");
    EXPECT_EQ(match.Outcome(), MatchOutcome::Playing);
    EXPECT_EQ(match.Session().Objectives().GetRemainingQuantityForObjectiveType("Puddle"), 9);
}

}  // namespace
}  // namespace match3
