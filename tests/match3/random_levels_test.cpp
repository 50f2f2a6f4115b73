// Whole levels, played by chance: what must hold on every board whenever it has come to rest.
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gmock/gmock.h>

#include "log_lines.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/level_check.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/session/commands.h"
#include "match3/core/session/supervisor.h"
#include "match3/dynamics/moves/move_options.h"
#include "match3/match_game.h"
#include "match3/plain_level.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {
namespace {

constexpr int k_boards = 200;
constexpr int k_framesToSettle = 60 * 30;
constexpr int k_framesToEnd = 60 * 60 * 15;

// One cell in eight holds something else than a piece of a colour, and some have something under it or over it.
void AddBlockers(engine::Random& random, LevelData& level) {
    static const std::vector<std::string> s_blockers = {"Letterbox", "Letter",    "Safe",     "Stall",   "Scaffold",  "Fence",
                                                        "Kiosk",     "Piano",     "Vault",    "Pigeon",  "Sprinkler", "FireworkBox",
                                                        "Hydrant",   "WindowBox", "ShopSign", "MailVan", "Plot",      "StaticBlocker1x1"};
    static const std::vector<std::string> s_wide = {"WindowBox", "ShopSign", "MailVan"};
    std::vector<EntityData>& entities = level.grids.front().entities;
    const std::vector<EntityData> plain = std::exchange(entities, {});
    const auto add = [&](const std::string& type, const EntityData& place) {
        const std::string wish = fmt::format(R"({{"Context": "Red", "Quantity": 4, "Priority": {}}})", entities.size());
        entities.emplace_back(type, place.Coordinates(), engine::Value::Object{{"Objective", engine::ParseJson(wish)}}, place.Flags());
    };
    for (std::size_t i = 0; i < plain.size(); ++i) {
        if (plain[i].EntityType() != "Token") {
            entities.push_back(plain[i]);
            continue;
        }
        if (random.Int(8) == 0) add("Paving", plain[i]);
        if (random.Int(16) == 0) add("Bunting", plain[i]);
        const std::string& type = random.Int(8) == 0 ? random.Choose(s_blockers) : plain[i].EntityType();
        const bool hasRoom = i + 1 < plain.size() && plain[i + 1].EntityType() == "Token" &&
                             plain[i + 1].Coordinates().front() == plain[i].Coordinates().front() + GridCoordinates{1, 0};
        const bool isWide = std::ranges::count(s_wide, type) > 0;
        add(isWide && !hasRoom ? "Token" : type, plain[i]);
        if (isWide && hasRoom) ++i;
    }
    for (const char* context : {"Letter", "Coin"}) level.objectives.push_back(std::make_shared<ObjectiveData>(context, random.Int(1, 9)));
}

// In place of some pieces; often several of a kind lie next to each other.
void PutSpecials(GridData& grid, engine::Random& random) {
    const std::string types[] = {"EntitySpecialLineBombH", "EntitySpecialLineBombV", "EntitySpecialAreaBomb", "EntitySpecialTargetBomb",
                                 "EntitySpecialColorBomb"};
    for (EntityData& entity : grid.entities) {
        if (entity.EntityType() != "Token" || random.Int(8) > 0) continue;
        entity = EntityData(types[random.Int(5)], entity.Coordinates(), {}, entity.Flags());
    }
}

// 5 to 9 cells each way, with a few holes; some of these have tunnels.
LevelData MakeLevel(engine::Random& random) {
    const GridCoordinates size{random.Int(5, 10), random.Int(5, 10)};
    engine::OrderedSet<GridCoordinates> holes;
    for (int i = random.Int(6); i > 0; --i) holes.Add({random.Int(size.x), random.Int(1, size.y - 1)});
    LevelData level = test::PlainLevel(size, random.Int(3, 6), random.Int(20, 200), random.Int(20, 45), holes);
    if (random.Int(2) == 0) level.tags = {"CreateAutoTunnels"};
    PutSpecials(level.grids.front(), random);
    if (random.Int(4) > 0) AddBlockers(random, level);
    return level;
}

LevelData ReadFile(const std::filesystem::path& file) {
    std::ifstream stream(file);
    return ReadLevel(std::string(std::istreambuf_iterator<char>(stream), {}));
}

bool IsPiece(const IEntity& entity) { return !entity.PrimaryUnit()->Ghost() && entity.Layer() == 0; }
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

// Three of a colour in a line would have matched.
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

// Long runs in shares that are played side by side; each takes every twelfth board.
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
        MGSCMultipleEntitiesOnSameLocation onePieceInACell("OnePieceInACell", IsPiece, 1);
        MatchGameSupervisor supervisor;
        supervisor.AddCheck(onePieceInACell);
        match.Session().SetSupervisor(supervisor);
        int framesWaited = 0;
        while (match.Outcome() == MatchOutcome::Playing && !testing::Test::HasFailure()) {
            match.RunFrame();
            ASSERT_LT(++framesWaited, k_framesToSettle) << "does not settle:\n" << match.DrawBoard();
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
        EXPECT_THAT(log.errors, testing::IsEmpty());  // a state machine was parked, perhaps
        EXPECT_THAT(log.warnings, testing::Not(testing::Contains(testing::HasSubstr("Supervisor"))));
        if (testing::Test::HasFailure()) std::cout << match.DrawBoard();
    }
}

