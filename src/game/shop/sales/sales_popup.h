#pragma once

#include "engine/base/colour.h"
#include "game/shop/screens/shop_state.h"

namespace content {
class CASK;
}

namespace shop {

// The template of a sale's popup. A scene has one for each look, named "FMSalesPopup" and the sale's suffix.
class FMSalesPopup : public FMShopBase {
public:
    engine::Ref<engine::SceneObject> ShopItemParent, TimerParent;
    engine::Ref<foundation::LocalisedTextLabel> TitleText, TimerLabel;
    engine::Ref<engine::Image> PanelImage, TimerPanelImage, BannerImage, FlavourImage, TitleImage, TitleBannerImage;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Shows one sale after another: all that a sale has changed is put back when the sale goes.
class FVSalesPopup : public FVShopBase {
public:
    explicit FVSalesPopup(FMSalesPopup& mono);
    ~FVSalesPopup() override;

    void SetSaleId(std::string saleId) { m_saleId = std::move(saleId); }

protected:
    bool IsSpecialOfferShopPopup() const override { return true; }
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override;
    void StateExit_Dismissing() override;

private:
    void ShowSale();
    void ApplyLiveEventSkin(const events::IDynamicOfferEvent& event);
    void Reskin(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> sprite);
    void RefreshTimer();

    FMSalesPopup& m_mono;
    std::string m_saleId;
    std::unique_ptr<content::CASK> m_CASK;
    struct Look {
        std::shared_ptr<engine::Sprite> sprite;
        engine::Colour colour;
    };
    engine::OrderedMap<engine::Image*, Look> m_ownLooks;  // how the images looked before the sale changed them
};

// Offers one sale, when the board opens or its medallion is tapped.
class FSSalesPopup : public FSShopBase {
public:
    FSSalesPopup(IShopSceneServices& services, std::string saleId, std::string launchContext);

    std::optional<SellingOffer> Offer() const override;
    void OnPurchaseResult(PurchaseResultTypeEnum result) override;

protected:
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;
    IFlowMessage::ProcessResult ProcessMessage(const IFlowMessage& message) override;
    void OnPurchaseSucceededPopupCompleted() override { SwapForRewardCeremony(); }

private:
    void OnPurchaseLimitReached(const std::string& saleId) { m_isSoldOut |= saleId == m_saleId; }
    void FireOfferAnalytics(std::string outcome) const;

    const std::string m_saleId;
    std::string m_productId;  // kept here because the sale may end while it is shown
    bool m_isSoldOut = false, m_hasSold = false;
    engine::DateTime m_popupStartTime;
};

}  // namespace shop
