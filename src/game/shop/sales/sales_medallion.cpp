/*
 * Puts medallions for running sales into the HUD and keeps them in step with those sales. The
 * creator finds the sales that lack one, loads a prefab and hands its mono to a new view. The view
 * listens to the sales and connectivity services, drives the mono and removes it when the sale is
 * over. A tap goes through FISalesMedallion, which asks the view for its sale and then opens the
 * popup or refuses.
 */
#include "game/shop/sales/sales_medallion.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/scene/template.h"
#include "game/framework/world_scene_services.h"
#include "game/shop/sales/sales_popup.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "services/content/game_content_service.h"
#include "services/settings/connectivity_service.h"

namespace shop {

static const engine::Registered<SalesTimedMedallionMono> s_salesMedallion;
static const engine::Registered<FISalesMedallion> s_salesMedallionInput;

static std::string BuildMedallionPrefabPath(const std::string& saleId) { return "EVENTS/SALES/" + saleId + "Medallion.prefab"; }

void SalesTimedMedallionMono::SetNotificationImageState(bool isShown) { SetActiveIfPresent(m_notificationObject, isShown); }
void SalesTimedMedallionMono::SetConnectionImageState(bool isShown) { SetActiveIfPresent(m_connectionIssueObject, isShown); }

void SalesTimedMedallionMono::SetActiveState(bool isActive) {
    SetActiveIfPresent(m_activeParent, isActive);
    SetActiveIfPresent(m_inactiveParent, !isActive);
    // The animation is optional: without it the two parents above still switch.
    if (!m_medallionAnimationFsmMono) return;
    if (isActive) {
        m_medallionAnimationFsmMono->GoToState("Idle");
    } else {
        m_medallionAnimationFsmMono->Stop();
    }
}

void SalesTimedMedallionMono::ConfigureVisualsFromGMCEvent(const events::IDynamicOfferEvent& event) {
    using enum events::IDynamicOfferEvent::Picture;
    TryReskin(m_buttonImage, event.TryGetImage(MedallionButton));
    TryReskin(m_activeLabelImage, event.TryGetImage(MedallionActiveLabel));
    TryReskin(m_inactiveLabelImage, event.TryGetImage(MedallionInactiveLabel));
    TryReskin(m_icon1Image, event.TryGetImage(MedallionIcon1));
    ShowPicture(m_icon2Image, event.TryGetImage(MedallionIcon2));
    ShowPicture(m_icon3Image, event.TryGetImage(MedallionIcon3));
    ShowPicture(m_icon4Image, event.TryGetImage(MedallionIcon4));
}

void SalesTimedMedallionMono::Describe(engine::Fields& f) {
    TimedMedallionMono::Describe(f);
    f("Button", Button)("MedallionAnimationFsmMono", m_medallionAnimationFsmMono);
    f("NotificationObject", m_notificationObject)("ConnectionIssueObject", m_connectionIssueObject);
    f("ActiveParent", m_activeParent)("InactiveParent", m_inactiveParent);
    f("ButtonImage", m_buttonImage)("ActiveLabelImage", m_activeLabelImage)("InactiveLabelImage", m_inactiveLabelImage);
    f("Icon1Image", m_icon1Image)("Icon2Image", m_icon2Image)("Icon3Image", m_icon3Image)("Icon4Image", m_icon4Image);
}

engine::Maybe<framework::FlowState> FISalesMedallion::TryCreateNextFlowState(world::WorldSceneServices& services) {
    // The connection is checked first, so an offline tap gets its message whatever the state of
    // the sale.
    if (!services.connectivityService->ConnectivityService().ConnectionStatus()) {
        m_messageDisplayer->DisplayMessageWithKey("Info[NoConnection]");
        return {};
    }
    // The view writes itself into the mono in its constructor, so this works only once a view has
    // been made for the mono.
    const std::string& sale = m_salesTimedMedallionMono->SalesMedallionView->SaleId();
    const shop::SalesService& sales = *services.salesService;
    // A sale with no data for the active segment is refused without a message, unlike the two
    // other refusals.
    if (!sales.TryGetSaleItemDataForActiveSegment(sale)) return {};
    if (!sales.CanShowSalesPopup(sale)) {
        m_messageDisplayer->DisplayMessageWithKey("Info[Purchase_InProgress]");
        return {};
    }
    return services.life->New<FSSalesPopup>(services, sale, "TappedMedallion");
}

void FISalesMedallion::Describe(engine::Fields& f) {
    FIEventMedallion::Describe(f);
    f("MessageDisplayer", m_messageDisplayer)("SalesTimedMedallionMono", m_salesTimedMedallionMono);
}

// The evaluator in the initialiser list is given m_saleId and not the parameter saleId, which has
// been moved from by then.
SalesMedallionView::SalesMedallionView(std::string medallionId, std::string saleId, world::WorldSceneServices& services,
                                       SalesTimedMedallionMono& mono)
    : TimedMedallionView(mono, *services.timeProvider, *services.localisationService, "Prompt[LastChance]"),
      m_medallionId(std::move(medallionId)),
      m_saleId(std::move(saleId)),
      m_salesService(*services.salesService),
      m_salesMono(mono),
      m_notificationEvaluator(m_salesService, m_saleId) {
    mono.SalesMedallionView = *this;
    settings::IConnectivityService& connectivity = services.connectivityService->ConnectivityService();
    connectivity.OnConnectionStatusChanged.Add(this, &SalesMedallionView::OnConnectionStatusChanged);
    // Calling the handler by hand gives the icon the present status from the start, not only after
    // the first change.
    OnConnectionStatusChanged(connectivity.ConnectionStatus());
    // Both events name the sale they are about, so the handler compares ids before it destroys
    // anything.
    m_salesService.OnSaleExpiredEvent.Add(this, &SalesMedallionView::DestroyMedallionIfMatchingSaleId);
    m_salesService.OnSalePurchaseLimitReachedEvent.Add(this, &SalesMedallionView::DestroyMedallionIfMatchingSaleId);
    m_notificationEvaluator.NotificationsCountChanged.Add(this, &SalesMedallionView::RefreshNotification);
    RefreshNotification(m_notificationEvaluator.GetPendingNotificationsCount());

    // Without a live event for the sale the prefab keeps its own pictures.
    if (const auto event = m_salesService.TryGetGMCEventForSale(m_saleId)) mono.ConfigureVisualsFromGMCEvent(*event);
    UpdateMedallionVisuals(m_saleId);
}

void SalesMedallionView::UpdateMedallionVisuals(const std::string& activeSaleId) {
    m_salesMono->SetActiveState(!activeSaleId.empty());
    m_salesMono->SetTimerVisibility(true);
}

void SalesMedallionView::Update() {
    // Keeps a medallion that is already going from being updated or destroyed once more.
    if (IsMonoDestroyed() || m_isMarkedForDestruction) return;
    if (!m_salesService.IsSoldHere(m_saleId)) return DestroyMedallion();
    TimedMedallionView::Update();
    const shop::SalesMedallionAvailabilityProvider& availability = m_salesService.SalesMedallionAvailabilityProvider;
    // Availability is judged once in the view's life, at the first update that finds the provider
    // ready. Until then the flag stays false and the next update asks again.
    if (m_wereEventDependenciesConsidered || !availability.IsAvailabilityReady()) return;
    m_wereEventDependenciesConsidered = true;
    if (!availability.IsMedallionAvailable(m_saleId)) DestroyMedallion();
}

void SalesMedallionView::UpdateTimerLabel() {
    // The end time of an endless sale is a marker and not a real date, so a fixed label stands in
    // for the countdown.
    if (EndTime() == shop::SalesService::k_endlessSaleEndTime) {
        m_mono->SetTimerLabelLocKey("Label[Sale]");
    } else {
        TimedMedallionView::UpdateTimerLabel();
    }
}

void SalesMedallionView::DestroyMedallion() {
    // The scene object goes first, then the base does its own part.
    if (m_salesMono) m_salesMono->Object().Destroy();
    TimedMedallionView::DestroyMedallion();
}

void SalesMedallionView::DestroyMedallionIfMatchingSaleId(const std::string& saleId) {
    // The mark matters when two events concern one sale, for instance when it expires after its
    // purchase limit was reached.
    if (saleId == m_saleId && !m_isMarkedForDestruction) DestroyMedallion();
}

void SalesMedallionView::RefreshNotification(int count) {
    if (m_salesMono) m_salesMono->SetNotificationImageState(count > 0);
}

void SalesMedallionView::OnConnectionStatusChanged(bool isConnected) {
    if (m_salesMono) m_salesMono->SetConnectionImageState(!isConnected);
}

// Works in two passes. The first counts the medallions already shown in each category and collects
// the sales that may have one but lack it. The second creates from that list until a category is
// full. With a limit of 2, one medallion shown and two sales missing, only the missing sale with
// the higher priority gets a medallion.
hud::MedallionViewList SalesMedallionCreator::TryCreateMedallionViews(const std::string& identifier, hud::MedallionViewHolderMono& holders,
                                                                      world::WorldSceneServices& services,
                                                                      const hud::MedallionViews& existing) {
    if (identifier != shop::SalesService::k_medallionIdentifier) return {};
    const shop::SalesService& sales = *services.salesService;
    engine::List<const SaleItem*> missing;
    engine::OrderedMap<std::string, int> shownInCategory;
    for (const std::string& id : sales.GetActiveSaleIds()) {
        const auto sale = sales.TryGetSaleItem(id);
        if (!sale || !sale->HasMedallion) continue;
        const auto isOfSale = [&](const SalesMedallionView& view) { return view.SaleId() == id; };
        if (!existing.GetMedallionsOfType<SalesMedallionView>(isOfSale).empty()) {
            ++shownInCategory[sale->SaleCategory];
        } else if (sales.SalesMedallionAvailabilityProvider.IsMedallionAvailable(id)) {
            // The list holds plain pointers and owns nothing, so the sale items must stay alive
            // until the loop below has ended.
            missing.Add(sale.Get());
        }
    }
    // The sort is stable, so sales of equal priority keep the order in which GetActiveSaleIds gave
    // them.
    std::ranges::stable_sort(missing, std::greater(), &SaleItem::MedallionPriority);

    hud::MedallionHolder& holder = holders.GetHolder(hud::MedallionHudAlignmentEnum::Right);
    hud::MedallionViewList views;
    for (const SaleItem* sale : missing) {
        // The reference writes into the map, so a medallion made in this loop counts against later
        // sales of its category.
        int& shown = shownInCategory[sale->SaleCategory];
        // A configured limit of 0 or less is raised to 1.
        if (shown >= std::max(1, sales.GetMaxMedallionsForCategory(sale->SaleCategory))) continue;
        const auto view = Create(identifier, sale->SaleId, services, holder.Object());
        // A failed creation uses up no place, so the next sale of the category may take it.
        if (!view) continue;
        ++shown;
        views.Add(view);
        holder.AddMedallionToHolder(*view);
    }
    if (!views.empty()) TryTriggerInteractiveMedallionCreatedEvent(views);
    return views;
}

std::shared_ptr<SalesMedallionView> SalesMedallionCreator::Create(const std::string& identifier, const std::string& saleId,
                                                                  world::WorldSceneServices& services, engine::SceneObject& parent) {
    // A sale still waiting for its event's reskin gets no view, and therefore counts as missing
    // again in the next call.
    if (services.salesService->IsSalesPopupWaitingForGMCEventReskin(saleId)) return {};
    content::ContentAbstractionSystem& cas = services.gameContentService->CAS();
    // The sale's own prefab is preferred to the shared one. A sale "Spring" looks for
    // EVENTS/SALES/SpringMedallion.prefab and then for
    // EVENTS/SALES/DynamicOfferEventMedallion.prefab.
    const std::string ownPath = BuildMedallionPrefabPath(saleId), defaultPath = BuildMedallionPrefabPath(k_defaultSalesMedallionID);
    auto original = cas.LoadAsset<engine::Template>(ownPath);
    if (!original) original = cas.LoadAsset<engine::Template>(defaultPath);
    if (!original) {
        foundation::LogUtils::WarningLog(
            fmt::format("Failed to create specific ({}) or default ({}) medallion prefabs from CAS", ownPath, defaultPath));
        return {};
    }
    // Either prefab must carry a SalesTimedMedallionMono, as the view is built around it.
    auto& mono = *services.stage->Create(*original, &parent).Find<SalesTimedMedallionMono>();
    return std::make_shared<SalesMedallionView>(identifier, saleId, services, mono);
}

}  // namespace shop
