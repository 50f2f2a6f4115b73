// Whole levels, played by chance: what must hold on every board whenever it has come to rest.
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gmock/gmock.h>
#include <set>

#include "log_lines.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/level_check.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/commands.h"
#include "match3/core/session/supervisor.h"
#include "match3/dynamics/moves/move_options.h"
#include "match3/match_game.h"
#include "match3/plain_level.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {
namespace {

constexpr int k_boards = 200;
constexpr int k_pairStep = 31;  // a step through the pairs of kinds, so that boards that follow each other have different ones
constexpr int k_framesToSettle = 60 * 30;
constexpr int k_framesToEnd = 60 * 60 * 15;

// A kind of entity that may stand on a board in place of pieces. One without a size lies under a piece or over it.
struct Kind {
    std::string type;
    GridCoordinates size{1, 1};
    std::string properties;
    std::string wants = "Red";     // the colour of the pieces that the entity waits for, if it does
    GridCoordinates reach = size;  // the size to which the entity may grow
};

const std::vector<Kind> k_kinds = {{"Letterbox"},
                                   {"Letter"},
                                   {"Safe"},
                                   {"Stall"},
                                   {"Scaffold"},
                                   {"Fence"},
                                   {"Kiosk"},
                                   {"Piano"},
                                   {"Vault"},
                                   {"Pigeon"},
                                   {"Sprinkler"},
                                   {"FireworkBox"},
                                   {"Hydrant"},
                                   {"StaticBlocker1x1"},
                                   {"WindowBox", {2, 1}},
                                   {"ShopSign", {2, 1}},
                                   {"MailVan", {2, 1}},
                                   {"Plot"},
                                   {"Station", {1, 1}, "", "Blue"},
                                   {"Carpet", {2, 2}, R"("Width": 2, "Height": 2,)"},
                                   {"RolledCarpet", {2, 3}, R"("Width": 2, "Height": 3,)"},
                                   {"Tower", {1, 4}, R"("Health": 3,)"},
                                   {"BuildingSite", {1, 2}, R"("Height": 2, "Health": 3,)", "", {1, 5}},
                                   {"Barrier", {1, 1}, R"("Health": 3,)", "", {4, 1}},
                                   {"Chimney", {1, 1}, R"("Order": 0,)"},
                                   {"Chimney", {1, 1}, R"("Order": 1,)"},
                                   {"Paving", {}},
                                   {"Rubble", {}},
                                   {"Meadow", {}},
                                   {"Bunting", {}}};

// Puts an entity onto the board, if there is room for it.
void Put(const Kind& kind, GridCoordinates cell, GridData& grid) {
    std::vector<EntityData>& entities = grid.entities;
    const bool isLoose = kind.size == GridCoordinates{};
    const GridCoordinates size = isLoose ? GridCoordinates{1, 1} : kind.size;
    const auto isWithin = [cell](GridCoordinates other, GridCoordinates area) {
        return other.x >= cell.x && other.y >= cell.y && other.x < cell.x + area.x && other.y < cell.y + area.y;
    };
    const auto isCovered = [&](const EntityData& entity) {
        return entity.EntityType() == "Token" && isWithin(entity.Coordinates().front(), size);
    };
    const auto isReached = [&](GridCoordinates other) { return isWithin(other, kind.reach); };
    if (std::ranges::count_if(entities, isCovered) != size.x * size.y) return;
    if (std::ranges::count_if(grid.locations, isReached) != kind.reach.x * kind.reach.y) return;
    if (!isLoose) std::erase_if(entities, isCovered);
    const std::string wish = fmt::format(R"({{{} "Objective": {{"Context": "{}", "Quantity": 4, "Priority": {}}}}})", kind.properties,
                                         kind.wants, entities.size());
    entities.emplace_back(kind.type, std::vector{cell}, engine::ParseJson(wish).AsObject(), static_cast<int>(EntityFlags::PreSpawned));
}

// Puts blockers into one cell in `oneIn`, in place of a coloured piece, under it or over it.
void PutBlockers(const std::vector<Kind>& kinds, int oneIn, engine::Random& random, LevelData& level) {
    GridData& grid = level.grids.front();
    std::vector<GridCoordinates> cells(grid.locations);
    for (std::size_t i = cells.size() / static_cast<std::size_t>(oneIn); i > 0; --i) Put(random.Choose(kinds), random.Take(cells), grid);
    std::vector<std::string> goals{"Letter",  "Coin",   "Piano",  "Plot",         "Cat",    "Deed", "BuildingSite",
                                   "Barrier", "Carpet", "Rubble", "RolledCarpet", "Puddle", "Lawn", "Meadow"};
    for (int i = 0; i < 2; ++i) level.objectives.push_back(std::make_shared<ObjectiveData>(random.Take(goals), random.Int(1, 9)));
}

// Puts specials in the place of some pieces. Often several of a kind lie next to each other.
void PutSpecials(int oneIn, GridData& grid, engine::Random& random) {
    const std::string types[] = {"EntitySpecialLineBombH", "EntitySpecialLineBombV", "EntitySpecialAreaBomb", "EntitySpecialTargetBomb",
                                 "EntitySpecialColorBomb"};
    for (EntityData& entity : grid.entities) {
        if (entity.EntityType() != "Token" || random.Int(oneIn) > 0) continue;
        entity = EntityData(types[random.Int(5)], entity.Coordinates(), {}, entity.Flags());
    }
}

// Puts entrances above some holes, into cells with a piece; they move down by themselves.
void PutEntrances(const engine::OrderedSet<GridCoordinates>& holes, engine::Random& random, GridData& grid) {
    for (const GridCoordinates hole : holes) {
        const GridCoordinates above = hole + GridCoordinates{0, 1};
        if (random.Int(2) == 0 || std::ranges::count(grid.locations, above) == 0) continue;
        grid.entities.emplace_back("TunnelEntrance", std::vector{above}, engine::Value::Object(),
                                   static_cast<int>(EntityFlags::PreSpawned));
    }
}

// Makes a level of 5 to 9 cells each way, with a few holes. Some levels have tunnels.
LevelData MakeLevel(engine::Random& random) {
    const GridCoordinates size{random.Int(5, 10), random.Int(5, 10)};
    engine::OrderedSet<GridCoordinates> holes;
    for (int i = random.Int(6); i > 0; --i) holes.Add({random.Int(size.x), random.Int(1, size.y - 1)});
    LevelData level = test::PlainLevel(size, random.Int(3, 6), random.Int(20, 200), random.Int(20, 45), holes);
    if (random.Int(2) == 0) {
        level.tags = {"CreateAutoTunnels"};
    } else {
        PutEntrances(holes, random, level.grids.front());
    }
    if (random.Int(4) > 0) PutBlockers(k_kinds, 8, random, level);
    PutSpecials(8, level.grids.front(), random);
    return level;
}

// Makes a small level that is full of two kinds of blockers and of specials, so that each soon meets the others.
LevelData MakePair(int pair, engine::Random& random) {
    LevelData level = test::PlainLevel({6, 6}, 4, 200, 12);
    const auto kinds = static_cast<int>(k_kinds.size());
    PutBlockers({k_kinds[static_cast<std::size_t>(pair / kinds % kinds)], k_kinds[static_cast<std::size_t>(pair % kinds)]}, 3, random,
                level);
    PutSpecials(4, level.grids.front(), random);
    return level;
}

LevelData ReadFile(const std::filesystem::path& file) {
    std::ifstream stream(file);
    return ReadLevel(std::string(std::istreambuf_iterator<char>(stream), {}));
}

bool IsFallingPiece(const IEntity& entity) { return !entity.PrimaryUnit()->Ghost() && entity.Layer() == 0 && entity.Supportable(); }
bool CanFall(const IEntityUnit* unit) { return static_cast<bool>(unit->Entity().Supportable()); }
bool IsSupport(const IEntityUnit* unit) { return static_cast<bool>(unit->Entity().Support()); }

void CheckPictures(const IGrid& grid) {
    for (IEntity* entity : grid.AttachedEntities()) {
        if (!entity->Supportable()) continue;
        IEntityView& view = *TryGetMainView(*entity);
        const NumberVector2 way = NumberVector2(view.Position()->CurrentValue()) - entity->Position().Position();
        EXPECT_LT(Magnitude(way - NumberVector2{0.5f, 0.5f}), 0.01f) << entity->EntityType() << " is seen beside " << entity->ToText();
        EXPECT_EQ(view.Scale()->CurrentValue(), NumberVector3(1, 1, 1)) << entity->EntityType() << " " << entity->ToText();
    }
}

// A new picture that hasn't been placed yet would flash up in the board's corner.
void CheckThatNewPicturesAreInPlace(const IGrid& grid) {
    for (const IEntity* entity : grid.AssociatedEntities()) {
        const Maybe<IEntityView> view = TryGetMainView(*entity);
        if (!view || !view->Position()) continue;
        const bool isPlaced = !view->Position()->NeedsUpdate() || view->Position()->CurrentValue() != view->Position()->BaseValue();
        EXPECT_TRUE(isPlaced) << "the picture of " << entity->ToText() << " isn't in its place yet";
    }
}

void AddPlaces(const engine::SceneObject& object, std::vector<glm::vec3>& places) {
    for (const auto& child : object.Children()) {
        places.insert(places.end(), {child->LocalPosition(), child->LocalEuler(), child->LocalScale(), glm::vec3(child->IsActive())});
        AddPlaces(*child, places);
    }
}

// All pieces of a type must look the same at rest. One that was stopped in the middle of a movement would differ.
void CheckThatAllLookAlike(const IGrid& grid) {
    std::map<std::string, std::vector<glm::vec3>> looks;
    for (IEntity* entity : grid.AttachedEntities()) {
        if (!entity->Matching() || !entity->Supportable()) continue;
        const auto& view = dynamic_cast<const MonoBasedEntityView&>(*TryGetMainView(*entity));
        ASSERT_TRUE(view.GameObject() && view.GameObject()->IsActive()) << entity->EntityType() << " " << entity->ToText();
        std::vector<glm::vec3> places;
        AddPlaces(*view.GameObject(), places);
        const auto [first, isNew] = looks.emplace(entity->EntityType(), places);
        ASSERT_EQ(first->second.size(), places.size()) << entity->EntityType() << " " << entity->ToText();
        for (std::size_t i = 0; i < places.size(); ++i) {
            EXPECT_LT(glm::distance(first->second[i], places[i]), 0.02f) << i << " " << entity->EntityType() << " " << entity->ToText();
        }
    }
}

// Nothing may fly over the board for good, no unseen thing may keep a cell, and the last pieces of a goal may not be lost.
void CheckThatNothingIsLeft(IMatchGameSession& session) {
    const IGrid& grid = session.Grid();
    for (const auto& [context, objectives] : session.Objectives().TrackedObjectives()) {
        for (const TrackedObjective* objective : objectives) {
            EXPECT_TRUE(objective->IsCompleted.Value() || !objective->AllCollectablesSpawned.Value()) << context << " waits for nothing";
        }
    }
    for (IEntity* entity : grid.AssociatedEntities()) {
        static const std::set<std::string_view> s_atHome{"Spawner", "TunnelEntrance", "Cat"};
        EXPECT_TRUE(s_atHome.contains(entity->EntityType()) || grid.AttachedEntities().Contains(entity))
            << entity->EntityType() << " " << entity->ToText() << " is still about";
    }
    grid.ForEachLocation([](IGridLocation& location) {
        const auto has = [&](std::string_view type) {
            return std::ranges::any_of(location.AllUnits(), [&](const IEntityUnit* unit) { return unit->Entity().EntityType() == type; });
        };
        EXPECT_TRUE(!has("Placeholder") || has("Carpet")) << location.ToText() << " is kept for nothing";
        EXPECT_TRUE(!has("GrowthBlockedMarker") || has("BuildingSiteSegment") || has("BarrierSegment"))
            << "nobody aims at " << location.ToText() << " any more";
    });
}

void CheckBoardAtRest(const IGrid& grid) {
    grid.ForEachLocation([](IGridLocation& location) {
        const auto& units = location.AllUnits();
        EXPECT_TRUE(location.IncomingUnits().empty() && location.OutgoingUnits().empty()) << location.ToText() << " has travellers";
        EXPECT_FALSE(location.Tunnel() && std::ranges::any_of(units, CanFall)) << "a piece rests in the gap at " << location.ToText();
        const Maybe<IGridConnection> below = location.TryGetConnection(location.Flow());
        if (std::ranges::any_of(units, CanFall) && below && !below->Destination()->Invisible()) {
            EXPECT_TRUE(std::ranges::any_of(below->Destination()->AllUnits(), IsSupport))
                << "a piece hangs over an empty cell at " << location.ToText();
        }
    });
    for (IEntity* entity : grid.AttachedEntities()) {
        EXPECT_FALSE(entity->FlowLock().Locked.Value()) << entity->EntityType() << " " << entity->ToText() << " is locked for good:\n"
                                                        << entity->DebugString();
    }
}

// On a board at rest there can't be three pieces of a colour in a line, because they would have matched.
void CheckNoMatchIsLeft(const std::string& board) {
    const std::size_t width = board.find('\n') + 1;
    for (std::size_t i = 0; i < board.size(); ++i) {
        if (!std::isalpha(board[i])) continue;
        for (const std::size_t step : {std::size_t{1}, width}) {
            const bool isLine = i + 2 * step < board.size() && board[i] == board[i + step] && board[i] == board[i + 2 * step];
            EXPECT_FALSE(isLine) << board;
        }
    }
}

// The boards are played by several tests side by side; each takes every twelfth board.
constexpr int k_shares = 12;
class ManyLevelsTest : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Share, ManyLevelsTest, testing::Range(0, k_shares));

