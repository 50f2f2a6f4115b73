#pragma once

#include "game/shop/buying/purchase_popups.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"

namespace sweepstakes {

// Buys a bundle with tickets, once the partner has said that it still offers them.
class FSShopPromoPlayBundlePurchaseInProgressPopup : public shop::FSShopPurchaseInProgressPopup {
public:
    using FSShopPurchaseInProgressPopup::FSShopPurchaseInProgressPopup;

protected:
    void StateEntry_Attaching() override;
    void StateFirstEntry_Active() override { PlayBusyAnimation(); }
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    void BeginPurchase() override;

private:
    void OnIAPInfoRefreshed(bool isVisible, const PromotionalBundles& bundles, const promo_play::RestrictionsResponse&);
    SweepStakeShopCoordinator& Coordinator() const;
    const std::string& ProductID() const;

    bool m_isAwaitingPromoPlayValidation = false;
    bool m_isPromoPlayBundleValidated = false;
};

class FMSweepStakeShopPurchaseInProgressPopup : public shop::FMBaseShopPurchaseInProgressPopup {
protected:
    // Unlike the shop's own popup, this one leaves before the next popup comes: the next one tells what is left of the free
    // tickets, which is known only a moment after the claim.
    std::unique_ptr<framework::FlowView> CreateFlowView() override {
        return std::make_unique<shop::FVBaseShopPurchaseInProgressPopup>(*this);
    }
};

// Claims a free entry. The store has no part in it, and the tickets are the partner's to grant.
class FSSweepStakeShopPurchaseInProgressPopup : public shop::FSShopPurchaseInProgressPopup {
public:
    // The entry context tells the partner where the player asked.
    FSSweepStakeShopPurchaseInProgressPopup(shop::IShopSceneServices& services, shop::ShopItemPtr shopItem, std::string entryContext,
                                            shop::IGameIapDelegateHandler& handler);

protected:
    void StateEntry_Attaching() override;
    void BeginPurchase() override { PlayBusyAnimation(); }
    void OnFailedMessageReceived() override;

private:
    void OnGranted(promo_play::RequestResult result, const std::optional<promo_play::AMOEState>&) { OnAnswered(result); }
    void OnAnswered(promo_play::RequestResult result);

    const std::string m_entryContext;
    promo_play::RequestResult m_amoePurchaseResult{};
};

// Buys the bundle that is offered when the tickets have run out. The state lies under the popup that waits for the purchase, and
// then makes way for the popup that tells the outcome. There is no ceremony: the player wants to play on.
class FSSweepStakeIAPPurchaseIntermediateState : public framework::FSCommonServicedBase<shop::IShopSceneServices>,
                                                 public shop::IGameIapDelegateHandler {
public:
    FSSweepStakeIAPPurchaseIntermediateState(shop::IShopSceneServices& services, shop::ShopItemPtr shopItem,
                                             account::RewardContextProvider shopContext)
        : FSCommonServicedBase(services), m_shopItem(std::move(shopItem)), m_shopContext(std::move(shopContext)) {}

    void OnPurchaseResult(shop::PurchaseResultTypeEnum result) override { m_pendingPurchaseResult = result; }

protected:
    void StateFirstEntry_Active() override;
    void StateUpdate_Active() override;

private:
    void ShowSuccess();

    const shop::ShopItemPtr m_shopItem;
    const account::RewardContextProvider m_shopContext;
    shop::PurchaseResultTypeEnum m_pendingPurchaseResult = shop::PurchaseResultTypeEnum::None;
    bool m_closePending = false;
};

}  // namespace sweepstakes
