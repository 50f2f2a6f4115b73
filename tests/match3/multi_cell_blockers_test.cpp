// How the blockers over several cells answer single hits: the game's own types on boards of nothing else.
#include <fmt/core.h>
#include <gmock/gmock.h>

#include "match3/core/levels/headless_match.h"
#include "match3/life_board.h"
#include "match3/match_game.h"
#include "match3/small_level.h"
#include "match3/views/pieces/tile_view.h"

namespace match3 {
namespace {

using testing::ElementsAre;

class BlockersTest : public testing::Test {
protected:
    BlockersTest() {
        GridData grid{.width = 7, .height = 7, .distributionSets = {{"Some", 5}}};
        grid.gridDistributionSet = grid.spawnerDistributionSet = "Some";
        for (int i = 0; i < 49; ++i) grid.locations.push_back({i % 7, i / 7});
        m_level.grids = {std::move(grid)};
        m_level.objectives = {std::make_shared<ObjectiveData>("Deed", 9)};
        Put("StaticBlocker1x1", {6, 0});  // in whose name things are hit
    }

    void Put(const char* type, GridCoordinates cell, const char* properties = "{}") {
        m_level.grids.front().entities.emplace_back(type, std::vector{cell}, engine::ParseJson(properties).AsObject(), 0);
    }
    void Start(std::function<IEntityViewFactory&(MatchLife&)> views = {}) {
        m_match.emplace(*m_content, m_level, HeadlessMatch::Options{.autoplay = false, .views = std::move(views)});
        Settle();
    }
    IGrid& Grid() { return m_match->Session().Grid(); }

    void Step(int frames) {
        for (int frame = 0; frame < frames; ++frame) m_match->RunFrame();
    }
    void Settle() { test::Play(*m_match, {}); }
    void Play(std::string_view move) { m_match->Play(ParseGridCommand(move)); }
    void Hit(GridCoordinates cell) {
        IEntity& source = Grid().TryGetLocation({6, 0})->AllUnits().front()->Entity();
        MatchLife& match = Grid().Match();
        Grid().TryGetLocation(cell)->ApplyDamage(
            match.New<EntityDamage>(match.New<test::Hitter>(source), DamageScopeEnum::Location, -1, DamageReasonEnum::Special));
    }
    void HitAndSettle(GridCoordinates cell) {
        Hit(cell);
        Settle();
    }

    // Where the board has entities of a type, row by row from the bottom.
    std::vector<std::string> CellsOf(std::string_view type) {
        std::vector<std::string> cells;
        Grid().ForEachLocation([&](IGridLocation& location) {
            for (const IEntityUnit* unit : location.AllUnits()) {
                if (unit->Entity().EntityType() == type) cells.push_back(location.Coordinates().ToText());
            }
        });
        return cells;
    }

    const LogLines m_log;

