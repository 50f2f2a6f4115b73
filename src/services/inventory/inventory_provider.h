#pragma once

#include <exception>

#include "engine/base/task.h"
#include "services/inventory/catalog/inventory_state.h"
#include "services/inventory/catalog/item_definition.h"

namespace inventory {

class InventoryTamperedException : public engine::Error {
public:
    explicit InventoryTamperedException(bool isRecoverable, std::exception_ptr innerException = {})
        : Error(isRecoverable ? "Inventory Tampering detected" : "Critical Inventory Tampering detected"),
          IsRecoverable(isRecoverable),
          InnerException(std::move(innerException)) {}

    bool IsRecoverable;
    std::exception_ptr InnerException;
};

// Where a player's catalog and inventory come from and go to.
class IInventoryProvider {
public:
    virtual ~IInventoryProvider() = default;

    virtual engine::Task<InventoryStatePtr> LoadInventory() = 0;
    virtual engine::Task<> SaveInventory(InventoryStatePtr newState) = 0;
    virtual engine::Task<CatalogStatePtr> LoadCatalog() = 0;
    virtual void SaveCatalog(const CatalogState& newState) = 0;
    virtual void DeleteCatalog() = 0;
    virtual void DeleteInventory() = 0;
    // Waits until no save is under way.
    virtual engine::Task<> WaitForPendingTransactionsCompleteAsync() = 0;
    virtual void UpdatePlayerId(std::string id) = 0;
};

}  // namespace inventory
