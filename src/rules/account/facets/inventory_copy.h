#pragma once

#include <optional>

#include "rules/account/facets/game_account_inventory.h"

namespace account {

// A save's inventory travels to the backend by itself. It is sent last and may get lost on the way, so the save has a copy.
struct InventoryCopy {
    static void Set(foundation::IBufferedDataProvider& data, const InventoryQuantities& quantities);
    // The copy's quantities, if the save's inventory got lost on its way. None if the backend's inventory has this save's number.
    static std::optional<InventoryQuantities> TryGetLost(foundation::IBufferedDataProvider& data, int numberOfInventory);
    static void Remove(foundation::IBufferedDataProvider& data);

    static int NumberOfSave(foundation::IBufferedDataProvider& data);
};

}  // namespace account