TEST_P(ManyLevelsTest, EveryBoardSettlesAndEveryLevelEnds) {
    LogLines log;
    const test::GameContent content;
    for (int board = GetParam(); board < k_boards && !testing::Test::HasFailure(); board += k_shares) {
        SCOPED_TRACE("board " + std::to_string(board));
        engine::Random random(static_cast<std::uint64_t>(board) + 1);
        const LevelData level = MakeLevel(random);
        HeadlessMatch match(*content, level, {.seed = random.Bits(), .autoplay = false});
        MGSCMultipleEntitiesOnSameLocation onePieceInACell("OnePieceInACell", IsFallingPiece, 1);
        MatchGameSupervisor supervisor;
        supervisor.AddCheck(onePieceInACell);
        match.Session().SetSupervisor(supervisor);
        int framesWaited = 0;
        while (match.Outcome() == MatchOutcome::Playing && !testing::Test::HasFailure()) {
            match.RunFrame();
            if (++framesWaited == k_framesToSettle) {
                ASSERT_TRUE(match.Session().Grid().MoveOptions()->NoMovesAvailable()) << "does not settle:\n" << match.DrawBoard();
                break;  // no piece can be moved, because blockers wall in each of them
            }
            if (!match.IsWaitingForMove()) continue;
            const std::vector<IMoveOption*> moves = match.Session().Grid().MoveOptions()->ListValidMoveOptions();
            if (moves.empty()) continue;
            CheckBoardAtRest(match.Session().Grid());
            CheckNoMatchIsLeft(match.DrawBoard());
            const int movesLeft = match.Session().Moves();
            match.Play(moves[static_cast<std::size_t>(random.Int(static_cast<int>(moves.size())))]->CreateCommand());
            match.RunFrame();
            EXPECT_EQ(match.Session().Moves(), movesLeft - 1) << "the board refused a move that it had announced";
            framesWaited = 0;
        }
        while (!match.Session().GridHasSettled()) match.RunFrame();
        CheckBoardAtRest(match.Session().Grid());
        EXPECT_THAT(log.errors, testing::IsEmpty());  // an error here is mostly a state machine that was left without a state
        EXPECT_THAT(log.warnings, testing::Not(testing::Contains(testing::HasSubstr("Supervisor"))));
        if (testing::Test::HasFailure()) std::cout << match.DrawBoard();
    }
}

