/*
 * Runs the popup that offers a single sale, from finding its look in the scene to reporting how it
 * ended. FSSalesPopup chooses the view by the sale's suffix, hands it the sale id and watches
 * orders and the purchase limit. FVSalesPopup fills the scene's FMSalesPopup on entry and puts its
 * pictures back on exit. One scene popup can serve several sales in turn, so what entry changes in
 * an image, exit has to undo.
 */
#include "game/shop/sales/sales_popup.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "kit/content/tree/cask.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/time_provider.h"
#include "rules/analytics/signals/shop_signals.h"
#include "rules/shop/sales_service.h"
#include "services/content/game_content_service.h"

namespace shop {

static const engine::Registered<FMSalesPopup> s_salesPopup;

namespace {

// Finds the popup with a sale's look. When the scene lacks that look, the log tells which ones it has.
class FindSalesPopupMonoInSceneViewProvider : public framework::FindMonoInSceneViewProvider<FMSalesPopup> {
public:
    // The base is initialised ahead of the members, so it reads name before name is moved into
    // m_wantedName.
    FindSalesPopupMonoInSceneViewProvider(engine::Stage& stage, std::string name)
        : FindMonoInSceneViewProvider(stage, name), m_searchedStage(stage), m_wantedName(std::move(name)) {}

protected:
    engine::Maybe<FMSalesPopup> FindMono() override {
        using foundation::LogUtils;
        // The search by name comes first, and the warnings below are written only when it fails.
        if (const auto mono = FindMonoInSceneViewProvider::FindMono()) return mono;
        LogUtils::WarningLog(fmt::format("Failed to find a FMSalesPopup with name `{}`", m_wantedName));
        const auto all = m_searchedStage.FindAll<FMSalesPopup>();
        if (all.empty()) return {};
        LogUtils::WarningLog(fmt::format("Found {} FMSalesPopups with the following names:", all.size()));
        for (const FMSalesPopup* mono : all) LogUtils::WarningLog("- " + mono->Object().Name());
        // Another look is better than none: a state without a view would leave the player nothing to close.
        return all.front();
    }

private:
    engine::Stage& m_searchedStage;
    const std::string m_wantedName;
};

// A sale with the suffix "Gold" asks for "FMSalesPopupGold". Without data for the active segment
// the plain "FMSalesPopup" is sought.
std::unique_ptr<framework::IFlowViewProvider> ViewOfSale(const IShopSceneServices& services, const std::string& saleId) {
    const auto data = services.salesService->TryGetSaleItemDataForActiveSegment(saleId);
    return std::make_unique<FindSalesPopupMonoInSceneViewProvider>(*services.stage,
                                                                   "FMSalesPopup" + (data ? data->SaleItemViewData.SalesPopupSuffix : ""));
}

// The cast drops the fraction, so 59.9 seconds count as 59.
int WholeSeconds(engine::TimeSpan span) { return static_cast<int>(span.TotalSeconds()); }

}  // namespace

void FMSalesPopup::Describe(engine::Fields& f) {
    FMShopBase::Describe(f);
    f("ShopItemParent", ShopItemParent)("TimerParent", TimerParent)("TitleText", TitleText)("TimerLabel", TimerLabel);
    f("PanelImage", PanelImage)("TimerPanelImage", TimerPanelImage)("BannerImage", BannerImage)("FlavourImage", FlavourImage);
    f("TitleImage", TitleImage)("TitleBannerImage", TitleBannerImage);
}

std::unique_ptr<framework::FlowView> FMSalesPopup::CreateFlowView() { return std::make_unique<FVSalesPopup>(*this); }

FVSalesPopup::FVSalesPopup(FMSalesPopup& mono) : FVShopBase(mono), m_mono(mono) {
    // The HUD returns only when the popup has gone. Else it would come in under the popup's darkness, and go again when a
    // purchase's ceremony follows.
    SetSharedUIDismissType(framework::SharedUIDismissType::DismissOnExit);
}
// Defined here because the header only declares CASK, and destroying the unique_ptr needs the
// complete type.
FVSalesPopup::~FVSalesPopup() = default;

void FVSalesPopup::StateEntry_Presenting() {
    FVShopBase::StateEntry_Presenting();
    // Has to run before the live event's skin, or the sale's own title would replace the event's
    // title.
    ShowSale();
    m_CASK = std::make_unique<content::CASK>(m_services->gameContentService->CAS());
    // A sale without a banner picture keeps the popup's own, as Reskin ignores a null sprite.
    Reskin(m_mono.BannerImage, m_CASK->LoadAsset<engine::Sprite>("EVENTS/SALES/" + m_saleId + "BannerImage.png"));
    if (const auto event = m_services->salesService->TryGetGMCEventForSale(m_saleId)) ApplyLiveEventSkin(*event);
}

void FVSalesPopup::ShowSale() {
    const shop::SalesService& sales = *m_services->salesService;
    const auto data = sales.TryGetSaleItemDataForActiveSegment(m_saleId);
    // Without data for the active segment no card is added, and title and timer stay as they are.
    if (!data) return;
    m_mono.TitleText->LocaliseWithKey(data->SaleItemViewData.TitleKey);
    const bool isEndless = sales.TryGetEndTimeForSale(m_saleId) == shop::SalesService::k_endlessSaleEndTime;
    // An endless sale hides the timer even when its view data asks for one.
    SetActiveIfPresent(m_mono.TimerParent, data->SaleItemViewData.ShowTimerInPopup && !isEndless);
    RefreshTimer();
    // The card receives its own copy of the bundle and does not depend on the data looked up here.
    AddCard(std::make_shared<SaleBundle>(data->SaleBundle), *m_mono.ShopItemParent);
}

void FVSalesPopup::ApplyLiveEventSkin(const events::IDynamicOfferEvent& event) {
    using enum events::IDynamicOfferEvent::Picture;
    Reskin(m_mono.PanelImage, event.TryGetImage(PopupPanel));
    Reskin(m_mono.TitleBannerImage, event.TryGetImage(PopupTitleBanner));
    Reskin(m_mono.FlavourImage, event.TryGetImage(PopupFlavour));
    Reskin(m_mono.TitleImage, event.TryGetImage(PopupTitle));
    Reskin(m_mono.TimerPanelImage, event.TryGetImage(PopupTimerPanel));
    TryReskin(m_mono.TitleText, event.TryGetText(events::IDynamicOfferEvent::Text::PopupTitle));
}

void FVSalesPopup::Reskin(const engine::Ref<engine::Image>& image, std::shared_ptr<engine::Sprite> sprite) {
    if (!image || !sprite) return;
    // Must come before the change below. TryAdd keeps the first entry, so a second reskin of the
    // same image in one showing does not record the sale's picture as the image's own.
    m_ownLooks.TryAdd(image.Get(), {image->GetSprite(), image->GetColour()});
    if (!image->GetSprite()) image->Object().SetActive(true);  // an image without a picture is off until an event brings one
    TryReskin(image, std::move(sprite));
}

void FVSalesPopup::RefreshTimer() {
    const auto remaining = m_services->salesService->TryGetRemainingTimeForSale(m_saleId);
    // When the service gives no remaining time the label keeps its last text.
    if (remaining && m_mono.TimerLabel) ShowSaleTimeLeft(*m_mono.TimerLabel, *remaining, *m_services);
}

void FVSalesPopup::StateUpdate_Interactive() {
    RefreshTimer();
    FVShopBase::StateUpdate_Interactive();
}

void FVSalesPopup::StateExit_Dismissing() {
    // The exchange leaves m_ownLooks empty while the loop walks the old entries, so the next sale
    // starts with no records.
    for (const auto& [image, look] : std::exchange(m_ownLooks, {})) {
        image->SetSprite(look.sprite);
        image->SetColour(look.colour);
        // Undoes the switching on in Reskin for an image that had no picture of its own.
        if (!look.sprite) image->Object().SetActive(false);
    }
    // Released only after the images have been given back their own sprites.
    m_CASK.reset();
    FVShopBase::StateExit_Dismissing();
}

FSSalesPopup::FSSalesPopup(IShopSceneServices& services, std::string saleId, std::string launchContext)
    : FSShopBase(services, {.launchContext = std::move(launchContext), .mask = ShopItemViewMaskEnum::StarterBundle},
                 account::RewardHandlingContext::WorldShopContext),
      m_saleId(std::move(saleId)) {
    m_viewProvider = ViewOfSale(services, m_saleId);
    AddPurchasePopups<FMWorldShopPurchaseInProgressPopup, FMWorldShopPurchaseSucceededPopup>();
    // Without data the product id stays empty, and FireOfferAnalytics then sends nothing.
    if (const auto data = services.salesService->TryGetSaleItemDataForActiveSegment(m_saleId))
        m_productId = services.shopService->ProductID(data->SaleBundle);
    // The handler merely sets m_isSoldOut. The pop is left to StateUpdate_Active, so the stack is
    // not changed in the middle of the service's event.
    services.salesService->OnSalePurchaseLimitReachedEvent.Add(this, &FSSalesPopup::OnPurchaseLimitReached);
}

void FSSalesPopup::OnViewProvided() {
    // The view needs the id before it is presented: its texts, card, timer and banner path are all
    // looked up by it.
    ViewAs<FVSalesPopup>()->SetSaleId(m_saleId);
    FSShopBase::OnViewProvided();
}

void FSSalesPopup::StateEntry_Active() {
    // Offer measures the time the player has taken from this moment.
    m_popupStartTime = m_services.timeProvider->UtcNow();
    FSShopBase::StateEntry_Active();
}

// Leaves when the sale is sold out: an order from before may have been the last that the player was allowed. After an order from
// this popup a ceremony follows instead.
void FSSalesPopup::StateUpdate_Active() {
    if (m_isSoldOut && !m_hasSold) {
        Stack()->Pop();
    } else {
        FSShopBase::StateUpdate_Active();
    }
}

void FSSalesPopup::StateEntry_Detaching() {
    FSShopBase::StateEntry_Detaching();
    // The sale is reported as viewed when the popup detaches, not when it opens.
    m_services.salesService->OnSalesPopupViewed(m_saleId);
}

framework::IFlowMessage::ProcessResult FSSalesPopup::ProcessMessage(const IFlowMessage& message) {
    // The signal is fired before the base acts on the message, with the times as they are at
    // closing.
    if (message.AsString() == k_closeMessage) FireOfferAnalytics("PopupClosed");
    return FSShopBase::ProcessMessage(message);
}

void FSSalesPopup::OnPurchaseResult(PurchaseResultTypeEnum result) {
    if (result == PurchaseResultTypeEnum::Failed) FireOfferAnalytics("PurchaseFailed");
    // A success is kept through later results: after one sold order, a failed one does not let the
    // sold-out check in StateUpdate_Active pop the popup.
    m_hasSold |= result == PurchaseResultTypeEnum::Succeeded;
    FSShopBase::OnPurchaseResult(result);
}

// Both times are in whole seconds. With 90 seconds left and the popup opened 12 seconds ago the
// offer carries 90 and 12. An endless sale, or one without a remaining time, reports 0 seconds
// left.
std::optional<SellingOffer> FSSalesPopup::Offer() const {
    const shop::SalesService& sales = *m_services.salesService;
    const bool isEndless = sales.TryGetEndTimeForSale(m_saleId) == shop::SalesService::k_endlessSaleEndTime;
    const engine::TimeSpan left = isEndless ? engine::TimeSpan{} : sales.TryGetRemainingTimeForSale(m_saleId).value_or(engine::TimeSpan{});
    return SellingOffer{AnalyticsContext(), m_saleId, WholeSeconds(left),
                        WholeSeconds(m_services.timeProvider->UtcNow() - m_popupStartTime)};
}

void FSSalesPopup::FireOfferAnalytics(std::string outcome) const {
    if (m_productId.empty()) return;
    // Offer returns a value on its only path, so the result can be dereferenced.
    const SellingOffer offer = *Offer();
    m_services.signalProvider->Fire(analytics::OfferPopupShownSignal{offer.context, std::move(outcome), offer.name, offer.secondsLeft,
                                                                     m_productId, offer.secondsTaken});
}

}  // namespace shop
