/*
 * Brings an inventory into agreement with the catalogue and merges the device's inventory with the
 * backend's. Both entry points end in ApplyConstraints, which moves quantities into their bounds
 * and records each correction as a pending transaction. Merge fills a fresh state with the remote
 * instances and replays the local transactions on it through TransactionReplay, which remembers
 * what a take couldn't find. Constraints come after the replay, since it still changes quantities.
 */
#include "services/inventory/catalog/reconciliation.h"

namespace inventory {

namespace {

// Has to run before InitialiseItems, which adds an instance for every definition: after that Find
// would succeed and nothing would be allocated. An item already held is skipped, even at quantity
// 0.
bool AllocateInitially(InventoryState& state, const CatalogState& catalog) {
    bool isChanged = false;
    for (const ItemDefinition& definition : catalog.DefinitionList) {
        if (definition.InitialAllocation < 1 || state.Find(definition.ID)) continue;
        state.Transactions.emplace_back().Give(definition.ID, definition.InitialAllocation);
        state.Add(definition.ID)->SetQuantity(definition.InitialAllocation);
        isChanged = true;
    }
    return isChanged;
}

bool InitialiseItems(InventoryState& state, const CatalogState& catalog) {
    bool isChanged = false;
    for (const ItemDefinition& definition : catalog.DefinitionList) {
        const ItemInstancePtr item = state.Find(definition.ID);
        // InitializeItem stands left of || so that it also runs for an instance just added, which
        // counts as a change whatever it returns.
        isChanged |= definition.InitializeItem(*(item ? item : state.Add(definition.ID))) || !item;
    }
    return isChanged;
}

bool ApplyConstraints(InventoryState& state, const CatalogState& catalog) {
    bool isChanged = false;
    for (const ItemInstancePtr& item : state.ItemList) {
        const auto definition = catalog.Find(item->DefinitionID);
        if (!definition) continue;
        const std::int64_t before = item->Quantity();
        definition->EnsureQuantityConstraints(*item);
        // The difference is taken in 64 bits and saturated only when recorded. If the bounds lower
        // 12 to 10, gain is -2 and a take of 2 is recorded.
        const std::int64_t gain = item->Quantity() - before;
        if (gain < 0) state.Transactions.emplace_back().Take(item->DefinitionID, engine::Saturated(-gain));
        if (gain > 0) state.Transactions.emplace_back().Give(item->DefinitionID, engine::Saturated(gain));
        isChanged |= gain != 0;
    }
    return isChanged;
}

class TransactionReplay {
public:
    explicit TransactionReplay(InventoryState& state) : m_state(state) {}

    void Take(const std::string& id, int amount) {
        const ItemInstancePtr item = m_state.Find(id);
        // A negative quantity counts as 0. With 3 held and 5 to take, the quantity ends at 0 and a
        // debt of 2 is noted.
        const int taken = item ? std::min(amount, std::max(item->Quantity(), 0)) : 0;
        if (item) item->AddQuantity(-std::int64_t{taken});
        if (!item || taken < amount) m_debts[id] += amount - taken;
    }

    void Give(const std::string& id, std::int64_t amount) {
        if (std::int64_t* debt = m_debts.Find(id)) {
            // A debt of 2 and a give of 5 leave 3 to add; a give of 2 or less is used up here.
            const std::int64_t paid = std::min(*debt, amount);
            *debt -= paid;
            amount -= paid;
            if (amount == 0) return;
        }
        const ItemInstancePtr item = m_state.Find(id);
        (item ? item : m_state.Add(id))->AddQuantity(amount);
    }

private:
    InventoryState& m_state;
    // Kept for the whole replay, so a later transaction can pay a debt; what is still owed at the
    // end is dropped.
    engine::OrderedMap<std::string, std::int64_t> m_debts;
};

bool IsTouched(const std::string& id, const Transactions& transactions) {
    return std::ranges::any_of(transactions, [&](const auto& one) { return one.giveTable.Contains(id) || one.takeTable.Contains(id); });
}

}  // namespace

bool BringIntoLine(InventoryState& state, const CatalogState& catalog) {
    const bool isAllocated = AllocateInitially(state, catalog);
    const bool isInitialised = InitialiseItems(state, catalog);
    // ApplyConstraints comes first because || would skip it once an earlier step had reported a
    // change.
    return ApplyConstraints(state, catalog) || isAllocated || isInitialised;
}

MergeResult Merge(const InventoryState& remote, const InventoryState& local, const CatalogState& catalog, bool preventTransactions) {
    const auto merged = std::make_shared<InventoryState>();
    for (const ItemInstancePtr& item : remote.ItemList) {
        if (merged->Find(item->DefinitionID)) throw engine::Error("The inventory holds " + item->DefinitionID + " twice");
        merged->ItemList.Add(item);
    }
    TransactionReplay replay(*merged);
    for (const InventoryTransactionBuilder& transaction : local.Transactions) {
        // Takes go first, so the gives of the same transaction can pay the debts that these have
        // just made.
        for (const auto& [id, amount] : transaction.takeTable) replay.Take(id, preventTransactions ? 0 : amount);
        for (const auto& [id, amount] : transaction.giveTable) replay.Give(id, preventTransactions ? 0 : amount);
    }
    // For items that this device has changed, its timers replace the backend's.
    for (const ItemInstancePtr& own : local.ItemList) {
        if (const auto item = merged->Find(own->DefinitionID)) item->MergeMetaData(*own, IsTouched(own->DefinitionID, local.Transactions));
    }
    const bool isCorrected = ApplyConstraints(*merged, catalog);
    return {merged, isCorrected || !local.Transactions.empty(), local.Transactions};
}

}  // namespace inventory
