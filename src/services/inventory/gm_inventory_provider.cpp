#include "services/inventory/gm_inventory_provider.h"

#include "engine/app/device_clock.h"
#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "kit/foundation/debug.h"
#include "services/backend/core/exceptions.h"
#include "services/inventory/gm_inventory_service.h"
#include "services/inventory/item_manager.h"

namespace inventory {

namespace {

constexpr std::int64_t k_queueBatchingDelay = 300 * engine::TimeSpan::k_ticksPerMillisecond;

const auto s_providerDebug = foundation::DebugManager::GetDebug<GMInventoryProvider>();

bool AreStatesEqual(const InventoryState& a, const InventoryState& b) {
    return a.ItemList.size() == b.ItemList.size() && std::ranges::all_of(a.ItemList, [&](const ItemInstancePtr& item) {
               const ItemInstancePtr other = b.Find(item->DefinitionID);
               return other && other->Quantity() == item->Quantity();
           });
}

// Removes the transactions that were uploaded. They are the first ones, as new ones are only added at the end.
void ForgetUploaded(Transactions& pending, const Transactions& uploaded) {
    pending.erase(pending.begin(), std::ranges::mismatch(pending, uploaded).in1);
}

}  // namespace

engine::Task<InventoryStatePtr> GMInventoryProvider::LoadInventory() {
    if (SetAsideDamagedInventory()) m_inventoryService.MarkLocalVersionOutdated();
    DeleteIdlessInventory();  // deletes the file that an earlier load has taken over; by now its successor has reached the device
    if (m_inventoryService.ShouldRefreshInventory() && m_inventoryService.performMerge) {
        try {
            co_await TakeOverNewerState();
        } catch (const backend::GMAPIException& error) {
            s_providerDebug.Warn("The backend's inventory can't be had, the device's serves", error);
        }
    }
    co_return co_await OfflineInventoryProvider::LoadInventory();
}

// Takes over the backend's inventory if it is newer. The first time ever, the device's pending transactions are replayed on it.
// After that, a newer state comes from another device and replaces this one's.
engine::Task<> GMInventoryProvider::TakeOverNewerState() {
    const RefreshInventoryResult remote = co_await m_inventoryService.RefreshInventory(false, false);
    if (!remote.state) co_return;
    const MergeResult merged = co_await MergeState(remote.state, remote.isLocalVersionOutdated);
    const bool isFixed = co_await ValidateAndFixState(merged.state);

    TakeOver(*merged.state, remote.version);  // it contains what was queued
    if (isFixed || merged.changed) SaveInventory(merged.state);
}

engine::Task<CatalogStatePtr> GMInventoryProvider::LoadCatalog() {
    try {
        if (const CatalogStatePtr fresh = co_await m_inventoryService.RefreshCatalog()) SaveCatalog(*fresh);
    } catch (const backend::GMAPIException&) {
        // Without an answer the stored catalog is used.
    }
    SetAsideDamagedCatalog();
    co_return LoadLocalCatalog();
}

engine::Task<> GMInventoryProvider::SaveInventory(InventoryStatePtr newState) {
    m_lastSaveInventoryProcessQueueResult = InventoryProcessQueueResult::Working;
    // if the device can't store it, the backend gets it all the same
    engine::Guarded("The device's inventory", [&] { SaveLocalInventory(*newState); });
    EnqueueStateIfDiffersFromTheLast(newState);
    m_lastSaveInventoryProcessQueueResult = co_await ProcessQueue();
}

engine::Task<> GMInventoryProvider::WaitForPendingTransactionsCompleteAsync() {
    while (m_queueIsBeingProcessed) co_await engine::Yield();
}

void GMInventoryProvider::EnqueueStateIfDiffersFromTheLast(const InventoryStatePtr& state) {
    if (!m_updateQueue.empty() && AreStatesEqual(*state, *m_updateQueue.back())) {
        // an equal state is uploaded once, but from the newer object, which the game goes on changing
        m_updateQueue.back() = state;
        return;
    }
    m_updateQueue.push_back(state);
    m_lastEnqueueTime = m_clock.MonotonicTicks();
}

engine::Task<GMInventoryProvider::InventoryProcessQueueResult> GMInventoryProvider::ProcessQueue() {
    if (m_queueIsBeingProcessed) co_return InventoryProcessQueueResult::AlreadyProcessing;
    if (m_updateQueue.empty()) co_return InventoryProcessQueueResult::NothingToProcess;
    m_queueIsBeingProcessed = true;
    const engine::Undo idle([this] { m_queueIsBeingProcessed = false; });
    while (!m_updateQueue.empty()) {
        if (m_clock.MonotonicTicks() - m_lastEnqueueTime < k_queueBatchingDelay) {
            co_await engine::NextFrame();
            continue;
        }
        const InventoryStatePtr copy = m_updateQueue.front()->Clone();
        m_updateQueue.pop_front();
        co_await ProcessQueueWorker(copy);
    }
    co_return InventoryProcessQueueResult::QueueProcessed;
}

engine::Task<> GMInventoryProvider::ProcessQueueWorker(InventoryStatePtr queuedState) {
    try {
        const UpdateInventoryResult result = co_await m_inventoryService.UpdateInventory(queuedState, *this, false);
        if (!result.Updated) co_return;
        m_hasSentAgain = false;
        co_return Apply(result);
    } catch (const backend::GMVersionConflictException&) {
        // Another device has uploaded its inventory first.
    } catch (const std::exception& error) {
        s_providerDebug.Error("Generic exception saving inventory to GM", error);
        co_return;
    }
    if (!co_await m_inventoryService.FollowLowerVersion()) co_return;
    // Sends the state once more, with the backend's version. If that is refused, too, the backend contradicts itself; then the next
    // save tries again, so that this doesn't go on for ever.
    if (!std::exchange(m_hasSentAgain, true)) SaveInventory(co_await LoadInventory());
}

void GMInventoryProvider::TakeOver(const InventoryState& state, std::int64_t version) {
    DropQueue();
    Store(state, version);
}

// Stores the state, and records the version only if that worked: a version that the device's state doesn't contain would let the
// next upload overwrite what another device has done.
void GMInventoryProvider::Store(const InventoryState& state, std::int64_t version) {
    if (engine::Guarded("The device's inventory", [&] { SaveLocalInventory(state); })) m_inventoryService.RecordVersion(version);
}

void GMInventoryProvider::Apply(const UpdateInventoryResult& result) {
    ItemManager& manager = *m_inventoryService.ItemManager();
    result.state->Transactions.clear();
    const InventoryStatePtr current = m_updateQueue.empty() ? result.state : RebaseQueueOn(result);
    Store(*current, *result.version);
    if (current != manager.GetInventoryState()) manager.SetInventoryState(current);
}

// Applies an upload's result to the states that the player has produced since, and returns the newest one.
InventoryStatePtr GMInventoryProvider::RebaseQueueOn(const UpdateInventoryResult& result) {
    for (const InventoryStatePtr& queued : m_updateQueue) ForgetUploaded(queued->Transactions, result.uploaded);
    const InventoryStatePtr newest = m_updateQueue.back();
    if (!result.wasMerged) return newest;
    const InventoryStatePtr rebased = Merge(*result.state, *newest, *LoadLocalCatalog(), false).state;
    rebased->Transactions.insert(rebased->Transactions.begin(), newest->Transactions.begin(), newest->Transactions.end());
    m_updateQueue = {rebased};
    return rebased;
}

}  // namespace inventory
