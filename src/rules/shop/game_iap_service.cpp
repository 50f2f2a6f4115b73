#include "rules/shop/game_iap_service.h"

#include "engine/app/preferences.h"
#include "engine/base/waits.h"
#include "kit/foundation/log_utils.h"
#include "rules/shop/sales_settings_model.h"
#include "rules/shop/shop_settings_model.h"
#include "services/backend/game_manager_service.h"
#include "services/inventory/store/exchange_rates.h"
#include "services/settings/iremote_settings_service.h"

namespace shop {

static constexpr int k_firstPauseSeconds = 10, k_longestPauseSeconds = 600;

void GameIapService::OnInitialized() {
    inventory::IapService::OnInitialized();
    RequestFetch();
    m_remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &GameIapService::RequestFetch);
}

void GameIapService::RequestFetch() {
    m_requestFetchUnfetchedProducts = true;
    Update();
}

void GameIapService::Update() {
    if (!m_requestFetchUnfetchedProducts || m_fetchingUnfetchedProducts || !Module().CanFetchAdditionalProducts()) return;
    m_requestFetchUnfetchedProducts = false;
    FetchUnfetchedProducts();
}

engine::Task<> GameIapService::FetchUnfetchedProducts() {
    engine::List<inventory::ProductDefinition> definitions = BuildCatalogue();
    std::erase_if(definitions, [this](const inventory::ProductDefinition& definition) { return GetProduct(definition.Id).has_value(); });
    if (definitions.empty()) co_return;
    m_fetchingUnfetchedProducts = true;
    const bool hasAnswered = co_await Module().FetchAdditionalProducts(definitions);
    m_fetchingUnfetchedProducts = false;
    if (hasAnswered) {
        m_missingInStore.clear();
        for (const inventory::ProductDefinition& definition : definitions) {
            if (!GetProduct(definition.Id)) m_missingInStore.Add(definition.Id);
        }
        co_return;
    }
    foundation::LogUtils::WarningLog("[GameIapService] OnFetchFailed");
    co_await engine::GameSeconds(k_firstPauseSeconds);
    RequestFetch();
}

bool GameIapService::IsInCatalogue(const std::string& productID) const {
    return std::ranges::count(BuildCatalogue(), productID, &inventory::ProductDefinition::Id) > 0;
}

engine::List<inventory::ProductDefinition> GameIapService::BuildCatalogue() const {
    engine::List<inventory::ProductDefinition> definitions = Module().DefaultCatalogue();
    const auto add = [&](const ShopItem& item) {
        const std::string& id = item.ProductID(Vendor());
        if (id.empty()) return;  // the item is sold in other stores only; this store would refuse a request that contains it
        const inventory::ProductDefinition definition{id, id, inventory::ProductType::Consumable};
        if (!definitions.Contains(definition)) definitions.Add(definition);
    };
    if (const auto model = m_remoteSettingsService.GetDataModelCopy<ShopSettingsModel>()) {
        std::ranges::for_each(model->packs, add);
        std::ranges::for_each(model->bundles, add);
    }
    if (const auto model = m_remoteSettingsService.GetDataModelCopy<SalesSettingsModel>()) {
        for (const SaleBundle* bundle : model->GetAllSaleBundles()) add(*bundle);
    }
    return definitions;
}

std::optional<std::string> GameIapService::TryGetProductPriceString(const std::string& productID) const {
    const auto product = AllProductsFetched() ? GetProduct(productID) : std::nullopt;
    return product ? std::optional(product->LocalizedPriceString) : std::nullopt;
}

std::optional<double> GameIapService::ConvertCurrency(const std::string& originalType, double value,
                                                      const std::string& destinationType) const {
    if (originalType.empty())
        foundation::LogUtils::ErrorLog("Error: original error code for currency conversion is null or empty, falling back to USD", true);
    const std::optional<double> rate = GetRateForConversion(originalType.empty() ? CurrencyCode_USD : originalType, destinationType);
    return rate > 0 ? std::optional(value * *rate) : std::nullopt;
}

