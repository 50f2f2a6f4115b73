#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/base/routine.h"
#include "game/framework/world_flow_bases.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "services/inventory/items.h"

// What the tiles' popups have in common in showing and handing over their rewards.
namespace rewards {
class InventoryItemSpriteAtlas;
class CurrencyStreamSettingsProvider;
}  // namespace rewards

namespace world {

using TileRewards = engine::List<inventory::ItemPtr>;
using RewardIcon = std::unique_ptr<rewards::RewardUIElementView>;
using RewardTimeFormat = rewards::RewardUIElementFactory::GameTimeFormatType;

// Shows the reward in place of what the element showed before.
RewardIcon DrawRewardIcon(const inventory::ItemPtr& reward, rewards::RewardUIElementMono& element,
                          const rewards::InventoryItemSpriteAtlas& atlas, RewardTimeFormat timeFormat = RewardTimeFormat::Default);

// Brings out the counters of these rewards, over a popup that hides the HUD.
WorldHUDBids ShowCountersOf(const engine::List<inventory::ItemPtr>& rewards);

struct TileRewardFlight {
    TileRewards rewards;  // granted already
    std::string deferredInventoryContext;
    engine::List<engine::Ref<engine::SceneObject>> startPositions;
    std::shared_ptr<const rewards::CurrencyStreamSettingsProvider> settings;
    std::optional<engine::Listener<account::InventoryTypeEnum, int>> onLanded = {};
};

// Brings the counters out, and lets the rewards fly to them. At the end nothing is held back under the context.
engine::Routine FlyTileRewards(WorldSceneServices& services, TileRewardFlight flight);

}  // namespace world
