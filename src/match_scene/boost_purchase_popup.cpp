/*
 * Sells a boost during a level: the state finds the offer for the wanted inventory type, hands it
 * to its view, and the view has the mono fill in the texts, item and price when it starts
 * presenting. Button messages come back to the state, which buys and closes, closes only, or opens
 * the shop above itself. A purchase runs in a fixed order: spend, grant, save, tell the delegate,
 * pop. The grid's command processor is locked from the state's attaching to the end of its
 * detaching.
 */
#include "match_scene/boost_purchase_popup.h"

#include "account/game_account_service.h"
#include "account/reward_handler.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "foundation/texts/localised_text_label.h"
#include "inventory/purchase_settings.h"
#include "match3/core/grid.h"
#include "match3/core/grid_command.h"
#include "presentation/atlases/inventory_item_sprite_atlas.h"
#include "presentation/rewards/reward_ui_element_factory.h"
#include "shop/shop.h"
#include "world_ui/reward_ui_element_mono.h"

namespace match_scene {

using framework::IFlowMessage;
using enum framework::MatchHUDTypes;

namespace {

const engine::Registered<FMMatchGameBoostPurchasePopup> s_matchGameBoostPurchasePopup;

class FVMatchGameBoostPurchasePopup : public FVMatchBase {
public:
    explicit FVMatchGameBoostPurchasePopup(FMPurchasePopupBase& mono) : FVMatchBase(mono), m_mono(mono) {}

    // Has to come before presenting starts, since that is where the offer is read.
    void Init(const inventory::PurchasePopupSettings& offer) { m_offer = offer; }

protected:
    void StateEntry_Presenting() override {
        // The mono is filled in before the base starts presenting, so the popup doesn't open with
        // the texts of its template.
        m_mono.ShowOffer(*m_offer);
        FVMatchBase::StateEntry_Presenting();
    }
    PreferencesList SharedUIPrefs() const override { return {{BackgroundFade, 1, true}, {Objectives, 2, false}, {Currency, 2, true}}; }

private:
    FMPurchasePopupBase& m_mono;
    engine::Maybe<const inventory::PurchasePopupSettings> m_offer;
};

}  // namespace

// Constructor and destructor are defined here because the header only declares
// RewardUIElementView, and a unique_ptr needs the full type to delete it.
FMPurchasePopupBase::FMPurchasePopupBase() = default;
FMPurchasePopupBase::~FMPurchasePopupBase() = default;

void FMPurchasePopupBase::Describe(engine::Fields& f) {
    FMAnimated::Describe(f);
    f("TitleText", m_titleText)("MessageText", m_messageText)("RewardUIElementMono", m_rewardUIElementMono);
    f("InventoryAtlas", m_inventoryAtlas)("PurchaseCurrencyImage", m_purchaseCurrencyImage)("PurchaseCurrencyText", m_purchaseCurrencyText);
}

void FMPurchasePopupBase::ShowOffer(const inventory::PurchasePopupSettings& offer) {
    // Only the first item is shown, though a purchase grants them all; the offer must hold at
    // least one.
    const inventory::ItemPtr& item = offer.TransactionSettings.Items[0];
    m_reward =
        presentation::RewardUIElementFactory::CreateView(item, m_rewardUIElementMono.Get(), m_inventoryAtlas->GetSpriteForItem(*item));
    m_titleText->LocaliseWithKey(offer.TitleTextKey);
    m_messageText->LocaliseWithKey(offer.MessageTextKey);
    m_purchaseCurrencyText->SetText(std::to_string(offer.TransactionSettings.Cost.Amount()));
    m_purchaseCurrencyImage->SetSprite(m_inventoryAtlas->TryGetSprite(offer.TransactionSettings.Cost.ItemName()));
}

bool TryPurchaseBoost(account::GameAccount& account, account::RewardHandler& rewardHandler, const inventory::PurchasePopupSettings& offer,
                      account::InventoryTypeEnum type) {
    const account::InventoryItem& cost = offer.TransactionSettings.Cost;
    const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, engine::EnumName(type), 1};
    // Nothing has changed yet when this fails, so there is nothing to give back.
    if (!account.Inventory().TrySpendQuantity(cost.InventoryType(), cost.Amount(), info)) return false;
    const auto& items = offer.TransactionSettings.Items;
    const auto refused = rewardHandler.HandleRewards(items, account::RewardHandlingContext::PurchaseContext);
    // One granted item is enough for the sale to stand at the full price. Of three items with two
    // refused, 2 < 3 keeps the purchase; with all three refused, 3 < 3 is false and the price goes
    // back. An offer without items also ends in the refund, as 0 < 0 is false.
    if (refused.size() < items.size()) return true;
    // The refund carries the same info as the spending, so both are booked under the same reason
    // and boost name.
    account.Inventory().ModifyQuantity(cost.InventoryType(), cost.Amount(), info);
    return false;
}

