// What target bombs fly to.
#include <fmt/core.h>
#include <gmock/gmock.h>

#include "kit/foundation/json.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/dynamics/damage/health.h"
#include "match3/match_game.h"
#include "match3/plain_level.h"
#include "match3/small_level.h"
#include "match3/specials/pieces/special_module.h"

namespace match3 {
namespace {

// The tests check which entity a targeting search picks on small boards. Most of them build an
// ObjectiveTargetSearch from priorities written as JSON, so that a single number decides the
// result, while the last one asks the match's own objectives. A higher priority wins, and an
// entity whose priority comes to 0 isn't picked at all. The fixture holds one match with a red
// objective. The tests with a table of cases make a new match for each case instead, so that
// nothing done to one board reaches the next.
struct Passenger : IPassengerEntityDamageSettings {
    int DamageWidth() const override { return width; }
    int DamageHeight() const override { return 1; }
    bool TargetCentre() const override { return false; }
    const EVDAnimationSpecification& PassengerIdleAnimationSpecification() const override { return idle; }
    const EntityViewAnimation& PassengerActivatedAnimation() const override { return activated; }

    int width = 1;
    EVDAnimationSpecification idle;
    EntityViewAnimation activated;
};

class TargetSearchTest : public testing::Test {
protected:
    // Searches for a target, with these settings for red pieces.
    Maybe<IEntity> Search(const std::string& redSettings, Maybe<const IPassengerEntityDamageSettings> passenger = {}) {
        // redSettings is pasted right behind the number 10, so it has to be empty or begin with a
        // comma. The same list then serves as both Priorities and ComboTargetPriorities, which
        // gives a search with a passenger the same numbers as one without.
        const std::string settings = R"([{"Context": "Red", "StandardPriority": 10)" + redSettings + "}]";
        ObjectiveTargetingPriorities priorities;
        foundation::Json::Populate(R"({"Priorities": )" + settings + R"(, "ComboTargetPriorities": )" + settings + "}", priorities);
        const TargetingBehavioursDictionary behaviours;
        const ObjectiveSpawnerTargetingBehaviour spawners;
        ObjectiveTargetSearch search(Objectives(), {priorities, behaviours, spawners});
        // The search and its settings end with this call, but the entity returned belongs to the
        // match's grid and can still be used by the caller.
        return search.GetNextTargetEntity({AnyPiece(), passenger, {}, !passenger});
    }
    ObjectivesProgress& Objectives() { return match.Session().Objectives(); }
    IEntity& AnyPiece() { return *match.Session().Grid().AttachedEntities()[0]; }
    int RedPiecesInRow(int y) {
        int count = 0;
        for (IEntity* entity : match.Session().Grid().AttachedEntities()) {
            count += entity->EntityType() == "TokenRed" && entity->Position().Coordinates().y == y ? 1 : 0;
        }
        return count;
    }

    // The order of these three members matters: the match is built from the content and the level,
    // so both must be declared before it. The test framework makes a new fixture for each test, so
    // progress added to the objective in one test isn't seen by another.
    test::GameContent content;
    LevelData level = test::PlainLevel({9, 9}, 3, 100, 10);
    HeadlessMatch match{*content, level, {.autoplay = false}};
};

TEST_F(TargetSearchTest, AimsAtWhatTheObjectivesNeed) {
    EXPECT_EQ(Search("")->EntityType(), "TokenRed");
    const auto atTheEdge = [this](const std::string& distance) {
        return Search(R"(, "PriorityOverrides": [{"OverridenPriorityValue": 20, "Criteria": [
            {"OverrideRequirementType": "DistanceFromBoardEdge", "OverrideRequirementValue": ")" +
                      distance + R"("}]}])");
    };
    // The override lifts red pieces at the given distance from 10 to 20, so one of them must win
    // over the other red pieces. In a board of nine rows, row 0 is at the edge and row 4 is the
    // middle one, four away from both row 0 and row 8.
    EXPECT_EQ(atTheEdge("0")->Position().Coordinates().y, 0);
    EXPECT_EQ(atTheEdge("4")->Position().Coordinates().y, 4);
    // The value arrives as text and is read as a number for this criterion, so a word ends in an
    // exception rather than in a search without the override.
    EXPECT_THROW(atTheEdge("near"), engine::Error);
    // An override without criteria applies to each red piece. It replaces the 10 with 0, and then
    // there is no target left.
    EXPECT_FALSE(Search(R"(, "PriorityOverrides": [{"OverridenPriorityValue": 0}])"));
}

TEST_F(TargetSearchTest, ACarriedSpecialGoesWhereItHitsMost) {
    Passenger passenger;
    // The damage is now as wide as the board and one cell high, so the test can compare whole
    // rows.
    passenger.width = 9;
    const int row = Search("", passenger)->Position().Coordinates().y;
    // Rows may tie, so the chosen row only has to hold at least as many red pieces as each other
    // row.
    for (int y = 0; y < 9; ++y) EXPECT_LE(RedPiecesInRow(y), RedPiecesInRow(row));
}

