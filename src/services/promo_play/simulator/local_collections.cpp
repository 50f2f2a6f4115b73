#include "services/promo_play/simulator/local_collections.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"

namespace promo_play {

class LocalEventCollectionItems : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.PromotionalPlay.LocalEventCollectionItems";

    engine::OrderedMap<std::string, EventCollectionItems> eventCollectionItems;

    void Describe(engine::Fields& f) override { f("eventCollectionItems", eventCollectionItems); }
};

LocalCollections::LocalCollections(LocalEvents& events, foundation::IDataStoreManager& dataStoreManager)
    : m_events(events),
      m_dataStoreManager(dataStoreManager),
      m_items(dataStoreManager.RegisterDeviceStorage<LocalEventCollectionItems>()) {}

int LocalCollections::GetCollectableItemBalance(const std::string& eventId, const std::string& collectibleId) const {
    const EventCollectionItems* const held = m_items->eventCollectionItems.Find(eventId);
    const int* const count = held ? held->CollectionItems.Find(collectibleId) : nullptr;
    return count ? *count : 0;
}

void LocalCollections::AddCollectableItems(const std::string& rewardId, int rewardQuantity) {
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return;
    EventCollectionItems& held = m_items->eventCollectionItems[event->EventId];
    held.EventId = event->EventId;
    held.CollectionItems[rewardId] += rewardQuantity;
    m_dataStoreManager.Commit(*m_items);
}

void LocalCollections::ResetCollectionItems() {
    m_items->eventCollectionItems.Clear();
    m_dataStoreManager.Commit(*m_items);
}

Answer<EventRedeemableSets> LocalCollections::TryGetActiveRedeemableSets() {
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return {RequestResult::FailedNoEventActive};

    const LocalPromotionalPlayConfiguration& configuration = m_events.configuration;
    EventRedeemableSets all{.EventId = event->EventId};
    const EventCollectionSetRewards* const prizes = configuration.eventCollectionSetRewards.Find(event->EventId);
    if (!prizes) return {RequestResult::Success, all};
    for (const auto& [setId, redeemableId] : prizes->CollectionSetRewards) {
        RedeemableSet set{.RedeemableId = redeemableId};
        if (const CollectionSetItems* const items = configuration.collectionSetItems.Find(setId)) {
            set.ItemBalances.CollectionSetID = setId;
            set.RewardId = items->RewardId.empty() ? redeemableId : items->RewardId;
            for (const std::string& id : items->SetItemIds) {
                set.ItemBalances.SetItemBalances.Set(id, GetCollectableItemBalance(event->EventId, id));
            }
        }
        all.Sets.Add(std::move(set));
    }
    return {RequestResult::Success, all};
}

std::optional<RedeemableSet> LocalCollections::TryGetRedeemableSet(const std::string& redemptionItemId) {
    for (const RedeemableSet& set : TryGetActiveRedeemableSets().value.Sets) {
        if (set.RedeemableId == redemptionItemId) return set;
    }
    return std::nullopt;
}

engine::List<std::string> LocalCollections::GetAllCollectableIds() {
    engine::List<std::string> ids;
    for (const RedeemableSet& set : TryGetActiveRedeemableSets().value.Sets) {
        for (const auto& [id, balance] : set.ItemBalances.SetItemBalances) ids.Add(id);
    }
    return ids;
}

RequestResult LocalCollections::TryInitiateRedemption(const std::string& redemptionItemId) {
    const auto event = m_events.TryGetActiveEvent();
    if (!event) return RequestResult::FailedNoEventActive;
    const auto set = TryGetRedeemableSet(redemptionItemId);
    EventCollectionItems* const held = m_items->eventCollectionItems.Find(event->EventId);
    if (!set || !set->IsRedeemable() || !held) return RequestResult::Failed;

    for (const auto& [id, balance] : set->ItemBalances.SetItemBalances) {
        if (int* const count = held->CollectionItems.Find(id); count && --*count < 1) held->CollectionItems.Remove(id);
    }
    m_dataStoreManager.Commit(*m_items);
    return RequestResult::Success;
}

}  // namespace promo_play
