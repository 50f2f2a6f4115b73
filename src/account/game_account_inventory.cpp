#include "account/game_account_inventory.h"

#include "engine/base/enum_names.h"
#include "foundation/account/base_data.h"

namespace account {

namespace {

std::string GetKeyForType(InventoryTypeEnum type) { return "Inv_" + std::string(engine::EnumName(type)); }

}  // namespace

int GameAccountInventory::GetQuantity(InventoryTypeEnum type) const { return m_account.Ints().GetValueOrDefault(GetKeyForType(type)); }

int GameAccountInventory::SetQuantity(InventoryTypeEnum type, int quantity, const Info& info) {
    const int before = GetQuantity(type);
    if (quantity == before) return quantity;
    m_account.Ints().Set(GetKeyForType(type), quantity);
    InvokeInventoryTypeChangedEvent(type, quantity, static_cast<std::int64_t>(quantity) - before, info);
    return quantity;
}

int GameAccountInventory::ModifyQuantity(InventoryTypeEnum type, int delta, const Info& info) {
    return SetQuantity(type, GetQuantity(type) + delta, info);
}

GameAccountDeferredInventory::GameAccountDeferredInventory(GameAccountInventory& inventory) : DeferredInventory(inventory) {
    AddDelegate({this, &GameAccountDeferredInventory::OnChanged});
}

void GameAccountDeferredInventory::OnChanged(InventoryTypeEnum type, std::int64_t quantity, std::int64_t, const Info& info) {
    ObservableChangedEvent.Raise(type, std::max<std::int64_t>(quantity, 0), info);
}

}  // namespace account
