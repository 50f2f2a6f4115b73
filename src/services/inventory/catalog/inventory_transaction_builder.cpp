/*
 * Collects what a transaction gives and takes in two tables by item, then hands itself to the
 * manager. Before that, items in both tables are netted, so the manager finds each item in one
 * table only. The reference to the manager doubles as the mark that the builder can still be
 * performed.
 */
#include "services/inventory/catalog/inventory_transaction_builder.h"

#include "engine/data/fields.h"
#include "services/inventory/item_manager.h"

namespace inventory {

InventoryTransactionBuilder::InventoryTransactionBuilder(ItemManager& manager) : m_manager(manager) {}

void InventoryTransactionBuilder::Describe(engine::Fields& f) { f("+", giveTable)("-", takeTable); }

InventoryTransactionBuilder& InventoryTransactionBuilder::Give(std::string_view itemID, int quantity) {
    // Repeated calls for one item add up, in 64 bits before the sum is limited to an int.
    giveTable.Set(itemID, engine::Saturated(std::int64_t{giveTable[itemID]} + quantity));
    return *this;
}

InventoryTransactionBuilder& InventoryTransactionBuilder::Take(std::string_view itemID, int quantity) {
    takeTable.Set(itemID, engine::Saturated(std::int64_t{takeTable[itemID]} + quantity));
    return *this;
}

TransactionErrors InventoryTransactionBuilder::TryPerform() {
    // Cleared before anything else, so a second call gets the error below even when the first was
    // refused.
    const engine::Ref<ItemManager> manager = std::exchange(m_manager, nullptr);
    if (!manager) return {"Transaction has already been executed or was created improperly"};
    Net();
    return manager->PerformTransaction(*this);
}

// Nets items that are both given and taken: they stay in one table, with the difference.
void InventoryTransactionBuilder::Net() {
    // Walks a copy, because the loop changes takeTable itself.
    for (const auto& [id, taken] : Table(takeTable)) {
        const int* given = giveTable.Find(id);
        if (!given) continue;
        // Giving 5 and taking 8 makes -3: 3 stays in takeTable and the give is removed. Equal
        // amounts leave a 0 in giveTable.
        const std::int64_t gain = std::int64_t{*given} - taken;
        (gain < 0 ? takeTable : giveTable).Set(id, engine::Saturated(std::abs(gain)));
        (gain < 0 ? giveTable : takeTable).Remove(id);
    }
}

}  // namespace inventory
