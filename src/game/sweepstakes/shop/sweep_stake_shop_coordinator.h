#pragma once

#include "game/sweepstakes/shop/sweep_stake_amoe_data_manager.h"
#include "game/sweepstakes/shop/sweep_stake_iap_data_manager.h"
#include "rules/shop/buying/payout_handlers.h"

namespace shop {
class ShopService;
}

namespace sweepstakes {

class SweepStakeCompositeEvent;

// Whether the sweepstakes have something for the badge of the shop's tab.
class ShopOfferNotificationProvider : public engine::Living, public framework::INotificationProvider {
public:
    ShopOfferNotificationProvider(SweepStakeAvailabilityController& availability, engine::List<INotificationProvider*> children);

    bool ShouldNotify() const override;

private:
    void OnAvailabilityChanged(bool) { OnRuleChanged(); }
    void OnRuleChanged() { NotificationRuleChanged.Raise(); }

    const engine::List<INotificationProvider*> m_childNotificationProviders;
};

struct SweepStakeShopItemOfferHandledNotifier {
    engine::Listeners<> SweepStakeShopItemOfferHandled;

    void TriggerNotificationEvent() const { SweepStakeShopItemOfferHandled.Raise(); }
};

// Grants the free-entry item, and no other.
class SweepStakeShopItemOfferHandler : public shop::GeneralShopItemPayoutHandler {
public:
    SweepStakeShopItemOfferHandler(account::RewardHandler& rewardHandler, const shop::ShopItemToItemBaseConverter& converter,
                                   const SweepStakeShopItemOfferHandledNotifier& notifier)
        : GeneralShopItemPayoutHandler(rewardHandler, converter), m_notifier(notifier) {}

    bool TryHandleShopItemPayout(const shop::ShopItem& shopItem, const account::RewardContextProvider& context) override;

private:
    const SweepStakeShopItemOfferHandledNotifier& m_notifier;
};

// The sweepstakes' half of the shop. It keeps both offers fresh, tells the partner's client which products are on sale with
// tickets, and tells analytics of those that were bought.
class SweepStakeShopCoordinator : public engine::Living {
public:
    using Setup = SweepStakeShopSetup;

    explicit SweepStakeShopCoordinator(const Setup& setup);
    // Adds the sweepstakes' offers to the shop. Call it once the shop is there.
    void JoinShop(shop::ShopService& shop);

    sweepstakes::SweepStakeIAPDataManager& SweepStakeIAPDataManager() { return m_iapDataManager; }
    SweepStakeAmoeDataManager& SweepStakeAMOEDataManager() { return m_amoeDataManager; }
    const SweepStakeShopItemOfferHandledNotifier& OfferHandledNotifier() const { return m_notifier; }
    // Asks anew for both offers, the free entries and the bundles.
    void Refresh();
    // Asks only when tickets could be had and an offer isn't known, because the last request has failed.
    void RefreshIfUnknown();
    // The context tells the partner where the player asked.
    engine::Task<promo_play::RecordAnswer<promo_play::AMOEState>> ClaimFreeEntry(std::string entryContext);

    void ForgetPlayer();

    void Update();

private:
    void OnIAPInfoRefreshed(bool isVisible, const PromotionalBundles& bundles, const promo_play::RestrictionsResponse&);
    void OnEventChanged(SweepStakeCompositeEvent&);
    void OnOfferHandled();
    void OnTermsApprovalChanged();
    void OnTicketsBought(int tickets);

    const Setup m_setup;
    const SweepStakeShopAvailabilityProvider m_shopAvailability{m_setup};
    sweepstakes::SweepStakeIAPDataManager m_iapDataManager{m_setup, m_shopAvailability};
    SweepStakeAmoeDataManager m_amoeDataManager{m_setup, m_shopAvailability};
    ShopOfferNotificationProvider m_notificationProvider{m_setup.availability, {&m_amoeDataManager}};
    SweepStakeShopItemOfferHandledNotifier m_notifier;
};

}  // namespace sweepstakes
