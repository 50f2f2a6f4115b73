#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "kit/presentation/atlases/sprite_atlas.h"

namespace content {
class CASK;
class ContentAbstractionSystem;
}  // namespace content

namespace events {
class Shard;
}

namespace inventory {
class ItemBase;
}

namespace rewards {

// Supplies the pictures of a feature's own items; returns none for all other items.
class IInventoryItemSpriteAtlasOverride {
public:
    virtual ~IInventoryItemSpriteAtlasOverride() = default;
    virtual std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase&) { return {}; }
    virtual std::shared_ptr<engine::Sprite> TryGetSprite(std::string_view) { return {}; }
};

// The picture of every item. Pictures of features that are there only at times come before the atlas's own, in the order in which the
// features registered. All users share one atlas and see them.
class InventoryItemSpriteAtlas : public presentation::SpriteAtlas {
public:
    // The item's picture; none, with a warning, when there is no such picture.
    std::shared_ptr<engine::Sprite> GetSpriteForItem(engine::Maybe<const inventory::ItemBase> item) const;
    // Finds a picture by the item or by its key, without a warning when there is none.
    std::shared_ptr<engine::Sprite> TryGetSpriteForItem(engine::Maybe<const inventory::ItemBase> item) const;
    std::shared_ptr<engine::Sprite> TryGetSprite(std::string_view key) const;

    // An override counts until it is unregistered or destroyed.
    void RegisterSpriteOverride(IInventoryItemSpriteAtlasOverride& added);
    void UnregisterSpriteOverride(IInventoryItemSpriteAtlasOverride& removed);
    void ClearOverrides() { m_spriteAtlasOverrides.clear(); }

private:
    template <class Wanted>
    std::shared_ptr<engine::Sprite> AskOverrides(const Wanted& wanted) const;

    engine::List<engine::Ref<IInventoryItemSpriteAtlasOverride>> m_spriteAtlasOverrides;
};

// The pictures that stand behind a shard's own: by its type, or "Season" for one with a theme.
class ShardBackgroundSpriteAtlas : public presentation::SpriteAtlas {
public:
    std::shared_ptr<engine::Sprite> GetSprite(engine::Maybe<const events::Shard> shard) const;
    void Describe(engine::Fields& f) override;

private:
    engine::Shared<engine::Sprite> m_fallbackSprite;
};

// The pictures of the players' figures, which come with the content packs.
class AvatarTokenSpriteAtlas : public engine::Component, public IInventoryItemSpriteAtlasOverride {
public:
    AvatarTokenSpriteAtlas();
    ~AvatarTokenSpriteAtlas() override;

    // Names the content to look in. Before this call there are no pictures.
    void Init(content::ContentAbstractionSystem& contentAbstractionSystem);
    // Lets go of all pictures.
    void Release();

    std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase& item) override;
    // The key is like "Token_Car".
    std::shared_ptr<engine::Sprite> TryGetSprite(std::string_view key) override;

private:
    std::unique_ptr<content::CASK> m_cask;
};

}  // namespace rewards
