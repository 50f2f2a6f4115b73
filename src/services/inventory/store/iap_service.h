#pragma once

#include "engine/base/date_time.h"
#include "kit/foundation/service_manager.h"
#include "services/inventory/store/purchasing_module.h"
#include "services/inventory/store/receipt_verificator.h"

namespace backend {
class IHttpRequestProvider;
}

namespace engine {
class Life;
}

namespace foundation {
class IFileSystem;
}

namespace framework {
class ITimeProvider;
}

namespace settings {
class IConnectivityService;
}

namespace inventory {

class DeferredPurchasesRepository;
struct ExchangeRates;
class ExchangeRatesRepositoryDataStore;
class ReceiptParser;

struct IapProductCallbackData {
    StoreProduct Product;
    inventory::OrderInfo OrderInfo;
    bool Deferred = false;  // whether the purchase waits for an approval, or did so within the last day
};

struct IapProductWithReasonCallbackData {
    std::optional<StoreProduct> Product;
    PurchaseFailureReason Reason{};
    bool Deferred = false;
};

struct IapProductWithPurchaseFailureDescriptionCallbackData {
    StoreProduct Product;
    std::string FailureDescription;  // the reason as the store words it
    bool DeferredPurchase = false;
};

// Hands out the goods for paid orders: of the purchase under way, and those that an earlier run has left.
class IOrderRecipient {
public:
    virtual ~IOrderRecipient() = default;

    // Completes a paid order for the verifier with what the recipient knows of it; none while the order has to wait.
    virtual std::optional<OrderInfo> TryAccept(const StoreProduct& product, const OrderInfo& order) const = 0;
    // Credits a paid order; true once the goods are saved for good, and only then is the order confirmed. Until then the recipient is
    // handed the same order again.
    virtual bool TryCredit(const IapProductCallbackData& paid, VerificationState verdict) = 0;
    // Whether the order's goods are credited already, in this run or an earlier one.
    virtual bool HasCredited(const OrderInfo& order) const = 0;
    // Called for an order that failed, also one of an earlier run.
    virtual void OnOrderFailed(const StoreProduct& product, const OrderInfo& order, PurchaseFailureReason reason) = 0;
};

class IIapUserIdProvider {
public:
    virtual ~IIapUserIdProvider() = default;

    virtual std::string GetUserId() const = 0;
    // Whether an order that was made for the player with this id belongs to the one who plays now. The transaction id is empty for
    // an order that is yet to be made.
    virtual bool IsPresent(const std::string& userId, const std::string& transactionId) const = 0;
};

// The game's one road to the phone's store: its prices, one purchase at a time, and the day's exchange rates. A paid order is
// judged by the verifier, credited by the recipient and confirmed with the store, in that order, so the game may end anywhere
// in between and finds the order again.
class IapService : public engine::Living, public foundation::IService {
public:
    struct Setup {
        backend::IHttpRequestProvider& requestProvider;
        settings::IConnectivityService& connectivityService;
        ExchangeRatesRepositoryDataStore& exchangeRatesRepository;
        const framework::ITimeProvider& timeService;
        PurchasingModule& purchasingModule;
        engine::Maybe<DeferredPurchasesRepository> deferredPurchaseRepository;
        std::string baseDomain;
    };

    // Who is told how a purchase goes. One that was deferred still completes or fails.
    struct PurchaseCallbacks {
        engine::Callback<const IapProductCallbackData&> completed;
        engine::Callback<const IapProductWithReasonCallbackData&> failed;
        engine::Callback<const IapProductCallbackData&> deferred;
    };

    explicit IapService(Setup setup) : m_setup(std::move(setup)) {}

    void RegisterReceiptVerificator(engine::Maybe<IiapReceiptVerificator> verifier) { m_receiptVerificator = verifier; }
    void SetUserIdProvider(engine::Maybe<const IIapUserIdProvider> provider) { m_userIdProvider = provider; }
    // Sets who hands out the goods. Without a recipient the callbacks of a purchase are trusted to credit it, and all other orders wait.
    void SetOrderRecipient(engine::Ref<IOrderRecipient> recipient) { m_recipient = std::move(recipient); }

    engine::Task<> Initialize();
    bool IsInitialized() const { return m_isInitialized; }

    // For a product that the store doesn't know, or hasn't told of yet, these return none, empty or 0.
    std::optional<StoreProduct> GetProduct(const std::string& id) const;
    std::string GetProductPriceString(const std::string& id) const { return GetProduct(id).value_or(StoreProduct{}).LocalizedPriceString; }
    double GetProductPrice(const std::string& id) const { return GetProduct(id).value_or(StoreProduct{}).LocalizedPrice; }

