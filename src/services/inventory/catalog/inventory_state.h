#pragma once

#include "services/inventory/catalog/inventory_transaction_builder.h"
#include "services/inventory/catalog/item_instance.h"

namespace inventory {

// All that a player holds, and the transactions that the backend hasn't got yet.
struct InventoryState {
    engine::List<ItemInstancePtr> ItemList;
    inventory::Transactions Transactions;
    bool WasTampered = false;  // only for this run: it isn't stored with the state

    // The first instance of that definition; empty without one.
    ItemInstancePtr Find(std::string_view definitionID) const;
    // Appends an instance of an item that the player doesn't have yet.
    ItemInstancePtr Add(std::string definitionID);
    // A copy with instances of its own.
    std::shared_ptr<InventoryState> Clone() const;

    void Describe(engine::Fields& f);
};

using InventoryStatePtr = std::shared_ptr<InventoryState>;

}  // namespace inventory
