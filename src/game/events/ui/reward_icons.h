#pragma once

#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "services/inventory/items.h"

namespace engine {
class ClipPlayer;
}

namespace presentation {
class InventoryItemSpriteAtlas;
}

namespace world_ui {
class RewardUIElementMono;
}

namespace events {

class Reward;

// In place of what the element showed before. Without an item it is hidden.
void ShowItemOn(world_ui::RewardUIElementMono& element, const inventory::ItemPtr& item,
                const presentation::InventoryItemSpriteAtlas& atlas);

// The icon of the next reward at the end of a bar, and the copy of it that flies off when the bar gets there.
class RewardAtEndOfBar : public engine::Living {
public:
    static constexpr const char* k_showAnim = "GenericReward_Show";
    static constexpr const char* k_hideAnim = "GenericReward_Hide";

    RewardAtEndOfBar(world_ui::RewardUIElementMono& element, engine::ClipPlayer& animation, world_ui::RewardUIElementMono& flyer,
                     std::shared_ptr<const presentation::InventoryItemSpriteAtlas> atlas);

    // An index without a reward is logged and changes nothing.
    void Show(const std::shared_ptr<Reward>& reward, int goalIndex);
    // Ends when the icon has gone.
    engine::Task<> FlyOff(std::shared_ptr<Reward> reward, int goalIndex);
    engine::Task<> SlideIn(std::shared_ptr<Reward> reward, int goalIndex);

private:
    void UpdateRewardElement(world_ui::RewardUIElementMono& element, const std::shared_ptr<Reward>& reward, int goalIndex) const;

    const engine::Ref<world_ui::RewardUIElementMono> m_element;
    const engine::Ref<engine::ClipPlayer> m_animation;
    const engine::Ref<world_ui::RewardUIElementMono> m_flyer;
    const std::shared_ptr<const presentation::InventoryItemSpriteAtlas> m_atlas;
};

}  // namespace events
