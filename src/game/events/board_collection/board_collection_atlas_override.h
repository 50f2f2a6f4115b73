#pragma once

#include "game/rewards/elements/inventory_item_sprite_atlas.h"

namespace events {

class GameBrisaEventService;

// Makes the tokens of a board collection look as the running event has them.
class BoardCollectionInventoryAtlasOverride : public engine::Living, public rewards::IInventoryItemSpriteAtlasOverride {
public:
    explicit BoardCollectionInventoryAtlasOverride(const GameBrisaEventService& eventService) : m_eventService(eventService) {}

    using IInventoryItemSpriteAtlasOverride::TryGetSprite;
    std::shared_ptr<engine::Sprite> TryGetSprite(const inventory::ItemBase& item) override;

private:
    const GameBrisaEventService& m_eventService;
};

}  // namespace events
