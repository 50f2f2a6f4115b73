// Whole levels, played by chance: what must hold on every board whenever it has come to rest.
#include <gmock/gmock.h>

#include "engine/app/engine.h"
#include "log_lines.h"
#include "match3/core/entity_unit.h"
#include "match3/core/grid.h"
#include "match3/core/grid_connection.h"
#include "match3/core/grid_location.h"
#include "match3/core/headless_match.h"
#include "match3/core/match_content.h"
#include "match3/core/objectives.h"
#include "match3/dynamics/move_options.h"

namespace match3 {
namespace {

constexpr int k_boards = 200;
constexpr int k_framesToSettle = 60 * 30;

// A board of 5 to 9 cells each way with a few holes, some of which have tunnels, and spawners over most columns.
LevelData MakeLevel(engine::Random& random) {
    GridData grid{.width = random.Int(5, 10), .height = random.Int(5, 10), .distributionSets = {{"Some", random.Int(3, 6)}}};
    grid.gridDistributionSet = grid.spawnerDistributionSet = "Some";
    const int holes = random.Int(6);
    engine::OrderedSet<GridCoordinates> isHole;
    for (int i = 0; i < holes; ++i) isHole.Add({random.Int(grid.width), random.Int(1, grid.height - 1)});
    for (int y = 0; y < grid.height; ++y) {
        for (int x = 0; x < grid.width; ++x) {
            if (isHole.Contains({x, y})) continue;
            grid.locations.push_back({x, y});
            grid.entities.emplace_back("Token", std::vector{GridCoordinates{x, y}}, engine::Value::Object(), 1);
        }
    }
    for (int x = 0; x < grid.width; ++x) {
        if (x == 0 || random.Int(5) > 0) {
            grid.entities.emplace_back("Spawner", std::vector{GridCoordinates{x, grid.height - 1}}, engine::Value::Object(), 1);
        }
    }
    LevelData level;
    level.grids = {std::move(grid)};
    level.objectives = {std::make_shared<ObjectiveData>("Red", random.Int(20, 200))};
    if (random.Int(2) == 0) level.tags = {"CreateAutoTunnels"};
    level.numMoves = random.Int(20, 60);
    return level;
}

bool IsPiece(const IEntityUnit* unit) { return !unit->Ghost() && unit->Layer() == 0; }

void CheckBoardAtRest(const IGrid& grid) {
    grid.ForEachLocation([](IGridLocation& location) {
        const auto& units = location.AllUnits();
        const auto pieces = std::count_if(units.begin(), units.end(), IsPiece);
        EXPECT_LE(pieces, 1) << location.ToText() << " holds several pieces";
        EXPECT_TRUE(location.IncomingUnits().empty() && location.OutgoingUnits().empty()) << location.ToText() << " has travellers";
        const Maybe<IGridConnection> below = location.TryGetConnection(location.Flow());
        if (pieces > 0 && below && !below->Destination()->Invisible()) {
            EXPECT_FALSE(below->Destination()->AllUnits().empty()) << "a piece hangs over an empty cell at " << location.ToText();
        }
    });
    for (IEntity* entity : grid.AttachedEntities()) {
        EXPECT_FALSE(entity->FlowLock().Locked.Value()) << entity->ToText() << " is locked for good";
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

TEST(RandomLevelsTest, EveryBoardSettlesAndEveryLevelEnds) {
    LogLines log;
    engine::Engine game(
        {.assetFolder = "assets", .dataFolder = testing::TempDir() + "random_levels", .isOffscreen = true, .isSilent = true});
    const MatchContent content(game.GetAssets());
    for (int board = 0; board < k_boards && !testing::Test::HasFailure(); ++board) {
        SCOPED_TRACE("board " + std::to_string(board));
        engine::Random random(static_cast<std::uint64_t>(board) + 1);
        const LevelData level = MakeLevel(random);
        HeadlessMatch match(content, level, {.seed = random.Bits(), .autoplay = false});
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
        if (testing::Test::HasFailure()) std::cout << match.DrawBoard();
    }
}

}  // namespace
}  // namespace match3
