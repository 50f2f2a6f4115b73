#pragma once

#include "game/events/ui/tooltips.h"

namespace rewards {
class RewardUIElementMono;
}

namespace engine {
class Image;
class Label;
class Sprite;
}  // namespace engine

namespace events {

// One reward in one place: an item, a chest that tells what it holds when it is tapped, or a pouch.
class MultiRewardDisplay : public engine::Component {
public:
    enum class DisplayType { Undefined, Item, Chest, Pouch };

    engine::List<inventory::ItemPtr> ItemBases;  // the items of the reward that is shown

    // Shows a reward. The rank chooses the chest, from 1. An excluded type is shown as the first item.
    void SetRewardToDisplay(const Reward& reward, int rank, const engine::List<DisplayType>& excluded = {});
    void SetRewardToDisplay(engine::List<inventory::ItemPtr> items, int rank);
    static DisplayType DecideDisplayType(const engine::List<inventory::ItemPtr>& items);
    void UpdateImageForRank(int rank);
    void SetVisibility(bool isVisible);

    engine::SceneObject& SinglePayoutRewardElementTransform() const;
    events::RewardTooltipPreview& RewardTooltipPreview() const { return *m_rewardTooltipPreview; }

    void Describe(engine::Fields& f) override;

private:
    void Show(DisplayType type, int rank);

    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<rewards::RewardUIElementMono> m_singlePayoutRewardElementMono;
    engine::Ref<engine::SceneObject> m_multiplePayoutsRoot;
    engine::Ref<events::RewardTooltipPreview> m_rewardTooltipPreview;
    engine::Ref<engine::Image> m_rewardChestImage;
    engine::Ref<engine::Image> m_pouchImage;
    engine::Ref<engine::Label> m_pouchQuantityLabel;
    engine::List<std::shared_ptr<engine::Sprite>> m_imagesForRanks;
};

}  // namespace events
