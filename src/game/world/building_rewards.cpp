#include "game/world/building_rewards.h"

#include <glm/geometric.hpp>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/account/game_account.h"

namespace world {

static const engine::Registered<BuildingRewardItem> s_buildingRewardItem;

void BuildingRewardItem::Describe(engine::Fields& f) { f("Count", Count); }

engine::List<BuildingSpatialPositionManager::BuildingSpatialData> BuildingSpatialPositionManager::FindClosestUnbuilt(
    const glm::vec3& position, int count) const {
    engine::List<BuildingSpatialData> unbuilt;
    for (const BuildingSpatialData& building : m_data) {
        if (building.SceneObject && !building.SceneObject->IsActiveInHierarchy()) unbuilt.Add(building);
    }
    std::stable_sort(unbuilt.begin(), unbuilt.end(), [&](const auto& a, const auto& b) {
        return glm::distance(a.Position, position) < glm::distance(b.Position, position);
    });
    if (unbuilt.Count() > count) unbuilt.erase(unbuilt.begin() + std::max(count, 0), unbuilt.end());
    return unbuilt;
}

bool BuildingRewardHandlerStrategy::TryHandle(inventory::ItemBase& item, const account::RewardContextProvider&,
                                              account::GameAccount& account) {
    const auto* const reward = dynamic_cast<BuildingRewardItem*>(&item);
    if (!reward) return false;
    const auto buildings = m_buildings.FindClosestUnbuilt(m_avatar.Position(), reward->Count);
    for (const auto& building : buildings) {
        account.BuildingPortfolio().RecordBuildingOwnership(building.PropertyGroupColor, building.ViewIndex);
    }
    return !buildings.empty();
}

}  // namespace world
