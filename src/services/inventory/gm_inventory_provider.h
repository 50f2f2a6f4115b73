#pragma once

#include <deque>

#include "services/inventory/offline_inventory_provider.h"

namespace engine {
class IDeviceClock;
}

namespace inventory {

class GMInventoryService;
struct UpdateInventoryResult;

// The files of the offline provider, kept in step with the backend: a load takes over what is newer there, and a save goes up
// shortly after it is written, together with those that follow closely. What can't be sent goes with the next save or load.
// Neither a failed request nor a damaged file makes a load fail.
class GMInventoryProvider : public OfflineInventoryProvider {
public:
    enum class InventoryProcessQueueResult { None, Working, AlreadyProcessing, NothingToProcess, QueueProcessed };

    GMInventoryProvider(std::string playerId, GMInventoryService& inventoryService, foundation::IFileSystem& fileSystem,
                        const foundation::IResourceLoader& resourceLoader, const engine::IDeviceClock& clock)
        : OfflineInventoryProvider(std::move(playerId), fileSystem, resourceLoader), m_inventoryService(inventoryService), m_clock(clock) {}
    ~GMInventoryProvider() override { MarkDead(); }  // the queue's task uses the members

    engine::Task<InventoryStatePtr> LoadInventory() override;
    engine::Task<CatalogStatePtr> LoadCatalog() override;
    // The file is written when this returns. The task ends with the queue, or at once when an earlier save works that.
    engine::Task<> SaveInventory(InventoryStatePtr newState) override;
    engine::Task<> WaitForPendingTransactionsCompleteAsync() override;

    InventoryProcessQueueResult LastSaveInventoryProcessQueueResult() const { return m_lastSaveInventoryProcessQueueResult; }
    // Drops what waits to be sent: it is not the next player's.
    void DropQueue() { m_updateQueue.clear(); }

private:
    engine::Task<> TakeOverNewerState();
    void EnqueueStateIfDiffersFromTheLast(const InventoryStatePtr& state);
    engine::Task<InventoryProcessQueueResult> ProcessQueue();
    engine::Task<> ProcessQueueWorker(InventoryStatePtr queuedState);
    void Store(const InventoryState& state, std::int64_t version);
    void Apply(const UpdateInventoryResult& result);
    InventoryStatePtr RebaseQueueOn(const UpdateInventoryResult& result);

    GMInventoryService& m_inventoryService;
    const engine::IDeviceClock& m_clock;
    std::deque<InventoryStatePtr> m_updateQueue;  // live states: each is copied when its turn comes
    bool m_queueIsBeingProcessed = false;
    bool m_hasSentAgain = false;         // after a clash of versions, since the last upload that went well
    std::int64_t m_lastEnqueueTime = 0;  // monotonic ticks
    InventoryProcessQueueResult m_lastSaveInventoryProcessQueueResult{};
};

}  // namespace inventory
