#include "rules/board/data/board_check.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "rules/board/data/biasing_settings.h"

namespace board {

namespace {

using Problems = std::vector<std::string>;

std::optional<TileTypeEnum> FixedTypeOfTile(int index) {
    if (index == BoardUtils::k_goTileIndex) return TileTypeEnum::Go;
    if (index == BoardUtils::k_jailTileIndex) return TileTypeEnum::JustVisiting;
    if (index == BoardUtils::k_freeParkingTileIndex) return TileTypeEnum::FreeParking;
    if (index % 10 == 5) return TileTypeEnum::Railway;
    return std::nullopt;
}

void CheckTiles(const IBoardInfo& board, Problems& problems) {
    if (board.TileCount() != BoardUtils::k_tileCount) {
        problems.push_back(fmt::format("there are {} tiles instead of {}", board.TileCount(), BoardUtils::k_tileCount));
    }
    engine::OrderedSet<TileTypeEnum> types;
    for (int index = 0; index < board.TileCount(); ++index) {
        const TileTypeEnum type = board.GetTileInfo(index)->Type();
        types.Add(type);
        const auto fixed = FixedTypeOfTile(index);
        if (fixed && type != *fixed) problems.push_back(fmt::format("tile {} must be {}", index, engine::EnumName(*fixed)));
        if (!fixed && type == TileTypeEnum::Railway) problems.push_back(fmt::format("tile {} is no place for a railway", index));
    }
    for (const TileTypeEnum type : types) {
        if (board.BoardGameBiasingSettings().TargetNumInteractionsWithTiles.Contains(type)) continue;
        problems.push_back("TargetNumInteractionsWithTiles lacks " + engine::EnumName(type));
    }
}

// The biasing and the spinner take a group's place on the board for its colour.
void CheckGroups(const IBoardInfo& board, Problems& problems) {
    constexpr int k_colours = static_cast<int>(PropertyGroupColorEnum::Blue);
    const auto groups = board.PropertyGroups();
    if (groups.Count() != k_colours) problems.push_back(fmt::format("there are {} groups instead of {}", groups.Count(), k_colours));
    for (int i = 0; i < groups.Count(); ++i) {
        const IPropertyGroupInfo& group = *groups[i];
        const auto colour = static_cast<PropertyGroupColorEnum>(i + 1);
        if (group.GroupColor() != colour) problems.push_back(fmt::format("group {} must be {}", i, engine::EnumName(colour)));
        if (group.Count() < 2 || group.Count() > 3) problems.push_back(fmt::format("group {} must have two or three properties", i));
        for (const IPropertyGroupInfo* other : groups) {
            if (other == &group || !other->Abbreviation().starts_with(group.Abbreviation())) continue;
            problems.push_back(fmt::format("the abbreviation \"{}\" begins \"{}\"", group.Abbreviation(), other->Abbreviation()));
        }
    }
}

void CheckTargets(const IBoardInfo& board, Problems& problems) {
    const BoardGameBiasingSettings& biasing = board.BoardGameBiasingSettings();
    const std::pair<const char*, int> positive[] = {{"RollCost", board.RollCost()},
                                                    {"TargetPropertyLevel", board.TargetPropertyLevel()},
                                                    {"TargetNumLevelsForBoard", biasing.TargetNumLevelsForBoard},
                                                    {"RollsUntilBoardComplete", biasing.RollsUntilBoardComplete}};
    for (const auto& [name, value] : positive) {
        if (value < 1) problems.push_back(fmt::format("{} must be at least 1", name));
    }
    if (!biasing.TargetInventoryTypeAcquisitionForBoard.Contains(account::InventoryTypeEnum::Money)) {
        problems.push_back("there is no target for Money");
    }
    if (account::InventoryUtils::Count(biasing.DefaultSocialTileRewards, account::InventoryTypeEnum::Money) <= 0) {
        problems.push_back("DefaultSocialTileRewards holds no money");
    }
}

}  // namespace

std::vector<std::string> CheckBoard(const IBoardInfo& board) {
    Problems problems;
    CheckTiles(board, problems);
    CheckGroups(board, problems);
    CheckTargets(board, problems);
    return problems;
}

}  // namespace board
