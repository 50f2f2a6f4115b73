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
    ~GMInventoryProvider() override { MarkDead(); }  // ends the upload task first, as it uses the members

    engine::Task<InventoryStatePtr> LoadInventory() override;
    engine::Task<CatalogStatePtr> LoadCatalog() override;
    // Writes the file before it returns, and queues the state for the backend. The task ends when the queue is empty, or at once
    // when an earlier save is already working through it.
    engine::Task<> SaveInventory(InventoryStatePtr newState) override;
    engine::Task<> WaitForPendingTransactionsCompleteAsync() override;

    InventoryProcessQueueResult LastSaveInventoryProcessQueueResult() const { return m_lastSaveInventoryProcessQueueResult; }
    // Drops the states that still wait to be uploaded: they mustn't become the next player's.
    void DropQueue() { m_updateQueue.clear(); }
    // Stores a state that the backend holds as this version, and drops those that still wait to be uploaded.
    void TakeOver(const InventoryState& state, std::int64_t version);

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
    // the states to upload; the game may go on changing them, so each is copied when its turn comes
    std::deque<InventoryStatePtr> m_updateQueue;
    bool m_queueIsBeingProcessed = false;
    // whether a state was sent again after a clash of versions; cleared by the next upload that goes well
    bool m_hasSentAgain = false;
    std::int64_t m_lastEnqueueTime = 0;  // monotonic ticks
    InventoryProcessQueueResult m_lastSaveInventoryProcessQueueResult{};
};

}  // namespace inventory
