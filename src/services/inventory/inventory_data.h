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

    // The uploads since that version. None had an answer, but the backend may have taken one of them all the same.
    std::vector<InventoryRequestModel> UnansweredUploads() const;
    void AddUnansweredUpload(InventoryRequestModel upload);
    void ForgetUnansweredUploads();

    void Describe(engine::Fields& f) override;

private:
    std::int64_t m_inventoryVersion = 0;
    engine::DateTime m_lastSyncTime;
    bool m_hasBeenFetched = false;
    InventoryRequestModel m_unansweredUpload;  // the latest upload without an answer
    std::vector<InventoryRequestModel> m_earlierUploads;
};

}  // namespace inventory
