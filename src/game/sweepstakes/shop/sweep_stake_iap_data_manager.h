#pragma once

#include "engine/base/listeners.h"
#include "game/sweepstakes/shop/sweep_stake_shop_availability.h"
#include "rules/shop/shop_items.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

using PromotionalBundles = engine::List<promo_play::PromotionalBundle>;
using SweepStakeIAPDataProvider = LastPartnerAnswer<PromotionalBundles>;
using SweepStakesIAPRestrictionsProvider = LastPartnerAnswer<promo_play::RestrictionsResponse>;

struct PromotionalBundleUtils {
    // The tickets in a bundle. Grants of other things don't count.
    static int TicketCount(const promo_play::PromotionalBundle& bundle);
    static engine::Maybe<const promo_play::PromotionalBundle> Find(const PromotionalBundles& bundles, std::string_view productId);
};

struct SweepStakesIAPRestrictionsUtils {
    // Leaves only bundles whose tickets still fit into the window's limit.
    static PromotionalBundles FilterBundles(const promo_play::RestrictionsResponse& restrictions, PromotionalBundles bundles);
};

// Knows which of the store's bundles come with tickets for this player now.
class SweepStakeIAPDataManager : public engine::Living {
public:
    SweepStakeIAPDataManager(const SweepStakeShopSetup& setup, const SweepStakeShopAvailabilityProvider& shopAvailability);

    // Asks the partner for the bundles anew. False when he can't be asked; SweepStakeIAPInfoRefreshed isn't raised then.
    bool Refresh();
    // Listeners hear whether bundles with tickets are on sale, and which. That is told also when tickets can't be had any more, with
    // nothing.
    engine::Listeners<bool, const PromotionalBundles&, const promo_play::RestrictionsResponse&> SweepStakeIAPInfoRefreshed;

    // The bundles on sale with tickets; empty when there are none.
    PromotionalBundles TryGetVisibleIAPBundles() const;
    bool IsVisible() const { return !TryGetVisibleIAPBundles().empty(); }
    // Whether the partner's last answers tell which bundles there are.
    bool IsKnown() const { return m_bundles.TryGetLastKnown() && m_restrictions.TryGetLastKnown(); }

    // The bundle with the tickets that the partner gives with this product; none when he gives none.
    std::shared_ptr<shop::BundleShopItemWithPromoPlayExtra> TryAddTickets(const shop::Bundle& bundle, const std::string& productId,
                                                                          const PromotionalBundles& promotional) const;

    // Leaves only the bundle at this index of the list. Without an index, or with one out of range, all bundles stay.
    static PromotionalBundles FilterBundlesByPromoPlayIAPConfiguration(std::optional<int> index, PromotionalBundles bundles);

    void ForgetPlayer();
    void Update();

private:
    engine::Task<> RefreshAsync();
    std::optional<promo_play::RestrictionsResponse> Restrictions() const;
    std::optional<PromotionalBundles> FilteredBundles() const;

    const SweepStakeShopSetup& m_setup;
    const SweepStakeShopAvailabilityProvider& m_shopAvailability;
    SweepStakeIAPDataProvider m_bundles;
    SweepStakesIAPRestrictionsProvider m_restrictions;
    WindowEndWatch m_window;
    bool m_previousAvailability = false;
};

}  // namespace sweepstakes
