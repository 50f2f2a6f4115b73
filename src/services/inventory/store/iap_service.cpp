/*
 * Takes purchases from the player's request to the store's confirmation, and keeps exchange rates
 * fresh. PurchaseProduct notes the one present purchase in m_purchase and calls the store module,
 * whose answers come back through the On... methods. A pending order passes through ProcessOrder,
 * which waits until it can be accepted, gets a verdict on it, has HandleVerdict credit it and only
 * then confirms it. Sets of transaction ids tell orders that are under way, confirmed or credited
 * apart, so that an order handed over twice isn't taken for a new one.
 */
#include "services/inventory/store/iap_service.h"

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/base/life.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/time/time_provider.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/inventory/store/deferred_purchases.h"
#include "services/inventory/store/exchange_rates.h"
#include "services/settings/connectivity_service.h"

namespace inventory {

namespace {

constexpr std::uint32_t k_exchangeRatesTimeoutSeconds = 5;
constexpr float k_secondsOfSilence = 10;

}  // namespace

engine::Task<> IapService::Initialize() {
    co_await Module().Initialise(*this);
    co_await RefreshExchangeRates();
}

void IapService::OnInitialized() {
    // Set before the events, since GetProduct and AskForOpenOrders do nothing without it and
    // listeners may call in at once. This method should run once, as each call starts another
    // endless AskSilentStore.
    m_isInitialized = true;
    AskSilentStore();
    OnInitializedEvent();
    OnEventCompleted.RaiseEach("OnEventCompleted");
}

// m_isInitialized stays as it was, so without an earlier success products, purchases and restores
// remain refused.
void IapService::OnInitializeFailed(const std::exception& error) {
    foundation::LogUtils::ErrorLog(std::string("IAP Service failed to initialise. ") + error.what(), true);
}

std::optional<StoreProduct> IapService::GetProduct(const std::string& id) const {
    return m_isInitialized ? Module().GetProductWithID(id) : std::nullopt;
}

bool IapService::PurchaseProduct(const std::string& productID, std::string purchaseContext, PurchaseCallbacks callbacks) {
    const std::optional<StoreProduct> product = GetProduct(productID);
    // False means that nothing has begun and no callback will run. After true, the outcome comes
    // through the callbacks, perhaps before this method returns.
    if (IsPurchaseOrRestoreInProgress() || !product || !product->AvailableToPurchase) return false;

    const std::string userId = m_userIdProvider ? m_userIdProvider->GetUserId() : "";
    // Noted before the store is called, so that an answer during the call already finds its
    // purchase.
    m_purchase = {productID, std::move(purchaseContext), std::move(callbacks), userId};
    const bool hasBegun = engine::Guarded("The store", [&] {
        if (m_userIdProvider) Module().SetUserIdForPurchase(userId);
        Module().PurchaseProduct(productID);
    });
    // A store that throws won't answer, so the purchase is ended here and doesn't block the next
    // one.
    if (!hasBegun) OnPurchaseFailed(product, {}, PurchaseFailureReason::Unknown);
    return true;
}

// While a purchase gets no answer from the store, asks now and then for open orders: the player may have paid, and only the answer
// got lost.
engine::Task<> IapService::AskSilentStore() {
    for (;;) {
        // The beat runs from the start of the loop, not from the purchase: one begun at second 7
        // is first asked about at second 10, after 3 seconds.
        co_await engine::GameSeconds(k_secondsOfSilence);
        if (m_purchase) AskForOpenOrders();
    }
}

void IapService::AskForOpenOrders() {
    if (!m_isInitialized) return;
    // Lets OnOrderPending take orders again that the store still reports as open, so that they can
    // be confirmed once more. m_creditedOrders is kept, and by it HandleVerdict knows them as
    // repeated.
    m_confirmedOrders.clear();
    Module().FetchPurchases();
}

void IapService::OnOrderPending(const Order& order) {
    const std::string& id = order.Info.TransactionId;
    // The store may report an order again while it is being processed or after it was confirmed;
    // both are ignored.
    if (m_ordersUnderWay.Contains(id) || m_confirmedOrders.Contains(id)) return;
    m_ordersUnderWay.Add(id);
    if (ProcessPurchaseAsPending) {
        m_pendingProducts.Add(order);
        // Each parked order starts its own wait. The first to end takes the whole list, and the
        // others find it empty.
        ReleaseParkedOrdersLater();
    } else {
        ProcessOrder(order);
    }
}

engine::Task<> IapService::ReleaseParkedOrdersLater() {
    while (ProcessPurchaseAsPending) co_await engine::NextFrame();
    ConfirmPendingPurchasesManually();
}

void IapService::ConfirmPendingPurchasesManually() {
    // The list is emptied before the loop, so orders parked in the meantime go into a new list and
    // don't disturb this one.
    for (const Order& order : std::exchange(m_pendingProducts, {})) ProcessOrder(order);
}

// The order as it may be credited to the present player; none while it has to wait. The order of a player who has signed out waits
// until he is back, and nobody else gets it.
std::optional<OrderInfo> IapService::TryAccept(const StoreProduct& product, const Order& order) const {
    if (!IsOfPresentPlayer(order.AccountId, order.Info.TransactionId)) return {};
    if (m_recipient) return m_recipient->TryAccept(product, order.Info);
    // Without a recipient, only the product of the present purchase has someone to get it; other
    // orders go on waiting.
    return IsAwaited(product) ? std::optional(order.Info) : std::nullopt;
}

// The order is taken by value because the coroutine can outlive the caller's reference, such as
// one into the list of parked orders.
engine::Task<> IapService::ProcessOrder(Order order) {
    bool isCredited = true;
    for (const StoreProduct& product : order.Cart) {
        std::optional<OrderInfo> accepted;
        VerificationState verdict{};
        do {
            while (!(accepted = TryAccept(product, order))) co_await engine::NextFrame();
            verdict = co_await AskForVerdict(product, *accepted);
        } while (!TryAccept(product, order));  // during the verdict another player may have signed in, or the recipient become busy
        // One product that isn't credited holds back the whole order: with true for the first and
        // false for the second, it isn't confirmed. The &= still handles each product.
        isCredited &= HandleVerdict({product, *accepted}, verdict);
    }
    // Removed before the return, so that an uncredited order is processed anew when the store
    // hands it over again.
    m_ordersUnderWay.Remove(order.Info.TransactionId);
    if (!isCredited) co_return;
    // Both ids are noted before the store hears of it, so an echo of the order during the
    // confirmation is ignored.
    m_confirmedOrders.Add(order.Info.TransactionId);
    m_creditedOrders.Add(order.Info.TransactionId);
    Module().ConfirmPurchase(order);
}

engine::Task<VerificationState> IapService::AskForVerdict(StoreProduct product, OrderInfo order) {
    if (!m_receiptVerificator) co_return VerificationState::PASSED;
    engine::TaskSource<VerificationState> answer;
    auto take = [answer](VerificationState state, int) mutable {
        // The first answer counts. If the verifier calls back and then throws, the call in the
        // catch block changes nothing.
        if (!answer.IsCompleted()) answer.SetResult(state);
    };
    try {
        co_await m_receiptVerificator->VerifyPurchase(std::move(product), std::move(order), take);
    } catch (const std::exception& error) {
        // The verifier has thrown, so it won't call back.
        foundation::LogUtils::WarningLog(std::string("An order could not be judged: ") + error.what());
        take(VerificationState::NOT_VERIFIED, 0);
    }
    // The verifier's task may end before it calls back, so the verdict is awaited separately.
    co_return co_await answer.GetTask();
}

bool IapService::HandleVerdict(IapProductCallbackData paid, VerificationState verdict) {
    // The store may hand over an old order again while the player is buying the same pack once more. Then it isn't the answer to
    // his present purchase.
    const bool isRepeated =
        m_creditedOrders.Contains(paid.OrderInfo.TransactionId) || (m_recipient && m_recipient->HasCredited(paid.OrderInfo));
    // The purchase is taken out before any listener or callback runs, so one that they begin isn't
    // wiped afterwards.
    const std::optional<Purchase> purchase =
        !isRepeated && IsAwaited(paid.Product) ? std::exchange(m_purchase, std::nullopt) : std::nullopt;
    const PurchaseCallbacks callbacks = purchase ? purchase->callbacks : PurchaseCallbacks{};
    // Asked once and kept, because the question removes the record and a second one would get
    // false.
    paid.Deferred = WasDeferred(paid.Product, paid.OrderInfo);

    // With a recipient this starts as false and stays so if TryCredit throws; ProcessOrder then
    // leaves the order unconfirmed.
    bool isCredited = purchase && !m_recipient;
    if (m_recipient) engine::Guarded("Crediting a purchase", [&] { isCredited = m_recipient->TryCredit(paid, verdict); });
    if (isCredited) engine::Guarded("Fulfilling a purchase", [&] { FulfillPurchase(paid); });

    // Only FAILED is reported as a failure. NOT_VERIFIED, which AskForVerdict gives when the
    // verifier throws, goes out as completed, with the verdict beside it.
    if (verdict == VerificationState::FAILED) {
        const IapProductWithReasonCallbackData failure{paid.Product, PurchaseFailureReason::SignatureInvalid, paid.Deferred};
        PurchaseFailed(failure);
        callbacks.failed(failure);
    } else {
        PurchaseCompleted(paid, purchase ? purchase->context : "", verdict);
        callbacks.completed(paid);
    }
    OnEventCompleted.RaiseEach("OnEventCompleted");
    return isCredited;
}

// Whether the purchase had to wait for an approval. Only analytics want to know, so an error here is just logged.
bool IapService::WasDeferred(const StoreProduct& product, engine::Maybe<const OrderInfo> order) {
    bool wasDeferred = false;
    if (const auto repository = m_setup.deferredPurchaseRepository) {
        engine::Guarded("Deferred purchases",
                        [&] { wasDeferred = repository->DetectAndRemoveDeferredPurchase(product, order, m_setup.timeService.UtcNow()); });
    }
    return wasDeferred;
}

void IapService::OnOrderDeferred(const Order& order) {
    for (const StoreProduct& product : order.Cart) {
        PurchaseDeferred(product);
        // The purchase stays in m_purchase, as its outcome is still to come. The callbacks are
        // copied because a listener may change it.
        const PurchaseCallbacks callbacks = IsAwaited(product) ? m_purchase->callbacks : PurchaseCallbacks{};
        callbacks.deferred({product, order.Info, true});
        // WasDeferred looks for this record when the order is completed or fails.
        if (m_setup.deferredPurchaseRepository) m_setup.deferredPurchaseRepository->AddOrUpdate(product, m_setup.timeService.UtcNow());
    }
}

void IapService::OnPurchaseFailed(const std::optional<StoreProduct>& product, const OrderInfo& order, PurchaseFailureReason reason) {
    // The recipient hears of failures for other orders too, so this comes before the check for the
    // present purchase.
    if (product && m_recipient) m_recipient->OnOrderFailed(*product, order, reason);
    // The failed order may be one of an earlier run, and not that of the present purchase.
    if (!m_purchase || (product && !IsAwaited(*product))) return;
    const std::string line = product ? "Purchase failed: " + product->Definition.Id + "\n" : "";
    foundation::LogUtils::ErrorLog(fmt::format("OnPurchaseFailed() called!\n{}{}\n", line, engine::EnumName(reason)), true);

    // Taken out before the store is asked and the callbacks run, so a second failure report ends
    // at the check above.
    const Purchase purchase = *std::exchange(m_purchase, std::nullopt);
    // In these three cases an order may have been paid without the game knowing, so the store is asked for open orders. That
    // happens only after a purchase: a store that refuses confirmations would otherwise be asked for ever.
    using enum PurchaseFailureReason;
    if (reason == ExistingPurchasePending || reason == DuplicateTransaction || reason == ValidationFailure) AskForOpenOrders();
    const IapProductWithReasonCallbackData failure{product, reason, product && WasDeferred(*product, {})};
    PurchaseFailed(failure);
    purchase.callbacks.failed(failure);
    OnEventCompleted.RaiseEach("OnEventCompleted");
}

bool IapService::RestoreProducts(engine::Callback<> complete, engine::Callback<> failed) {
    if (!m_isInitialized || IsPurchaseOrRestoreInProgress()) return false;
    // Stored before the call, so that an answer during it finds the callbacks.
    m_restore = {std::move(complete), std::move(failed)};
    Module().RestoreTransactions();
    return true;
}

void IapService::OnTransactionsRestored(bool success, const std::string&) {
    // Taken out first, so that a listener may begin another restore. When nobody asked for this
    // one, only the events are raised.
    const auto restore = std::exchange(m_restore, std::nullopt);
    RestoreComplete(success);
    if (restore) (success ? restore->complete : restore->failed)();
    OnEventCompleted.RaiseEach("OnEventCompleted");
}

const std::optional<ExchangeRates>& IapService::CurrencyExchangeRates() const { return m_setup.exchangeRatesRepository.ExchangeRates(); }

engine::Task<> IapService::RefreshExchangeRates() {
    // Refers to the repository's own value, so after a successful fetch it shows the new rates
    // without being read again.
    const std::optional<ExchangeRates>& rates = CurrencyExchangeRates();
    // The day counts from publication, not from the download: rates with timestamp 86400 are valid
    // until just before 172800. If the fetch for outdated rates fails, the failure event is raised
    // although the old ones are still stored.
    const bool areValid = rates && m_setup.timeService.UtcNow() < rates->PublishedAt() + engine::TimeSpan::Days(1);
    if (areValid || co_await TryFetchExchangeRates()) {
        OnExchangeRatesReceived(*rates);
    } else {
        OnFailedToReceiveExchangeRates();
    }
}

engine::Task<bool> IapService::TryFetchExchangeRates() {
    backend::HttpRequestBuilder request;
    request.Get().WithUrl(ExchangeRatesUrl()).WithTimeoutSeconds(k_exchangeRatesTimeoutSeconds);
    std::optional<backend::HttpResponse> response;
    try {
        response = co_await m_setup.requestProvider.SendRequest(request.Build());
    } catch (const std::exception& error) {
        foundation::LogUtils::WarningLog(error.what());
    }
    // Comes before the early returns, so that the connectivity service hears of each outcome; null
    // stands for a request that threw.
    m_setup.connectivityService.ProcessResponse(request, response ? &*response : nullptr, 0);
    if (!response) co_return false;
    if (!response->Success()) {
        foundation::LogUtils::WarningLog("The exchange rates can't be fetched: " + response->ErrorResultString);
        co_return false;
    }

    try {
        auto rates = foundation::Json::Deserialize<ExchangeRates>(response->Body);
        // An answer without rates is refused before it can replace those in the repository.
        if (!rates.rates) co_return false;
        m_setup.exchangeRatesRepository.SetExchangeRates(std::move(rates));
    } catch (const engine::DataError&) {
        co_return false;
    }
    co_return true;
}

IapService& IapServiceFactory::Create(engine::Life& life, const Parts& parts) {
    auto& service = life.New<IapService>(IapService::Setup{
        .requestProvider = parts.requestProvider,
        .connectivityService = parts.connectivityService,
        .exchangeRatesRepository = life.New<ExchangeRatesRepositoryDataStore>(parts.fileSystem, parts.encryptedFileSystem),
        .timeService = parts.timeService,
        .purchasingModule = life.New<PurchasingModule>(parts.store, parts.vendor),
        .deferredPurchaseRepository =
            life.New<DeferredPurchasesRepository>(parts.fileSystem, parts.encryptedFileSystem, parts.receiptParser),
        .baseDomain = parts.baseDomain,
    });
    // The verificator has to be in place before Initialize lets orders in, as AskForVerdict gives
    // PASSED to all of them without one.
    service.RegisterReceiptVerificator(parts.verifier);
    // Not awaited: the service is returned while the store may still be starting, and until
    // OnInitialized it offers no products.
    service.Initialize();
    return service;
}

}  // namespace inventory
