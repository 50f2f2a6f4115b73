#pragma once

#include "services/inventory/catalog/inventory_state.h"
#include "services/inventory/catalog/item_definition.h"

namespace inventory {

// Gives a player the items that are new to them, an instance of every item and quantities within the bounds. Each change of a
// quantity becomes a pending transaction. True when anything has changed.
bool BringIntoLine(InventoryState& state, const CatalogState& catalog);

struct MergeResult {
    InventoryStatePtr state;  // its only pending transactions are corrections of quantities beyond their bounds
    bool changed = false;     // whether the state contains anything that the backend lacks
    Transactions replayed;
};

// Replays the device's pending transactions on the backend's state, whose instances are changed and taken over. What a take
// finds missing is a debt that later gives pay first. With `preventTransactions` the backend's quantities stay.
MergeResult Merge(const InventoryState& remote, const InventoryState& local, const CatalogState& catalog, bool preventTransactions);

}  // namespace inventory
