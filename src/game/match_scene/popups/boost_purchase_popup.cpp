#include "game/match_scene/popups/boost_purchase_popup.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/shop/shop.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_command.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/inventory/purchase_settings.h"

namespace match_scene {

namespace {

const engine::Registered<FMMatchGameBoostPurchasePopup> s_matchGameBoostPurchasePopup;

const engine::Registered<FMWorldBoostPurchasePopup> s_worldBoostPurchasePopup;

class FVMatchGameBoostPurchasePopup : public FVPurchasePopupBase<MatchGameSceneServices, framework::MatchHUDTypes> {
public:
    using FVPurchasePopupBase::FVPurchasePopupBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        using enum framework::MatchHUDTypes;
        return {{BackgroundFade, 1, true}, {Objectives, 2, false}, {Currency, 2, true}};
    }
};

class FVWorldBoostPurchasePopup : public FVPurchasePopupBase<world::WorldSceneServices, framework::WorldHUDTypes> {
public:
    using FVPurchasePopupBase::FVPurchasePopupBase;

protected:
    PreferencesList SharedUIPrefs() const override {
        using enum framework::WorldHUDTypes;
        return {{BackgroundFade, 1, true}, {Currency, 5, true}};
    }
};

}  // namespace

FMPurchasePopupBase::FMPurchasePopupBase() = default;
FMPurchasePopupBase::~FMPurchasePopupBase() = default;

void FMPurchasePopupBase::Describe(engine::Fields& f) {
    FMWithSharedButtons::Describe(f);
    f("TitleText", m_titleText)("MessageText", m_messageText)("RewardUIElementMono", m_rewardUIElementMono);
    f("InventoryAtlas", m_inventoryAtlas)("PurchaseCurrencyImage", m_purchaseCurrencyImage)("PurchaseCurrencyText", m_purchaseCurrencyText);
}

void FMPurchasePopupBase::ShowOffer(const inventory::PurchasePopupSettings& offer) {
    const inventory::ItemPtr& item = offer.TransactionSettings.Items[0];
    m_reward = rewards::RewardUIElementFactory::CreateView(item, m_rewardUIElementMono.Get(), m_inventoryAtlas->GetSpriteForItem(*item));
    m_titleText->LocaliseWithKey(offer.TitleTextKey);
    m_messageText->LocaliseWithKey(offer.MessageTextKey);
    m_purchaseCurrencyText->SetText(std::to_string(offer.TransactionSettings.Cost.Amount()));
    m_purchaseCurrencyImage->SetSprite(m_inventoryAtlas->TryGetSprite(offer.TransactionSettings.Cost.ItemName()));
}

bool TryPurchaseBoost(account::GameAccount& account, account::RewardHandler& rewardHandler, const inventory::PurchasePopupSettings& offer,
                      account::InventoryTypeEnum type) {
    const account::InventoryItem& cost = offer.TransactionSettings.Cost;
    const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, engine::EnumName(type), 1};
    if (!account.Inventory().TrySpendQuantity(cost.InventoryType(), cost.Amount(), info)) return false;
    const auto& items = offer.TransactionSettings.Items;
    const auto refused = rewardHandler.HandleRewards(items, account::RewardHandlingContext::PurchaseContext);
    if (refused.size() == items.size()) {
        account.Inventory().ModifyQuantity(cost.InventoryType(), cost.Amount(), info);
        return false;
    }
    account.DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(account::RewardHandlingContext::k_purchaseContext);
    return true;
}

std::unique_ptr<framework::FlowView> FMMatchGameBoostPurchasePopup::CreateFlowView() {
    return std::make_unique<FVMatchGameBoostPurchasePopup>(*this);
}

void FSMatchGameBoostPurchasePopup::PushShop() { Stack()->Push(NewState<shop::FSMatchGameShop>("M3BuyInGameBoost_NotEnoughCurrency")); }

std::unique_ptr<framework::FlowView> FMWorldBoostPurchasePopup::CreateFlowView() {
    return std::make_unique<FVWorldBoostPurchasePopup>(*this);
}

void FSWorldBoostPurchasePopup::PushShop() { Stack()->Push(NewState<shop::FSWorldShop>("MetaBuyPreGameBoost_NotEnoughCurrency")); }

}  // namespace match_scene
