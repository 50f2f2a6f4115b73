#include "game/sweepstakes/popups/offer_popup_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/template.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "rules/shop/shop_service.h"

namespace sweepstakes {

static const engine::Registered<FMIAPOfferPopup> s_iapOfferPopup;

static void DestroyChildren(engine::SceneObject& parent) {
    while (!parent.Children().empty()) parent.Children().back()->DestroyNow();
}

void FMIAPOfferPopup::Describe(engine::Fields& f) {
    FMSweepStakesPopup::Describe(f);
    f("ShopSettingsSO", ShopSettingsSO)("InventoryAtlas", InventoryAtlas)("MoneyPayoutTemplate", MoneyPayoutTemplate);
    f("BundleMono", BundleMono)("PayoutSlots", PayoutSlots)("PlusSymbol", PlusSymbol);
}

std::unique_ptr<framework::FlowView> FMIAPOfferPopup::CreateFlowView() { return std::make_unique<FVIAPOfferPopup>(*this); }

void FVIAPOfferPopup::ApplyTheme(const SweepStakeEventComponentProxy& theme) {
    if (!IsSweepstakeOffer()) return;
    FVSweepStakesPopup::ApplyTheme(theme);
    Wear(m_mono.FlavourImage, theme.TryGetIAPOfferPopupImage());
}

void FVIAPOfferPopup::StateEntry_Presenting() {
    FVSweepStakesPopup::StateEntry_Presenting();
    if (m_shopItem) InitialiseShopItem();
}

void FVIAPOfferPopup::InitialiseShopItem() {
    const shop::ShopBundleWithPromoPlayExtraFactory factory(*m_services, *m_mono.ShopSettingsSO, *m_mono.InventoryAtlas);
    if (IsSweepstakeOffer())
        factory.BindBundleToView(*m_mono.BundleMono, dynamic_cast<const shop::BundleShopItemWithPromoPlayExtra&>(*m_shopItem));

    // A bundle begins with its coins; a gift may begin with anything.
    std::span<const shop::ShopItemPayout> payouts = m_shopItem->payouts;
    const bool hasMoney = !payouts.empty() && payouts.front().Type() == account::InventoryTypeEnum::Money;
    m_mono.BundleMono->MoneyPayoutContainer->SetActive(hasMoney);
    if (hasMoney) {
        ShowMoney(payouts.front());
        payouts = payouts.subspan(1);
    }

    for (std::size_t i = 0; i < m_mono.PayoutSlots.size(); ++i) {
        engine::SceneObject& slot = *m_mono.PayoutSlots[i];
        slot.SetActive(i < payouts.size());
        if (i < payouts.size())
            factory.PopulatePayout(m_services->shopService->ShopItemToItemBaseConverter().Convert(payouts[i]), payouts[i].timed, slot);
    }
    m_mono.BundleMono->PayoutsContainer->SetActive(!payouts.empty());
    m_mono.PlusSymbol->SetActive(hasMoney && !payouts.empty());
}

void FVIAPOfferPopup::ShowMoney(const shop::ShopItemPayout& payout) {
    engine::SceneObject& money = m_services->stage->Create(*m_mono.MoneyPayoutTemplate, m_mono.BundleMono->MoneyPayoutContainer.Get());
    money.Find<shop::ShopItemPayoutMono>()->SetCurrencyQuantity(payout.quantity);
}

void FVIAPOfferPopup::StateExit_Dismissing() {
    DestroyChildren(*m_mono.BundleMono->MoneyPayoutContainer);
    for (const auto& slot : m_mono.PayoutSlots) DestroyChildren(*slot);
    FVSweepStakesPopup::StateExit_Dismissing();
}

}  // namespace sweepstakes
