#pragma once

#include <optional>

#include "rules/events/shard.h"

// An event's rewards come as credits; the game gives and shows items.
namespace events {

class Reward;
struct CreditsModel;

// A credit of an unknown type is logged and makes no item; lists leave it out.
struct RewardToItemBaseConverter {
    // Makes an item of a credit. What an event collects becomes its currency; tokens that no event can use any more wait in the inventory.
    static inventory::ItemPtr ToItemBase(const CreditsModel& credit);
    static engine::List<inventory::ItemPtr> ToItemBaseArray(const Reward& reward);
    static engine::List<inventory::ItemPtr> ToItemBaseList(const engine::List<std::shared_ptr<Reward>>& rewards);
    // The item that stands for the whole reward where there is room for one only; none for an empty reward.
    static inventory::ItemPtr FirstItemOf(const Reward& reward);
};

struct CreditsModelToShardConverter {
    static std::shared_ptr<Shard> TryConvertCreditsToShard(const CreditsModel& credit);
    // Takes the type out of a name: "Shard_Infinite_3600_Lives" is an hour of "Infinite_Lives".
    static std::optional<ShardKey> TryExtractInfiniteItem(std::string_view currency);
};

struct RewardUtils {
    struct EventCurrency {
        account::InventoryTypeEnum inventoryType;
        const char* eventName;
        const char* itemId;
    };
    // While no event collects a currency, its tokens wait in the inventory under a type of their own. These functions find the
    // currency of such a type, and the type for a currency's item id.
    static std::optional<EventCurrency> EventCurrencyOf(account::InventoryTypeEnum type);
    static std::optional<account::InventoryTypeEnum> WaitingTypeOf(std::string_view itemId);

    static bool IsSingleRewardCardDeck(const Reward& reward);
};

}  // namespace events
