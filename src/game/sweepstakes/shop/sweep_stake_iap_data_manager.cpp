/*
 * Combines two answers of the partner, the bundles with tickets and the player's purchase limits,
 * into the list of bundles that can be offered now. Both are requested together, and listeners are
 * told once neither request is running. The getters work from the last known answers, so they give
 * nothing until both are there. Update starts a new refresh when purchases become visible or the
 * limit's window ends.
 */
#include "game/sweepstakes/shop/sweep_stake_iap_data_manager.h"

#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/play_rewards.h"
#include "game/sweepstakes/promo_play_log.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/utils/list_utils.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/config/game_configuration_service.h"
#include "rules/shop/order_notes.h"

namespace sweepstakes {

int PromotionalBundleUtils::TicketCount(const promo_play::PromotionalBundle& bundle) {
    int tickets = 0;
    // Amounts of several ticket grants add up: grants of 5 tickets, 100 of something else and 3
    // tickets make 8.
    for (const promo_play::Grant& grant : bundle.grants) {
        if (grant.type == SweepStakeRewardIdentifierConverter::PromoPlayTokenZENDRYIdentifier) tickets += grant.amount;
    }
    return tickets;
}

engine::Maybe<const promo_play::PromotionalBundle> PromotionalBundleUtils::Find(const PromotionalBundles& bundles,
                                                                                std::string_view productId) {
    return foundation::ListUtils::Find(bundles, [&](const auto& bundle) { return bundle.bundleId == productId; });
}

PromotionalBundles SweepStakesIAPRestrictionsUtils::FilterBundles(const promo_play::RestrictionsResponse& restrictions,
                                                                  PromotionalBundles bundles) {
    std::erase_if(bundles, [&](const auto& bundle) {
        // A bundle that reaches the limit exactly stays. With 8 granted and a limit of 10, a
        // bundle of 2 tickets is kept and one of 3 is removed.
        return restrictions.grantedTotal + PromotionalBundleUtils::TicketCount(bundle) > restrictions.limit;
    });
    return bundles;
}

SweepStakeIAPDataManager::SweepStakeIAPDataManager(const SweepStakeShopSetup& setup,
                                                   const SweepStakeShopAvailabilityProvider& shopAvailability)
    : m_setup(setup),
      m_shopAvailability(shopAvailability),
      m_bundles([this] { return m_setup.promotionalPlay.TryGetPromotionalBundles(); }),
      m_restrictions([this] { return m_setup.promotionalPlay.TryGetPurchaseRestrictions(); }) {}

PromotionalBundles SweepStakeIAPDataManager::FilterBundlesByPromoPlayIAPConfiguration(std::optional<int> index,
                                                                                      PromotionalBundles bundles) {
    if (!index) return bundles;
    // The index counts within the list handed in. FilteredBundles passes the list after the limits
    // were applied, so the same index can mean another bundle once an earlier one no longer fits.
    if (const auto chosen = foundation::ListUtils::TryGetElement(bundles, *index)) return {*chosen};
    foundation::LogUtils::WarningLog(fmt::format("promoPlayIAPIndex {} was out of range!", *index));
    return bundles;
}

std::shared_ptr<shop::BundleShopItemWithPromoPlayExtra> SweepStakeIAPDataManager::TryAddTickets(
    const shop::Bundle& bundle, const std::string& productId, const PromotionalBundles& promotional) const {
    const auto found = PromotionalBundleUtils::Find(promotional, productId);
    // No match means that the product brings no tickets, and the caller gets a null pointer
    // instead of a bundle with 0 tickets.
    if (!found) return {};
    return std::make_shared<shop::BundleShopItemWithPromoPlayExtra>(bundle, PromotionalBundleUtils::TicketCount(*found),
                                                                    m_setup.promotionalPlay.CurrentZENDRYEventIdentifier().value_or(""));
}

// The partner's limits for the player's purchases. The tickets that the partner has still to judge are added, as he doesn't count
// them yet.
std::optional<promo_play::RestrictionsResponse> SweepStakeIAPDataManager::Restrictions() const {
    // This is a copy on purpose: adding to the remembered answer itself would count the tickets to
    // come again at each call. With 4 granted and 3 to come, every call gives 7.
    std::optional<promo_play::RestrictionsResponse> restrictions = m_restrictions.TryGetLastKnown();
    const auto account = m_setup.accounts.ActiveAccount();
    const auto& event = m_setup.promotionalPlay.CurrentZENDRYEventIdentifier();
    if (restrictions && account && event) restrictions->grantedTotal += account->Saved<shop::OrderNotes>().TicketsToCome(*event);
    return restrictions;
}

std::optional<PromotionalBundles> SweepStakeIAPDataManager::FilteredBundles() const {
    const auto restrictions = Restrictions();
    const auto& bundles = m_bundles.TryGetLastKnown();
    // No value means that an answer is lacking, while an empty list means that both are known and
    // nothing fits. RefreshAsync relies on the difference; TryGetVisibleIAPBundles treats both as
    // empty.
    if (!restrictions || !bundles) return {};
    return FilterBundlesByPromoPlayIAPConfiguration(m_setup.configuration.TryGetValue(config::GameConfigurationIntEnum::PromoPlayIAPIndex),
                                                    SweepStakesIAPRestrictionsUtils::FilterBundles(*restrictions, *bundles));
}

PromotionalBundles SweepStakeIAPDataManager::TryGetVisibleIAPBundles() const {
    return m_shopAvailability.IsPurchaseVisible() ? FilteredBundles().value_or(PromotionalBundles()) : PromotionalBundles();
}

bool SweepStakeIAPDataManager::Refresh() {
    // True only says that the requests are under way. The outcome comes through
    // SweepStakeIAPInfoRefreshed.
    if (!m_shopAvailability.CanAskPartner()) return false;
    RefreshAsync();
    return true;
}

engine::Task<> SweepStakeIAPDataManager::RefreshAsync() {
    Log(m_setup.logger, "Refreshing IAP data!");
    m_bundles.Refresh();
    m_restrictions.Refresh();
    while (m_bundles.IsRefreshing() || m_restrictions.IsRefreshing()) co_await engine::NextFrame();
    Log(m_setup.logger, "Finished refreshing IAP data!");

    const std::optional<PromotionalBundles> bundles = FilteredBundles();
    if (!bundles) {
        // Without both answers there is no window to watch, so the old end is dropped before the
        // listeners hear that nothing is on sale.
        m_window.SetEnd({});
        SweepStakeIAPInfoRefreshed.RaiseEach("SweepStakeIAPInfoRefreshed", false, {}, {});
        co_return;
    }
    // FilteredBundles has just returned a value, which it does only when Restrictions has one, and
    // nothing is awaited in between.
    const promo_play::RestrictionsResponse restrictions = *Restrictions();
    m_previousAvailability = m_shopAvailability.IsPurchaseVisible();
    m_window.SetEnd(restrictions.tumblingWindow.endsAt);
    // The total is checked besides the list, as a bundle without tickets passes the filter even
    // when the limit is just reached, such as 10 of 10. The bundles are passed on even if the flag
    // is false, so listeners must go by the flag.
    const bool isVisible = m_previousAvailability && restrictions.grantedTotal < restrictions.limit && !bundles->empty();
    SweepStakeIAPInfoRefreshed.RaiseEach("SweepStakeIAPInfoRefreshed", isVisible, *bundles, restrictions);
}

void SweepStakeIAPDataManager::ForgetPlayer() {
    m_bundles.Forget();
    m_restrictions.Forget();
    // A refresh that is still waiting ends here, or it would go on to report to the listeners for
    // a player already forgotten.
    EndTasks();
    m_window = {};
}

void SweepStakeIAPDataManager::Update() {
    const bool isAvailable = m_shopAvailability.IsPurchaseVisible();
    // This follows only whether purchases are visible, not whether bundles are left. RefreshAsync
    // notes the same value, so a change it has already reported doesn't set off another request.
    if (isAvailable != std::exchange(m_previousAvailability, isAvailable)) {
        if (isAvailable) {
            Refresh();
        } else {
            SweepStakeIAPInfoRefreshed.RaiseEach("SweepStakeIAPInfoRefreshed", false, {}, {});
        }
    }
    if (m_window.HasJustEnded(m_setup.timeProvider.UtcNow())) Refresh();
}

}  // namespace sweepstakes
