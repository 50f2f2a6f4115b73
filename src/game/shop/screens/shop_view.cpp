#include "game/shop/screens/shop_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/sweepstakes/shop/sweep_stake_offer_card.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/theming/theming_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/hud_widgets/unread_message_badge.h"
#include "kit/presentation/layout/scale_components.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/shop_signals.h"
#include "rules/inventory/play_on_settings.h"

namespace shop {

static const engine::Registered<MoreOffersButtonMono> s_moreOffersButton;

void MoreOffersButtonMono::SetLabelLocaKey(const std::string& key) { Label->LocaliseWithKey(key); }

void MoreOffersButtonMono::Describe(engine::Fields& f) {
    f("FIButton", FIButton)("Label", Label)("NotificationBadgeMono", NotificationBadgeMono);
    f("StandardLabelLocaKey", StandardLabelLocaKey)("SweepStakesLabelLocaKey", SweepStakesLabelLocaKey);
}

void FMShopBase::Describe(engine::Fields& f) {
    FMShopScreen::Describe(f);
    f("ShopSettingsSO", ShopSettingsSO)("InventoryAtlas", InventoryAtlas)("CurrencyViewMonos", CurrencyViewMonos);
    f("ContentParent", ContentParent)("CloseButton", CloseButton)("MoreOffersButtonTemplate", MoreOffersButtonTemplate)("Scaler", Scaler);
    f("ScrollRect", ScrollRect)("ScrollRectVerticalLayoutGroup", ScrollRectVerticalLayoutGroup);
    f("TabbedBottom", TabbedBottom)("NonTabbedBottom", NonTabbedBottom);
    f("BackgroundThemedDecal", BackgroundThemedDecal)("TitleBannerThemedDecal", TitleBannerThemedDecal)("TitleThemedDecals",
                                                                                                        TitleThemedDecals);
}

std::unique_ptr<framework::FlowView> FMShopBase::CreateFlowView() { return std::make_unique<FVShopBase>(*this); }

FVShopBase::FVShopBase(FMShopBase& mono) : FVShopScreen(mono), m_shopMono(mono) {
    m_remainActiveInBackground = true;
    SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnEntry);
    for (const auto& counter : mono.CurrencyViewMonos)
        m_currencyViews.push_back(std::make_unique<presentation::InventoryViewController>(*counter));
}

void FVShopBase::OnServicesAvailable() {
    const ShopSettingsSO& settings = *engine::Maybe(m_shopMono.ShopSettingsSO.get());
    const auto& atlas = *engine::Maybe(m_shopMono.InventoryAtlas.get());
    const auto bundles = std::make_shared<ShopBundleFactory>(*m_services, settings, atlas);
    m_shopItemFactory.AddChildFactory<ShopItem>(std::make_shared<ShopCoinPackFactory>(*m_services, settings));
    m_shopItemFactory.AddChildFactory<Bundle>(bundles);
    m_shopItemFactory.AddChildFactory<SaleBundle>(bundles);
    m_shopItemFactory.AddChildFactory<inventory::PlayOnBundle>(bundles);
    m_shopItemFactory.AddChildFactory<BundleShopItemWithPromoPlayExtra>(
        std::make_shared<ShopBundleWithPromoPlayExtraFactory>(*m_services, settings, atlas));
    m_shopItemFactory.AddChildFactory<sweepstakes::SweepStakeOfferBundle>(
        std::make_shared<sweepstakes::ShopSweepStakeOfferFactory>(*m_services, settings));

    for (const auto& counter : m_currencyViews) counter->SetObservable(m_services->accountService->Account().DeferredInventory());
    ApplyTheming();
}

void FVShopBase::ApplyTheming() {
    const auto apply = [this](const engine::Ref<engine::Image>& decal, const char* field) {
        if (decal) decal->Object().SetActive(TryReskin(decal, m_services->themingService->TryGetImage("ThemingEvent", field)));
    };
    apply(m_shopMono.BackgroundThemedDecal, "shopBackgroundDecalImageRel");
    apply(m_shopMono.TitleBannerThemedDecal, "shopBannerDecalImageRel");
    for (const auto& decal : m_shopMono.TitleThemedDecals) apply(decal, "shopTitleDecalImageRel");
}

void FVShopBase::Init(Options options) {
    // If the shop was left standing behind the popup that now leads back to it, the player still sees the page on which he was, and
    // keeps it.
    m_isStillSeen = std::exchange(m_isLeftStanding, false) && m_shopMono.Object().IsActive();
    if (m_isStillSeen) options.isCurated = m_options.isCurated;
    m_options = std::move(options);
    if (m_shopMono.ContentParent && m_shopMono.ContentParent->Children().empty()) BuildPage();
    SetActiveIfPresent(m_shopMono.CloseButton, true);
}

void FVShopBase::BuildPage() {
    for (const ShopItemPtr& item : m_options.isCurated ? GetCuratedShopItems(*m_services) : GetFullShopItems(*m_services))
        AddShopItem(item);
    if (m_options.isCurated && m_shopMono.MoreOffersButtonTemplate) AddMoreOffersButton();
    FollowSweepStakeOffers();
}

