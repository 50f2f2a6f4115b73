/*
 * Takes the player's claims on the chain and turns them into purchases, adverts, coin payments or
 * free gifts. A claim message names a tier, the view may refuse it, and the tier's kind of offer
 * picks the path. Free, advert and coin tiers end in Take, which gives the items and moves the
 * progress on; a bought tier skips Take and goes from OnPurchaseResult straight to
 * OnClaimSucceeded. Both popups hold the event open through EventPopupOpen, and m_keepsEventOpen
 * tells which popup has to let go of it.
 */
#include "game/events/offers/chain_offer_popups.h"

#include "engine/base/text.h"
#include "game/shop/adverts/show_ad_flow.h"
#include "game/shop/buying/purchase_popups.h"
#include "game/shop/shop.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/events/reward_items.h"

namespace events {

namespace {

using analytics::EventInteractionContext;

// Must match the names that ChainOfferRewardTiersDisplay::PostDisplaySetup gives to the buttons:
// "Claim-3" asks for tier 3.
constexpr std::string_view k_claimMessage = "Claim-";
// Purchases and given rewards share this context, and OnClaimSucceeded finds the deferred
// transactions by its name.
constexpr const auto& k_chainOfferContext = account::RewardHandlingContext::ChainOfferEventRewardContext;

// Finds the popup of the offer's layout: the scene holds one for each.
template <class T>
class FindChainOfferVariantMonoInSceneViewProvider : public framework::FindMonoInSceneViewProvider<T> {
public:
    FindChainOfferVariantMonoInSceneViewProvider(engine::Stage& stage, ChainOfferUiType type)
        : framework::FindMonoInSceneViewProvider<T>(stage), m_stage(stage), m_type(type) {}

protected:
    // The first compatible popup wins, so two of the same layout in a scene would leave the second
    // unused. With none, the result is empty and a warning is logged.
    engine::Maybe<T> FindMono() override {
        for (T* mono : m_stage.FindAll<T>()) {
            if (mono->IsCompatible(m_type)) return mono;
        }
        foundation::LogUtils::WarningLog("Failed to find a " + engine::FullTypeName(typeid(T)) + " compatible with Chain Offer UI Type " +
                                         engine::EnumName(m_type));
        return {};
    }

private:
    engine::Stage& m_stage;
    const ChainOfferUiType m_type;
};

}  // namespace

void FSChainOfferPopup::StateEntry_Initializing() {
    // Both flags are set before the base state's entry, so whatever runs there already finds the
    // event held open.
    m_event->EventPopupOpen = m_keepsEventOpen = true;
    FSTitledEventPopup::StateEntry_Initializing();
}

void FSChainOfferPopup::StateExit_Detaching() {
    FSTitledEventPopup::StateExit_Detaching();
    // The end counts as seen only when the popup closes: the phone may end the app while the player pays, and what follows the paid
    // tier is still his.
    if (m_event->CanConcludeEvent()) m_event->MarkEventAsConcluded();
    LetEventEnd();
}

// Runs on detaching and again from the destructor, which covers a popup that never detached. The
// exchange makes the second call do nothing, and keeps a popup that has handed the event over from
// closing it under its successor.
void FSChainOfferPopup::LetEventEnd() {
    if (std::exchange(m_keepsEventOpen, false)) m_event->EventPopupOpen = false;
}

FSChainOfferMainPopup::FSChainOfferMainPopup(world::WorldSceneServices& services, ChainOfferEvent& event, EventInteractionContext context)
    : FSChainOfferPopup(services, event), m_openedBy(context) {
    m_viewProvider =
        std::make_unique<FindChainOfferVariantMonoInSceneViewProvider<FMChainOfferMainPopup>>(*services.stage, event.GetUiType());
}

void FSChainOfferMainPopup::StateEntry_Attaching() {
    FireEventInteractionSignal("", m_openedBy);
    FSChainOfferPopup::StateEntry_Attaching();
}

void FSChainOfferMainPopup::StateEntry_Detaching() {
    // Sent before StateExit_Detaching can mark the event as concluded, so the context tells how
    // things stood when the player closed the popup.
    FireEventInteractionSignal(analytics::EventPopupOutcomes::PopupClosed, GetEventInteractionContext());
    FSChainOfferPopup::StateEntry_Detaching();
}

auto FSChainOfferMainPopup::ProcessMessage(const IFlowMessage& message) -> ProcessResult {
    const std::string text = message.AsString();
    // The view repeats this message on its idle updates once the chain is complete. The exchange
    // lets only the first one swap the popups.
    if (text == FVChainOfferMainPopup::k_grandPrizeMessage) {
        // The popup for the completed chain takes this one's place, and keeps the event open from here on.
        if (std::exchange(m_keepsEventOpen, false)) Stack()->Swap(NewState<FSChainOfferCompletedPopup>(*m_event));
    } else if (text.starts_with(k_claimMessage)) {
        // Text that is no number becomes tier -1, which goes through the same CanClaim check as
        // the others.
        TryClaim(engine::ParseInt(text.substr(k_claimMessage.size())).value_or(-1));
    } else {
        return FSChainOfferPopup::ProcessMessage(message);
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSChainOfferMainPopup::TryClaim(int tier) {
    // Has to come first, as the steps below use the tier as an index into the event's rewards.
    if (!View()->CanClaim(tier)) return View()->OnClaimRefused(tier);
    switch (m_event->GetChainOfferTypeForRewardIndex(tier)) {
        case ChainOfferEventOfferType::eIAP: return ClaimWithIAP(tier);
        case ChainOfferEventOfferType::eAdWatch: return ClaimWithAd(tier);
        case ChainOfferEventOfferType::eFree: return Take(tier);
        case ChainOfferEventOfferType::eCoin: return ClaimWithCoin(tier);
    }
}

void FSChainOfferMainPopup::ClaimWithAd(int tier) {
    // The popup may be gone or the chain may have moved on when the advert ends. If it was for
    // tier 2 and the progress is 3 by then, nothing is given.
    const auto onCompleted = [self = engine::Ref(this), tier](const std::string&, bool success) {
        if (self && success && tier == self->m_event->GetCurrentProgress()) self->Take(tier);
    };
    Stack()->Push(NewState<shop::FSShowAdFlowWorld>(shop::AdPlacements::k_chainOffer, onCompleted, shop::AdWatchContexts::k_chainOffer));
}

void FSChainOfferMainPopup::ClaimWithCoin(int tier) {
    auto& inventory = m_services.accountService->Account().Inventory();
    // The price is the number that the view prints on the button. Without enough money the shop
    // opens and the claim is dropped: the player has to press the button again afterwards.
    if (inventory.TrySpendQuantity(account::InventoryTypeEnum::Money, View()->CoinOfferCost(),
                                   {account::CurrencyChangeReason::Purchase, "chain_offer_coin", 1})) {
        return Take(tier);
    }
    View()->MakeWayInBackground();
    Stack()->Push(NewState<shop::FSWorldShop>("ChainOfferPopup", /*useTabbedView*/ true));
}

void FSChainOfferMainPopup::ClaimWithIAP(int tier) {
    // OnPurchaseResult is told the result but not the tier, so the tier is kept here until then.
    m_tierIndex = tier;
    Stack()->Push(NewState<shop::FSShopPurchaseInProgressPopup>(m_event->BuildShopItemForRewardTier(tier), k_chainOfferContext, *this,
                                                                shop::ViewInScene<shop::FMWorldShopPurchaseInProgressPopup>(m_services)));
}

void FSChainOfferMainPopup::OnPurchaseResult(shop::PurchaseResultTypeEnum result) {
    if (result != shop::PurchaseResultTypeEnum::Succeeded) {
        Stack()->Push(NewState<shop::FSBaseShopPurchaseFailedPopup>());
        return;
    }
    const engine::Callback<> onCompleted{this, &FSChainOfferMainPopup::OnPurchaseSucceededPopupCompleted};
    Stack()->Push(NewState<shop::FSBaseShopPurchaseSucceededPopup>(onCompleted,
                                                                   shop::ViewInScene<shop::FMWorldShopPurchaseSucceededPopup>(m_services)));
    // Set before OnClaimSucceeded starts the view's animation, which then waits until the success
    // popup has completed and the lock is lifted.
    View()->IsLockedByPurchaseSucceededPopup = true;
    OnClaimSucceeded(m_tierIndex);
}

void FSChainOfferMainPopup::Take(int tier) {
    if (m_event->CanGoOn()) {
        account::RewardContextProvider context = k_chainOfferContext;
        context.RewardedForWatchingAd = m_event->GetChainOfferTypeForRewardIndex(tier) == ChainOfferEventOfferType::eAdWatch;
        m_services.rewardHandler->HandleRewards(RewardToItemBaseConverter::ToItemBaseArray(*m_event->Rewards()[tier]), context);
        // Must precede OnClaimSucceeded, which animates only tiers below the progress: after tier
        // 3 the progress is 4, and 3 < 4 lets the view play.
        m_event->IncrementEventProgress();
    }
    OnClaimSucceeded(tier);
}

void FSChainOfferMainPopup::OnClaimSucceeded(int tier) {
    // The counters show the items at once, as no icons fly to them.
    account::GameAccount& account = m_services.accountService->Account();
    // Done before the save, so that the saved account no longer holds these transactions.
    account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(k_chainOfferContext.DeferredInventoryContext);
    account.SaveOnDevice();
    // The view may be gone already, as an advert may end after the player has closed the popup.
    if (m_keepsEventOpen && tier < m_event->GetCurrentProgress()) View()->OnClaimSucceeded(tier);
    FireEventInteractionSignal(analytics::EventPopupOutcomes::TiersClaimed, GetEventInteractionContext());
}

EventInteractionContext FSChainOfferMainPopup::GetEventInteractionContext() const {
    // A chain that was claimed to its end still counts as the main popup; only one that ended with
    // offers left reports the ended context.
    const bool isOver = m_event->CanConcludeEvent() && !m_event->HasClaimedAllOffers();
    return isOver ? EventInteractionContext::EventEndedPopup : EventInteractionContext::EventMainPopup;
}

void FSChainOfferMainPopup::FireEventInteractionSignal(std::string outcome, EventInteractionContext context) const {
    m_services.signalProvider->Fire(analytics::EventInteractionSignal{
        context, analytics::GameEventType::ChainOfferEvent, m_event->Rewards().Count(), m_event->GetCurrentProgress(), std::move(outcome)});
}

}  // namespace events
