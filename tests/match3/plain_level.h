/*
 * Builds a level in code, for tests to use as it is or to change: the grid is filled first and
 * then moved into a level with a single red goal.
 */
#pragma once

#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/objectives.h"

namespace match3::test {

// A board full of pieces by chance, fed from above in every column. Red ones are to be collected.
inline LevelData PlainLevel(GridCoordinates size, int colours, int quantity, int moves,
                            const engine::OrderedSet<GridCoordinates>& holes = {}) {
    GridData grid{.width = size.x, .height = size.y, .distributionSets = {{"Some", colours}}};
    grid.gridDistributionSet = grid.spawnerDistributionSet = "Some";
    const auto add = [&grid](const char* type, GridCoordinates cell) {
        grid.entities.emplace_back(type, std::vector{cell}, engine::Value::Object(), static_cast<int>(EntityFlags::PreSpawned));
    };
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            // A hole gets neither a location nor a piece.
            if (holes.Contains({x, y})) continue;
            grid.locations.push_back({x, y});
            add("Token", {x, y});
        }
    }
    // The top row is y = size.y - 1, so 2 for a height of 3. `holes` isn't consulted here.
    for (int x = 0; x < size.x; ++x) add("Spawner", {x, size.y - 1});
    LevelData level;
    // `add` refers to `grid`, so it mustn't be called after this.
    level.grids = {std::move(grid)};
    level.objectives = {std::make_shared<ObjectiveData>("Red", quantity)};
    level.numMoves = moves;
    return level;
}

}  // namespace match3::test
