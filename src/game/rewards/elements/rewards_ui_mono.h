#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace presentation {
class BaseLayoutMono;
}

namespace engine {
class Template;
}

namespace inventory {
class ItemBase;
}

namespace rewards {

class InventoryItemSpriteAtlas;
class RewardUIElementView;

// Shows a row of rewards: makes an icon for each.
class RewardsUIMono : public engine::Component {
public:
    std::unique_ptr<RewardUIElementView> CreateNewElement(std::shared_ptr<const inventory::ItemBase> reward);
    // The layout that arranges the icons when the screen has made them all; none on some screens.
    engine::Maybe<presentation::BaseLayoutMono> LayoutMono() const { return m_layoutMono.Get(); }
    void Describe(engine::Fields& f) override;

private:
    engine::Shared<engine::Template> m_rewardUIElement;
    engine::Ref<engine::SceneObject> m_parent;
    engine::Shared<InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<presentation::BaseLayoutMono> m_layoutMono;
};

}  // namespace rewards
