#include "rules/shop/shop_service.h"

#include "kit/foundation/files/staged_file_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account.h"
#include "rules/analytics/signals/shop_signals.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/inventory/game_iap_service.h"
#include "services/settings/iremote_settings_service.h"

namespace shop {

namespace {

// Saved together with the goods, so an order whose confirmation got lost isn't credited again.
std::string CreditedTag(const inventory::OrderInfo& order) { return "ORDER_" + order.TransactionId; }

int GetCoinsAdded(const ShopItem& item) {
    int coins = 0;
    for (const ShopItemPayout& payout : item.payouts) coins += payout.Type() == account::InventoryTypeEnum::Money ? payout.quantity : 0;
    return coins;
}

}  // namespace

ShopService::ShopService(const Setup& setup) : m_setup(setup) {
    CacheShopSettingsModel();
    AddItemSource([this] { return m_shopSettingsModel.GetAllShopItems(); });
    setup.remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &ShopService::CacheShopSettingsModel);
    setup.gameIapService.SetOrderRecipient(*this);
}

void ShopService::CacheShopSettingsModel() {
    m_shopSettingsModel = m_setup.remoteSettingsService.GetDataModelCopy<ShopSettingsModel>().value_or(ShopSettingsModel{});
}

engine::List<ShopItemPtr> ShopService::GetAllAvailableShopItems() const {
    engine::List<ShopItemPtr> items = m_shopSettingsModel.GetAllShopItems();
    const auto& package = m_setup.prerequisitePackageProviderService.DefaultPackage();
    std::erase_if(items, [&](const ShopItemPtr& item) { return !item->prerequisites.CheckPrerequisites(package); });
    return items;
}

bool ShopService::ArePrerequisitesMet(const framework::PrerequisiteCollection& prerequisites) const {
    return prerequisites.CheckPrerequisites(m_setup.prerequisitePackageProviderService.DefaultPackage());
}

const std::string& ShopService::ProductID(const ShopItem& item) const { return item.ProductID(m_setup.gameIapService.Vendor()); }

bool ShopService::DoesProductExist(const std::string& productId) const { return m_setup.gameIapService.GetProduct(productId).has_value(); }

std::optional<std::string> ShopService::TryGetProductPriceString(const std::string& productId) const {
    return m_setup.gameIapService.TryGetProductPriceString(productId);
}

bool ShopService::PurchaseProduct(ShopItemPtr shopItem, account::RewardContextProvider context, IPurchaseObserver& observer) {
    if (m_setup.gameIapService.IsPurchaseOrRestoreInProgress()) return false;
    m_purchase = {shopItem, context, observer};
    const bool hasBegun = m_setup.gameIapService.PurchaseProduct(
        ProductID(*shopItem), context.DeferredInventoryContext,
        {{this, &ShopService::OnPurchaseCompleted}, {this, &ShopService::OnPurchaseFailed}, {this, &ShopService::OnPurchaseDeferred}});
    if (!hasBegun) m_purchase.reset();
    return hasBegun;
}

void ShopService::StopObservingPurchase() {
    if (m_purchase) m_purchase->observer = nullptr;
}

ShopItemPtr ShopService::FindItem(const std::string& productId) const {
    for (auto source = m_itemSources.rbegin(); source != m_itemSources.rend(); ++source) {
        for (const ShopItemPtr& item : (*source)()) {
            if (ProductID(*item) == productId) return item;
        }
    }
    return {};
}

// The price has to be known, for the history.
bool ShopService::CanCredit(const std::string& productId) const {
    return IsUnderWay(productId) || (m_isOpen && m_setup.gameIapService.AllProductsFetched() && FindItem(productId));
}

