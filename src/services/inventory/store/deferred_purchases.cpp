/*
 * Records when a product's purchase was deferred and later tells whether a purchase of that
 * product followed within a day. AddOrUpdate writes the time to a store on the device, and
 * DetectAndRemoveDeferredPurchase compares it with the date of the purchase and takes it out.
 */
#include "services/inventory/store/deferred_purchases.h"

#include "engine/data/fields.h"

namespace inventory {

struct DeferredPurchases {
    static constexpr int k_daysValidFor = 1;

    // The time of the deferral by product id, so a product has one at most.
    engine::OrderedMap<std::string, engine::DateTime> DeferredPurchaseTimes;

    void Describe(engine::Fields& f) { f("DeferredPurchaseTimes", DeferredPurchaseTimes); }
};

class DeferredPurchasesDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.IAP.DeferredPurchasesDataStore";

    DeferredPurchases deferredPurchases;

    void Describe(engine::Fields& f) override { f("deferredPurchases", deferredPurchases); }
};

// The manager has to be declared before m_dataStore in the class, as members are built in that
// order and the store comes from the manager.
DeferredPurchasesRepository::DeferredPurchasesRepository(foundation::IFileSystem& unencryptedFileSystem,
                                                         foundation::IFileSystem& encryptedFileSystem, const ReceiptParser& receiptParser)
    : m_receiptParser(receiptParser),
      m_dataStoreManager(unencryptedFileSystem, encryptedFileSystem),
      m_dataStore(m_dataStoreManager.RegisterDeviceStorage<DeferredPurchasesDataStore>()) {}

void DeferredPurchasesRepository::AddOrUpdate(const StoreProduct& product, engine::DateTime purchaseTime) {
    m_dataStore->deferredPurchases.DeferredPurchaseTimes.Set(product.Definition.Id, purchaseTime);
    m_dataStoreManager.Commit(*m_dataStore);
}

bool DeferredPurchasesRepository::DetectAndRemoveDeferredPurchase(const StoreProduct& product, engine::Maybe<const OrderInfo> order,
                                                                  engine::DateTime dateTime) {
    const std::string& id = product.Definition.Id;
    auto& times = m_dataStore->deferredPurchases.DeferredPurchaseTimes;
    if (!times.Contains(id)) return false;
    if (order) {
        const auto dates = m_receiptParser.TryParse(order->Receipt);
        // The receipt's own date for this product goes before the time passed in. With no such
        // date, the passed time stands.
        if (const auto own = std::ranges::find(dates, id, &ProductPurchaseDate::id); own != dates.end()) dateTime = own->purchaseDateTime;
    }

    // The limit itself still counts: for a deferral on Monday at 10:00, a purchase on Tuesday at
    // 10:00 is valid and one a second later is not.
    const bool isValid = times.At(id) + engine::TimeSpan::Days(DeferredPurchases::k_daysValidFor) >= dateTime;
    times.Remove(id);
    if (isValid) m_dataStoreManager.Commit(*m_dataStore);
    return isValid;
}

}  // namespace inventory
