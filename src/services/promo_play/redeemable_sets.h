#pragma once

#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace engine {
class Fields;
}

// The collections of an event: all items of one are redeemed for its prize.
namespace promo_play {

struct CollectionRewardInfo {
    std::string Id;
    int Amount = 0;
    std::string CurrencyCode;
    engine::List<std::string> RewardTypes;

    bool operator==(const CollectionRewardInfo&) const = default;
    void Describe(engine::Fields& f);
};

// A collection as the event defines it.
struct CollectionsInfo {
    engine::List<std::string> CategoryItemsIds;
    std::string Name;
    CollectionRewardInfo RewardInfo;

    bool operator==(const CollectionsInfo&) const = default;
    void Describe(engine::Fields& f);
};

struct CollectionSetItemBalances {
    std::string CollectionSetID;
    engine::OrderedMap<std::string, int> SetItemBalances;  // by the item's type

    bool operator==(const CollectionSetItemBalances& other) const;
    void Describe(engine::Fields& f);
};

// A collection as one player has it.
struct RedeemableSet {
    std::string RedeemableId;  // the collection's name: "RED"
    CollectionSetItemBalances ItemBalances;
    std::string RewardId;  // the id under which the set's prize is redeemed
    std::optional<bool> isRedeemable;
    CollectionRewardInfo RewardInfo;

    // Whether the collection can be redeemed: the service's verdict; without one, whether no item is missing.
    bool IsRedeemable() const;
    // Takes one of each item, which is what a redemption costs.
    void TakeOneOfEach();
    // Adds items to the collection; nothing changes when they belong to another collection.
    void Add(const std::string& itemType, int count);

    bool operator==(const RedeemableSet&) const = default;
    void Describe(engine::Fields& f);
};

struct EventRedeemableSets {
    std::string EventId;
    engine::List<RedeemableSet> Sets;

    // The ids of the sets that can be redeemed.
    engine::List<std::string> FindRedeemableSets() const;
    // Writes a line for each set.
    std::string ToText() const;

    bool operator==(const EventRedeemableSets&) const = default;
    void Describe(engine::Fields& f);
};

// The next three types are for an adapter that keeps the collections itself.
struct CollectionSetItems {
    std::string CollectionSetId;
    engine::List<std::string> SetItemIds;
    std::string RewardId;

    void Describe(engine::Fields& f);
};

struct EventCollectionItems {
    std::string EventId;
    engine::OrderedMap<std::string, int> CollectionItems;

    bool operator==(const EventCollectionItems& other) const;
    void Describe(engine::Fields& f);
};

struct EventCollectionSetRewards {
    std::string EventId;
    engine::OrderedMap<std::string, std::string> CollectionSetRewards;

    void Describe(engine::Fields& f);
};

}  // namespace promo_play
