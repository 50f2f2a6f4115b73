#pragma once

#include "game/shop/cards/shop_item_factories.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"

namespace sweepstakes {

// One bundle on a popup: its coins, and a slot for each of its other payouts.
class FMIAPOfferPopup : public FMSweepStakesPopup {
public:
    engine::Shared<shop::ShopSettingsSO> ShopSettingsSO;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    shop::TemplatePtr MoneyPayoutTemplate;
    engine::Ref<shop::BundleMono> BundleMono;
    engine::List<engine::Ref<engine::SceneObject>> PayoutSlots;  // payouts beyond these aren't shown
    engine::Ref<engine::SceneObject> PlusSymbol;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

class FVIAPOfferPopup : public FVSweepStakesPopup {
public:
    explicit FVIAPOfferPopup(FMIAPOfferPopup& mono) : FVSweepStakesPopup(mono), m_mono(mono) {}

    // Says what the next presentation offers; it may be none.
    void SetShopItem(shop::ShopItemPtr item) { m_shopItem = std::move(item); }

protected:
    virtual bool IsSweepstakeOffer() const { return true; }

    void ApplyTheme(const SweepStakeEventComponentProxy& theme) override;
    void StateEntry_Presenting() override;
    void StateExit_Dismissing() override;

private:
    void InitialiseShopItem();
    void ShowMoney(const shop::ShopItemPayout& payout);

    FMIAPOfferPopup& m_mono;
    shop::ShopItemPtr m_shopItem;
};

}  // namespace sweepstakes