    // Whether the present player has to wait for a purchase or restore. A purchase that another player has begun on this device
    // doesn't count.
    bool IsPurchaseOrRestoreInProgress() const { return (m_purchase && IsOfPresentPlayer(m_purchase->userId, {})) || m_restore; }
    // Begins a purchase; false, and nobody is called, when it can't begin.
    bool PurchaseProduct(const std::string& productID, std::string purchaseContext, PurchaseCallbacks callbacks);
    // Waits no longer for the purchase that is under way, so that another can begin. Its order comes as one of an earlier run does.
    void LeavePurchase() { m_purchase.reset(); }
    bool RestoreProducts(engine::Callback<> complete, engine::Callback<> failed);
    engine::Task<VerificationState> AskForVerdict(StoreProduct product, OrderInfo order);
    // Has the store hand over once more what it has left open, also an order whose confirmation got lost.
    void AskForOpenOrders();

    // Whether paid orders are parked instead of being credited.
    bool ProcessPurchaseAsPending = false;
    void ConfirmPendingPurchasesManually();

    std::string ExchangeRatesUrl() const { return "https://exchange-rates." + m_setup.baseDomain + "/latest.json"; }
    const std::optional<ExchangeRates>& CurrencyExchangeRates() const;
    std::string AmazonUserId() const { return m_setup.purchasingModule.GetAmazonUserId(); }

    engine::Listeners<> OnInitializedEvent;
    engine::Listeners<> OnEventCompleted;  // raised after the initialisation, a verdict, a failed purchase or a restore
    engine::Listeners<const ExchangeRates&> OnExchangeRatesReceived;
    engine::Listeners<> OnFailedToReceiveExchangeRates;

    virtual void OnInitialized();
    void OnInitializeFailed(const std::exception& error);
    void OnOrderPending(const Order& order);
    void OnOrderDeferred(const Order& order);
    void OnPurchaseFailed(const std::optional<StoreProduct>& product, const OrderInfo& order, PurchaseFailureReason reason);
    void OnTransactionsRestored(bool success, const std::string& error);

protected:
    PurchasingModule& Module() const { return m_setup.purchasingModule; }

    // The next functions tell a game's own service what has happened, before the purchase's callbacks. An order of an earlier run
    // has no context.
    virtual void PurchaseCompleted(const IapProductCallbackData&, const std::string& /*purchaseContext*/, VerificationState) {}
    virtual void PurchaseFailed(const IapProductWithReasonCallbackData&) {}
    virtual void PurchaseDeferred(const StoreProduct&) {}
    virtual void RestoreComplete(bool /*success*/) {}
    virtual void FulfillPurchase(const IapProductCallbackData& paid) { Module().NotifyFulfillment(paid.OrderInfo); }

private:
    struct Purchase {
        std::string productId;
        std::string context;
        PurchaseCallbacks callbacks;
        std::string userId;  // the player who has begun the purchase; empty without an id provider
    };

    struct Restore {
        engine::Callback<> complete, failed;
    };

    bool IsOfPresentPlayer(const std::string& userId, const std::string& transactionId) const {
        return !m_userIdProvider || userId.empty() || m_userIdProvider->IsPresent(userId, transactionId);
    }
    bool IsAwaited(const StoreProduct& product) const { return m_purchase && m_purchase->productId == product.Definition.Id; }
    engine::Task<> AskSilentStore();
    std::optional<OrderInfo> TryAccept(const StoreProduct& product, const Order& order) const;
    engine::Task<> ReleaseParkedOrdersLater();
    engine::Task<> ProcessOrder(Order order);
    bool HandleVerdict(IapProductCallbackData paid, VerificationState verdict);
    bool WasDeferred(const StoreProduct& product, engine::Maybe<const OrderInfo> order);
    engine::Task<> RefreshExchangeRates();
    engine::Task<bool> TryFetchExchangeRates();

    const Setup m_setup;
    engine::Maybe<IiapReceiptVerificator> m_receiptVerificator;
    engine::Maybe<const IIapUserIdProvider> m_userIdProvider;
    engine::Ref<IOrderRecipient> m_recipient;

    bool m_isInitialized = false;
    std::optional<Purchase> m_purchase;
    std::optional<Restore> m_restore;
    engine::List<Order> m_pendingProducts;  // the orders that are parked instead of being credited
    // Transaction ids by which orders that the store reports twice are recognised. Confirmed ones are removed when the store is
    // asked for open orders again.
    engine::List<std::string> m_ordersUnderWay, m_confirmedOrders;
    engine::List<std::string> m_creditedOrders;  // the transaction ids of the orders that were credited in this run
};

struct IapServiceFactory {
    struct Parts {
        backend::IHttpRequestProvider& requestProvider;
        settings::IConnectivityService& connectivityService;
        const framework::ITimeProvider& timeService;
        foundation::IFileSystem& fileSystem;
        foundation::IFileSystem& encryptedFileSystem;
        const ReceiptParser& receiptParser;
        engine::Maybe<IiapReceiptVerificator> verifier;
        IStorePlatform& store;
        foundation::StoreVendor vendor;
        std::string baseDomain;
    };

    // Makes the purchase service with its standard parts, for a game that needs no others, and begins its initialisation.
    static IapService& Create(engine::Life& life, const Parts& parts);
};

}  // namespace inventory
