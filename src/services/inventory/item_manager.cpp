#include "services/inventory/item_manager.h"

#include "kit/foundation/debug.h"

namespace inventory {

namespace {

const auto s_managerDebug = foundation::DebugManager::GetDebug<ItemManager>();

// Logs the error that is being handled, and returns the exception to be kept for later reads.
std::exception_ptr ReportFailedLoad(std::string_view message, const std::exception& error) {
    s_managerDebug.Error(message, error);
    const auto* tampered = dynamic_cast<const InventoryTamperedException*>(&error);
    return tampered ? tampered->InnerException : std::current_exception();
}

}  // namespace

ItemManager::ItemManager(std::unique_ptr<OfflineInventoryProvider> provider, bool ignoreTampering, const engine::IDeviceClock& clock)
    : m_inventoryProvider(std::move(provider)), m_ignoresTampering(ignoreTampering), m_clock(clock) {
    m_accumulativeIncrementsTracker.AccumulativeInventoryChanged.Add(this, &ItemManager::OnAccumulated);
}

ItemManager::~ItemManager() {
    if (foundation::ServiceManager::Get<ItemManager>().Get() == this) foundation::ServiceManager::Remove<ItemManager>();
}

engine::Task<> ItemManager::ReloadData() {
    co_await ReloadCatalog();
    co_await ReloadInventory();
}

engine::Task<> ItemManager::ReloadCatalog() {
    m_catalogFailure = nullptr;
    try {
        m_catalogState = co_await m_inventoryProvider->LoadCatalog();
    } catch (const std::exception& error) {
        m_catalogFailure = ReportFailedLoad("Exception on ReloadCatalog()", error);
        co_return;
    }
    CatalogLoaded.RaiseEach("ItemManager.CatalogLoaded");
}

engine::Task<> ItemManager::ReloadInventory() {
    // cleared first, as the load reads quantities itself, which counts as an error after a failed load
    m_inventoryFailure = nullptr;
    try {
        m_inventoryState = co_await m_inventoryProvider->LoadInventory();
    } catch (const std::exception& error) {
        m_inventoryFailure = ReportFailedLoad("Exception on ReloadInventory()", error);
        co_return;
    }
    InventoryLoaded.RaiseEach("ItemManager.InventoryLoaded");
}

engine::Task<> ItemManager::ResetCatalogToDefault() {
    m_inventoryProvider->DeleteCatalog();
    co_await ReloadCatalog();
}

engine::Task<> ItemManager::ResetInventoryToDefault() {
    m_inventoryProvider->DeleteInventory();
    co_await ReloadInventory();
}

void ItemManager::SetInventoryState(InventoryStatePtr state) {
    m_inventoryState = std::move(state);
    InventoryLoaded.RaiseEach("ItemManager.InventoryLoaded");
}

engine::Maybe<const ItemDefinition> ItemManager::FetchDefinition(std::string_view definitionId) const {
    TamperingTest();
    return m_catalogState ? m_catalogState->Find(definitionId) : nullptr;
}

ItemInstancePtr ItemManager::FetchInstanceMatchingDefinition(std::string_view definitionId) const {
    TamperingTest();
    return m_inventoryState ? m_inventoryState->Find(definitionId) : nullptr;
}

ItemInstancePtr ItemManager::FetchInstance(std::int64_t instanceId) const {
    TamperingTest();
    if (!m_inventoryState) return nullptr;
    const auto found = std::ranges::find(m_inventoryState->ItemList, instanceId, &ItemInstance::ID);
    return found == m_inventoryState->ItemList.end() ? nullptr : *found;
}

TransactionErrors ItemManager::TryAddItem(std::string_view itemId, int quantity) {
    return NewTransaction().Give(itemId, quantity).TryPerform();
}

TransactionErrors ItemManager::TryRemoveItem(std::string_view itemId, int quantity) {
    return NewTransaction().Take(itemId, quantity).TryPerform();
}

TransactionErrors ItemManager::PerformTransaction(InventoryTransactionBuilder& transaction) {
    if (TransactionErrors errors = Validate(transaction); !errors.empty()) return errors;
    ApplyImplicitLimits(transaction.giveTable, 1);
    ApplyImplicitLimits(transaction.takeTable, -1);
    if (transaction.giveTable.empty() && transaction.takeTable.empty()) return {};

    InventoryState& state = *engine::Maybe(m_inventoryState.get());
    std::vector<std::pair<ItemInstancePtr, int>> changes;
    const auto change = [&](const std::string& id, std::int64_t amount) {
        ItemInstancePtr item = state.Find(id);
        if (!item) item = state.Add(id);
        changes.emplace_back(item, item->Quantity());
        item->AddQuantity(amount);
    };
    for (const auto& [id, amount] : transaction.takeTable) change(id, -std::int64_t{amount});
    for (const auto& [id, amount] : transaction.giveTable) change(id, amount);
    state.Transactions.Add(transaction);
    m_inventoryProvider->SaveInventory(m_inventoryState);
    for (const auto& [item, before] : changes) InventoryChanged(*item, before);
    return {};
}

TransactionErrors ItemManager::Validate(const InventoryTransactionBuilder& transaction) const {
    TransactionErrors errors;
    const auto check = [&](const std::string& id, std::int64_t change, bool mustBeHeld) {
        const auto definition = FetchDefinition(id);
        if (!definition) return errors.Add("Item " + id + " is undefined");
        if (mustBeHeld && !FetchInstanceMatchingDefinition(id)) return errors.Add("Player does not have item " + id);
        for (const std::string& refusal : definition->ValidateAmountChange(QuantityOf(id), engine::Saturated(change))) errors.Add(refusal);
    };
    for (const auto& [id, amount] : transaction.takeTable) check(id, -std::int64_t{amount}, true);
    for (const auto& [id, amount] : transaction.giveTable) check(id, amount, false);
    return errors;
}

void ItemManager::ApplyImplicitLimits(InventoryTransactionBuilder::Table& table, int sign) const {
    for (const auto& [id, amount] : InventoryTransactionBuilder::Table(table)) {
        const std::int64_t held = QuantityOf(id);
        if (held + std::int64_t{sign} * amount >= 0) continue;
        table.Set(id, engine::Saturated(-sign * held));
        if (held == 0) table.Remove(id);
    }
}

int ItemManager::QuantityOf(std::string_view definitionId) const {
    const ItemInstancePtr item = FetchInstanceMatchingDefinition(definitionId);
    return item ? item->Quantity() : 0;
}

void ItemManager::TamperingTest() const {
    if (UnrecoverableTamperDetected()) throw InventoryTamperedException(CriticalTamper() != nullptr, CriticalTamper());
}

bool ItemManager::IsMarkedTampered() const {
    return (m_inventoryState && m_inventoryState->WasTampered) || (m_catalogState && m_catalogState->WasTampered);
}

}  // namespace inventory