std::unique_ptr<framework::FlowView> FMMatchGameBoostPurchasePopup::CreateFlowView() {
    return std::make_unique<FVMatchGameBoostPurchasePopup>(*this);
}

FSMatchGameBoostPurchasePopup::FSMatchGameBoostPurchasePopup(MatchGameSceneServices& services, account::InventoryTypeEnum inventoryType,
                                                             BoostPurchasedDelegate onBoostPurchased)
    : FSMatchBase(services), m_inventoryType(inventoryType), m_onBoostPurchasedDelegate(onBoostPurchased) {
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMMatchGameBoostPurchasePopup>>(*services.stage);
}

void FSMatchGameBoostPurchasePopup::OnViewProvided() {
    FSMatchBase::OnViewProvided();
    const auto& offers = m_services.boostPurchaseSettingsProviderService->GetSettings();
    m_purchasePopupSettings = offers.TryGetPurchasePopupSettingsForInventoryType(m_inventoryType);
    // The provider hands out the general view type; the cast reaches Init, which only this popup's
    // view has.
    auto* const view = dynamic_cast<FVMatchGameBoostPurchasePopup*>(m_view.Get());
    if (view && m_purchasePopupSettings) view->Init(*m_purchasePopupSettings);
}

void FSMatchGameBoostPurchasePopup::StateEntry_Attaching() {
    // Locked before the base attaches and released after it has detached, so the lock covers the
    // popup's whole stay. The two calls must remain a pair, or the grid would stay locked after
    // the popup has gone.
    m_services.sessionService->Session().Grid().CommandProcessor().Lock();
    FSMatchBase::StateEntry_Attaching();
}

void FSMatchGameBoostPurchasePopup::StateExit_Detaching() {
    FSMatchBase::StateExit_Detaching();
    m_services.sessionService->Session().Grid().CommandProcessor().Release();
}

IFlowMessage::ProcessResult FSMatchGameBoostPurchasePopup::ProcessMessage(const IFlowMessage& message) {
    const std::string text = message.AsString();
    // TryPurchase runs only for the purchase button. When it fails, the same message falls to the
    // next branch and opens the shop, just as the button for more money does.
    if (text == k_closeButtonPressed || (text == k_purchaseButtonPressed && TryPurchase())) {
        Stack()->Pop();
    } else if (text == k_purchaseButtonPressed || text == k_addMoneyButtonPressed) {
        // Pushed and not swapped: the popup stays below the shop, and the player can press
        // purchase again on his return.
        Stack()->Push(NewState<shop::FSMatchGameShop>("M3BuyInGameBoost_NotEnoughCurrency"));
    } else {
        return FSMatchBase::ProcessMessage(message);
    }
    return IFlowMessage::ProcessResult::OK_ActionedExclusive;
}

bool FSMatchGameBoostPurchasePopup::TryPurchase() {
    account::GameAccount& account = *m_services.accountService->ActiveAccount();
    if (!TryPurchaseBoost(account, *m_services.rewardHandler, *m_purchasePopupSettings, m_inventoryType)) return false;
    // The save is requested once the items are in the account and before the delegate runs, which
    // may already use the boost. The popup is still on the stack during that call; ProcessMessage
    // pops it afterwards.
    m_services.accountService->RequestSaveOnActiveAccount(true, false);
    m_onBoostPurchasedDelegate(m_inventoryType);
    return true;
}

}  // namespace match_scene
