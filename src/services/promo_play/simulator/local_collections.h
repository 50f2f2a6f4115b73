#pragma once

#include "services/promo_play/request_result.h"
#include "services/promo_play/simulator/local_events.h"

namespace promo_play {

class LocalEventCollectionItems;

// The items that the player has won in each event, and the active event's sets of them.
class LocalCollections {
public:
    LocalCollections(LocalEvents& events, foundation::IDataStoreManager& dataStoreManager);

    int GetCollectableItemBalance(const std::string& eventId, const std::string& collectibleId) const;
    // Adds items to the active event.
    void AddCollectableItems(const std::string& rewardId, int rewardQuantity);
    void ResetCollectionItems();

    // The sets of the active event. Their balances are what the player has.
    Answer<EventRedeemableSets> TryGetActiveRedeemableSets();
    // The items of all sets. An item that belongs to two sets is listed twice.
    engine::List<std::string> GetAllCollectableIds();
    // Redeems a set: takes one of each item of the set with this RedeemableId.
    RequestResult TryInitiateRedemption(const std::string& redemptionItemId);

private:
    std::optional<RedeemableSet> TryGetRedeemableSet(const std::string& redemptionItemId);

    LocalEvents& m_events;
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<LocalEventCollectionItems> m_items;
};

}  // namespace promo_play
