/*
 * Keeps the free entries and the ticket bundles in step with what happens elsewhere in the game. A
 * changed event, a changed terms approval or a paid-out offer item makes both data managers ask
 * the partner anew, while a purchase asks for the bundles alone. Tickets that were bought or
 * claimed are added to the event through RefreshAfterChange, so that the count shown needn't wait
 * for the partner. What the bundle manager learns flows on to the partner's client as the list of
 * product ids.
 */
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"

#include "game/analytics/promo_play/promo_play_analytics_manager.h"
#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/gates/terms_controller.h"
#include "game/sweepstakes/promo_play_log.h"
#include "rules/account/game_account.h"
#include "rules/shop/shop_service.h"

namespace sweepstakes {

ShopOfferNotificationProvider::ShopOfferNotificationProvider(SweepStakeAvailabilityController& availability,
                                                             engine::List<INotificationProvider*> children)
    : m_childNotificationProviders(std::move(children)) {
    // A change of availability is passed on as a change of the rule, so that whoever draws the
    // badge asks ShouldNotify again. The children are borrowed pointers and have to outlive this
    // provider.
    availability.SweepStakeAvailabilityChanged.Add(this, &ShopOfferNotificationProvider::OnAvailabilityChanged);
    for (INotificationProvider* child : m_childNotificationProviders)
        child->NotificationRuleChanged.Add(this, &ShopOfferNotificationProvider::OnRuleChanged);
}

bool ShopOfferNotificationProvider::ShouldNotify() const {
    return std::ranges::any_of(m_childNotificationProviders, &INotificationProvider::ShouldNotify);
}

bool SweepStakeShopItemOfferHandler::TryHandleShopItemPayout(const shop::ShopItem& shopItem,
                                                             const account::RewardContextProvider& context) {
    // The type is checked before the base class pays anything out. False therefore means that this
    // handler didn't handle the item, and no listener is told.
    if (!dynamic_cast<const SweepStakeOfferBundle*>(&shopItem)) return false;
    if (!GeneralShopItemPayoutHandler::TryHandleShopItemPayout(shopItem, context)) return false;
    // Raised after the payout has succeeded, as it leads to OnOfferHandled and a new request for
    // both offers.
    m_notifier.TriggerNotificationEvent();
    return true;
}

// The availability provider refers to m_setup, the coordinator's own copy, and not to the
// argument. That is why m_setup has to stay declared before the members that use it.
SweepStakeShopCoordinator::SweepStakeShopCoordinator(const Setup& setup) : m_setup(setup) {
    using Self = SweepStakeShopCoordinator;
    m_iapDataManager.SweepStakeIAPInfoRefreshed.Add(this, &Self::OnIAPInfoRefreshed);
    m_notifier.SweepStakeShopItemOfferHandled.Add(this, &Self::OnOfferHandled);
    setup.eventProvider.EventChanged.Add(this, &Self::OnEventChanged);
    setup.terms.OnTermsApprovalChanged.Add(this, &Self::OnTermsApprovalChanged);
}

void SweepStakeShopCoordinator::JoinShop(shop::ShopService& shop) {
    shop.NotificationEvaluator->AddProvider(m_notificationProvider);
    shop.OnTicketsBoughtEvent.Add(this, &SweepStakeShopCoordinator::OnTicketsBought);
}

void SweepStakeShopCoordinator::Update() {
    m_iapDataManager.Update();
    m_amoeDataManager.Update();
}

void SweepStakeShopCoordinator::Refresh() {
    m_iapDataManager.Refresh();
    m_amoeDataManager.Refresh();
}

void SweepStakeShopCoordinator::RefreshIfUnknown() {
    // One unknown offer is enough to ask for both: known bundles with an unknown free-entry state
    // still lead to a full Refresh.
    const bool isKnown = m_iapDataManager.IsKnown() && m_amoeDataManager.TryGetAmoeStatus();
    if (!isKnown && m_shopAvailability.IsPurchaseVisible()) Refresh();
}

// The context is taken by value because the coroutine can outlive the caller's string.
engine::Task<promo_play::RecordAnswer<promo_play::AMOEState>> SweepStakeShopCoordinator::ClaimFreeEntry(std::string entryContext) {
    const auto answer = co_await m_setup.promotionalPlay.TryAMOERequest(std::move(entryContext));
    const bool isGranted = answer.result == promo_play::RequestResult::Success && answer.value;
    // A success without a state counts as no grant. An answer with 3 tokens per request gives 3
    // here, and a failed one gives 0, so the change to the event below adds nothing.
    const int tickets = isGranted ? answer.value->tokensGrantedPerRequest : 0;
    if (isGranted) {
        engine::Guarded("Reporting free tickets", [&] {
            m_setup.analytics.FireSweepStakeTokensAddedAnalytic(analytics::SweepStakesTokensAddedContext::AMOE, tickets);
        });
        m_amoeDataManager.OnClaimed(*answer.value);
    }
    // The event is refreshed after a failure, too: the ticket may have been granted, and only the answer was lost.
    m_setup.eventProvider.RefreshAfterChange([&](SweepStakeCompositeEvent& event) { event.AddTickets(tickets); });
    m_amoeDataManager.Refresh();
    co_return answer;
}

void SweepStakeShopCoordinator::ForgetPlayer() {
    m_iapDataManager.ForgetPlayer();
    m_amoeDataManager.ForgetPlayer();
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
    engine::List<std::string> productIds;
    // When the offer isn't visible the list stays empty and still replaces the former one, so
    // products of an offer that has gone don't stay registered.
    if (isVisible) std::ranges::transform(bundles, std::back_inserter(productIds), &promo_play::PromotionalBundle::bundleId);
    m_setup.promotionalPlay.SetIapProductIds(std::move(productIds));
}

void SweepStakeShopCoordinator::OnTicketsBought(int tickets) {
    m_setup.analytics.FireSweepStakeTokensAddedAnalytic(analytics::SweepStakesTokensAddedContext::IAP, tickets);
    // The callback borrows the parameter by reference, so it may be used only while this method
    // runs.
    m_setup.eventProvider.RefreshAfterChange([&](SweepStakeCompositeEvent& event) { event.AddTickets(tickets); });
    m_iapDataManager.Refresh();  // asks anew, as the bought tickets count towards the partner's limit for the player
}

}  // namespace sweepstakes
