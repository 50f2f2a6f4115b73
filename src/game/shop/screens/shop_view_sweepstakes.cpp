#include "game/shop/screens/shop_view.h"
#include "game/sweepstakes/event/event_utils.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "game/sweepstakes/theme/sweep_stake_view_theme_painter.h"
#include "kit/presentation/hud_widgets/unread_message_badge.h"
#include "rules/shop/shop_service.h"

// How a page of the shop follows the sweepstakes' offers.
namespace shop {

namespace {
constexpr const char* k_freeEntryPackID = sweepstakes::SweepStakeOfferBundle::k_packID;
constexpr int k_placeOfFreeEntry = 2;
}  // namespace

sweepstakes::SweepStakeShopCoordinator& FVShopBase::SweepStakeOffers() const {
    return m_services->sweepStakeService->SweepStakeShopItemCoordinator();
}

void FVShopBase::FollowSweepStakeOffers() {
    StopFollowingSweepStakeOffers();
    sweepstakes::SweepStakeIAPDataManager& bundles = SweepStakeOffers().SweepStakeIAPDataManager();
    sweepstakes::SweepStakeAmoeDataManager& freeEntries = SweepStakeOffers().SweepStakeAMOEDataManager();
    bundles.SweepStakeIAPInfoRefreshed.Add(this, &FVShopBase::SweepStakeIAPAvailabilityRefreshed);
    freeEntries.SweepStakeAmoeInfoRefreshed.Add(this, &FVShopBase::SweepStakeShopAmoeAvailabilityChanged);

    // The page begins with what is known already, so that no card moves under a finger when the partner says the same.
    SweepStakeIAPAvailabilityRefreshed(bundles.IsVisible(), bundles.TryGetVisibleIAPBundles(), {});
    SweepStakeShopAmoeAvailabilityChanged(freeEntries.IsVisible(), freeEntries.IsPurchasable(), freeEntries.TryGetAmoeStatus());
    if (std::exchange(m_pendingSweepStakeAMOERefresh, false)) RefreshAMOEShopItemEntry();
    freeEntries.Refresh();
}

void FVShopBase::StopFollowingSweepStakeOffers() {
    SweepStakeOffers().SweepStakeIAPDataManager().SweepStakeIAPInfoRefreshed.Remove(this, &FVShopBase::SweepStakeIAPAvailabilityRefreshed);
    SweepStakeOffers().SweepStakeAMOEDataManager().SweepStakeAmoeInfoRefreshed.Remove(this,
                                                                                      &FVShopBase::SweepStakeShopAmoeAvailabilityChanged);
    m_pendingSweepStakeAMOERefresh = false;
}

void FVShopBase::SweepStakeIAPAvailabilityRefreshed(bool isAvailable, const sweepstakes::PromotionalBundles& bundles,
                                                    const promo_play::RestrictionsResponse&) {
    for (const auto& [packID, entry] : m_shopItemMap) {
        const auto* const bundle = dynamic_cast<const Bundle*>(entry.item.get());
        if (!bundle || !entry.controller) continue;
        const std::string& productId = m_services->shopService->ProductID(*bundle);
        const auto item = isAvailable ? SweepStakeOffers().SweepStakeIAPDataManager().TryAddTickets(*bundle, productId, bundles) : nullptr;
        const auto button = entry.controller->FIPurchaseButton();
        const auto* const shown = dynamic_cast<const BundleShopItemWithPromoPlayExtra*>(button ? button->ShopItem.get() : nullptr);
        const bool isSame =
            item && shown && item->TryGetNumberOfTokens() == shown->TryGetNumberOfTokens() && item->Event() == shown->Event();
        if (isSame) continue;  // the card stays, as there may be a finger on its button
        if (item || shown) SwapCard(*entry.controller, item ? item : entry.item);
    }
}

void FVShopBase::SwapCard(ShopItemController& controller, const ShopItemPtr& item) {
    const auto card = m_shopItemFactory.TryCreateView(item, *m_shopMono.ContentParent, {IsSpecialOfferShopPopup()});
    if (!card) return;
    sweepstakes::Log(m_services->sweepStakeService->Logger(), "Swapping the view for bundle {} with productId {} {}", item->packID,
                     m_services->shopService->ProductID(*item),
                     IsA<BundleShopItemWithPromoPlayExtra>(*item) ? "to a Promotional Play version"
                                                                  : "from a promotional play version back to a normal version");
    if (const auto button = controller.FIPurchaseButton()) DeregisterInputs({button.Get()});
    controller.SwapView(*card);
    if (const auto button = controller.FIPurchaseButton()) RegisterInputs({button.Get()});
}

void FVShopBase::SweepStakeShopAmoeAvailabilityChanged(bool isAvailable, bool, const std::optional<promo_play::AMOEState>& state) {
    if (!m_moreOffersButtonMono) {
        m_pendingSweepStakeAMOERefresh = m_pendingSweepStakeAMOERefresh || isAvailable != m_shopItemMap.Contains(k_freeEntryPackID);
        return;
    }
    MoreOffersButtonMono& button = *m_moreOffersButtonMono;
    const auto theme = sweepstakes::ThemeOf(m_services->sweepStakeService->SweepStakesEventProvider().TryGetActiveCachedCompositeEvent());
    if (isAvailable && theme && !theme->PPFreeTicketsMore().empty()) {
        button.SetLabelValue(theme->PPFreeTicketsMore());
    } else {
        button.SetLabelLocaKey(isAvailable ? button.SweepStakesLabelLocaKey : button.StandardLabelLocaKey);
    }
    if (button.NotificationBadgeMono)
        button.NotificationBadgeMono->SetImageActive(isAvailable && state && sweepstakes::AMOEUtils::Remaining(*state) > 0);
}

// Adds the card of the free entries while they are on offer. When the offer is over the card goes by itself.
void FVShopBase::RefreshAMOEShopItemEntry() {
    if (m_options.isCurated) return;
    const sweepstakes::SweepStakeAmoeDataManager& freeEntries = SweepStakeOffers().SweepStakeAMOEDataManager();
    if (!freeEntries.IsVisible()) {
        m_shopItemMap.Remove(k_freeEntryPackID);
    } else if (const auto item = freeEntries.TryGetAmoeShopBundle()) {
        AddShopItem(item, k_placeOfFreeEntry);
    }
}

}  // namespace shop
