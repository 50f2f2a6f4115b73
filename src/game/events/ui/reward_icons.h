#pragma once

#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "services/inventory/items.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RewardUIElementMono;
}  // namespace rewards

namespace engine {
class ClipPlayer;
}

namespace events {

class Reward;

// Shows the item in place of what the element showed before. Without an item the element is hidden.
void ShowItemOn(rewards::RewardUIElementMono& element, const inventory::ItemPtr& item, const rewards::InventoryItemSpriteAtlas& atlas);

// The icon of the next reward at the end of a bar. All goods of the reward fly off from there when the bar gets to it.
class RewardAtEndOfBar : public engine::Living {
public:
    static constexpr const char* k_showAnim = "GenericReward_Show";
    static constexpr const char* k_hideAnim = "GenericReward_Hide";
    static constexpr const char* k_flyAnim = "FlyOff";

    // `element` is the icon at the bar's end. `flyer` flies off when the bar gets there: the icons below it show all goods of the
    // reward.
    RewardAtEndOfBar(rewards::RewardUIElementMono& element, engine::ClipPlayer& animation, engine::ClipPlayer& flyer,
                     std::shared_ptr<const rewards::InventoryItemSpriteAtlas> atlas);

    // An index without a reward is logged and changes nothing.
    void Show(const std::shared_ptr<Reward>& reward, int goalIndex);
    // Moves the icon; the task ends when the movement has.
    engine::Task<> FlyOff(std::shared_ptr<Reward> reward, int goalIndex);
    engine::Task<> SlideIn(std::shared_ptr<Reward> reward, int goalIndex);

private:
    void ShowGoodsOnFlyer(const Reward& reward) const;

    const engine::Ref<rewards::RewardUIElementMono> m_element;
    const engine::Ref<engine::ClipPlayer> m_animation;
    const engine::Ref<engine::ClipPlayer> m_flyer;
    const engine::Shared<const rewards::InventoryItemSpriteAtlas> m_atlas;
};

}  // namespace events
