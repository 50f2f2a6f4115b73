#pragma once

#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"

namespace engine {
class Fields;
}

namespace inventory {

class ItemManager;

// Why a transaction was refused; empty when it has been made.
using TransactionErrors = engine::List<std::string>;

// Gives and takes that happen together or not at all: manager.NewTransaction().Take("Money", 900).Give("Lives", 5).TryPerform().
// Afterwards it stays in the inventory as a pending one, until the backend has it.
class InventoryTransactionBuilder {
public:
    using Table = engine::OrderedMap<std::string, int>;

    InventoryTransactionBuilder() = default;
    explicit InventoryTransactionBuilder(ItemManager& manager);

    InventoryTransactionBuilder& Give(std::string_view itemID, int quantity);
    InventoryTransactionBuilder& Take(std::string_view itemID, int quantity);
    // Makes the transaction, once, and only on a builder that a manager has made.
    [[nodiscard]] TransactionErrors TryPerform();

    void Describe(engine::Fields& f);
    bool operator==(const InventoryTransactionBuilder& other) const { return giveTable == other.giveTable && takeTable == other.takeTable; }

    Table giveTable, takeTable;

private:
    void Net();

    engine::Ref<ItemManager> m_manager;
};

using Transactions = engine::List<InventoryTransactionBuilder>;

}  // namespace inventory
