#pragma once

#include "game/sweepstakes/shop/sweep_stake_shop_availability.h"
#include "kit/framework/widgets/notifications.h"
#include "rules/shop/shop_items.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

// The shop's item that claims a free entry.
struct SweepStakeOfferBundle : shop::ShopItem {
    static constexpr const char* k_packID = "SweepStakeCurrency";

    // What the entry brings, in tickets.
    int Amount() const { return FirstPayout() ? FirstPayout()->quantity : 0; }
};

using SweepStakeShopAmoeStatusProvider = LastPartnerAnswer<promo_play::AMOEState>;

// Free entries, the alternative method of entry: the partner allows so many claims in each window of time.
class SweepStakeAmoeDataManager : public engine::Living, public framework::INotificationProvider {
public:
    using AmoeStatus = std::optional<promo_play::AMOEState>;

    SweepStakeAmoeDataManager(const SweepStakeShopSetup& setup, const SweepStakeShopAvailabilityProvider& shopAvailability);

    // Asks the partner for the present window. Nothing happens when he can't be asked.
    void Refresh();
    // Takes in the partner's answer to a claim, which tells how many are left.
    void OnClaimed(promo_play::AMOEState status) { m_status.Learn(std::move(status)); }
    // Listeners hear whether the offer is visible, and whether it can be claimed.
    engine::Listeners<bool, bool, const AmoeStatus&> SweepStakeAmoeInfoRefreshed;

    // The present window; none unless the last request succeeded and told of one.
    AmoeStatus TryGetAmoeStatus() const;
    // Whether free entries are shown: while claims are left, or another window opens before the cut-off.
    bool IsVisible() const;
    bool IsPurchasable() const { return HasClaimsLeft() && IsVisible(); }
    bool ShouldNotify() const override { return IsPurchasable(); }
    // The shop's item; none without a status that allows any claim.
    std::shared_ptr<const SweepStakeOfferBundle> TryGetAmoeShopBundle() const;

    // Whether to remind the player of the free entries: once in a window, and only while one can be claimed.
    bool CanLaunchAmoeReminder() const { return IsPurchasable() && !HasSeenAmoeReminderInCurrentWindow(); }
    bool HasSeenAmoeReminderInCurrentWindow() const;

    void ForgetPlayer();
    void Update();

private:
    engine::Task<> RefreshAsync();
    engine::Task<promo_play::RecordAnswer<promo_play::AMOEState>> RequestStatus();
    bool HasClaimsLeft() const;
    void Announce(bool isVisible, const AmoeStatus& status);

    const SweepStakeShopSetup& m_setup;
    const SweepStakeShopAvailabilityProvider& m_shopAvailability;
    SweepStakeShopAmoeStatusProvider m_status;
    WindowEndWatch m_window;
    bool m_previousAvailability = false;
};

}  // namespace sweepstakes
