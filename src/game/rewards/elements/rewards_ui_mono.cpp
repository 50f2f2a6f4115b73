#include "game/rewards/elements/rewards_ui_mono.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/presentation/layout/base_layout_mono.h"

namespace rewards {

namespace {

const engine::Registered<RewardsUIMono> s_rewardsUI;

}  // namespace

void RewardsUIMono::Describe(engine::Fields& f) {
    f("RewardUIElement", m_rewardUIElement)("Parent", m_parent)("InventoryAtlas", m_inventoryAtlas)("LayoutMono", m_layoutMono);
}

std::unique_ptr<RewardUIElementView> RewardsUIMono::CreateNewElement(std::shared_ptr<const inventory::ItemBase> reward) {
    engine::SceneObject& icon = Object().GetStage().Create(*m_rewardUIElement, &*m_parent);
    auto sprite = m_inventoryAtlas->GetSpriteForItem(reward.get());
    return RewardUIElementFactory::CreateView(std::move(reward), icon.FindInChildren<RewardUIElementMono>(), std::move(sprite));
}

}  // namespace rewards
