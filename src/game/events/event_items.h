/*
 * Ties an amount and its multiplier to the event that collects it, so that code which handles
 * inventory items by type, name and amount can treat an event's currency like the rest.
 */
#pragma once

#include <string>

#include "engine/base/ref.h"
#include "game/account/rewards/inventory_items.h"
#include "game/events/shard.h"

namespace events {

class IEvent;

// An amount of what a live event collects.
class EventCurrencyItem : public inventory::MultipliableItemAmount, public account::IInventoryItem {
public:
    // Without an event it is only shown.
    EventCurrencyItem(engine::Maybe<IEvent> event, account::InventoryTypeEnum inventoryType, std::string itemName, int amount,
                      int multiplier = 1)
        : MultipliableItemAmount(amount, multiplier), m_event(event), m_inventoryType(inventoryType), m_itemName(std::move(itemName)) {}

    engine::Maybe<IEvent> Event() const { return m_event; }
    std::string ItemName() const override { return m_itemName; }
    account::InventoryTypeEnum InventoryType() const override { return m_inventoryType; }
    // The call is qualified because a plain Amount() would find this override again and recurse
    // without end.
    int Amount() const override { return MultipliableItemAmount::Amount(); }

private:
    engine::Maybe<IEvent> m_event;
    account::InventoryTypeEnum m_inventoryType;
    std::string m_itemName;
};

}  // namespace events
