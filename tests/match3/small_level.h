#pragma once

#include <fstream>
#include <functional>
#include <string>
#include <vector>

#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/entities/pending_placeable.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/commands.h"

namespace match3::test {

// A level drawn as text, the top row first and without spawners, that a list of commands plays.
struct SmallLevel {
    std::string name;
    std::vector<std::string> board;
    std::vector<std::string> commands;
    std::vector<std::string> expected;  // the board at the end
    std::string objective = "Red";      // the level's objective, which the commands mustn't reach
    std::vector<std::string> under;     // what lies under the pieces at the start
    std::vector<std::string> expectedUnder;
    engine::Value properties;  // that each blocker gets

    void Describe(engine::Fields& f) {
        f("Name", name)("Board", board)("Commands", commands)("Expected", expected)("Objective", objective);
        f("Under", under)("ExpectedUnder", expectedUnder)("Properties", properties);
    }
};

// Reads a table of small levels. It stands in a file beside the tests, so that rows can be added without building anything.
template <class Level = SmallLevel>
std::vector<Level> ReadSmallLevels(const std::string& file) {
    std::ifstream stream("tests/match3/" + file);
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    return foundation::Json::Deserialize<std::vector<Level>>(text);
}

// The letters of the drawings; '.' is a cell without a piece, a space is no cell.
inline const engine::OrderedMap<char, std::string>& SmallLevelLegend() {
    static const engine::OrderedMap<char, std::string> s_legend = {{'R', "TokenRed"},
                                                                   {'Y', "TokenYellow"},
                                                                   {'B', "TokenBlue"},
                                                                   {'G', "TokenGreen"},
                                                                   {'P', "TokenPurple"},
                                                                   {'-', "EntitySpecialLineBombH"},
                                                                   {'|', "EntitySpecialLineBombV"},
                                                                   {'*', "EntitySpecialAreaBomb"},
                                                                   {'+', "EntitySpecialTargetBomb"},
                                                                   {'@', "EntitySpecialColorBomb"},
                                                                   {'#', "StaticBlocker1x1"},
                                                                   {'L', "Letterbox"},
                                                                   {'l', "Letter"},
                                                                   {'S', "Safe"},
                                                                   {'W', "WindowBox"},
                                                                   {'f', "Flower"},
                                                                   {'T', "Stall"},
                                                                   {'a', "Apples"},
                                                                   {'O', "ShopSign"},
                                                                   {'b', "Bulb"},
                                                                   {'C', "Scaffold"},
                                                                   {'F', "Fence"},
                                                                   {'K', "Kiosk"},
                                                                   {'X', "FireworkBox"},
                                                                   {'I', "Piano"},
                                                                   {'H', "Plot"},
                                                                   {'V', "Vault"},
                                                                   {'D', "Pigeon"},
                                                                   {'N', "Sprinkler"},
                                                                   {'p', "Paving"},
                                                                   {'w', "Lawn"},
                                                                   {'u', "Bunting"},
                                                                   {'q', "Puddle"},
                                                                   {'Q', "Hydrant"},
                                                                   {'M', "MailVan"},
                                                                   {'t', "Tower"},
                                                                   {'1', "TowerEntrance"},
                                                                   {'s', "TowerSegment"},
                                                                   {'g', "BuildingSite"},
                                                                   {'2', "BuildingSiteStoreys"},
                                                                   {'h', "BuildingSiteSegment"},
                                                                   {'v', "Barrier"},
                                                                   {'3', "BarrierExit"},
                                                                   {'4', "BarrierBoom"},
                                                                   {'x', "BarrierSegment"},
                                                                   {'n', "Station"},
                                                                   {'c', "Carpet"},
                                                                   {'r', "RolledCarpet"},
                                                                   {'z', "RolledCarpetSegment"},
                                                                   {'6', "RolledCarpetRug"},
                                                                   {'e', "Rubble"},
                                                                   {'m', "Meadow"}};
    return s_legend;
}

inline void AddEntities(const std::vector<std::string>& rows, const engine::Value::Object& properties, GridData& grid) {
    for (int y = 0; y < static_cast<int>(rows.size()); ++y) {
        const std::string& row = rows[rows.size() - 1 - static_cast<std::size_t>(y)];
        for (int x = 0; x < static_cast<int>(row.size()); ++x) {
            const std::string* const type = SmallLevelLegend().Find(row[static_cast<std::size_t>(x)]);
            if (type) grid.entities.emplace_back(*type, std::vector{GridCoordinates{x, y}}, properties, 1);
        }
    }
}

inline LevelData MakeLevel(const SmallLevel& small) {
    GridData grid{.width = static_cast<int>(small.board.front().size()),
                  .height = static_cast<int>(small.board.size()),
                  .distributionSets = {{"All", 5}},
                  .gridDistributionSet = "All",
                  .spawnerDistributionSet = "All"};
    for (int y = 0; y < grid.height; ++y) {
        for (int x = 0; x < grid.width; ++x) {
            const std::string& row = small.board[static_cast<std::size_t>(grid.height - 1 - y)];
            if (row[static_cast<std::size_t>(x)] != ' ') grid.locations.push_back({x, y});
        }
    }
    const auto properties = small.properties.IsObject() ? small.properties.AsObject() : engine::Value::Object();
    AddEntities(small.under, properties, grid);
    AddEntities(small.board, properties, grid);
    LevelData level;
    level.grids = {std::move(grid)};
    level.objectives = {std::make_shared<ObjectiveData>(small.objective, 50)};
    level.numMoves = 50;
    return level;
}

// What a player sees on top of each cell, or what lies under the pieces.
inline std::vector<std::string> DrawBoard(const IGrid& grid, bool isUnder) {
    std::vector<std::string> rows;
    for (int y = grid.Height() - 1; y >= 0; --y) {
        std::string row;
        for (int x = 0; x < grid.Width(); ++x) {
            const Maybe<IGridLocation> location = grid.TryGetLocation({x, y});
            row += location ? '.' : ' ';
            if (!location) continue;
            for (const IEntityUnit* unit : location->AllUnits()) {
                if ((unit->Layer() < 0) != isUnder) continue;
                row.back() = '?';
                for (const auto& [letter, type] : SmallLevelLegend()) {
                    if (type == unit->Entity().EntityType()) row.back() = letter;
                }
                break;
            }
        }
        rows.push_back(row);
    }
    return rows;
}

// "Swap …", "Press …", "Shuffle", or a boost by its type and cell: "EntityInGameBoostSingleHit (2,0)".
inline std::unique_ptr<IGridCommand> Command(std::string_view text, IGrid& grid) {
    if (text == "Shuffle") return std::make_unique<ShuffleCommand>("EntityInGameBoostShuffle");
    if (!text.starts_with("Entity")) return ParseGridCommand(text);
    const std::size_t space = text.find(' ');
    grid.TrySetPendingPlaceable(grid.Match().New<PendingPlaceable>(grid, std::string(text.substr(0, space))));
    return std::make_unique<PlacePlaceableCommand>(GridCoordinates{text[space + 2] - '0', text[space + 4] - '0'});
}

// Plays the commands. Each waits until the board has come to rest and nothing flies any more, but "+12 Press (2,0)" waits only for
// twelve frames. `watch` is called after each frame.
inline void Play(HeadlessMatch& match, const std::vector<std::string>& commands, const std::function<void()>& watch = [] {}) {
    constexpr int k_framesToSettle = 60 * 30;
    constexpr int k_quietFrames = 20;  // fewer than it takes until pieces without a move are shuffled
    const auto run = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) match.RunFrame(), watch();
    };
    const auto settle = [&] {
        int quiet = 0;
        for (int frame = 0; frame < k_framesToSettle && quiet < k_quietFrames; ++frame) {
            run(1);
            quiet = match.IsWaitingForMove() && !match.Session().Objectives().ClaimsActive() ? quiet + 1 : 0;
        }
        if (quiet < k_quietFrames) throw engine::Error("The board does not settle:\n" + match.DrawBoard());
    };
    for (const std::string& command : commands) {
        const bool isSoon = command.front() == '+';
        isSoon ? run(std::stoi(command)) : settle();
        match.Play(Command(isSoon ? command.substr(command.find(' ') + 1) : command, match.Session().Grid()));
    }
    settle();
}

}  // namespace match3::test