void FVShopBase::AddShopItem(const ShopItemPtr& item, std::optional<int> targetScrollViewIndex) {
    const bool isOfScreensKind = (static_cast<int>(GetMaskFromShopItem(*item)) & static_cast<int>(m_options.mask)) != 0;
    if (!isOfScreensKind || m_shopItemMap.Contains(item->packID)) return;
    const auto controller = AddCard(item, *m_shopMono.ContentParent);
    if (!controller) return;
    m_shopItemMap.Set(item->packID, PageEntry{item, controller});
    if (targetScrollViewIndex >= 0 && targetScrollViewIndex < std::ssize(m_shopItems))
        controller->SetPositionInScrollView(*targetScrollViewIndex);
}

engine::Maybe<ShopItemController> FVShopBase::AddCard(const ShopItemPtr& item, engine::SceneObject& parent) {
    auto controller = m_shopItemFactory.TryCreateController(item, parent, {IsSpecialOfferShopPopup()});
    if (!controller) {
        foundation::LogUtils::WarningLog("Couldn't create shop item!");
        return {};
    }
    if (const auto button = controller->FIPurchaseButton()) RegisterInputs({button.Get()});
    controller->Update();  // so that the card shows its countdown at once
    return *m_shopItems.emplace_back(std::move(controller));
}

void FVShopBase::AddMoreOffersButton() {
    engine::SceneObject& object = m_services->stage->Create(*m_shopMono.MoreOffersButtonTemplate, m_shopMono.ContentParent.Get());
    MoreOffersButtonMono& button = *object.Find<MoreOffersButtonMono>();
    m_moreOffersButtonMono = button;
    if (button.NotificationBadgeMono) button.NotificationBadgeMono->SetImageActive(false);
    button.SetLabelLocaKey(button.StandardLabelLocaKey);
    RegisterInputs({&*button.FIButton});
}

void FVShopBase::OnMoreOffersButtonPressed() {
    m_options.isCurated = false;
    ClearView();
    BuildPage();
    SweepStakeOffers().SweepStakeIAPDataManager().Refresh();
    ArrangePage();
    m_services->signalProvider->Fire(analytics::ShopInteractionSignal{"view_full_shop", ""});
}

// Places the page's cards and scrolls to its top. The curated page shrinks a little if it can then be seen whole.
void FVShopBase::ArrangePage() {
    if (const auto& layout = m_shopMono.ScrollRectVerticalLayoutGroup) {
        engine::Padding padding = layout->GetPadding();
        padding.bottom = m_options.isTabbed ? m_shopMono.TabbedBottom : m_shopMono.NonTabbedBottom;
        layout->SetPadding(padding);
        engine::RebuildLayout(layout->Object());
    }
    if (const auto& scaler = m_shopMono.Scaler) {
        scaler->RestoreOriginalScale();
        if (m_options.isCurated) scaler->UpdateScale();
        scaler->SetUpdateCount(m_options.isCurated ? 2 : 0);
    }
    if (const auto& list = m_shopMono.ScrollRect) {
        list->StopMovement();
        list->SetVerticalPosition(1);
    }
}

void FVShopBase::StateEntry_Presenting() {
    FVShopScreen::StateEntry_Presenting();
    SetObjectActive(true);
    if (!m_isStillSeen) ArrangePage();
}

engine::Routine FVShopBase::PresentSequence() { return m_isStillSeen ? engine::Routine() : FVShopScreen::PresentSequence(); }

void FVShopBase::StateUpdate_Presenting() {
    FVShopScreen::StateUpdate_Presenting();
    UpdateShopItemControllers();
}

void FVShopBase::StateUpdate_Interactive() {
    if (std::exchange(m_pendingSweepStakeAMOERefresh, false)) RefreshAMOEShopItemEntry();
    UpdateShopItemControllers();
}

void FVShopBase::UpdateShopItemControllers() {
    for (const auto& controller : m_shopItems) {
        controller->Update();
        controller->FillInMissingPrice(*m_services->shopService);
    }
    if (IsSpecialOfferShopPopup()) return;  // the sales popup shows its one card to the end, also after the purchase
    std::erase_if(m_shopItems, [this](const auto& controller) {
        const bool isDone = controller->IsPendingDestroy();
        if (isDone) DestroyCard(*controller);
        return isDone;
    });
}

void FVShopBase::DestroyCard(ShopItemController& controller) {
    if (const auto button = controller.FIPurchaseButton()) DeregisterInputs({button.Get()});
    controller.DestroyView();
    for (auto&& [packID, entry] : m_shopItemMap) {
        if (entry.controller.Get() == &controller) entry.controller = nullptr;
    }
}

void FVShopBase::ClearView() {
    StopFollowingSweepStakeOffers();
    for (const auto& controller : std::exchange(m_shopItems, {})) DestroyCard(*controller);
    m_shopItemMap.Clear();
    if (const auto button = std::exchange(m_moreOffersButtonMono, nullptr)) {
        DeregisterInputs({&*button->FIButton});
        button->Object().DestroyNow();
    }
}

void FVShopBase::LeaveStanding() {
    SetSkipDismissCeremony(true);
    m_isLeftStanding = true;
}

void FVShopBase::StateExit_Dismissing() {
    if (!m_isLeftStanding) ClearView();
    FVShopScreen::StateExit_Dismissing();
}

void FVShopBase::HideImmediately() {
    ClearView();
    FVShopScreen::HideImmediately();
}

}  // namespace shop
