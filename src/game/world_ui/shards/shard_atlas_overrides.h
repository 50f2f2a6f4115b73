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
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_mainAtlas;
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
    engine::Shared<engine::Sprite> m_fallbackSprite;
    engine::Maybe<content::ContentAbstractionSystem> m_cas;
};

// The pictures of tokens, pouches and shards. A scene that shows rewards keeps them registered while it lasts.
class SceneAtlasOverrides {
public:
    void Register(content::ContentAbstractionSystem& cas);
    void Unregister();

    void Describe(engine::Fields& f);

private:
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<rewards::AvatarTokenSpriteAtlas> m_avatarTokenSpriteAtlas;
    engine::Shared<RewardCardDeckInventoryAtlasOverride> m_rewardCardDeckAtlasOverride;
    engine::Shared<ShardInventoryAtlasOverride> m_shardAtlasOverride;
};

}  // namespace world_ui