TEST_F(TargetSearchTest, NothingIsWorthMoreThanWhatIsStillNeeded) {
    // This leaves one red piece to collect, as the single step of progress below completes the
    // objective.
    Objectives().TrackedObjectives().At("Red").front()->AdjustObjectiveQuantity(-99);
    Passenger passenger;
    passenger.width = 9;
    // A wide hit may reach several red pieces while just one still counts. The search must cope
    // with that and still name a target.
    EXPECT_TRUE(Search("", passenger));
    Objectives().TrackedObjectives().At("Red").front()->UpdateProgress(1);
    EXPECT_FALSE(Search("")) << "the objective is complete";
}

// Priorities that no level of the game uses yet. Each entity of the objective is worth 10, and those that meet the criterion
// `worth`.
TEST(TargetBomb, CanBeToldWhatIsWorthMore) {
    constexpr int k_nothing = -1;
    struct Case {
        const char *objective, *board, *under;
        std::string criterion, value;
        int worth;
        // Columns count from 0 at the left, so k_nothing can't be mistaken for one.
        int x;  // the target's column
        // If left empty, "Health" is written into the settings, as the JSON below has an entry for
        // the metric in each case.
        std::string metric = {};
    };
    const Case cases[] = {
        {"Vault", "VV+", "...", "Health", "1", 20, 0},          // the first vault has been hit
        {"Vault", "V.+", "...", "GeneratorHealth", "1", 0, 0},  // a vault generates nothing
        {"Hydrant", "Q.+", "...", "GeneratorHealth", "1", 0, k_nothing},
        {"Hydrant", "Q.+", "...", "IsGeneratorActive", "", 0, k_nothing},
        {"Red", "RR+", ".p.", "NumEntitiesInGridLocation", "2", 20, 1},
        {"Red", "RR+", "...", "IsNeighbouringActivatedTargetBomb", "", 20, 1},
        {"Flower", "W.+", "...", "ValidChildEntities", "2", 0, k_nothing},
        {"Vault", "VV+", "...", "AlmostRemoved", "1", 20, 0, "Health"},
        {"Red", "RR+", "...", "AlmostRemoved", "0", 0, k_nothing, "DistanceFromBoardEdge"},
        {"Red", "RR+", "...", "AlmostRemoved", "", 0, k_nothing, "Lifecycle"},
        {"Red", "RR+", "...", "AlmostRemoved", "50", 0, k_nothing, "ObjectiveQuantityRemaining"},
        {"Flower", "W.+", "...", "AlmostRemoved", "2", 0, k_nothing, "ValidChildEntities"},
        {"Flower", "W.+", "...", "AlmostRemoved", "2", 0, k_nothing, "NumberEntitiesInParentGroup"},
    };
    const test::GameContent content;
    const TargetingBehavioursDictionary behaviours;
    const ObjectiveSpawnerTargetingBehaviour spawners;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.criterion + " " + one.metric);
        const LevelData level = test::MakeLevel({.board = {one.board}, .objective = one.objective, .under = {one.under}});
        HeadlessMatch match(*content, level, {.autoplay = false});
        for (int frame = 0; frame < 20; ++frame) match.RunFrame();
        const auto& entities = match.Session().Grid().AttachedEntities();
        const auto vault = std::ranges::find(entities, "Vault", [](const IEntity* entity) { return entity->EntityType(); });
        // Only the first vault loses health, which makes it differ from the second: in "VV+" it
        // alone meets the criterion of health 1 and is worth 20 against 10. Boards without a vault
        // skip this.
        if (vault != entities.end()) (*vault)->Health()->TryModifyHealth(-1);
        // Each call fills new priorities, so the two searches of a case differ in nothing but the
        // override's worth.
        const auto search = [&](int worth) {
            ObjectiveTargetingPriorities priorities;
            // Doubled braces are literal ones for fmt. The case's value {3} goes in twice, as the
            // value of the override's criterion and as that of the "almost removed" metric.
            foundation::Json::Populate(
                fmt::format(
                    R"({{"Priorities": [{{"Context": "{0}", "StandardPriority": 10, "PriorityOverrides": [{{"OverridenPriorityValue": {1},
                    "Criteria": [{{"OverrideRequirementType": "{2}", "OverrideRequirementValue": "{3}"}}]}}]}}],
                    "EntityAlmostRemovedCriteria": [{{"Context": "{0}", "AlmostRemovedCriteria": [
                        {{"AlmostRemovedMetricType": "{4}", "AlmostRemovedValue": "{3}"}}]}}]}})",
                    one.objective, worth, one.criterion, one.value, one.metric.empty() ? "Health" : one.metric),
                priorities);
            ObjectiveTargetSearch targets(match.Session().Objectives(), {priorities, behaviours, spawners});
            // The result isn't compared with the end of the list, so each board in the table needs
            // a special piece.
            IEntity& bomb = **std::ranges::find_if(entities, [](IEntity* entity) { return static_cast<bool>(entity->Special()); });
            const Maybe<IEntity> target = targets.GetNextTargetEntity({bomb, {}, {{1, 0}}, true});
            return target ? target->Position().Coordinates().x : k_nothing;
        };
        // With 10 the override changes nothing, whether or not the criterion is met. This shows
        // that the board has a target at all, so that k_nothing in the next check can only come
        // from the criterion.
        EXPECT_NE(search(10), k_nothing);
        // For example, in "RR+" over ".p." column 1 holds two entities and is worth 20, column 0
        // stays at 10, and the target is in column 1. With a worth of 0, those that meet the
        // criterion drop out instead.
        EXPECT_EQ(search(one.worth), one.x);
    }
}

