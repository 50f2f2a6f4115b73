#include "services/inventory/gm_inventory_service.h"

namespace inventory {

engine::Maybe<ItemInstance> ItemManager::FetchInstanceMatchingDefinition(std::string_view definitionId) {
    for (ItemInstance& item : inventoryState.ItemList) {
        if (item.ItemDefinition.ID == definitionId) return item;
    }
    return {};
}

engine::Task<MergeConflictData> GMInventoryService::GetMergeConflictData() {
    co_return MergeConflictData{false, m_itemManager.inventoryState, m_itemManager.inventoryState};
}

engine::Task<> GMInventoryService::SaveInventory(InventoryState state) {
    m_itemManager.inventoryState = std::move(state);
    co_return;
}

}  // namespace inventory
