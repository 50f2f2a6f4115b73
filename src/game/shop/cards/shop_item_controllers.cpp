/*
 * Keeps shop cards current after they are made: their place in the list, a late price and a
 * countdown. Update passes the time left to RefreshTimer about once a second, and
 * PlayOnBundleController overrides that step to hide the timer at zero. A sale card also asks the
 * sales service whether it should go.
 */
#include "game/shop/cards/shop_item_controllers.h"

#include "engine/scene/scene_object.h"
#include "game/framework/shop_scene_services.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/shop/sales_service.h"
#include "rules/shop/shop_service.h"

namespace shop {

void ShowSaleTimeLeft(foundation::LocalisedTextLabel& label, engine::TimeSpan remaining, const framework::CommonSceneServices& services) {
    using enum presentation::GameLocalisationService::GameTimeFormatType;
    const presentation::GameLocalisationService& texts = *services.localisationService;
    const std::string text =
        remaining.ticks > 0 ? texts.LocaliseTimeSpan(remaining, ShortVariable) : texts.GetLocalisedTextFromKey("Prompt[LastChance]");
    // Refreshes that give the same text, such as those after the end has passed, leave the label
    // untouched.
    if (text != label.Text()) label.SetText(text);
}

engine::Maybe<FIPurchaseButton> ShopItemController::FIPurchaseButton() const {
    return m_shopItemMono ? m_shopItemMono->FIPurchaseButton.Get() : nullptr;
}

void ShopItemController::SetPositionInScrollView(int index) { m_shopItemMono->Object().SetSiblingIndex(std::max(index, 0)); }

void ShopItemController::SwapView(shop::ShopItemMono& newView) {
    const engine::SceneObject& old = m_shopItemMono->Object();
    // The place is read from the old card, so this has to come before DestroyView. The new card
    // takes the old one's index.
    newView.Object().SetParent(old.Parent().Get(), engine::Keep::Local);
    newView.Object().SetSiblingIndex(old.SiblingIndex());
    DestroyView();
    m_shopItemMono = newView;
}

void ShopItemController::FillInMissingPrice(const ShopService& shop) {
    const auto button = FIPurchaseButton();
    // Without a card, a button or an item there is nothing to price, and a price already shown is
    // kept.
    if (!button || !button->ShopItem || m_shopItemMono->HasPrice()) return;
    if (const auto price = shop.TryGetProductPriceString(shop.ProductID(*button->ShopItem))) m_shopItemMono->SetPriceString(*price);
}

void ShopItemController::DestroyView() {
    if (m_shopItemMono) m_shopItemMono->Object().DestroyNow();
    m_shopItemMono = nullptr;
}

void CountdownController::Update() {
    const engine::DateTime now = m_services.timeProvider->UtcNow();
    const auto second = engine::TimeSpan::Seconds(1);
    if (!m_mono || !m_mono->TimerLabel || !framework::IsPauseOver(now, m_nextUpdateTime, second)) return;
    // Counted from now rather than from the planned time, so a long frame leads to one refresh and
    // not to several in a row.
    m_nextUpdateTime = now + second;
    RefreshTimer(m_endTime - now);
}

void CountdownController::RefreshTimer(engine::TimeSpan remaining) { ShowSaleTimeLeft(*m_mono->TimerLabel, remaining, m_services); }

SaleBundleController::SaleBundleController(SaleBundleMono& view, std::string saleId, engine::DateTime endTime,
                                           const IShopSceneServices& services)
    : CountdownController(view, endTime, services), m_sales(*services.salesService), m_saleId(std::move(saleId)) {
    if (endTime == shop::SalesService::k_endlessSaleEndTime) SetActiveIfPresent(view.TimerParent, false);
}

// An endless sale still has an end time, the special value, so its card stays.
bool SaleBundleController::IsPendingDestroy() const { return !m_sales.TryGetEndTimeForSale(m_saleId); }

// The minute starts when the controller is made, so a new controller for the same offer starts a
// new minute.
PlayOnBundleController::PlayOnBundleController(PlayOnBundleMono& view, const framework::CommonSceneServices& services)
    : CountdownController(view, services.timeProvider->UtcNow() + engine::TimeSpan::Minutes(1), services) {}

void PlayOnBundleController::RefreshTimer(engine::TimeSpan remaining) {
    if (remaining.ticks > 0) {
        CountdownController::RefreshTimer(remaining);
    } else {
        SetActiveIfPresent(m_mono->TimerParent, false);
    }
}

}  // namespace shop
