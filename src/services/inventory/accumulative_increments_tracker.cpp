/*
 * Runs a waiting loop for each item whose definition has an accumulation rate above 0, and raises
 * an event when a unit has come. Loading the inventory or the catalog ends the loops of the round
 * before and starts new ones from the current state. One stop source is shared by all loops of a
 * round.
 */
#include "services/inventory/accumulative_increments_tracker.h"

#include "engine/base/waits.h"
#include "services/inventory/item_manager.h"

namespace inventory {

AccumulativeIncrementsTracker::AccumulativeIncrementsTracker(ItemManager& itemManager) : m_itemManager(itemManager) {
    itemManager.InventoryLoaded.Add(this, &AccumulativeIncrementsTracker::ResetTracking);
    itemManager.CatalogLoaded.Add(this, &AccumulativeIncrementsTracker::ResetTracking);
    ResetTracking();
}

void AccumulativeIncrementsTracker::ResetTracking() {
    if (!m_itemManager.IsReady()) return;
    // A stop source can't be used again once stopped, so a fresh one takes its place and gives the
    // new round its token.
    std::exchange(m_stop, {}).request_stop();
    StartTracking(m_stop.get_token());
}

engine::Task<> AccumulativeIncrementsTracker::StartTracking(std::stop_token stop) {
    // Items find their definition and clock through the registry, so the manager has to be there
    // first.
    co_await engine::WaitUntil([] { return static_cast<bool>(foundation::ServiceManager::Get<ItemManager>()); }, stop);
    for (const ItemInstancePtr& item : m_itemManager.GetInventoryState()->ItemList) {
        const auto definition = m_itemManager.GetCatalogState()->Find(item->DefinitionID);
        const auto module = definition ? definition->Accumulation() : nullptr;
        if (module && module->Rate > 0) Track(item, *module, stop);
    }
}

// Item and module are taken by value: the coroutine outlives the caller's loop and perhaps the
// state they came from.
engine::Task<> AccumulativeIncrementsTracker::Track(ItemInstancePtr item, AccumulationModule module, std::stop_token stop) {
    while (true) {
        const std::optional<engine::TimeSpan> next = module.TimeToNextIncrement(*item);
        // A full item has no next increment. It is looked at again after one period, without an
        // event.
        co_await engine::Delay(m_itemManager.Clock(), next.value_or(engine::TimeSpan::Minutes(module.Rate)), stop);
        if (stop.stop_requested()) co_return;  // the wait can end in the same frame in which the tracking is stopped
        // The quantity read here already counts the new unit: growing from 4 to 5 announces 4.
        if (next) AccumulativeInventoryChanged.RaiseEach("AccumulativeInventoryChanged", *item, item->Quantity() - 1);
    }
}

}  // namespace inventory