// A player who swipes and taps anywhere while pieces still fall, and uses boosts in between.
class HastyPlayer : public engine::Living {
public:
    HastyPlayer(HeadlessMatch& match, engine::Random& random) : m_match(match), m_random(random) {}

    void Act() {
        IGrid& grid = m_match.Session().Grid();
        const GridCoordinates cell{m_random.Int(grid.Width()), m_random.Int(grid.Height())};
        const bool isAtRest = m_match.Session().GridHasSettled();
        if (grid.Placeable()) {
            if (isAtRest) m_match.Play(std::make_unique<PlacePlaceableCommand>(cell));
        } else if (m_random.Int(120) == 0) {
            m_match.Play(std::make_unique<SelectPlaceableCommand>(
                m_random.Choose(k_boosts), engine::Listener<const std::string&>(this, &HastyPlayer::OnBoostPlaced), grid));
        } else if (m_random.Int(300) == 0) {
            m_match.Play(std::make_unique<ShuffleCommand>("EntityInGameBoostShuffle"));
        } else if (m_random.Int(12) == 0) {
            m_match.Play(std::make_unique<PressCommand>(cell));
        } else if (m_random.Int(4) == 0) {
            m_match.Play(std::make_unique<SwapCommand>(cell, m_random.Choose(k_ways)));
        }
    }

private:
    static inline const std::vector<std::string> k_boosts{"EntityInGameBoostSingleHit", "EntityInGameBoostRowHit",
                                                          "EntityInGameBoostColumnHit"};
    static inline const std::vector<Direction> k_ways{Direction::Up, Direction::Down, Direction::Left, Direction::Right};

