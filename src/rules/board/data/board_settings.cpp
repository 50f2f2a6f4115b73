#include "rules/board/data/board_settings.h"

#include "engine/assets/asset_reader.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace board {

namespace {

const engine::Registered<GoSpinnerSettings> s_goSpinnerSettings;
const engine::Registered<GlobalBoardSettings> s_globalBoardSettings;
const engine::Registered<BoardTravelSettings> s_boardTravelSettings;

}  // namespace

void GoSpinnerSettings::PropertyGroupSpinnerSettings::Describe(engine::Fields& f) {
    f("PropertyGroup", PropertyGroup)("NewCardChance", NewCardChance);
}

void GoSpinnerSettings::Describe(engine::Fields& f) { f("PropertyGroupSettings", PropertyGroupSettings); }

void GlobalBoardSettings::Describe(engine::Fields& f) {
    f("HousesRequiredForHotel", m_housesRequiredForHotel)("GoSpinnerSettings", m_goSpinnerSettings);
    f("EnableRemoteBoardStatus", m_enableRemoteBoardStatus);
}

void GlobalBoardSettings::Read(const engine::Value& data, engine::AssetReader& reader) {
    Asset::Read(data, reader);
    if (m_goSpinnerSettings) return;
    reader.AddProblem("the Go spinner has no settings");
    m_goSpinnerSettings = std::make_shared<board::GoSpinnerSettings>();
}

void BoardTravelSettings::Describe(engine::Fields& f) {
    f("TravelCurve", TravelCurve)("TileHighlightStaggerDelayMs", TileHighlightStaggerDelayMs);
    f("PostTileHighlightDelayMS", PostTileHighlightDelayMS)("RollWaitMultiplier", RollWaitMultiplier);
}

}  // namespace board
