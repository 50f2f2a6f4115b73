#include "rules/account/facets/building_view_identifier_converter.h"

namespace account {

static constexpr int k_viewsOfColour = 4;
static constexpr int k_coloursWithBuildings = static_cast<int>(board::PropertyGroupColorEnum::Blue);

const engine::List<std::string>& BuildingViewIdentifierConverter::AllIdentifiers() {
    static const engine::List<std::string> s_identifiers = [] {
        engine::List<std::string> all;
        for (int i = 0; i < k_coloursWithBuildings * k_viewsOfColour; ++i) {
            all.Add(std::string(i < 26 ? "BDG_" : "BDG_A") + static_cast<char>('A' + i % 26));
        }
        return all;
    }();
    return s_identifiers;
}

std::optional<std::string> BuildingViewIdentifierConverter::TryConvertBuildingDataToUniqueIdentifier(const BuildingData& building) {
    const int row = static_cast<int>(building.colour) - 1;
    if (row < 0 || row >= k_coloursWithBuildings || building.viewIndex < 0 || building.viewIndex >= k_viewsOfColour) return std::nullopt;
    return AllIdentifiers()[static_cast<std::size_t>(row * k_viewsOfColour + building.viewIndex)];
}

auto BuildingViewIdentifierConverter::TryConvertBuildingIdentifierToBuildingData(const std::string& identifier)
    -> std::optional<BuildingData> {
    const int index = AllIdentifiers().IndexOf(identifier);
    if (index < 0) return std::nullopt;
    return BuildingData{static_cast<board::PropertyGroupColorEnum>(index / k_viewsOfColour + 1), index % k_viewsOfColour};
}

}  // namespace account