    void OnBoostPlaced(const std::string&) {}

    HeadlessMatch& m_match;
    engine::Random& m_random;
};

// Plays hastily on a board, and lets it come to rest from time to time.
void PlayHastily(test::GameContent& content, const LevelData& level, bool isSeen, engine::Random& random) {
    LogLines log;
    const float frame = random.Int(3) == 0 ? 1.f / 20 : HeadlessMatch::k_frame;  // one board in three is played on a slow phone
    HeadlessMatch::Options options{.seed = random.Bits(), .frame = frame, .autoplay = false};
    if (isSeen) options.views = content.Views();
    HeadlessMatch match(*content, level, options);
    const auto run = [&] {
        match.RunFrame();
        CheckThatNewPicturesAreInPlace(match.Session().Grid());
        if (isSeen) content.RunScene(frame);
    };
    MGSCMultipleEntitiesOnSameLocation onePieceInACell("OnePieceInACell", IsFallingPiece, 1);
    MatchGameSupervisor supervisor;
    supervisor.AddCheck(onePieceInACell);
    match.Session().SetSupervisor(supervisor);
    HastyPlayer player(match, random);
    int roundsWithoutMoves = 0;  // the player gives up when blockers wall in each piece and no boost helps
    while (match.Outcome() == MatchOutcome::Playing && roundsWithoutMoves < 50 && !testing::Test::HasFailure()) {
        for (int frames = random.Int(300); frames > 0 && match.Outcome() == MatchOutcome::Playing; --frames) {
            player.Act();
            run();
        }
        for (int frames = 0; match.Outcome() == MatchOutcome::Playing && !match.IsWaitingForMove(); ++frames) {
            ASSERT_LT(frames, k_framesToSettle) << "does not settle:\n" << match.DrawBoard();
            run();
        }
        if (match.Outcome() != MatchOutcome::Playing) break;
        roundsWithoutMoves = match.Session().Grid().MoveOptions()->NoMovesAvailable() ? roundsWithoutMoves + 1 : 0;
        CheckBoardAtRest(match.Session().Grid());
        CheckNoMatchIsLeft(match.DrawBoard());
        for (int frames = 30; frames > 0; --frames) run();  // until new bombs have shown themselves, which they do a moment later
        if (match.IsWaitingForMove() && isSeen) CheckThatAllLookAlike(match.Session().Grid());
        if (match.IsWaitingForMove()) CheckPictures(match.Session().Grid());  // not while the board is being shuffled
        if (match.IsWaitingForMove() && !match.Session().Objectives().ClaimsActive()) CheckThatNothingIsLeft(match.Session());
    }
    // When blockers fill the board, the game is right to report that there is no piece to shuffle.
    EXPECT_THAT(log.errors, testing::Each(testing::HasSubstr("Could not retrieve any shuffleable entities")));
    EXPECT_THAT(log.warnings, testing::Not(testing::Contains(testing::HasSubstr("Supervisor"))));
}

