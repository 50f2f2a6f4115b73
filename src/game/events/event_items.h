#pragma once

#include <string>

#include "engine/base/ref.h"
#include "game/account/rewards/inventory_items.h"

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
    int Amount() const override { return MultipliableItemAmount::Amount(); }

private:
    engine::Maybe<IEvent> m_event;
    account::InventoryTypeEnum m_inventoryType;
    std::string m_itemName;
};

enum class ShardTypeEnum { Consumable, InventoryItem };

// Pieces of something that is whole when the player has enough of them.
class Shard : public inventory::ItemBase, public account::IInventoryItem {
public:
    Shard(ShardTypeEnum shardType, std::string rewardID, int count)
        : m_shardType(shardType), m_rewardID(std::move(rewardID)), m_count(count) {}

    ShardTypeEnum ShardType() const { return m_shardType; }
    // What they make up.
    std::string ItemName() const override { return m_rewardID; }
    account::InventoryTypeEnum InventoryType() const override { return account::InventoryTypeEnum::Shard; }
    int Amount() const override { return m_count; }

private:
    ShardTypeEnum m_shardType;
    std::string m_rewardID;
    int m_count;
};

}  // namespace events
