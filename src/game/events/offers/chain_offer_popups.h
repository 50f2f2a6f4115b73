#pragma once

#include "game/events/offers/chain_offer_views.h"
#include "rules/analytics/signals/event_signals.h"
#include "rules/shop/buying/purchase_result.h"

namespace events {

// Base of the chain's two popups: its event lasts for as long as one of them is open.
class FSChainOfferPopup : public framework::Closable<FSTitledEventPopup<ChainOfferEvent>> {
public:
    using Closable::Closable;
    ~FSChainOfferPopup() override { LetEventEnd(); }

protected:
    void StateEntry_Initializing() override;
    void StateExit_Detaching() override;

    bool m_keepsEventOpen = false;

private:
    void LetEventEnd();
};

// Shows the chain, and lets the player take its next tier.
class FSChainOfferMainPopup : public FSChainOfferPopup, public shop::IGameIapDelegateHandler {
public:
    FSChainOfferMainPopup(world::WorldSceneServices& services, ChainOfferEvent& event, analytics::EventInteractionContext context);

    void OnPurchaseResult(shop::PurchaseResultTypeEnum result) override;

protected:
    void StateEntry_Attaching() override;
    void StateEntry_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    engine::Maybe<FVChainOfferMainPopup> View() const { return ViewAs<FVChainOfferMainPopup>(); }
    void TryClaim(int tier);
    void ClaimWithAd(int tier);
    void ClaimWithCoin(int tier);
    void ClaimWithIAP(int tier);
    // Moves the chain on and gives the items, which for a paid tier the shop has done.
    void Take(int tier);
    void OnClaimSucceeded(int tier);
    void OnPurchaseSucceededPopupCompleted() { View()->IsLockedByPurchaseSucceededPopup = false; }
    analytics::EventInteractionContext GetEventInteractionContext() const;
    void FireEventInteractionSignal(std::string outcome, analytics::EventInteractionContext context) const;

    const analytics::EventInteractionContext m_openedBy;
    int m_tierIndex = 0;  // the tier that is being paid for
};

class FSChainOfferCompletedPopup : public framework::Screen<FSChainOfferPopup, FMChainOfferCompletedPopup> {
public:
    using Screen::Screen;
};

}  // namespace events
