#include "services/inventory/inventory_data.h"

#include "engine/data/fields.h"

namespace inventory {

// How many earlier uploads are remembered. The backend takes the first upload that arrives, so the oldest ones matter most.
static constexpr std::size_t k_mostEarlierUploads = 10;

std::vector<InventoryRequestModel> InventoryData::UnansweredUploads() const {
    std::vector<InventoryRequestModel> uploads = m_earlierUploads;
    if (!m_unansweredUpload.items.empty()) uploads.push_back(m_unansweredUpload);
    return uploads;
}

void InventoryData::AddUnansweredUpload(InventoryRequestModel upload) {
    std::vector<InventoryRequestModel> earlier = UnansweredUploads();
    std::erase(earlier, upload);
    if (earlier.size() > k_mostEarlierUploads) earlier.pop_back();
    SetField(m_earlierUploads, std::move(earlier), "EarlierUploads");
    SetField(m_unansweredUpload, std::move(upload), "UnansweredUpload");
}

void InventoryData::ForgetUnansweredUploads() {
    SetField(m_earlierUploads, {}, "EarlierUploads");
    SetField(m_unansweredUpload, {}, "UnansweredUpload");
}

void InventoryData::Describe(engine::Fields& f) {
    f("InventoryVersion", m_inventoryVersion)("LastSyncTime", m_lastSyncTime)("HasBeenFetched", m_hasBeenFetched);
    f("UnansweredUpload", m_unansweredUpload)("EarlierUploads", m_earlierUploads);
}

}  // namespace inventory