// The number of the first board. With --gtest_shuffle --gtest_repeat=100 each round has other boards.
int FirstBoard(int boards) { return GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() * boards : 0; }

// Every second board is one of the game's own levels.
TEST_P(ManyLevelsTest, AHastyPlayerLeavesNothingHanging) {
    test::GameContent content;
    const int first = FirstBoard(k_boards);
    for (int board = first + GetParam(); board < first + k_boards && !testing::Test::HasFailure(); board += k_shares) {
        SCOPED_TRACE("board " + std::to_string(board));
        engine::Random random(static_cast<std::uint64_t>(board) + 1);
        const LevelData level =
            random.Int(2) == 0 ? MakeLevel(random) : ReadFile(fmt::format("assets/DATA/MATCH/LEVELS/Level_{:03}.json", random.Int(1, 61)));
        PlayHastily(content, level, false, random);
    }
}

// Every tenth board is played with its pictures.
TEST_P(ManyLevelsTest, AnyTwoKindsGetOnWithEachOther) {
    test::GameContent content;
    const int first = FirstBoard(k_boards);
    for (int board = first + GetParam(); board < first + k_boards && !testing::Test::HasFailure(); board += k_shares) {
        SCOPED_TRACE("board " + std::to_string(board));
        engine::Random random(static_cast<std::uint64_t>(board) + 1);
        const LevelData level = MakePair(board * k_pairStep, random);
        PlayHastily(content, level, board % 10 == 0, random);
    }
}