    test::GameContent m_content;
    LevelData m_level;
    std::optional<HeadlessMatch> m_match;
};

struct TypeCounter : engine::Living {
    void Count(IEntity& entity) { count += entity.EntityType() == type; }
    std::string type;
    int count = 0;
};

TEST_F(BlockersTest, ATowerLosesItsTopStoreyAndGivesADeedForEach) {
    Put("Tower", {2, 1}, R"({"Health": 3})");
    Start();
    EXPECT_THAT(CellsOf("TowerSegment"), ElementsAre("(2,2)", "(2,3)", "(2,4)"));
    TypeCounter deeds;
    deeds.type = "Deed";
    Grid().OnEntityAssociated.Add(&deeds, &TypeCounter::Count);
    HitAndSettle({2, 2});
    EXPECT_THAT(CellsOf("TowerSegment"), ElementsAre("(2,2)", "(2,3)"));
    EXPECT_EQ(deeds.count, 1);
    // Two at once, and nothing more while it goes.
    Hit({2, 2});
    Step(5);
    HitAndSettle({2, 2});
    EXPECT_EQ(deeds.count, 3);
    EXPECT_TRUE(CellsOf("Tower").empty() && CellsOf("TowerEntrance").empty() && CellsOf("Placeholder").empty());
}

TEST_F(BlockersTest, ATowerGrowsOverWhatStandsInItsWayButNotOverACrate) {
    Put("BuildingSite", {2, 0}, R"({"Height": 2, "Health": 2})");
    Put("TokenBlue", {2, 2});
    Put("StaticBlocker1x1", {2, 3});
    for (const int x : {1, 3}) Put("StaticBlocker1x1", {x, 1});  // the token cannot slide off
    Start();
    HitAndSettle({2, 0});
    EXPECT_THAT(CellsOf("BuildingSiteSegment"), ElementsAre("(2,0)", "(2,1)", "(2,2)"));
    EXPECT_THAT(CellsOf("TokenBlue"), testing::IsEmpty());
    EXPECT_EQ(CellsOf("GrowthBlockedMarker").size(), 3);
    HitAndSettle({2, 0});
    EXPECT_EQ(CellsOf("BuildingSiteSegment").size(), 3);
    HitAndSettle({2, 3});
    HitAndSettle({2, 3});
    EXPECT_THAT(CellsOf("StaticBlocker1x1"), ElementsAre("(6,0)", "(1,1)", "(3,1)"));
    EXPECT_THAT(CellsOf("GrowthBlockedMarker"), testing::IsEmpty());
    HitAndSettle({2, 0});
    for (const char* type : {"BuildingSite", "BuildingSiteSegment", "BuildingSiteStoreys", "Placeholder"}) {
        EXPECT_THAT(CellsOf(type), testing::IsEmpty()) << type;
    }
}

TEST_F(BlockersTest, AHitTooLateMakesATowerNoHigher) {
    Put("BuildingSite", {2, 0}, R"({"Height": 5, "Health": 2})");  // up to the top of the board
    Start();
    for (int i = 0; i < 4; ++i) {
        Hit({2, 0});
        Step(5);
    }
    Settle();
    EXPECT_THAT(CellsOf("BuildingSite"), testing::IsEmpty());
    EXPECT_THAT(m_log.warnings, testing::IsEmpty());
}

TEST_F(BlockersTest, ATowerThatOutgrowsItsPictureIsCompletedToo) {
    m_level.grids.front().height = 8;
    m_level.grids.front().locations.push_back({2, 7});
    Put("BuildingSite", {2, 0}, R"({"Height": 2, "Health": 6})");
    Start();
    for (int i = 0; i < 6; ++i) HitAndSettle({2, 0});
    EXPECT_THAT(CellsOf("BuildingSite"), testing::IsEmpty());
}

TEST_F(BlockersTest, ABarrierGoesOutAndComesBackFromItsOldestEnd) {
    Put("Barrier", {1, 3}, R"({"Health": 3})");
    Put("StaticBlocker1x1", {5, 3});  // just beyond its end
    Start();
    EXPECT_THAT(CellsOf("BarrierExit"), ElementsAre("(4,3)"));
    HitAndSettle({1, 3});
    EXPECT_THAT(CellsOf("BarrierSegment"), ElementsAre("(1,3)", "(2,3)"));
    HitAndSettle({1, 3});
    HitAndSettle({1, 3});
    EXPECT_THAT(CellsOf("BarrierSegment"), ElementsAre("(1,3)", "(2,3)", "(3,3)", "(4,3)"));
    EXPECT_THAT(CellsOf("GrowthBlockedMarker"), testing::IsEmpty()) << "a rocket may still help it back";
    HitAndSettle({4, 3});
    EXPECT_THAT(CellsOf("BarrierSegment"), ElementsAre("(2,3)", "(3,3)", "(4,3)"));
    HitAndSettle({4, 3});
    HitAndSettle({4, 3});
    for (const char* type :
         {"Barrier", "BarrierSegment", "BarrierBoom", "BarrierEntry", "BarrierExit", "Placeholder", "GrowthBlockedMarker"}) {
        EXPECT_THAT(CellsOf(type), testing::IsEmpty()) << type;
    }
}

TEST_F(BlockersTest, ARugLosesAWholeRowAtATime) {
    Put("RolledCarpet", {2, 1}, R"({"Width": 2, "Height": 3})");
    Start();
    EXPECT_EQ(CellsOf("RolledCarpetSegment").size(), 6);
    HitAndSettle({2, 1});
    EXPECT_THAT(CellsOf("RolledCarpet"), ElementsAre("(2,1)", "(3,1)", "(2,2)", "(3,2)"));
    EXPECT_EQ(CellsOf("RolledCarpetSegment").size(), 4);
    EXPECT_TRUE(CellsOf("Placeholder").empty());
}

// Remembers what its tile was told.
class TileProbe : public NullEntityView, public engine::Living, public ITileView {
public:
    void Initialise() override {}
    void UpdateConfiguration(int flags, int health) override { directions[health] = flags; }
    std::map<int, int> directions;

protected:
    void VisitComponents(const std::function<bool(engine::Living&)>& visitor) override { visitor(*this); }
};

class TileProbeFactory : public IEntityViewFactory {
public:
    explicit TileProbeFactory(MatchLife& match) : m_match(match) {}
    Maybe<IEntityView> TryCreateEntityView(const EntitySpecification&) override { return m_match.New<TileProbe>(); }
    void CacheEntityView(const EntitySpecification&) override {}

private:
    MatchLife& m_match;
};

TEST_F(BlockersTest, AStationThatStillWaitsHoldsNoLevelUp) {
    m_level.objectives = {std::make_shared<ObjectiveData>("StaticBlocker1x1", 1)};
    Put("EntitySpecialLineBombH", {2, 0});
    Put("EntitySpecialLineBombH", {2, 1});
    Put("Station", {0, 3}, R"({"Objective": {"Context": "Red", "Quantity": 18, "Priority": 0}})");
    Start();
    for (int blow = 0; blow < 2; ++blow) {  // as many as a crate stands
        Play("Press (2,0)");
        Step(120);
    }
    EXPECT_EQ(m_match->Outcome(), MatchOutcome::Won);
}

TEST_F(BlockersTest, ATileJoinsThoseThatAreAsThick) {
    Put("Rubble", {2, 2}, R"({"Health": 2})");
    Put("Rubble", {3, 2}, R"({"Health": 1})");
    Put("Rubble", {2, 3}, R"({"Health": 2})");
    Start([](MatchLife& match) -> IEntityViewFactory& { return match.New<TileProbeFactory>(match); });
    const auto tile = [this](GridCoordinates cell) {
        return dynamic_cast<TileProbe&>(*Grid().TryGetLocation(cell)->AllUnits().front()->Entity().View()->Main()).directions;
    };
    EXPECT_EQ(tile({2, 2}), (std::map<int, int>{{1, 5}, {2, 1}}));  // up and to the right; only up
    HitAndSettle({2, 3});
    EXPECT_EQ(tile({2, 2}), (std::map<int, int>{{1, 5}, {2, 0}}));
    EXPECT_EQ(tile({3, 2}), (std::map<int, int>{{1, 64 + 128}}));
}

TEST_F(BlockersTest, ASwapCarriesATileOver) {
    Put("Meadow", {2, 0});
    int x = 1;
    for (const char* type : {"TokenGreen", "TokenRed", "TokenBlue", "TokenRed", "TokenRed"}) Put(type, {x++, 0});
    Start();
    Play("Swap (1,0) Right");  // refused: nothing has moved, so nothing spreads
    Settle();
    EXPECT_THAT(CellsOf("Meadow"), ElementsAre("(2,0)"));
    Play("Swap (2,0) Right");  // the red ones match, and one of them came from the meadow
    Settle();
    EXPECT_THAT(CellsOf("Meadow"), ElementsAre("(2,0)", "(3,0)", "(4,0)", "(5,0)"));
}

// Each new tile waits until its neighbour lies still, also behind a gap where the first one doesn't slide in.
TEST_F(BlockersTest, ALevelIsNotLostWhileTilesStillSpread) {
    m_level.numMoves = 1;
    std::erase_if(m_level.grids.front().locations, [](GridCoordinates cell) { return cell.x == 1 || cell == GridCoordinates{0, 2}; });
    Put("Meadow", {0, 0});
    Put("EntitySpecialAreaBomb", {0, 0});
    Start();
    Play("Press (0,0)");
    for (int frame = 0; frame < 300 && m_match->Outcome() == MatchOutcome::Playing; ++frame) Step(1);
    EXPECT_EQ(m_match->Outcome(), MatchOutcome::Lost);
    EXPECT_THAT(CellsOf("Meadow"), ElementsAre("(0,0)", "(2,0)", "(0,1)", "(2,1)", "(2,2)"));
}

}  // namespace
}  // namespace match3
