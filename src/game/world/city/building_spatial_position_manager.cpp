#include "game/world/city/building_spatial_position_manager.h"

#include "engine/scene/scene_object.h"
#include "game/world/city/buildings/building_view.h"
#include "game/world/city/city_marker.h"

namespace world {

void BuildingSpatialPositionManager::Init(const CityMarker& city) {
    m_data.clear();
    for (const auto& [colour, site] : city.MapPropertyGroupsToBuildingMarkers) {
        const MapViewIDToBuildingView& placed = site->MapViewIDToSceneObject;
        for (BuildingViewMono* view : site->Object().FindAllInChildren<BuildingViewMono>()) {
            const auto entry = std::ranges::find_if(placed, [&](const auto& known) { return known.second == view; });
            Add({view->Object(), view->CalculateApproximateCentralPosition(), entry == placed.end() ? 0 : entry->first, colour});
        }
    }
}

engine::List<BuildingSpatialPositionManager::BuildingSpatialData> BuildingSpatialPositionManager::FindClosest(
    const glm::vec3& position, int count, const engine::List<Filter>& filters) const {
    engine::List<BuildingSpatialData> found;
    for (const BuildingSpatialData& building : m_data) {
        if (std::ranges::all_of(filters, [&](const Filter& filter) { return filter(building); })) found.Add(building);
    }
    std::ranges::stable_sort(found, {}, [&](const BuildingSpatialData& building) { return glm::distance(building.Position, position); });
    if (found.Count() > count) found.erase(found.begin() + std::max(count, 0), found.end());
    return found;
}

bool BuildingSpatialPositionManager::FilterBuiltBuildings(const BuildingSpatialData& building) {
    return building.SceneObject && !building.SceneObject->IsActiveInHierarchy();
}

}  // namespace world
