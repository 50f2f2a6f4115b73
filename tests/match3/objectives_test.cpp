// When a level is won.
#include <gmock/gmock.h>

#include "match3/core/objectives/objectives_progress.h"
#include "match3/match_game.h"
#include "match3/plain_level.h"
#include "match3/test_board.h"

namespace match3 {
namespace {

// Each case gets a fresh match in which no frame is run, so that nothing but its steps moves the
// progress.
TEST(Objectives, ALevelIsWonWhenAllThatMustBeIsCountedAndNothingHoldsIt) {
    struct Case {
        const char* name;
        std::vector<PrioritisedObjectiveData> objectives;
        std::string steps;  // a letter counts a piece of that colour; "[" locks the red objective, "]" releases it
        // One character for each step, so it must be as long as `steps`: '+' if the level counts
        // as won after that step, '-' if not.
        std::string isWonAfterEach;
    };
    // In the first case the red pieces go to one objective after the other, so 1 + 2 = 3 are
    // needed. In the second, each piece counts for both objectives at once, so the larger
    // quantity, 2, is enough.
    const Case cases[] = {
        {"Priorities of one context are filled one after the other", {{"Red", 1, 1, false}, {"Red", 2, 0, false}}, "RRR", "--+"},
        {"Equal ones are filled together", {{"Red", 1, 0, false}, {"Red", 2, 0, false}}, "RR", "-+"},
        {"An optional one needn't be reached", {{"Red", 1, 0, false}, {"Blue", 5, 0, true}}, "BR", "-+"},
        {"nor when it wants the same", {{"Red", 1, 0, false}, {"Red", 5, 1, true}}, "R", "+"},
        {"What was reached under a lock counts when the last one goes", {{"Red", 1, 0, false}}, "[[R]]", "----+"},
    };
    const test::GameContent content;
    for (const Case& one : cases) {
        LevelData level = test::PlainLevel({3, 3}, 5, 1, 10);
        // PlainLevel brings a red objective of its own, which would otherwise be counted beside
        // those of the case.
        level.objectives.clear();
        for (const auto& objective : one.objectives) level.objectives.push_back(std::make_shared<PrioritisedObjectiveData>(objective));
        HeadlessMatch match(*content, level, {.autoplay = false});
        ObjectivesProgress& progress = match.Session().Objectives();
        IEntity& holder = *match.Session().Grid().AttachedEntities()[0];
        std::string isWon;
        for (const char step : one.steps) {
            if (step == '[') {
                progress.AddCompletionLockingEntity("Red", holder);
            } else if (step == ']') {
                // The same entity may hold several locks. After "[[", the first "]" still leaves
                // one, so the last case is won only at the second "]".
                progress.RemoveCompletionLockingEntity("Red", holder);
            } else {
                // The objectives are asked for anew at each step, because the valid ones change
                // when a priority has been filled. Every letter but R counts as blue.
                for (TrackedObjective* objective : progress.GetValidObjectivesForContext(step == 'R' ? "Red" : "Blue"))
                    objective->UpdateProgress(1);
            }
            isWon += progress.IsComplete() ? '+' : '-';
        }
        EXPECT_EQ(isWon, one.isWonAfterEach) << one.name;
    }
}

// The level asks for as many meadows as lie there from the start. A station's own objective is added to the board, and mustn't keep
// those from counting.
TEST(Objectives, WhatLiesThereFromTheStartMayBeEnough) {
    const test::GameContent content;
    LevelData level = test::PlainLevel({5, 5}, 5, 1, 10);
    const auto put = [&](const char* type, GridCoordinates cell, const char* properties) {
        level.grids.front().entities.emplace_back(type, std::vector{cell}, engine::ParseJson(properties).AsObject(),
                                                  static_cast<int>(EntityFlags::PreSpawned));
    };
    for (const GridCoordinates cell : {GridCoordinates{0, 0}, {1, 0}}) put("Meadow", cell, "{}");
    // PlainLevel has put a piece into each cell, so the one at (3, 3) must make room for the
    // station.
    std::erase_if(level.grids.front().entities, [](const EntityData& piece) {
        return piece.EntityType() == "Token" && piece.Coordinates().front() == GridCoordinates{3, 3};
    });
    put("Station", {3, 3}, R"({"Objective": {"Context": "Blue", "Quantity": 4, "Priority": 1}})");
    level.objectives = {std::make_shared<ObjectiveData>("Meadow", 2), std::make_shared<ObjectiveData>("Red", 1)};
    HeadlessMatch match(*content, level, {.autoplay = false});
    ObjectivesProgress& progress = match.Session().Objectives();
    EXPECT_TRUE(progress.AreContextObjectivesComplete("Meadow"));
    // The meadows are enough already, but the red objective still lacks its one piece.
    EXPECT_FALSE(progress.IsComplete());
    for (TrackedObjective* objective : progress.GetValidObjectivesForContext("Red")) objective->UpdateProgress(1);
    // Won, though nothing has been counted for the 4 blue ones that the station wants.
    EXPECT_TRUE(progress.IsComplete());
}

// Keeps the last number reported for each context; a later report replaces an earlier one.
class Counters : public test::NoObjectives {
public:
    void ObjectiveChanged(std::string_view context, int remaining, bool) override { remainingOf[std::string(context)] = remaining; }
    std::map<std::string, int> remainingOf;
};

// The level wants 10 red ones, one station 15 more and another 4 blue ones. The counter must say
// 10, not 15 or 25, and there must be no entry for Blue, which ElementsAre would refuse.
TEST(Objectives, TheLevelsCounterShowsNothingOfWhatAStationWants) {
    const test::GameContent content;
    const LevelData level = test::PlainLevel({3, 3}, 5, 1, 10);
    const HeadlessMatch board(*content, level, {.autoplay = false});
    Counters counters;
    MatchGameObjectivesData data({std::make_shared<ObjectiveData>("Red", 10)}, (*content).ObjectiveTypes());
    PrioritisedObjectiveData ofStation("Red", 15, 1, false), ofAnother("Blue", 4, 1, false);
    data.AddSubObjective(ofStation);
    data.AddSubObjective(ofAnother);
    test::TestBoard other({"1"});
    // The counters and the data are declared before the board whose match is used here, so they
    // outlive it.
    auto& progress = other.match.New<ObjectivesProgress>(other.match, counters, data, (*content).Targeting());
    for (IEntity* piece : board.Session().Grid().AttachedEntities()) progress.FilterForModuleApplication(*piece);
    progress.RefreshObjectiveCompleteness();
    EXPECT_THAT(counters.remainingOf, testing::ElementsAre(testing::Pair("Red", 10)));
}

// With a goal of 1, the first piece is taken and the second refused. Then the goal grows to 2, so
// the third is taken and the fourth refused: "+-+-". UpdateProgress isn't called in between, so
// pieces that were merely claimed already use up the goal.
TEST(Objectives, AGoalThatGrowsWhileTheLastPiecesAreOnTheirWayTakesMore) {
    const test::GameContent content;
    LevelData level = test::PlainLevel({3, 3}, 5, 1, 10);
    level.objectives = {std::make_shared<ObjectiveData>("Red", 1)};
    HeadlessMatch match(*content, level, {.autoplay = false});
    ObjectivesProgress& progress = match.Session().Objectives();
    TrackedObjective& reds = *progress.TrackedObjectives().At("Red").front();
    std::string taken;
    for (IEntity* piece : match.Session().Grid().AttachedEntities()) {
        if (!piece->Objective() || piece->Objective()->Value() != 1) continue;
        taken += reds.TryCollect(*piece, {}) ? '+' : '-';
        if (taken.size() == 2) progress.IncreaseObjectiveTypeQuantity("Red");
        // Four answers tell enough. With fewer suitable pieces on the board, the string would be
        // shorter and the comparison would fail.
        if (taken.size() == 4) break;
    }
    EXPECT_EQ(taken, "+-+-");
}

}  // namespace
}  // namespace match3
