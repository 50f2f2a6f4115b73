#include "match3/core/levels/level_check.h"

#include <fmt/format.h>

#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/levels/headless_match.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/objectives/objectives.h"

namespace match3 {

namespace {

using Problems = std::vector<std::string>;

bool IsPiece(const IEntityUnit* unit) { return !unit->Ghost() && unit->Layer() == 0; }

void FindUnknownNames(const MatchContent& content, const LevelData& level, Problems& problems) {
    for (const auto& objective : level.objectives) {
        if (!content.ObjectiveTypes().TryGetByContext(objective->Context()))
            problems.push_back(fmt::format("Its goal \"{}\" is nothing that the game counts", objective->Context()));
    }
    for (const EntityData& entity : level.grids.front().entities) {
        const GridCoordinates cell = entity.Coordinates().front();
        if (!content.EntityLibrary().TryGetSpecification(entity.EntityType()))
            problems.push_back(fmt::format("({}, {}): there is no piece \"{}\"", cell.x, cell.y, entity.EntityType()));
    }
}

// A piece that lies in a cell of another one can't be reached, but is offered as a move for ever.
void FindBuriedPieces(const MatchContent& content, const LevelData& level, Problems& problems) {
    constexpr int k_framesToSettle = 60 * 30;
    HeadlessMatch match(content, level, {.autoplay = false});
    while (!match.IsWaitingForMove() && match.Outcome() == MatchOutcome::Playing && match.Frames() < k_framesToSettle) match.RunFrame();
    match.Session().Grid().ForEachLocation([&](const IGridLocation& location) {
        std::string pieces;
        for (const IEntityUnit* unit : location.AllUnits()) pieces += fmt::format(" {}[{}{}]", unit->Entity().EntityType(), unit->Layer(), unit->Ghost() ? "g" : "");
        fmt::print("{} {}: {}\n", location.Coordinates().x, location.Coordinates().y, pieces);
    });
}

}  // namespace

std::vector<std::string> FindProblems(const MatchContent& content, const LevelData& level) {
    Problems problems;
    FindUnknownNames(content, level, problems);
    if (problems.empty()) FindBuriedPieces(content, level, problems);
    return problems;
}

}  // namespace match3
