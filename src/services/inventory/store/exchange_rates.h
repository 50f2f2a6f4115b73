#pragma once

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "kit/foundation/records/data_store_manager.h"

namespace inventory {

class ExchangeRatesDataStore;

// How much of each currency a US dollar buys.
struct ExchangeRates {
    std::string baseCurrency;
    std::string fileName;
    std::optional<engine::OrderedMap<std::string, float>> rates;  // how much of each currency, by its ISO 4217 code
    std::int64_t timestamp = 0;                                   // in Unix seconds

    engine::DateTime PublishedAt() const { return engine::DateTime::FromUnixSeconds(timestamp); }
    std::string ToString() const;
    void Describe(engine::Fields& f);
};

// Keeps the latest rates on the device.
class ExchangeRatesRepositoryDataStore {
public:
    ExchangeRatesRepositoryDataStore(foundation::IFileSystem& fileSystem, foundation::IFileSystem& encryptedFileSystem);

    const std::optional<inventory::ExchangeRates>& ExchangeRates() const;
    void SetExchangeRates(inventory::ExchangeRates rates);

private:
    foundation::DataStoreManager m_dataStoreManager;
    const std::shared_ptr<ExchangeRatesDataStore> m_dataStore;
};

}  // namespace inventory
