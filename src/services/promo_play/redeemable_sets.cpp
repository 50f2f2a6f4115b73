/*
 * Keeps count of the items a player holds in each collection, and decides which collections can be
 * redeemed. A set carries both its counts and an optional verdict from the server; the verdict
 * wins while it is there, and changes that make it outdated remove it. EventRedeemableSets asks
 * each set in turn, and the Describe methods name the fields for the data layer.
 */
#include "services/promo_play/redeemable_sets.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "kit/foundation/json.h"

namespace promo_play {

// Whether both maps hold the same entries, in any order.
static bool DictionariesAreEqual(const engine::OrderedMap<std::string, int>& a, const engine::OrderedMap<std::string, int>& b) {
    // The lengths are compared as well: {A:1, B:2} equals {B:2, A:1}, but not {A:1}.
    return std::is_permutation(a.begin(), a.end(), b.begin(), b.end());
}

void CollectionRewardInfo::Describe(engine::Fields& f) {
    f("Id", Id)("Amount", Amount)("CurrencyCode", CurrencyCode)("RewardTypes", RewardTypes);
}

void CollectionsInfo::Describe(engine::Fields& f) { f("CategoryItemsIds", CategoryItemsIds)("Name", Name)("RewardInfo", RewardInfo); }

// Written by hand so that the order of items doesn't count. The defaulted comparisons of
// RedeemableSet and EventRedeemableSets rely on it.
bool CollectionSetItemBalances::operator==(const CollectionSetItemBalances& other) const {
    return CollectionSetID == other.CollectionSetID && DictionariesAreEqual(SetItemBalances, other.SetItemBalances);
}

void CollectionSetItemBalances::Describe(engine::Fields& f) { f("CollectionSetID", CollectionSetID)("SetItemBalances", SetItemBalances); }

bool RedeemableSet::IsRedeemable() const {
    const auto& balances = ItemBalances.SetItemBalances;
    // Without a verdict, {A:1, B:2} is redeemable and {A:1, B:0} isn't. A set that lists no items
    // counts as complete.
    return isRedeemable.value_or(std::all_of(balances.begin(), balances.end(), [](const auto& item) { return item.second != 0; }));
}

void RedeemableSet::TakeOneOfEach() {
    // Counts stop at zero: 2, 1, 0 become 1, 0, 0. The verdict was given for the old counts, so it
    // goes too, and IsRedeemable then looks at the new ones.
    for (auto& [type, count] : ItemBalances.SetItemBalances) count = std::max(count - 1, 0);
    isRedeemable.reset();
}

void RedeemableSet::Add(const std::string& itemType, int count) {
    // An item has to be listed to be found, even when the player has none of it; an unlisted type
    // is never added.
    int* const held = ItemBalances.SetItemBalances.Find(itemType);
    if (!held) return;
    // This has to come before the addition, which overwrites the zero. Going from 1 to 2 keeps the
    // verdict, as no missing item was filled in.
    if (*held == 0) isRedeemable.reset();  // the server's verdict is out of date, as it was given without this item
    *held += count;
}

void RedeemableSet::Describe(engine::Fields& f) {
    f("RedeemableId", RedeemableId)("ItemBalances", ItemBalances)("RewardId", RewardId)("isRedeemable", isRedeemable);
    f("RewardInfo", RewardInfo);
}

engine::List<std::string> EventRedeemableSets::FindRedeemableSets() const {
    engine::List<std::string> ids;
    for (const RedeemableSet& set : Sets) {
        // Collects the RedeemableId, whereas a redemption is started with the set's RewardId.
        if (set.IsRedeemable()) ids.Add(set.RedeemableId);
    }
    return ids;
}

std::string EventRedeemableSets::ToText() const {
    // A record with neither id nor sets gives an empty text, not a lone colon. An id "E1" without
    // sets gives "E1:".
    if (EventId.empty() && Sets.empty()) return {};
    std::string text = EventId + ":";
    for (const RedeemableSet& set : Sets) text += "\n" + foundation::Json::Serialize(set);
    return text;
}

void EventRedeemableSets::Describe(engine::Fields& f) { f("EventId", EventId)("Sets", Sets); }

void CollectionSetItems::Describe(engine::Fields& f) {
    f("CollectionSetId", CollectionSetId)("SetItemIds", SetItemIds)("RewardId", RewardId);
}

// The order of the items doesn't count here either.
bool EventCollectionItems::operator==(const EventCollectionItems& other) const {
    return EventId == other.EventId && DictionariesAreEqual(CollectionItems, other.CollectionItems);
}

void EventCollectionItems::Describe(engine::Fields& f) { f("EventId", EventId)("CollectionItems", CollectionItems); }

void EventCollectionSetRewards::Describe(engine::Fields& f) { f("EventId", EventId)("CollectionSetRewards", CollectionSetRewards); }

}  // namespace promo_play
