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

// Sets up a level that a test completes with Put before it calls Start. After that, hits go
// straight to a cell without any move, and CellsOf tells what stands where.
class BlockersTest : public testing::Test {
protected:
    // A full board of 7 by 7 cells, numbered row by row from the bottom, so that i = 9 is (2,1).
    // Nine deeds are more than the three that the tower test collects, so reaching the goal
    // doesn't cut it short.
    BlockersTest() {
        GridData grid{.width = 7, .height = 7, .distributionSets = {{"Some", 5}}};
        grid.gridDistributionSet = grid.spawnerDistributionSet = "Some";
        for (int i = 0; i < 49; ++i) grid.locations.push_back({i % 7, i / 7});
        m_level.grids = {std::move(grid)};
        m_level.objectives = {std::make_shared<ObjectiveData>("Deed", 9)};
        Put("StaticBlocker1x1", m_hitter);
    }

    // Changes the level and not a running match, so it takes effect with the next Start.
    void Put(const char* type, GridCoordinates cell, const char* properties = "{}") {
        m_level.grids.front().entities.emplace_back(type, std::vector{cell}, engine::ParseJson(properties).AsObject(), 0);
    }
    void Start(std::function<IEntityViewFactory&(MatchLife&)> views = {}) {
        // Replaces any earlier match, so a test can play the same level several times from the
        // beginning. References into the former match are invalid from here on.
        m_match.emplace(*m_content, m_level, HeadlessMatch::Options{.autoplay = false, .views = std::move(views)});
        Settle();
    }
    IGrid& Grid() { return m_match->Session().Grid(); }

    void Step(int frames) {
        for (int frame = 0; frame < frames; ++frame) m_match->RunFrame();
    }
    void Settle() { test::Play(*m_match, {}); }
    void Play(std::string_view move) { m_match->Play(ParseGridCommand(move)); }
    // Applies one hit and runs no frame, so several hits can fall into the same frame. The source
    // is whatever stands in the hitter's cell, which therefore must not be empty.
    void Hit(GridCoordinates cell) {
        IEntity& source = Grid().TryGetLocation(m_hitter)->AllUnits().front()->Entity();
        MatchLife& match = Grid().Match();
        Grid().TryGetLocation(cell)->ApplyDamage(
            match.New<EntityDamage>(match.New<test::Hitter>(source), DamageScopeEnum::Location, -1, DamageReasonEnum::Special));
    }
    void HitAndSettle(GridCoordinates cell) {
        Hit(cell);
        Settle();
    }

    // The cells that hold entities of a type, row by row from the bottom.
    std::vector<std::string> CellsOf(std::string_view type) {
        std::vector<std::string> cells;
        Grid().ForEachLocation([&](IGridLocation& location) {
            for (const IEntityUnit* unit : location.AllUnits()) {
                // A cell is listed once for each of its units of that type, so a size counts units
                // rather than cells.
                if (unit->Entity().EntityType() == type) cells.push_back(location.Coordinates().ToText());
            }
        });
        return cells;
    }

    // Declared first and so constructed before the content and the match, and destroyed after
    // them. It is there for whatever they log.
    const LogLines m_log;

    GridCoordinates m_hitter{6, 0};  // the cell of the piece to which the hits are credited
    test::GameContent m_content;
    LevelData m_level;
    // Built from the content and the level. Declared after them, it is destroyed before they are.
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
    // Added after Start, so that entities created with the level aren't counted.
    Grid().OnEntityAssociated.Add(&deeds, &TypeCounter::Count);
    // The hit goes to the lowest storey, but it is the top one at (2,4) that disappears.
    HitAndSettle({2, 2});
    EXPECT_THAT(CellsOf("TowerSegment"), ElementsAre("(2,2)", "(2,3)"));
    EXPECT_EQ(deeds.count, 1);
    // The next hit brings two deeds at once. A hit while the tower goes brings nothing.
    Hit({2, 2});
    // Five frames are too few for the tower to be gone, so the next hit reaches it while it goes.
    // The total stays at 1 + 2 = 3.
    Step(5);
    HitAndSettle({2, 2});
    EXPECT_EQ(deeds.count, 3);
    EXPECT_TRUE(CellsOf("Tower").empty() && CellsOf("TowerEntrance").empty() && CellsOf("Placeholder").empty());
}

