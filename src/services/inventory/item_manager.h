#pragma once

#include "kit/foundation/service_manager.h"
#include "services/inventory/accumulative_increments_tracker.h"
#include "services/inventory/offline_inventory_provider.h"

namespace engine {
class IDeviceClock;
}

namespace inventory {

// One player's catalog and inventory. Quantities change by transactions, which keep to the catalog's rules, are saved at once
// and stay pending until the backend has them. Instances find their rules once a manager is in the static registry.
class ItemManager : public foundation::IService, public engine::Living {
public:
    // Raised with the item and the quantity that it had before.
    engine::Listeners<ItemInstance&, int> InventoryChanged;
    engine::Listeners<> InventoryLoaded, CatalogLoaded;

    // A new manager has loaded nothing yet.
    ItemManager(std::unique_ptr<OfflineInventoryProvider> provider, bool ignoreTampering, const engine::IDeviceClock& clock);
    ~ItemManager() override;

    // None of the reloads throws. A load that fails is logged, leaves what was there, and counts as tampering until one succeeds.
    engine::Task<> ReloadData();
    engine::Task<> ReloadCatalog();
    engine::Task<> ReloadInventory();
    engine::Task<> ResetCatalogToDefault();
    engine::Task<> ResetInventoryToDefault();
    bool IsReady() const { return m_inventoryState && m_catalogState; }

    // These three find nothing before the first load, and throw an InventoryTamperedException after unrecoverable tampering.
    engine::Maybe<const ItemDefinition> FetchDefinition(std::string_view definitionId) const;
    ItemInstancePtr FetchInstanceMatchingDefinition(std::string_view definitionId) const;
    ItemInstancePtr FetchInstance(std::int64_t instanceId) const;

    InventoryTransactionBuilder NewTransaction() { return InventoryTransactionBuilder(*this); }
    [[nodiscard]] TransactionErrors TryAddItem(std::string_view itemId, int quantity);
    [[nodiscard]] TransactionErrors TryRemoveItem(std::string_view itemId, int quantity);
    engine::Task<> WaitForPendingTransactionsCompleteAsync() { return m_inventoryProvider->WaitForPendingTransactionsCompleteAsync(); }

    bool TamperDetected() const { return CriticalTamper() || IsMarkedTampered(); }
    bool UnrecoverableTamperDetected() const { return CriticalTamper() || (!m_ignoresTampering && IsMarkedTampered()); }

    // The live state; empty before loading.
    const InventoryStatePtr& GetInventoryState() const { return m_inventoryState; }
    const CatalogStatePtr& GetCatalogState() const { return m_catalogState; }
    void SetInventoryState(InventoryStatePtr state);
    OfflineInventoryProvider& GetInventoryProvider() const { return *m_inventoryProvider; }
    const engine::IDeviceClock& Clock() const { return m_clock; }

private:
    friend class InventoryTransactionBuilder;

    TransactionErrors PerformTransaction(InventoryTransactionBuilder& transaction);
    TransactionErrors Validate(const InventoryTransactionBuilder& transaction) const;
    // Cuts what would bring an item below 0.
    void ApplyImplicitLimits(InventoryTransactionBuilder::Table& table, int sign) const;
    int QuantityOf(std::string_view definitionId) const;
    void OnAccumulated(ItemInstance& item, int before) { InventoryChanged(item, before); }

    void TamperingTest() const;
    bool IsMarkedTampered() const;
    std::exception_ptr CriticalTamper() const { return m_catalogFailure ? m_catalogFailure : m_inventoryFailure; }

    const std::unique_ptr<OfflineInventoryProvider> m_inventoryProvider;
    const bool m_ignoresTampering;
    const engine::IDeviceClock& m_clock;
    InventoryStatePtr m_inventoryState;
    CatalogStatePtr m_catalogState;
    std::exception_ptr m_catalogFailure, m_inventoryFailure;
    AccumulativeIncrementsTracker m_accumulativeIncrementsTracker{*this};
};

}  // namespace inventory
