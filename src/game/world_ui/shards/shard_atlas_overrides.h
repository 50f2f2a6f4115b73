#pragma once

#include <memory>

#include "engine/base/living.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"

namespace content {
class ContentAbstractionSystem;
}

namespace world_ui {

// Lets a shard show the blueprint of what it makes.
class ShardInventoryAtlasOverride : public engine::Asset, public engine::Living, public rewards::IInventoryItemSpriteAtlasOverride {
public:
    std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase& item) override;
    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<rewards::InventoryItemSpriteAtlas> m_mainAtlas;
};

// Lets a pouch show the icon of the skin that is named after its deck.
class RewardCardDeckInventoryAtlasOverride : public engine::Asset,
                                             public engine::Living,
                                             public rewards::IInventoryItemSpriteAtlasOverride {
public:
    void SetContentAbstractionSystem(content::ContentAbstractionSystem& cas) { m_cas = cas; }
    void Release() override { m_cas = nullptr; }

    std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase& item) override;
    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<engine::Sprite> m_fallbackSprite;
    engine::Maybe<content::ContentAbstractionSystem> m_cas;
};

}  // namespace world_ui
