#include "account/inventory_items.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"

namespace account {

bool IsTimedUnlimitedInventoryType(InventoryTypeEnum type) {
    return type >= InventoryTypeEnum::PreGameBoostLineBomb && type <= InventoryTypeEnum::PreGameBoostTargetBomb;
}

std::string InventoryItem::ItemName() const { return std::string(engine::EnumName(m_inventoryType)); }

void InventoryItem::Describe(engine::Fields& f) {
    ItemAmount::Describe(f);
    f("InventoryType", m_inventoryType, engine::FieldStyle::ByName);
}

std::string TimedInventoryItem::ItemName() const { return std::string(engine::EnumName(m_inventoryType)); }

void TimedInventoryItem::Describe(engine::Fields& f) {
    ItemDuration::Describe(f);
    f("InventoryType", m_inventoryType, engine::FieldStyle::ByName);
}

}  // namespace account
