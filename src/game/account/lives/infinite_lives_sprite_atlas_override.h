#pragma once

#include "game/account/rewards/inventory_items.h"
#include "game/presentation/rewards/inventory_item_sprite_atlas.h"

namespace account {

// Lives without end have a picture of their own.
class InfiniteLivesSpriteAtlasOverride : public engine::Living, public presentation::IInventoryItemSpriteAtlasOverride {
public:
    explicit InfiniteLivesSpriteAtlasOverride(const presentation::InventoryItemSpriteAtlas& spriteAtlas) : m_spriteAtlas(spriteAtlas) {}

    std::shared_ptr<engine::Sprite> TryGetSprite(std::string_view) override { return {}; }
    std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase& item) override {
        const auto* const timed = dynamic_cast<const TimedInventoryItem*>(&item);
        const bool isLives = timed && timed->InventoryType() == InventoryTypeEnum::Lives;
        return isLives ? m_spriteAtlas.TryGetSprite("InfiniteLives") : nullptr;
    }

private:
    const presentation::InventoryItemSpriteAtlas& m_spriteAtlas;
};

}  // namespace account
