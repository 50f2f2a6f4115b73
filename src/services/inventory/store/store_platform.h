#pragma once

#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/task.h"

namespace engine {
class Fields;
}

namespace inventory {

enum class ProductType { Consumable, NonConsumable, Subscription, Unknown };

enum class PurchaseFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    ValidationFailure,
    StoreNotConnected,
    PurchaseMissing,
    Unknown
};

// What the game asks the store about.
struct ProductDefinition {
    std::string Id;
    std::string StoreSpecificId;
    ProductType Type{};

    bool operator==(const ProductDefinition&) const = default;
    void Describe(engine::Fields& f);
};

// What the device's store asks for a product.
struct StoreProduct {
    std::string IsoCurrencyCode;
    double LocalizedPrice = 0;
    std::string LocalizedPriceString;
    ProductDefinition Definition;
    bool AvailableToPurchase = true;

    void Describe(engine::Fields& f);
};

struct OrderInfo {
    std::string TransactionId;
    std::string Receipt;  // in the store's own form, as StandInStore::ReceiptOf shows
    std::string AppleSignedTransaction;
    // The game's own note on the order: the partner's event whose tickets come with it. Empty without any, none where nobody knows.
    std::optional<std::string> PromotionalEvent;

    void Describe(engine::Fields& f);
};

struct Order {
    engine::List<StoreProduct> Cart;
    OrderInfo Info;
    std::string AccountId;  // the player for whom the order was made; empty where the store wasn't told
};

// The phone's store. It answers in later frames, on the main thread, and reports a paid order again and again, in every run,
// until that is confirmed.
class IStorePlatform {
public:
    virtual ~IStorePlatform() = default;

    // The tasks of the store end with an error when they fail.
    virtual engine::Task<> InitialiseCloudServices(std::string environment) = 0;
    virtual engine::Task<> Connect() = 0;

    // The products that the app was shipped with.
    virtual engine::List<ProductDefinition> DefaultCatalogue() const = 0;
    virtual engine::Task<> FetchProducts(engine::List<ProductDefinition> definitions) = 0;
    // Finds a product among those that were fetched.
    virtual std::optional<StoreProduct> FindProduct(const std::string& id) const = 0;

    // Says whom the next orders are for; empty for one who has no id yet.
    virtual void SetAccountId(const std::string& accountId) = 0;
    virtual void Purchase(const StoreProduct& product) = 0;
    // The orders that are paid and not confirmed.
    virtual engine::Task<engine::List<Order>> FetchPurchases() = 0;
    virtual void Confirm(const Order& order) = 0;
    virtual void NotifyFulfillment(const std::string& transactionId) = 0;
    virtual engine::Task<> RestoreTransactions() = 0;

    engine::Listeners<const Order&> PurchasePending;   // the order is paid, and is to be credited
    engine::Listeners<const Order&> PurchaseDeferred;  // waits for somebody's approval
    engine::Listeners<const Order&, PurchaseFailureReason> PurchaseFailed;
};

}  // namespace inventory
