#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Template;
}

namespace inventory {
class ItemBase;
}

namespace presentation {

class InventoryItemSpriteAtlas;
class RewardUIElementView;

// Shows a row of rewards: makes an icon for each.
class RewardsUIMono : public engine::Component {
public:
    std::unique_ptr<RewardUIElementView> CreateNewElement(std::shared_ptr<const inventory::ItemBase> reward);
    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<engine::Template> m_rewardUIElement;
    engine::Ref<engine::SceneObject> m_parent;
    std::shared_ptr<InventoryItemSpriteAtlas> m_inventoryAtlas;
};

}  // namespace presentation
