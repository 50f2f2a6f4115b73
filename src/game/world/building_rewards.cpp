#include "game/world/building_rewards.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/world/city/building_spatial_position_manager.h"
#include "rules/account/game_account.h"

namespace world {

static const engine::Registered<BuildingRewardItem> s_buildingRewardItem;

void BuildingRewardItem::Describe(engine::Fields& f) { f("Count", Count); }

bool BuildingRewardHandlerStrategy::TryHandle(inventory::ItemBase& item, const account::RewardContextProvider&,
                                              account::GameAccount& account) {
    const auto* const reward = dynamic_cast<BuildingRewardItem*>(&item);
    if (!reward) return false;
    const auto buildings =
        m_buildings.FindClosest(m_avatar.Position(), reward->Count, {&BuildingSpatialPositionManager::FilterBuiltBuildings});
    for (const auto& building : buildings) {
        account.BuildingPortfolio().RecordBuildingOwnership(building.PropertyGroupColor, building.ViewIndex);
    }
    return !buildings.empty();
}

}  // namespace world
