#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"

#include "engine/base/numbers.h"
#include "engine/base/text.h"
#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/gates/terms_controller.h"
#include "game/sweepstakes/promo_play_log.h"
#include "kit/foundation/utils/text_utils.h"
#include "rules/account/game_account.h"
#include "rules/shop/shop_service.h"

namespace sweepstakes {

namespace {
constexpr const char* k_openOrdersKey = "SSOpenTicketOrders";  // "product=tickets;product=tickets"
}

ShopOfferNotificationProvider::ShopOfferNotificationProvider(SweepStakeAvailabilityController& availability,
                                                             engine::List<INotificationProvider*> children)
    : m_childNotificationProviders(std::move(children)) {
    availability.SweepStakeAvailabilityChanged.Add(this, &ShopOfferNotificationProvider::OnAvailabilityChanged);
    for (INotificationProvider* child : m_childNotificationProviders)
        child->NotificationRuleChanged.Add(this, &ShopOfferNotificationProvider::OnRuleChanged);
}

bool ShopOfferNotificationProvider::ShouldNotify() const {
    return std::ranges::any_of(m_childNotificationProviders, &INotificationProvider::ShouldNotify);
}

bool SweepStakeShopItemOfferHandler::TryHandleShopItemPayout(const shop::ShopItem& shopItem,
                                                             const account::RewardContextProvider& context) {
    if (!dynamic_cast<const SweepStakeOfferBundle*>(&shopItem)) return false;
    if (!GeneralShopItemPayoutHandler::TryHandleShopItemPayout(shopItem, context)) return false;
    m_notifier.TriggerNotificationEvent();
    return true;
}

SweepStakeShopCoordinator::SweepStakeShopCoordinator(const Setup& setup) : m_setup(setup) {
    using Self = SweepStakeShopCoordinator;
    m_iapDataManager.SweepStakeIAPInfoRefreshed.Add(this, &Self::OnIAPInfoRefreshed);
    m_notifier.SweepStakeShopItemOfferHandled.Add(this, &Self::OnOfferHandled);
    setup.eventProvider.EventChanged.Add(this, &Self::OnEventChanged);
    setup.terms.OnTermsApprovalChanged.Add(this, &Self::OnTermsApprovalChanged);
    setup.accounts.ActiveGameAccountChanged.Add(this, &Self::OnAccountChanged);
}

void SweepStakeShopCoordinator::JoinShop(shop::ShopService& shop) {
    m_shop = shop;
    shop.NotificationEvaluator->AddProvider(m_notificationProvider);
    shop.AddItemSource([this] { return ItemsOfOpenOrders(); });
    shop.OnPurchaseSucceededEvent.Add(this, &SweepStakeShopCoordinator::OnItemCredited);
}

void SweepStakeShopCoordinator::Update() {
    m_iapDataManager.Update();
    m_amoeDataManager.Update();
}

void SweepStakeShopCoordinator::Refresh() {
    m_iapDataManager.Refresh();
    m_amoeDataManager.Refresh();
}

void SweepStakeShopCoordinator::OnEventChanged(SweepStakeCompositeEvent&) {
    Log(m_setup.logger, "The Sweep Stake Composite Event has been modified so we will refresh the IAP and AMOE data.");
    Refresh();
}

void SweepStakeShopCoordinator::OnOfferHandled() {
    Log(m_setup.logger, "A Promo Play shop item has been handled so we will refresh the IAP and AMOE data.");
    Refresh();
}

void SweepStakeShopCoordinator::OnTermsApprovalChanged() {
    Log(m_setup.logger, "The terms approval status has changed so we will refresh the IAP and AMOE data.");
    Refresh();
}

void SweepStakeShopCoordinator::OnIAPInfoRefreshed(bool isVisible, const PromotionalBundles& bundles,
                                                   const promo_play::RestrictionsResponse&) {
    m_productsOnSale.Clear();
    if (isVisible) {
        for (const promo_play::PromotionalBundle& bundle : bundles) m_productsOnSale.Add(bundle.bundleId);
    }
    PublishProductIds();
}

void SweepStakeShopCoordinator::PublishProductIds() {
    engine::List<std::string> productIds;
    for (const std::string& productId : m_productsOnSale) productIds.Add(productId);
    for (const auto& [productId, tickets] : LoadOpenOrders()) {
        if (!m_productsOnSale.Contains(productId)) productIds.Add(productId);
    }
    m_setup.promotionalPlay.SetIapProductIds(std::move(productIds));
}

void SweepStakeShopCoordinator::NoteOrderWithTickets(const std::string& productId, int tickets) {
    OpenOrders orders = LoadOpenOrders();
    orders.Set(productId, tickets);
    StoreOpenOrders(orders);
    m_setup.accounts.Account().RequestSave(true, false);
}

void SweepStakeShopCoordinator::ForgetOrder(const std::string& productId) {
    if (OpenOrders orders = LoadOpenOrders(); orders.Remove(productId)) StoreOpenOrders(orders);
}

void SweepStakeShopCoordinator::OnItemCredited(const shop::ShopItem& item) {
    ForgetOrder(m_shop->ProductID(item));
    if (dynamic_cast<const shop::BundleShopItemWithPromoPlayExtra*>(&item)) m_iapDataManager.Refresh();  // the limit is nearer now
}

SweepStakeShopCoordinator::OpenOrders SweepStakeShopCoordinator::LoadOpenOrders() const {
    OpenOrders orders;
    const auto account = m_setup.accounts.ActiveAccount();
    const std::string text = account ? account->Strings().GetValueOrDefault(k_openOrdersKey) : std::string();
    for (const auto& [productId, tickets] : foundation::ParamStringUtils::CreateDictionaryFromParamString(text, ';', '='))
        orders.Set(productId, engine::ParseInt(tickets).value_or(0));
    return orders;
}

void SweepStakeShopCoordinator::StoreOpenOrders(const OpenOrders& orders) {
    std::string text;
    for (const auto& [productId, tickets] : orders) text += fmt::format("{}{}={}", text.empty() ? "" : ";", productId, tickets);
    m_setup.accounts.Account().Strings().Set(k_openOrdersKey, text);
    PublishProductIds();
}

engine::List<shop::ShopItemPtr> SweepStakeShopCoordinator::ItemsOfOpenOrders() const {
    const OpenOrders orders = LoadOpenOrders();
    engine::List<shop::ShopItemPtr> items;
    if (orders.empty()) return items;
    for (const shop::ShopItemPtr& item : m_shop->GetShopSettingsModel().GetAllShopItems()) {
        const auto* const bundle = dynamic_cast<const shop::Bundle*>(item.get());
        const int* const tickets = orders.Find(m_shop->ProductID(*item));
        if (bundle && tickets) items.Add(std::make_shared<shop::BundleShopItemWithPromoPlayExtra>(*bundle, *tickets));
    }
    return items;
}

}  // namespace sweepstakes
