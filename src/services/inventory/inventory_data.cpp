#include "services/inventory/inventory_data.h"

#include "engine/data/fields.h"

namespace inventory {

void InventoryData::Describe(engine::Fields& f) {
    f("InventoryVersion", m_inventoryVersion)("LastSyncTime", m_lastSyncTime)("HasBeenFetched", m_hasBeenFetched);
    f("UnansweredUpload", m_unansweredUpload);
}

}  // namespace inventory