// Swipes and taps anywhere while pieces still fall, and uses boosts in between.
class HastyPlayer : public engine::Living {
public:
    HastyPlayer(HeadlessMatch& match, engine::Random& random) : m_match(match), m_random(random) {}

    void PlayFrame() {
        IGrid& grid = m_match.Session().Grid();
        const GridCoordinates cell{m_random.Int(grid.Width()), m_random.Int(grid.Height())};
        const bool isAtRest = m_match.Session().GridHasSettled();
        if (grid.Placeable()) {
            if (isAtRest) m_match.Play(std::make_unique<PlacePlaceableCommand>(cell));
        } else if (m_random.Int(120) == 0) {
            m_match.Play(std::make_unique<SelectPlaceableCommand>(
                m_random.Choose(k_boosts), engine::Listener<const std::string&>(this, &HastyPlayer::OnBoostPlaced), grid));
        } else if (isAtRest && m_random.Int(400) == 0) {
            m_match.Play(std::make_unique<ShuffleCommand>("EntityInGameBoostShuffle"));
        } else if (m_random.Int(12) == 0) {
            m_match.Play(std::make_unique<PressCommand>(cell));
        } else if (m_random.Int(4) == 0) {
            m_match.Play(std::make_unique<SwapCommand>(cell, m_random.Choose(k_ways)));
        }
        m_match.RunFrame();
    }

private:
    static inline const std::vector<std::string> k_boosts{"EntityInGameBoostSingleHit", "EntityInGameBoostRowHit",
                                                          "EntityInGameBoostColumnHit"};
    static inline const std::vector<Direction> k_ways{Direction::Up, Direction::Down, Direction::Left, Direction::Right};

    void OnBoostPlaced(const std::string&) {}

    HeadlessMatch& m_match;
    engine::Random& m_random;
};

// Every second board is one of the game's own. With --gtest_shuffle --gtest_repeat=100 they are others each time.
TEST_P(ManyLevelsTest, AHastyPlayerLeavesNothingHanging) {
    LogLines log;
    const test::GameContent content;
    const int first = GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() * k_boards : 0;
    for (int board = first + GetParam(); board < first + k_boards && !testing::Test::HasFailure(); board += k_shares) {
        SCOPED_TRACE("board " + std::to_string(board));
        engine::Random random(static_cast<std::uint64_t>(board) + 1);
        const LevelData level =
            random.Int(2) == 0 ? MakeLevel(random) : ReadFile(fmt::format("assets/DATA/MATCH/LEVELS/Level_{:03}.json", random.Int(1, 61)));
        HeadlessMatch match(*content, level, {.seed = random.Bits(), .autoplay = false});
        const auto isFallingPiece = [](const IEntity& entity) { return IsPiece(entity) && entity.Supportable(); };
        MGSCMultipleEntitiesOnSameLocation onePieceInACell("OnePieceInACell", isFallingPiece, 1);
        MatchGameSupervisor supervisor;
        supervisor.AddCheck(onePieceInACell);
        match.Session().SetSupervisor(supervisor);
        HastyPlayer player(match, random);
        while (match.Outcome() == MatchOutcome::Playing && !testing::Test::HasFailure()) {
            for (int frames = random.Int(300); frames > 0 && match.Outcome() == MatchOutcome::Playing; --frames) player.PlayFrame();
            for (int frames = 0; match.Outcome() == MatchOutcome::Playing && !match.IsWaitingForMove(); ++frames) {
                ASSERT_LT(frames, k_framesToSettle) << "does not settle:\n" << match.DrawBoard();
                match.RunFrame();
            }
            if (match.Outcome() != MatchOutcome::Playing) break;
            CheckBoardAtRest(match.Session().Grid());
            CheckNoMatchIsLeft(match.DrawBoard());
            for (int frames = 30; frames > 0; --frames) match.RunFrame();         // a new bomb shows itself a moment later
            if (match.IsWaitingForMove()) CheckPictures(match.Session().Grid());  // and is not being shuffled
        }
        EXPECT_THAT(log.errors, testing::IsEmpty());
        EXPECT_THAT(log.warnings, testing::Not(testing::Contains(testing::HasSubstr("Supervisor"))));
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
        // The player makes the first match. Samples leave their pieces to chance.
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