std::optional<double> GameIapService::GetRateForConversion(const std::string& originalType, const std::string& destinationType) const {
    if (!IsInitialized()) return {};
    if (originalType == destinationType) return 1;

    const std::optional<inventory::ExchangeRates>& stored = CurrencyExchangeRates();
    if (!stored || !stored->rates) {
        foundation::LogUtils::ErrorLog(
            stored ? "iapService.CurrencyExchangeRates.rates is null" : "iapService.CurrencyExchangeRates is null", true);
        return {};
    }
    const float* const perDollar = stored->rates->Find(originalType);
    if (!perDollar || *perDollar == 0 || destinationType != CurrencyCode_USD) return {};
    return 1.0 / *perDollar;
}

static std::string SuccessorKeyOf(const std::string& userId) { return "SuccessorOf_" + engine::ToLower(userId); }

GmIapUserIdProvider::GmIapUserIdProvider(backend::GameManagerService& gmService, engine::Preferences& preferences,
                                         const engine::IDeviceClock& clock)
    : m_preferences(preferences), m_clock(clock), m_userId(gmService.Id()), m_isNewlyInstalled(m_userId.empty()) {
    gmService.OnIdChanged.Add(this, &GmIapUserIdProvider::OnIdChanged);
}

// Notes who has taken the former player's place on this device. After a sign-out there is no id at first, and nobody is noted, as
// that player may come back.
void GmIapUserIdProvider::OnIdChanged(const std::string& userId) {
    const std::string former = std::exchange(m_userId, userId);
    if (former.empty() || former == userId) return;
    m_preferences.Set(SuccessorKeyOf(former), userId);
    m_preferences.Save();
    m_preferences.WaitForDevice();
}

// Whether the order is for the present player. Letter case doesn't count, because stores that keep ids as numbers return them in
// another case.
bool GmIapUserIdProvider::IsPresent(const std::string& userId, const std::string& transactionId) const {
    if (m_userId.empty()) return false;
    if (engine::IsSameIgnoringCase(userId, m_userId)) return true;
    if (m_preferences.Has(SuccessorKeyOf(userId))) return SuccessorOf(userId, m_preferences) == m_userId;
    return !transactionId.empty() && HasWaitedInVain(transactionId);
}

std::string GmIapUserIdProvider::SuccessorOf(const std::string& userId, const engine::Preferences& preferences) {
    return preferences.GetText(SuccessorKeyOf(userId));
}

// Whether the order of an unknown player has waited long enough. If that player has deleted his game, the store reports the order
// as soon as the new game has started; he has a day to sign in. Otherwise it probably belongs to somebody who will get it on his
// own device. The time counts for each order by itself, as he may buy more often.
bool GmIapUserIdProvider::HasWaitedInVain(const std::string& transactionId) const {
    const auto afterInstallation = engine::TimeSpan::Days(1), elsewhere = engine::TimeSpan::Days(7);
    const std::string key = "OrderWaits_" + transactionId;
    const engine::DateTime now = m_clock.UtcNow();
    const auto end = engine::DateTime::Parse(m_preferences.GetText(key));
    if (end && *end - now <= elsewhere) return now > *end;  // a later end was chosen while the phone's clock was ahead
    m_preferences.Set(key, (now + (m_isNewlyInstalled ? afterInstallation : elsewhere)).ToText());
    m_preferences.Save();
    return false;
}

engine::Task<> DeferredGameIapService::Connect() {
    const engine::Task<bool> attempt = TryConnect();
    RepeatUntilConnected(attempt);
    co_await engine::WhenAny(attempt, engine::Delay(m_clock, engine::TimeSpan::Seconds(k_firstPauseSeconds)));
}

engine::Task<bool> DeferredGameIapService::TryConnect() {
    try {
        co_await m_service.Initialize();
    } catch (const std::exception& error) {
        foundation::LogUtils::WarningLog(std::string("The store can't be reached and is asked again later: ") + error.what());
        co_return false;
    }
    co_return true;
}

engine::Task<> DeferredGameIapService::RepeatUntilConnected(engine::Task<bool> attempt) {
    for (int pause = k_firstPauseSeconds; !co_await attempt; pause = std::min(2 * pause, k_longestPauseSeconds)) {
        co_await engine::Delay(m_clock, engine::TimeSpan::Seconds(pause));
        attempt = TryConnect();
    }
}

}  // namespace shop