TEST_F(TargetSearchTest, ATypeCanBeSpared) {
    ObjectiveTargetingPriorities priorities;
    foundation::Json::Populate(R"({"Priorities": [{"Context": "Red", "StandardPriority": 10}],
        "EntityReductionOverrides": [{"EntityType": "TokenRed", "PriorityReduction": -10}]})",
                               priorities);
    const TargetingBehavioursDictionary behaviours;
    const ObjectiveSpawnerTargetingBehaviour spawners;
    ObjectiveTargetSearch search(Objectives(), {priorities, behaviours, spawners});
    // The reduction is added with its sign: 10 and -10 make 0, so no red piece is left as a
    // target.
    EXPECT_FALSE(search.GetNextTargetEntity({AnyPiece(), {}, {}, true}));
}

TEST(TargetBomb, AimsAtWhatEachOfTheGamesObjectivesNeeds) {
    struct Case {
        const char* objective;
        std::vector<std::string> board, under;
        const char* type;
        // Row 0 is the last string of the board: the "#" in {"+GBY", "RYG#"} is at {3, 0}.
        GridCoordinates cell;
    };
    const Case cases[] = {
        {"StaticBlocker1x1", {"+GBY", "RYG#"}, {}, "StaticBlocker1x1", {3, 0}},
        {"Piano", {"+GIY", "RYGB"}, {}, "TokenGreen", {2, 0}},
        {"Meadow", {"+GB", "RYG"}, {"mmm", "mm."}, "TokenGreen", {2, 0}},
        {"Rubble", {"+GB", "RY."}, {"...", "..e"}, "TokenBlue", {2, 0}},
        {"Lawn", {"+GB", "RYN"}, {}, "Sprinkler", {2, 0}},
        {"Letter", {"+GB", "RYL"}, {}, "Letterbox", {2, 0}},
        {"Deed", {"+..", "G..", "B..", "R..", "Yt."}, {}, "TowerSegment", {1, -1}},
        {"RolledCarpet", {"+..", "Yr."}, {}, "RolledCarpetSegment", {-1, -1}},
        {"Barrier", {"+GBY", "R..v"}, {}, "BarrierSegment", {-1, 0}},
        {"BuildingSite", {"+..", "G..", "B..", "R..", "Yg."}, {}, "BuildingSiteSegment", {-1, -1}},
    };
    const test::GameContent content;
    for (const Case& one : cases) {
        SCOPED_TRACE(one.objective);
        const LevelData level = test::MakeLevel({.board = one.board, .objective = one.objective, .under = one.under});
        HeadlessMatch match(*content, level, {.autoplay = false});
        // Pieces need these frames to fall. In the Rubble case the "B" starts in the upper row
        // above an empty cell and is expected in row 0.
        for (int frame = 0; frame < 20; ++frame) match.RunFrame();
        const auto& entities = match.Session().Grid().AttachedEntities();
        IEntity& bomb = **std::ranges::find_if(entities, [](IEntity* entity) { return static_cast<bool>(entity->Special()); });
        // This goes through the match's own objectives, so the priorities come from the loaded
        // content and not from the test.
        const Maybe<IEntity> target = match.Session().Objectives().GetNextTargetEntity({bomb, {}, {}, true});
        // A search without a result is compared as "nothing", so it fails here with a readable
        // message, and the checks of the cell below are skipped.
        EXPECT_EQ(target ? target->EntityType() : "nothing", one.type);
        // -1 stands for any column or row.
        if (target && one.cell.x >= 0) EXPECT_EQ(target->Position().Coordinates().x, one.cell.x);
        if (target && one.cell.y >= 0) EXPECT_EQ(target->Position().Coordinates().y, one.cell.y);
    }
}

}  // namespace
}  // namespace match3