TEST_F(BlockersTest, ATowerGrowsOverWhatStandsInItsWayButNotOverACrate) {
    Put("BuildingSite", {2, 0}, R"({"Height": 2, "Health": 2})");
    Put("TokenBlue", {2, 2});
    Put("StaticBlocker1x1", {2, 3});
    for (const int x : {1, 3}) Put("StaticBlocker1x1", {x, 1});  // keeps the token from sliding aside
    Start();
    HitAndSettle({2, 0});
    // The tower now covers the token's cell (2,2), and the token is gone. The crate at (2,3)
    // stands right above, so the markers show that there is no way on.
    EXPECT_THAT(CellsOf("BuildingSiteSegment"), ElementsAre("(2,0)", "(2,1)", "(2,2)"));
    EXPECT_THAT(CellsOf("TokenBlue"), testing::IsEmpty());
    EXPECT_EQ(CellsOf("GrowthBlockedMarker").size(), 3);
    // A hit on a blocked tower neither makes it grow nor counts towards its health. It takes two
    // hits to remove the crate and then one more on the tower to complete it.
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
    Put("BuildingSite", {2, 0}, R"({"Height": 5, "Health": 2})");  // a tower that can grow up to the top of the board
    Start();
    // Height 5 and two hits reach 7, the height of the board. The third and fourth hits arrive
    // while the tower is still busy and must not push it beyond the top, which would show as a
    // warning or a tower left standing.
    for (int i = 0; i < 4; ++i) {
        Hit({2, 0});
        Step(5);
    }
    Settle();
    EXPECT_THAT(CellsOf("BuildingSite"), testing::IsEmpty());
    EXPECT_THAT(m_log.warnings, testing::IsEmpty());
}

TEST_F(BlockersTest, ATowerThatOutgrowsItsPictureIsCompletedToo) {
    // The tower grows from height 2 by six hits to 8, one more than the usual board has, so its
    // column gets an eighth cell.
    m_level.grids.front().height = 8;
    m_level.grids.front().locations.push_back({2, 7});
    Put("BuildingSite", {2, 0}, R"({"Height": 2, "Health": 6})");
    Start();
    for (int i = 0; i < 6; ++i) HitAndSettle({2, 0});
    EXPECT_THAT(CellsOf("BuildingSite"), testing::IsEmpty());
}

TEST_F(BlockersTest, ABarrierGoesOutAndComesBackFromItsOldestEnd) {
    Put("Barrier", {1, 3}, R"({"Health": 3})");
    Put("StaticBlocker1x1", {5, 3});  // just beyond the barrier's end
    Start();
    // With health 3 the exit lies three cells from the start, at (4,3). Three hits carry the
    // barrier there, one cell each, and three more take it back in.
    EXPECT_THAT(CellsOf("BarrierExit"), ElementsAre("(4,3)"));
    HitAndSettle({1, 3});
    EXPECT_THAT(CellsOf("BarrierSegment"), ElementsAre("(1,3)", "(2,3)"));
    HitAndSettle({1, 3});
    HitAndSettle({1, 3});
    EXPECT_THAT(CellsOf("BarrierSegment"), ElementsAre("(1,3)", "(2,3)", "(3,3)", "(4,3)"));
    EXPECT_THAT(CellsOf("GrowthBlockedMarker"), testing::IsEmpty()) << "a rocket may still help it back";
    // The cell at (1,3) was covered first and is the first to be freed. The hits now go to the far
    // end, because that one stays covered until the last.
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
    m_level.objectives = {std::make_shared<ObjectiveData>("RolledCarpet", 9)};
    Put("RolledCarpet", {2, 1}, R"({"Width": 2, "Height": 4})");
    Start();
    // Looks the objective up anew at each call, so it always gives the current number.
    const auto remaining = [this] { return m_match->Session().Objectives().TrackedObjectives().At("RolledCarpet").front()->Remaining(); };
    EXPECT_EQ(CellsOf("RolledCarpetSegment").size(), 8);
    HitAndSettle({2, 1});
    // The hit was on the bottom row, but the top row at y 4 has gone, with both of its cells. The
    // objective counts it as one, from 9 to 8.
    EXPECT_THAT(CellsOf("RolledCarpet"), ElementsAre("(2,1)", "(3,1)", "(2,2)", "(3,2)", "(2,3)", "(3,3)"));
    EXPECT_EQ(CellsOf("RolledCarpetSegment").size(), 6);
    EXPECT_TRUE(CellsOf("Placeholder").empty());
    EXPECT_EQ(remaining(), 8);
    // Two hits in one frame on different cells of the same rug count as two, so two rows go and 8
    // becomes 6.
    Hit({2, 1});
    HitAndSettle({3, 1});
    EXPECT_THAT(CellsOf("RolledCarpet"), ElementsAre("(2,1)", "(3,1)"));
    EXPECT_EQ(remaining(), 6);
}