bool ShopService::TryCredit(const inventory::IapProductCallbackData& paid, inventory::VerificationState verdict) {
    const std::string& productId = paid.Product.Definition.Id;
    account::GameAccount& account = m_setup.gameAccountService.Account();
    if (account.Tags().Contains(CreditedTag(paid.OrderInfo))) {
        Save();
        return true;
    }

    const bool isUnderWay = IsUnderWay(productId);
    Purchase purchase = isUnderWay ? *m_purchase : Purchase{FindItem(productId), account::RewardHandlingContext::PurchaseContext};
    const bool isRefused = verdict == inventory::VerificationState::FAILED;
    if (isRefused) {
        // The partner judges the tickets that come with a bundle. The bundle itself is paid for.
        const auto* const bundle = dynamic_cast<const Bundle*>(purchase.item.get());
        purchase.item = bundle ? std::make_shared<Bundle>(*bundle) : nullptr;
    }
    if (!purchase.item) return false;
    // Throws before anything is granted, and the order waits for better settings.
    m_setup.converter.ConvertToPayoutItems(*purchase.item);

    // From here on the order counts as credited, whatever fails: a second attempt would grant some of it twice.
    if (isUnderWay) m_purchase.reset();
    account.Tags().Add(CreditedTag(paid.OrderInfo));
    if (!isRefused) engine::Guarded("Recording a purchase", [&] { Record(purchase, paid); });
    engine::Guarded("Paying out a purchase", [&] { CreditPayouts(purchase); });
    if (purchase.observer) {
        purchase.observer->OnPurchaseSucceeded(purchase.item);
    } else {
        account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(purchase.context.DeferredInventoryContext);
    }
    OnPurchaseSucceededEvent.RaiseEach("OnPurchaseSucceededEvent", *purchase.item);
    Save();
    return true;
}

void ShopService::Record(const Purchase& purchase, const inventory::IapProductCallbackData& paid) {
    const std::string &packId = purchase.item->packID, &context = purchase.context.AnalyticsContext;
    const std::string &productId = paid.Product.Definition.Id, &transactionId = paid.OrderInfo.TransactionId;
    m_setup.gameAccountService.Account().PurchaseHistory().AddEntry(packId, productId, transactionId);

    const std::string usd = inventory::IGameIapService::CurrencyCode_USD, &localCurrency = paid.Product.IsoCurrencyCode;
    const double localPrice = paid.Product.LocalizedPrice;
    const std::optional<double> dollars = m_setup.gameIapService.ConvertCurrency(localCurrency, localPrice, usd);
    const std::string& currency = dollars ? usd : localCurrency;
    const double price = dollars.value_or(localPrice);
    m_setup.signals.Fire(analytics::RevenueSignal{productId, context, localCurrency, localPrice, 1, currency, price, transactionId, packId,
                                                  GetCoinsAdded(*purchase.item), paid.OrderInfo.Receipt});
    m_setup.signals.Fire(
        analytics::PurchaseSignal{transactionId, dollars.value_or(0), dollars ? std::optional(usd) : std::nullopt, productId, packId});
    m_setup.signals.Fire(analytics::StorePurchaseSignal{productId, context, currency, price, 1, transactionId});
}

void ShopService::CreditPayouts(const Purchase& purchase) {
    if (!m_setup.payoutHandler.TryHandleShopItemPayout(*purchase.item, purchase.context))
        foundation::LogUtils::ErrorLog("Could not handle paying out all of shop item!");
}

// Throws unless the account has reached the device.
void ShopService::Save() {
    account::GameAccount& account = m_setup.gameAccountService.Account();
    account.RequestSave(true, false).Result();
    m_setup.savedGames.WaitForDevice();
    account.RequestSave(false, true);
}

// A purchase that is still here was paid and couldn't be credited. Its order stays open for the next start.
void ShopService::OnPurchaseCompleted(const inventory::IapProductCallbackData& data) {
    OnPurchaseDeferred(data);
    m_purchase.reset();
}

void ShopService::OnPurchaseFailed(const inventory::IapProductWithReasonCallbackData& data) {
    const std::optional<Purchase> purchase = std::exchange(m_purchase, std::nullopt);
    if (purchase && purchase->observer) purchase->observer->OnPurchaseFailed(data.Reason);
}

void ShopService::OnPurchaseDeferred(const inventory::IapProductCallbackData&) {
    if (m_purchase && m_purchase->observer) m_purchase->observer->OnPurchaseDeferred();
    StopObservingPurchase();
}

}  // namespace shop
