/*
 * Carries calls from the purchase service to the phone's store and the store's reports back to the
 * service. Initialise comes first, as it subscribes to the store's events and sets the service
 * that the reports go to. Earlier orders found by FetchPurchases take the same way as a newly paid
 * one, through OnPurchasePending. Exceptions while fetching or restoring end here as a log entry,
 * a false result or a failed restore, whereas one from Connect leaves Initialise.
 */
#include "services/inventory/store/purchasing_module.h"

#include <cctype>

#include "engine/base/undo.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/build/plugin_manager.h"
#include "kit/foundation/log_utils.h"
#include "services/inventory/store/iap_service.h"

namespace inventory {

namespace {

class StorePurchasingPluginDefinition : public foundation::PluginDefinition {
public:
    static constexpr const char* k_typeName = "Quorvel.Plugins.StorePurchasingPluginDefinition";

    StorePurchasingPluginDefinition() : PluginDefinition("Store purchasing", foundation::PluginCategory::IAP) {}
};

const engine::Registered<StorePurchasingPluginDefinition> s_storePurchasingPlugin;

bool IsGuid(std::string_view text) {
    // The letter is unsigned because std::isxdigit is undefined for negative values. Texts of
    // another length, also empty ones, don't match.
    const auto fits = [](char mark, unsigned char letter) { return mark == '-' ? letter == '-' : std::isxdigit(letter) != 0; };
    return std::ranges::equal(std::string_view("xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx"), text, fits);
}

}  // namespace

engine::Task<> PurchasingModule::Initialise(IapService& iapService) {
    if (!m_store) co_return;
    // Subscribes on the first call only; a second subscription would report each order twice.
    if (!m_iapService) {
        m_store->PurchasePending.Add(this, &PurchasingModule::OnPurchasePending);
        m_store->PurchaseDeferred.Add(this, &PurchasingModule::OnPurchaseDeferred);
        m_store->PurchaseFailed.Add(this, &PurchasingModule::OnPurchaseFailed);
    }
    m_iapService = iapService;
    // Not awaited, so connecting goes on meanwhile and a failure reaches the service through
    // OnInitializeFailed.
    if (m_cloudServicesEnvironment) InitialiseCloudServices();

    co_await m_store->Connect();
    // Nobody waits for this fetch or looks at its result, so OnInitialized may run before the
    // products are known.
    FetchAdditionalProducts(m_store->DefaultCatalogue());
    m_iapService->OnInitialized();
    FetchPurchases();
}

engine::Task<> PurchasingModule::InitialiseCloudServices() {
    try {
        co_await m_store->InitialiseCloudServices(*m_cloudServicesEnvironment);
    } catch (const std::exception& error) {
        m_iapService->OnInitializeFailed(error);
    }
}

engine::Task<> PurchasingModule::FetchPurchases() {
    engine::List<Order> orders;
    try {
        orders = co_await m_store->FetchPurchases();
    } catch (const std::exception& error) {
        foundation::LogUtils::DebugLog(std::string("Earlier orders wait for the next start: ") + error.what());
    }
    // After a failed fetch the list is still empty and nothing is reported.
    for (const Order& order : orders) OnPurchasePending(order);
}

engine::Task<bool> PurchasingModule::FetchAdditionalProducts(engine::List<ProductDefinition> definitions) {
    m_productFetchInProgress = true;
    // Clears the flag on either way out, so that CanFetchAdditionalProducts doesn't stay false
    // after a failure.
    const engine::Undo ended([this] { m_productFetchInProgress = false; });
    try {
        co_await m_store->FetchProducts(std::move(definitions));
    } catch (const std::exception&) {
        co_return false;
    }
    co_return true;
}

void PurchasingModule::SetUserIdForPurchase(const std::string& userId) {
    using enum foundation::StoreVendor;
    // Apple takes only a GUID as account token, so an id such as "player42" becomes empty there,
    // while Google Play gets it unchanged.
    if (m_vendor == GooglePlay || m_vendor == Apple) m_store->SetAccountId(m_vendor == GooglePlay || IsGuid(userId) ? userId : "");
}

void PurchasingModule::PurchaseProduct(const std::string& id) {
    if (const auto product = GetProductWithID(id)) {
        m_store->Purchase(*product);
    } else {
        // The service hears of this before PurchaseProduct returns, and gets neither a product nor
        // an order.
        m_iapService->OnPurchaseFailed({}, {}, PurchaseFailureReason::ProductUnavailable);
    }
}

void PurchasingModule::NotifyFulfillment(const OrderInfo& order) {
    if (m_vendor == foundation::StoreVendor::Amazon) m_store->NotifyFulfillment(order.TransactionId);
}

engine::Task<> PurchasingModule::RestoreTransactions() {
    std::optional<std::string> problem;
    try {
        co_await m_store->RestoreTransactions();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    // Success depends on whether an exception came, not on its text, which may be empty.
    m_iapService->OnTransactionsRestored(!problem, problem.value_or(""));
}

void PurchasingModule::OnPurchasePending(const Order& order) { m_iapService->OnOrderPending(order); }

void PurchasingModule::OnPurchaseDeferred(const Order& order) { m_iapService->OnOrderDeferred(order); }

void PurchasingModule::OnPurchaseFailed(const Order& order, PurchaseFailureReason reason) {
    // An order with two products in its cart is reported twice, with the same order info.
    for (const StoreProduct& product : order.Cart) m_iapService->OnPurchaseFailed(product, order.Info, reason);
}

}  // namespace inventory