// Blockers that take several hits, each between two rows that are one swap short of a match.
struct SturdyBlocker {
    const char* type;
    int hits;
    const char* properties = "{}";
    int width = 1;
    bool yieldsToMatches = true;  // whether matches beside the blocker hit it from the first one on
};

class SturdyBlockersTest : public BlockersTest, public testing::WithParamInterface<SturdyBlocker> {
protected:
    static constexpr GridCoordinates k_blocker{4, 0};

    SturdyBlockersTest() {
        GridData& grid = m_level.grids.front();
        // Four cells for the tokens on the left, then the blocker, then four more: 9 columns for a
        // blocker one cell wide and 10 for one of two. The base class made seven, and the loop
        // adds the others.
        grid.width = k_blocker.x + GetParam().width + 4;
        for (int i = 0; i < 49; ++i) {
            if (i % 7 + 7 < grid.width) grid.locations.push_back({i % 7 + 7, i / 7});
        }
        // Removes the base class's hitter, whose cell (6,0) is needed for the tokens. Its
        // successor stands at (0,6), away from the bottom row.
        grid.entities.clear();
        Put("StaticBlocker1x1", m_hitter = {0, 6});
        Put(GetParam().type, k_blocker, GetParam().properties);
        // On the left, swapping (0,0) with (1,0) turns red, green, red, red into green and three
        // reds, the last of them beside the blocker. On the right, x goes on from 4, so for width
        // 1 the tokens take 5 to 8, and swapping (7,0) with (8,0) lines up three blues from 5 to
        // 7.
        int x = 0;
        for (const char* type : {"TokenRed", "TokenGreen", "TokenRed", "TokenRed"}) Put(type, {x++, 0});
        for (const char* type : {"TokenBlue", "TokenBlue", "TokenYellow", "TokenBlue"}) Put(type, {GetParam().width + x++, 0});
    }

    // The cells in which something can still be hit, from the bottom to the top.
    std::vector<GridCoordinates> Targets() {
        std::vector<GridCoordinates> cells;
        Grid().ForEachLocation([&](IGridLocation& location) {
            // Tokens can match and are left out, so what remains are the blocker's own parts. The
            // hitter can be damaged too and is excluded by its cell.
            const auto isPart = [](const IEntityUnit* unit) { return unit->Entity().Damage() && !unit->Entity().Matching(); };
            if (location.Coordinates() != m_hitter && std::ranges::any_of(location.AllUnits(), isPart))
                cells.push_back(location.Coordinates());
        });
        return cells;
    }
    int BeamsUntilItIsGone() {
        int beams = 0;
        // The targets are looked up again before each hit, since the blocker may have grown,
        // shrunk or moved on. The limit of 20 ends the loop for a blocker that never goes, and no
        // expected number comes near it.
        for (; beams < 20 && !Targets().empty(); ++beams) HitAndSettle(Targets().front());
        return beams;
    }
};

TEST_P(SturdyBlockersTest, EachHitCountsOnceAlsoInOneFrame) {
    const int hits = GetParam().hits;
    Start();
    EXPECT_EQ(BeamsUntilItIsGone(), hits);

    Start();
    // Two hits fall into one frame, on the lowest and the highest cell found before either of
    // them. With 3 hits, the rounds take two and then one.
    for (int left = hits; left > 0; left -= 2) {
        const std::vector<GridCoordinates> targets = Targets();
        ASSERT_FALSE(targets.empty()) << left;
        Hit(targets.front());
        if (left > 1) Hit(targets.back());
        Settle();
    }
    EXPECT_THAT(Targets(), testing::IsEmpty());

    // A match beside the blocker replaces one hit, so two matches replace two. The result can't
    // fall below 0: the vault with health 1 is gone after the first.
    const int byMatch = GetParam().yieldsToMatches ? 1 : 0;
    Start();
    Play("Swap (0,0) Right");
    Settle();
    EXPECT_EQ(BeamsUntilItIsGone(), hits - byMatch);

    Start();
    Play("Swap (0,0) Right");
    Play(fmt::format("Swap ({},0) Right", k_blocker.x + GetParam().width + 2));
    Settle();
    EXPECT_EQ(BeamsUntilItIsGone(), std::max(0, hits - 2 * byMatch));
}

