#pragma once

#include "game/sweepstakes/end_point_monitor.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "game/sweepstakes/redemption/redemption.h"

namespace sweepstakes {

// Asks the partner for a prize, without a view, and gives way to the congratulations, the question for an e-mail address or
// the failure. Offline it just leaves.
class FSRedemptionInteraction : public framework::FSServicedBase<ISweepStakeServicesPackage> {
public:
    FSRedemptionInteraction(ISweepStakeServicesPackage& services, Redemption redemption)
        : FSServicedBase(services), m_redemption(std::move(redemption)) {}

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;

private:
    bool IsOnline() const;
    // How many prizes the player can still redeem; none while that isn't known.
    std::optional<int> PrizesLeft() const;
    // Whether the prize may have been given, and only the partner's answer been lost.
    bool IsUnclear() const;
    bool IsPrizeOnItsWay() const;
    void OnRedeemed(promo_play::RequestResult result, const std::string& emailAddress);
    void OnRefused(promo_play::RequestResult result);
    void ReportPrize(promo_play::RequestResult result, const promo_play::CollectionRewardInfo& prize) const;
    // Tells analytics what became of a prize whose answer was lost.
    void ReportWhatBecameOfIt() const;
    void Report(promo_play::RequestResult result, const promo_play::CollectionRewardInfo& prize, int amount) const;

    const Redemption m_redemption;
    PromoPlayInteractionObserver<std::string> m_redemptionInteractionObserver;
    std::optional<promo_play::RequestResult> m_redemptionResult;
    std::optional<int> m_prizesBefore;
    std::string m_emailAddress;
};

}  // namespace sweepstakes
