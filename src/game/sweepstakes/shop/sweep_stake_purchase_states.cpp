/*
 * Runs the purchase steps of the sweepstakes shop as states on a flow stack. A bundle with tickets
 * is first checked against a fresh answer from the partner, and only then does the shop's usual
 * purchase go on. A free entry is claimed from the partner instead, and his result becomes the
 * outcome. The intermediate state starts the purchase of a bundle, waits beneath its popup and
 * then gives way to the screen that fits the result.
 */
#include "game/sweepstakes/shop/sweep_stake_purchase_states.h"

#include "engine/data/type_registry.h"
#include "game/framework/no_internet_connection_popup.h"
#include "game/sweepstakes/redemption/end_point_failure.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"

namespace sweepstakes {

using foundation::LogUtils;

static const engine::Registered<FMSweepStakeShopPurchaseInProgressPopup> s_freeEntryInProgress;

SweepStakeShopCoordinator& FSShopPromoPlayBundlePurchaseInProgressPopup::Coordinator() const {
    return m_services.sweepStakeService->SweepStakeShopItemCoordinator();
}

const std::string& FSShopPromoPlayBundlePurchaseInProgressPopup::ProductID() const {
    return m_services.shopService->ProductID(*m_shopItem);
}

void FSShopPromoPlayBundlePurchaseInProgressPopup::StateEntry_Attaching() {
    FSShopPurchaseInProgressPopup::StateEntry_Attaching();
    SweepStakeIAPDataManager& bundles = Coordinator().SweepStakeIAPDataManager();
    bundles.SweepStakeIAPInfoRefreshed.Add(this, &FSShopPromoPlayBundlePurchaseInProgressPopup::OnIAPInfoRefreshed);
    // The listener and the flag are set before the refresh starts, so that its answer can't come
    // before the state is ready for it. If no refresh starts, none will be announced by it, and
    // the flag must be cleared or the popup would go on waiting.
    m_isAwaitingPromoPlayValidation = true;
    // where the partner can't be asked, no answer is waited for
    if (!bundles.Refresh()) m_isAwaitingPromoPlayValidation = false;
}

void FSShopPromoPlayBundlePurchaseInProgressPopup::OnIAPInfoRefreshed(bool isVisible, const PromotionalBundles& bundles,
                                                                      const promo_play::RestrictionsResponse&) {
    // Only the first announcement after attaching counts. The data manager also raises the event
    // for its own refreshes, and those must not change a check that is already decided.
    if (!std::exchange(m_isAwaitingPromoPlayValidation, false)) return;
    if (!isVisible) {
        LogUtils::WarningLog("Validation failed because arg1 == false");
        return;
    }
    for (const promo_play::PromotionalBundle& bundle : bundles) {
        // The flag is written anew for each bundle, so the loop has to stop at the match. With
        // bundles A, B and C and B being bought, it is false after A and true after B; going on to
        // C would make it false again.
        m_isPromoPlayBundleValidated = bundle.bundleId == ProductID();
        LogUtils::WarningLog(fmt::format("Validation {} because promoPlayBundle.bundleId ({}) {} m_shopItem.packID ({})",
                                         m_isPromoPlayBundleValidated ? "succeeded" : "continues", bundle.bundleId,
                                         m_isPromoPlayBundleValidated ? "==" : "!=", m_shopItem->packID));
        if (m_isPromoPlayBundleValidated) return;
    }
    LogUtils::WarningLog("Validation failed because no promoPlayBundle.bundleId == m_shopItem.packID (" + m_shopItem->packID + ")");
}

void FSShopPromoPlayBundlePurchaseInProgressPopup::StateUpdate_Active() {
    if (m_isAwaitingPromoPlayValidation) {
        ProcessMessages();  // a player who is kept waiting may leave
    } else {
        // The base class's update is held back until the check is decided, so BeginPurchase finds
        // its result in place.
        FSShopPurchaseInProgressPopup::StateUpdate_Active();
    }
}

void FSShopPromoPlayBundlePurchaseInProgressPopup::BeginPurchase() {
    // An offline player goes on to the base class even without a successful check. The failed
    // outcome below is therefore set only for one who is online.
    if (m_isPromoPlayBundleValidated || !IsOnline()) return FSShopPurchaseInProgressPopup::BeginPurchase();
    LogUtils::WarningLog("Failing purchase of " + m_shopItem->packID + " because validation failed");
    m_outcome = k_purchaseFailedMessage;
}

void FSShopPromoPlayBundlePurchaseInProgressPopup::StateEntry_Detaching() {
    // Removed before the base class detaches, so that later refreshes no longer reach this state.
    Coordinator().SweepStakeIAPDataManager().SweepStakeIAPInfoRefreshed.Remove(
        this, &FSShopPromoPlayBundlePurchaseInProgressPopup::OnIAPInfoRefreshed);
    FSShopPurchaseInProgressPopup::StateEntry_Detaching();
}

FSSweepStakeShopPurchaseInProgressPopup::FSSweepStakeShopPurchaseInProgressPopup(shop::IShopSceneServices& services,
                                                                                 shop::ShopItemPtr shopItem, std::string entryContext,
                                                                                 shop::IGameIapDelegateHandler& handler)
    : FSShopPurchaseInProgressPopup(services, std::move(shopItem), account::RewardHandlingContext::SweepStakeEventContext, handler,
                                    shop::ViewInScene<FMSweepStakeShopPurchaseInProgressPopup>(services)),
      m_entryContext(std::move(entryContext)) {}

void FSSweepStakeShopPurchaseInProgressPopup::StateEntry_Attaching() {
    const SweepStakeService& sweepstakes = *m_services.sweepStakeService;
    sweepstakes.PromotionalPlayService()
        .PromoPlayEndPointMonitor()
        .AddInteraction(
            [&offers = sweepstakes.SweepStakeShopItemCoordinator(), context = m_entryContext] { return offers.ClaimFreeEntry(context); })
        ->WhenSuccess(this, &FSSweepStakeShopPurchaseInProgressPopup::OnGranted)
        .WhenFailure(this, &FSSweepStakeShopPurchaseInProgressPopup::OnAnswered);
    FSShopPurchaseInProgressPopup::StateEntry_Attaching();
}

void FSSweepStakeShopPurchaseInProgressPopup::OnAnswered(promo_play::RequestResult result) {
    // The exact result is kept because the outcome only tells success from failure, while
    // OnFailedMessageReceived needs the reason to choose its screen.
    m_amoePurchaseResult = result;
    m_outcome = result == promo_play::RequestResult::Success ? k_purchaseSucceededMessage : k_purchaseFailedMessage;
}

void FSSweepStakeShopPurchaseInProgressPopup::OnFailedMessageReceived() {
    // The failure screen takes this popup's place, so closing it doesn't lead back to a claim that
    // is over.
    Stack()->Swap(EndPointFailureFlowStateFactory::Create(m_services, m_amoePurchaseResult));
}

void FSSweepStakeIAPPurchaseIntermediateState::StateFirstEntry_Active() {
    // An item without the ticket extra isn't bought here. The state only notes that it must close,
    // and the next StateUpdate_Active pops it.
    m_closePending = !shop::IsA<shop::BundleShopItemWithPromoPlayExtra>(*m_shopItem);
    if (m_closePending) return;
    // The state passes itself to the popup and stays below it on the stack, so it is there to act
    // on the result.
    Stack()->Push(NewState<FSShopPromoPlayBundlePurchaseInProgressPopup>(
        m_shopItem, m_shopContext, *this, shop::ViewInScene<shop::FMWorldShopPurchaseInProgressPopup>(m_services)));
}

void FSSweepStakeIAPPurchaseIntermediateState::StateUpdate_Active() {
    if (std::exchange(m_closePending, false)) {
        Stack()->Pop();
        return;
    }
    // Taking the result resets it to None, so it is acted on once. A deferred purchase shows the
    // same popup as a failed one, and with None the ordinary update runs.
    switch (std::exchange(m_pendingPurchaseResult, shop::PurchaseResultTypeEnum::None)) {
        case shop::PurchaseResultTypeEnum::Failed:
        case shop::PurchaseResultTypeEnum::Deferred: Stack()->Swap(NewState<shop::FSBaseShopPurchaseFailedPopup>()); break;
        case shop::PurchaseResultTypeEnum::Offline: Stack()->Swap(NewState<presentation::FSNoInternetConnectionPopup>()); break;
        case shop::PurchaseResultTypeEnum::Succeeded: ShowSuccess(); break;
        case shop::PurchaseResultTypeEnum::None: FSCommonServicedBase::StateUpdate_Active(); break;
    }
}

void FSSweepStakeIAPPurchaseIntermediateState::ShowSuccess() {
    auto& shown = m_services.accountService->Account().DeferredInventory();
    // The deferred transactions noted under this shop context's name are taken out before the
    // success popup replaces this state; those under other names stay.
    shown.DeductAndRemoveAllDeferredTransactionsWithName(m_shopContext.DeferredInventoryContext);
    Stack()->Swap(NewState<shop::FSBaseShopPurchaseSucceededPopup>(engine::Callback<>(),
                                                                   shop::ViewInScene<shop::FMWorldShopPurchaseSucceededPopup>(m_services)));
}

}  // namespace sweepstakes
