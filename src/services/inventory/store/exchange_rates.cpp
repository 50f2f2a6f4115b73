/*
 * Keeps the last exchange rates in a data store on the device and describes their form in data.
 * SetExchangeRates replaces the whole set and commits it at once, and ExchangeRates gives access
 * to what the store holds.
 */
#include "services/inventory/store/exchange_rates.h"

#include <fmt/format.h>

#include "engine/data/fields.h"

namespace inventory {

class ExchangeRatesDataStore : public foundation::DataStoreBase, public foundation::UnencryptedDataStoreAttribute {
public:
    static constexpr const char* k_typeName = "Quorvel.IAP.ExchangeRatesDataStore";

    // Empty until rates have been set or read from the device.
    std::optional<ExchangeRates> exchangeRates;

    void Describe(engine::Fields& f) override { f("exchangeRates", exchangeRates); }
};

std::string ExchangeRates::ToString() const {
    std::string text = fmt::format("timestamp {}\nbaseCurrency: {}\nfileName: {}\n", PublishedAt().ToText(), baseCurrency, fileName);
    if (!rates) return text;
    for (const auto& [code, rate] : *rates) text += fmt::format("currencyCode: {} rate: {}\n", code, rate);
    return text;
}

// IapService reads the server's answer through these names too, so changing one affects both the
// download and the stored rates.
void ExchangeRates::Describe(engine::Fields& f) { f("base", baseCurrency)("fileName", fileName)("rates", rates)("timestamp", timestamp); }

ExchangeRatesRepositoryDataStore::ExchangeRatesRepositoryDataStore(foundation::IFileSystem& fileSystem,
                                                                   foundation::IFileSystem& encryptedFileSystem)
    : m_dataStoreManager(fileSystem, encryptedFileSystem),
      m_dataStore(m_dataStoreManager.RegisterDeviceStorage<ExchangeRatesDataStore>()) {}

// A reference into the store: after SetExchangeRates it shows the new rates, which
// IapService::RefreshExchangeRates relies on.
const std::optional<ExchangeRates>& ExchangeRatesRepositoryDataStore::ExchangeRates() const { return m_dataStore->exchangeRates; }

// The type needs its namespace here, because inside the class the plain name means the method.
void ExchangeRatesRepositoryDataStore::SetExchangeRates(inventory::ExchangeRates rates) {
    m_dataStore->exchangeRates = std::move(rates);
    m_dataStoreManager.Commit(*m_dataStore);
}

}  // namespace inventory
