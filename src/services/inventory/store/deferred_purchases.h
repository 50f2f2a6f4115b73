#pragma once

#include "engine/base/date_time.h"
#include "kit/foundation/records/data_store_manager.h"
#include "services/inventory/store/store_platform.h"

namespace inventory {

class DeferredPurchasesDataStore;

struct ProductPurchaseDate {
    std::string id;
    engine::DateTime purchaseDateTime;
};

// A parser that finds no dates: a purchase counts from the moment in which the game hears of it.
class ReceiptParser {
public:
    // The dates of a receipt; empty for one that the parser can't read.
    engine::List<ProductPurchaseDate> TryParse(const std::string&) const { return {}; }
};

// Remembers for a day which products wait for an approval, so that their outcome can be told from that of a plain purchase.
class DeferredPurchasesRepository {
public:
    DeferredPurchasesRepository(foundation::IFileSystem& unencryptedFileSystem, foundation::IFileSystem& encryptedFileSystem,
                                const ReceiptParser& receiptParser);

    void AddOrUpdate(const StoreProduct& product, engine::DateTime purchaseTime);
    bool DetectAndRemoveDeferredPurchase(const StoreProduct& product, engine::Maybe<const OrderInfo> order, engine::DateTime dateTime);

private:
    const ReceiptParser& m_receiptParser;
    foundation::DataStoreManager m_dataStoreManager;
    const std::shared_ptr<DeferredPurchasesDataStore> m_dataStore;
};

}  // namespace inventory
