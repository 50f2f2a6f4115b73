#include "rules/config/board_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace config {

static const engine::Registered<BoardLibrarySettingsSO> s_boardLibrarySettings;
static const engine::Registered<BoardSettingsSO> s_boardSettings;

std::optional<std::string> BoardLibrarySettings::TryGetBoardPathStem(int boardIndex) const {
    if (boardIndex < 0 || boardIndex >= GetNumBoards()) return std::nullopt;
    return BoardPathStems[static_cast<std::size_t>(boardIndex)];
}

void BoardLibrarySettingsSO::Describe(engine::Fields& f) {
    f("BoardPathStems", BoardPathStems)("InDevelopmentBoardPathStems", InDevelopmentBoardPathStems);
}

void BoardLibrarySettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("BoardPathStems", BoardPathStems);
}

void BoardSettings::Check() const {
    settings::Require(DuplicatesRequiredForDeed > 0, "DuplicatesRequiredForDeed");
    settings::Require(ShardPouchAppearMinDistance >= 0, "ShardPouchAppearMinDistance");
}

void BoardSettings::DescribeSettings(engine::Fields& f) {
    f("DuplicatesRequiredForDeed", DuplicatesRequiredForDeed)("ShardPouchAppearMinDistance", ShardPouchAppearMinDistance);
}

void BoardSettingsSO::Describe(engine::Fields& f) {
    f("RewardsForRollingDouble", RewardsForRollingDouble);
    DescribeSettings(f);
}

void BoardSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("JsonRewardsForRollingDouble", JsonRewardsForRollingDouble);
    DescribeSettings(f);
}

}  // namespace config
