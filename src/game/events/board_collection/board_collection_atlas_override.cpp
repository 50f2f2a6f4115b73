/*
 * Supplies the running board collection's token picture for its progress collectible; other items,
 * and times without an active event, get null.
 */
#include "game/events/board_collection/board_collection_atlas_override.h"

#include "game/events/board_collection/board_collection_event.h"
#include "game/events/core/game_brisa_event_service.h"
#include "rules/events/event_items.h"

namespace events {

std::shared_ptr<engine::Sprite> BoardCollectionInventoryAtlasOverride::TryGetSprite(const inventory::ItemBase& item) {
    // The type alone doesn't decide: the name tells which event currency it is.
    if (!dynamic_cast<const EventCurrencyItem*>(&item) || item.ItemName() != BoardCollectionEvent::k_progressCollectibleId) return nullptr;
    const auto event = m_eventService.TryGetActiveEvent<BoardCollectionEvent>();
    return event ? event->ComponentProxyEvent().TryGetTokenImage() : nullptr;
}

}  // namespace events