// How many entities the board has for each objective that counts destroyed ones. A rolled carpet counts by rows.
std::map<std::string, int> CountGoals(const MatchContent& content, const IGrid& grid) {
    std::map<std::string, int> counts;
    for (const IEntity* entity : grid.AssociatedEntities()) {
        const std::string context = entity->Objective() ? entity->Objective()->Context() : "";
        if (context != "RolledCarpet" && content.ObjectiveTypes().TryGetByContext(context) == ObjectiveTypeEnum::Destroy) ++counts[context];
    }
    return counts;
}

// A goal that asks for more than the board has could never be reached; one that asks for less would be reached too early.
TEST_P(ManyLevelsTest, GoalsAskForWhatIsOnTheBoard) {
    const test::GameContent content;
    const int first = FirstBoard(k_boards);
    for (int board = first + GetParam(); board < first + k_boards && !testing::Test::HasFailure(); board += k_shares) {
        SCOPED_TRACE("board " + std::to_string(board));
        engine::Random random(static_cast<std::uint64_t>(board) + 1);
        LevelData level = MakePair(board * k_pairStep, random);
        level.objectives = {std::make_shared<ObjectiveData>("Red", 1000), std::make_shared<ObjectiveData>("Puddle", 0)};
        for (const auto& [context, count] : CountGoals(*content, HeadlessMatch(*content, level, {}).Session().Grid())) {
            level.objectives.push_back(std::make_shared<ObjectiveData>(context, count));
        }
        HeadlessMatch match(*content, level, {.seed = random.Bits(), .autoplay = false});
        HastyPlayer player(match, random);
        for (int frames = 300; frames > 0 && match.Outcome() == MatchOutcome::Playing; --frames) {
            player.Act();
            match.RunFrame();
        }
        for (int quiet = 0; quiet < 60 && match.Outcome() == MatchOutcome::Playing; quiet = match.IsWaitingForMove() ? quiet + 1 : 0)
            match.RunFrame();
        if (match.Outcome() != MatchOutcome::Playing) continue;
        std::map<std::string, int> counts = CountGoals(*content, match.Session().Grid());
        for (const auto& goal : level.objectives) {
            if (goal->Context() == "Red") continue;
            EXPECT_EQ(match.Session().Objectives().GetRemainingQuantityForObjectiveType(goal->Context()), counts[goal->Context()])
                << goal->Context() << "\n"
                << match.DrawBoard();
        }
    }
}

TEST(RandomLevelsTest, TheSameSeedGivesTheSameGame) {
    const test::GameContent content;
    const LevelData level = test::PlainLevel({8, 8}, 5, 30, 15);
    const auto play = [&](std::uint64_t seed) {
        HeadlessMatch match(*content, level, {.seed = seed});
        while (match.Outcome() == MatchOutcome::Playing) match.RunFrame();
        return std::to_string(match.Frames()) + "\n" + match.DrawBoard();
    };
    EXPECT_EQ(play(7), play(7));
    EXPECT_NE(play(7), play(8));
}

TEST_P(ManyLevelsTest, TheGamesOwnLevelsCanBeWon) {
    const test::GameContent content;
    std::vector<std::filesystem::path> files(std::filesystem::directory_iterator("assets/DATA/MATCH/LEVELS"), {});
    ASSERT_GE(std::ssize(files), k_shares);
    std::ranges::sort(files);
    for (auto index = static_cast<std::size_t>(GetParam()); index < files.size(); index += k_shares) {
        const LevelData level = ReadFile(files[index]);
        ASSERT_THAT(FindProblems(*content, level), testing::IsEmpty()) << files[index];
        // The game's own levels begin without a match, so that the player makes the first one. Samples leave their pieces to
        // chance.
        for (std::uint64_t seed = 1; seed <= 10 && files[index].stem().string().starts_with("Level_"); ++seed)
            CheckNoMatchIsLeft(HeadlessMatch(*content, level, {.seed = seed}).DrawBoard());
        bool isWon = false;
        for (std::uint64_t seed = 1; seed <= 20 && !isWon; ++seed) {
            HeadlessMatch match(*content, level, {.seed = seed});
            while (match.Outcome() == MatchOutcome::Playing && match.Frames() < k_framesToEnd) match.RunFrame();
            isWon = match.Outcome() == MatchOutcome::Won;
        }
        EXPECT_TRUE(isWon) << files[index];
    }
}

}  // namespace
}  // namespace match3