// The number of hits is part of the name because the vault appears twice, and names within a suite
// have to differ. A barrier of health 2 takes 4 hits, two on its way out and two on its way back.
INSTANTIATE_TEST_SUITE_P(Blockers, SturdyBlockersTest,
                         testing::Values(SturdyBlocker{"StaticBlocker1x1", 2}, SturdyBlocker{"Scaffold", 2},
                                         SturdyBlocker{.type = "Vault", .hits = 2, .yieldsToMatches = false},
                                         SturdyBlocker{"Vault", 1, R"({"Health": 1})"}, SturdyBlocker{"WindowBox", 2, "{}", 2},
                                         SturdyBlocker{"ShopSign", 2, "{}", 2}, SturdyBlocker{"Tower", 4, R"({"Health": 4})"},
                                         SturdyBlocker{"RolledCarpet", 4, R"({"Width": 2, "Height": 4})", 2},
                                         SturdyBlocker{"BuildingSite", 3}, SturdyBlocker{"Barrier", 4, R"({"Health": 2})"}),
                         [](const auto& blocker) { return fmt::format("{}Of{}", blocker.param.type, blocker.param.hits); });

// A view that remembers what its tile was told to show.
class TileProbe : public NullEntityView, public engine::Living, public ITileView {
public:
    void Initialise() override {}
    // Keeps the last flags given for each health, so a later update for the same health replaces
    // them.
    void UpdateConfiguration(int flags, int health) override { directions[health] = flags; }
    std::map<int, int> directions;

protected:
    // Offers the probe itself as a component, so that a search through the view's components can
    // find the tile view.
    void VisitComponents(const std::function<bool(engine::Living&)>& visitor) override { visitor(*this); }
};

class TileProbeFactory : public IEntityViewFactory {
public:
    explicit TileProbeFactory(MatchLife& match) : m_match(match) {}
    // Whatever the entity is, it gets a probe, which is why the test can cast any main view to
    // one.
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
    // The crate is the hitter at (6,0), in the same row as the pressed bomb. The second bomb falls
    // from (2,1) to (2,0) in the 120 frames between, so the same cell is pressed again. The
    // station's 18 are still outstanding when the level is won.
    for (int blow = 0; blow < 2; ++blow) {  // a crate breaks at the second blow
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
    // At health 1 the tile joins those above and to its right, at health 2 only the one above.
    EXPECT_EQ(tile({2, 2}), (std::map<int, int>{{1, 5}, {2, 1}}));
    HitAndSettle({2, 3});
    EXPECT_EQ(tile({2, 2}), (std::map<int, int>{{1, 5}, {2, 0}}));
    // Has health 1 and therefore a single entry. Its sum covers two neighbours, (2,2) and (2,3).
    EXPECT_EQ(tile({3, 2}), (std::map<int, int>{{1, 64 + 128}}));
}

TEST_F(BlockersTest, ASwapCarriesATileOver) {
    Put("Meadow", {2, 0});
    int x = 1;
    for (const char* type : {"TokenGreen", "TokenRed", "TokenBlue", "TokenRed", "TokenRed"}) Put(type, {x++, 0});
    Start();
    Play("Swap (1,0) Right");  // a refused swap moves nothing, so the meadow doesn't spread
    Settle();
    EXPECT_THAT(CellsOf("Meadow"), ElementsAre("(2,0)"));
    // From x 1 the row now reads green, blue, red, red, red. The match lies at 3 to 5, and the
    // meadow reaches these cells although it began at (2,0), outside the match.
    Play("Swap (2,0) Right");  // the red pieces match, and one of them came from the meadow
    Settle();
    EXPECT_THAT(CellsOf("Meadow"), ElementsAre("(2,0)", "(3,0)", "(4,0)", "(5,0)"));
}

// Each new tile waits until its neighbour lies still, also behind a gap where the first one doesn't slide in.
TEST_F(BlockersTest, ALevelIsNotLostWhileTilesStillSpread) {
    m_level.numMoves = 1;
    // Takes away the whole column at x 1 and the cell (0,2). Of the nine cells from (0,0) to
    // (2,2), five are left, and these are the ones the meadow has to cover.
    std::erase_if(m_level.grids.front().locations, [](GridCoordinates cell) { return cell.x == 1 || cell == GridCoordinates{0, 2}; });
    Put("Meadow", {0, 0});
    Put("EntitySpecialAreaBomb", {0, 0});
    Start();
    Play("Press (0,0)");
    // Goes frame by frame and stops as soon as the outcome is known, so the meadow is examined at
    // the moment of the loss. Running on could hide a loss declared too early.
    for (int frame = 0; frame < 300 && m_match->Outcome() == MatchOutcome::Playing; ++frame) Step(1);
    EXPECT_EQ(m_match->Outcome(), MatchOutcome::Lost);
    EXPECT_THAT(CellsOf("Meadow"), ElementsAre("(0,0)", "(2,0)", "(0,1)", "(2,1)", "(2,2)"));
}

}  // namespace
}  // namespace match3
