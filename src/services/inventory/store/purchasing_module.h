#pragma once

#include "engine/base/ref.h"
#include "services/inventory/store/store_platform.h"

namespace foundation {
enum class StoreVendor;
}

namespace inventory {

class IapService;

// Stands between the purchase service and the phone's store. On a device without one it is never initialised.
class PurchasingModule : public engine::Living {
public:
    // With the name of an environment the store's cloud services are started too.
    PurchasingModule(engine::Maybe<IStorePlatform> store, foundation::StoreVendor vendor,
                     std::optional<std::string> cloudServicesEnvironment = {})
        : m_store(store), m_vendor(vendor), m_cloudServicesEnvironment(std::move(cloudServicesEnvironment)) {}

    foundation::StoreVendor Vendor() const { return m_vendor; }

    engine::Task<> Initialise(IapService& iapService);

    // The products that the app was shipped with.
    engine::List<ProductDefinition> DefaultCatalogue() const {
        return m_store ? m_store->DefaultCatalogue() : engine::List<ProductDefinition>{};
    }
    std::optional<StoreProduct> GetProductWithID(const std::string& id) const { return m_store->FindProduct(id); }
    bool CanFetchAdditionalProducts() const { return !m_productFetchInProgress; }
    // Asks the store about more products; false when the fetch failed.
    engine::Task<bool> FetchAdditionalProducts(engine::List<ProductDefinition> definitions);

    void SetUserIdForPurchase(const std::string& userId);
    void PurchaseProduct(const std::string& id);
    // Fetches the orders that are paid and not confirmed.
    engine::Task<> FetchPurchases();
    void ConfirmPurchase(const Order& order) { m_store->Confirm(order); }
    // Tells the store that the goods were handed out. Only Amazon's wants to know.
    void NotifyFulfillment(const OrderInfo& order);
    engine::Task<> RestoreTransactions();
    std::string GetAmazonUserId() const { return {}; }

private:
    engine::Task<> InitialiseCloudServices();
    void OnPurchasePending(const Order& order);
    void OnPurchaseDeferred(const Order& order);
    void OnPurchaseFailed(const Order& order, PurchaseFailureReason reason);

    const engine::Maybe<IStorePlatform> m_store;
    const foundation::StoreVendor m_vendor;
    const std::optional<std::string> m_cloudServicesEnvironment;
    engine::Ref<IapService> m_iapService;
    bool m_productFetchInProgress = false;
};

}  // namespace inventory
