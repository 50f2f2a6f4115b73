#pragma once

#include "engine/base/date_time.h"
#include "kit/foundation/records/data_store_base.h"
#include "services/inventory/inventory_models.h"

namespace inventory {

// Which of the backend's versions the inventory on this device stands on.
class InventoryData : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.GameManager.PersistentData.InventoryData";

    std::int64_t InventoryVersion() const { return m_inventoryVersion; }
    void SetInventoryVersion(std::int64_t version) { SetField(m_inventoryVersion, version, "InventoryVersion"); }
    // When the backend's version was last recorded, by the device's clock.
    engine::DateTime LastSyncTime() const { return m_lastSyncTime; }
    void SetLastSyncTime(engine::DateTime time) { SetField(m_lastSyncTime, time, "LastSyncTime"); }
    bool HasBeenFetched() const { return m_hasBeenFetched; }
    void SetHasBeenFetched(bool hasBeenFetched) { SetField(m_hasBeenFetched, hasBeenFetched, "HasBeenFetched"); }

    // The last upload to which no answer came. The backend may have taken it all the same.
    const InventoryRequestModel& UnansweredUpload() const { return m_unansweredUpload; }
    void SetUnansweredUpload(InventoryRequestModel upload) { SetField(m_unansweredUpload, std::move(upload), "UnansweredUpload"); }

    void Describe(engine::Fields& f) override;

private:
    std::int64_t m_inventoryVersion = 0;
    engine::DateTime m_lastSyncTime;
    bool m_hasBeenFetched = false;
    InventoryRequestModel m_unansweredUpload;
};

}  // namespace inventory
