#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "kit/framework/scenes/shared_states.h"
#include "rules/shop/shop_items.h"

// The popups about getting tickets.
namespace sweepstakes {

// Makes the shop's full page, where the free entries are.
framework::FlowState& NewShopForFreeTickets(ISweepStakeServicesPackage& services);

class FMFreeTicketsConfirmPopup : public FMSweepStakesPopup {
public:
    engine::Ref<class SweepStakeSharedUI> SharedUI;
    engine::Ref<foundation::LocalisedTextLabel> DescriptionText;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Tells that the tickets have run out. The popup takes the place of the main screen, which stays in view; "OK" leads to the shop, "Close"
// back.
class FSFreeTicketsConfirmPopup : public framework::Screen<framework::FSConfirmPopup<ISweepStakeServicesPackage>, FMFreeTicketsConfirmPopup,
                                                           class FVFreeTicketsConfirmPopup> {
public:
    FSFreeTicketsConfirmPopup(ISweepStakeServicesPackage& services, framework::IFlowStateHideRequestListener& mainScreen);

protected:
    void OnConfirmMessageReceived() override;

private:
    framework::IFlowStateHideRequestListener& m_mainScreen;
};

class FMSweepStakeShopPurchaseSucceededPopup : public FMSweepStakesPopup {
public:
    engine::Ref<engine::SceneObject> TimePanel;
    engine::Ref<foundation::LocalisedTextLabel> DescriptionLabel, AmountLabel, TimeLabel;
    engine::Ref<engine::Image> TokenImage;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Tells that free tickets have been claimed. The popup takes the place of the shop, which stays in view; "OK" leads to the main screen,
// "Close" back to a shop like that one.
class FSSweepStakeShopPurchaseSucceededPopup
    : public framework::Screen<framework::FSConfirmPopup<ISweepStakeServicesPackage>, FMSweepStakeShopPurchaseSucceededPopup,
                               class FVSweepStakeShopPurchaseSucceededPopup> {
public:
    FSSweepStakeShopPurchaseSucceededPopup(ISweepStakeServicesPackage& services, int tickets,
                                           framework::IFlowStateHideRequestListener& shop, bool isShopTabbed);

protected:
    void OnViewProvided() override;

private:
    const int m_tickets;
};

// Offers the first of the shop's bundles that comes with tickets. Without one it leaves at once.
class FSIAPOfferPopup : public FSSweepStakesBase {
public:
    static constexpr const char* k_buyMessage = "IAPOfferPopup_PurchaseSucceeded";

    explicit FSIAPOfferPopup(ISweepStakeServicesPackage& services);

    // What the popup would offer now. A bundle whose price the store hasn't told can't be bought.
    static shop::ShopItemPtr TryFindOffer(ISweepStakeServicesPackage& services);

protected:
    using FSSweepStakesBase::FSSweepStakesBase;

    virtual shop::ShopItemPtr GetShopItem() { return TryFindOffer(m_services); }

    void OnViewProvided() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    shop::ShopItemPtr m_shopItem;
};

}  // namespace sweepstakes
