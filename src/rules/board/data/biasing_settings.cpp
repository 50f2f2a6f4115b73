#include "rules/board/data/biasing_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace board {

static const engine::Registered<BoardGameBiasingInitialisationSettings> s_biasingInitialisationSettings;

void BoardGameBiasingSettings::Describe(engine::Fields& f) {
    f("RollsUntilFirstPropertySet", RollsUntilFirstPropertySet)("RollsUntilBoardComplete", RollsUntilBoardComplete);
    f("TargetNumLevelsForBoard", TargetNumLevelsForBoard)("TargetNumInteractionsWithTiles", TargetNumInteractionsWithTiles);
    f("TargetInventoryTypeAcquisitionForBoard", TargetInventoryTypeAcquisitionForBoard);
    f("TargetTimedInventoryTypeAcquisitionForBoard", TargetTimedInventoryTypeAcquisitionForBoard);
    f("JailBiasingOverrideValue", JailBiasingOverrideValue)("DefaultSocialTileRewards", DefaultSocialTileRewards);
    f("TileTypeVisitationCadence", TileTypeVisitationCadence)("ExperimentACDoubleRollChance", ExperimentACDoubleRollChance);
}

void JailLogicSettings::Describe(engine::Fields& f) { f("PickEscapeChances", PickEscapeChances)("MaxNumberOfPicks", MaxNumberOfPicks); }

engine::List<GoSpinnerSettings::PropertyGroupSpinnerSettings> BoardGameBiasingInitialisationSettings::PropertyGroupSpinnerSettings() const {
    if (!m_goSpinnerSettings) return {};
    return m_goSpinnerSettings->PropertyGroupSettings;
}

void BoardGameBiasingInitialisationSettings::Describe(engine::Fields& f) {
    f("JailPickerSettings", m_jailPickerSettings)("GoSpinnerSettings", m_goSpinnerSettings);
}

}  // namespace board
