#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/base/task.h"

namespace inventory {

struct ItemDefinition {
    std::string ID;
    std::optional<int> MaxValue;  // the highest quantity that a player may have
};

// How many of a thing the backend's inventory counts.
struct ItemInstance {
    inventory::ItemDefinition ItemDefinition;
    int Quantity = 0;
};

struct InventoryState {
    engine::List<ItemInstance> ItemList;
};

class ItemManager {
public:
    InventoryState inventoryState;

    // None for what the backend doesn't count.
    engine::Maybe<ItemInstance> FetchInstanceMatchingDefinition(std::string_view definitionId);
};

struct MergeConflictData {
    bool conflictDetected = false;
    InventoryState local;
    InventoryState remote;
};

// The player's inventory as the backend holds it. It knows of no item until the backend has named its items.
class GMInventoryService : public engine::Living {
public:
    inventory::ItemManager& ItemManager() { return m_itemManager; }

    // Whether this device and the backend count differently.
    virtual engine::Task<MergeConflictData> GetMergeConflictData();
    virtual engine::Task<> SaveInventory(InventoryState state);

private:
    inventory::ItemManager m_itemManager;
};

}  // namespace inventory
