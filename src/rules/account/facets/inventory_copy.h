#pragma once

#include <optional>

#include "rules/account/facets/game_account_inventory.h"

namespace account {

// A save's inventory travels to the backend by itself. It is sent last and may get lost on the way, so the save has a copy.
struct InventoryCopy {
    static void Set(foundation::IBufferedDataProvider& data, const InventoryQuantities& quantities);
    // What was lost. None where the backend's inventory, which bears a save's number, is that of this very save.
    static std::optional<InventoryQuantities> TryGetLost(foundation::IBufferedDataProvider& data, int numberOfInventory);
    static void Remove(foundation::IBufferedDataProvider& data);

    static int NumberOfSave(foundation::IBufferedDataProvider& data);
};

}  // namespace account
