#include "game/sweepstakes/redemption/redemption_interaction.h"

#include <fmt/core.h>

#include "game/sweepstakes/event/event_utils.h"
#include "game/sweepstakes/prizes/prize_delivery_popups.h"
#include "game/sweepstakes/redemption/end_point_failure.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/attribution_signals.h"
#include "rules/analytics/signals/sweepstakes_signals.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/settings/connectivity_service.h"

namespace sweepstakes {

bool FSRedemptionInteraction::IsOnline() const { return m_services.connectivityService->ConnectivityService().ConnectionStatus(); }

std::optional<int> FSRedemptionInteraction::PrizesLeft() const {
    const auto event = m_services.sweepStakeService->SweepStakesEventProvider().CachedCompositeEvent().TryGetPromoPlayEvent();
    return event ? std::optional(PromotionalPlayEventUtils::RedeemablesCount(*event)) : std::nullopt;
}

// Whether the prize may have been given although the request has failed. It wasn't if the partner gives a reason of his own, even
// when another device has redeemed the set.
bool FSRedemptionInteraction::IsUnclear() const {
    using enum promo_play::RequestResult;
    return m_redemptionResult == FailedNetworkError || m_redemptionResult == FailedInvalidState || m_redemptionResult == FailedUnknown ||
           m_redemptionResult == FailedInternalServerError;
}

bool FSRedemptionInteraction::IsPrizeOnItsWay() const {
    return m_redemptionResult == promo_play::RequestResult::Success || (IsUnclear() && PrizesLeft() && PrizesLeft() < m_prizesBefore);
}

// Asks for the prize only once, also when another state has lain over this one: a second request could take a second set.
void FSRedemptionInteraction::StateEntry_Active() {
    FSServicedBase::StateEntry_Active();
    if (m_redemptionInteractionObserver || !IsOnline()) return;
    m_prizesBefore = PrizesLeft();
    GamePromotionalPlayService& service = m_services.sweepStakeService->PromotionalPlayService();
    m_redemptionInteractionObserver = service.PromoPlayEndPointMonitor().AddInteraction(
        [&service, id = m_redemption.rewardId] { return service.InitiateRedemption(id); });
    m_redemptionInteractionObserver->WhenSuccess(this, &FSRedemptionInteraction::OnRedeemed)
        .WhenFailure(this, &FSRedemptionInteraction::OnRefused);
}

// Waits for the answer, also when the network goes meanwhile: the set may be gone already, and the player has to hear of his prize.
void FSRedemptionInteraction::StateUpdate_Active() {
    FSServicedBase::StateUpdate_Active();
    if (!m_redemptionInteractionObserver || (m_redemptionResult == promo_play::RequestResult::FailedNetworkError && !IsOnline())) {
        Stack()->Pop();  // the screen below tells of the lost network
    } else if (m_redemptionResult == promo_play::RequestResult::FailedMissingPlayerEmail) {
        Stack()->Swap(NewState<FSSweepStakeEmailVerification>(m_redemption));
    } else if (IsPrizeOnItsWay()) {
        Stack()->Swap(NewState<FSSweepStakesCongratulationsPopup>(m_emailAddress, m_redemption));
    } else if (m_redemptionResult && !(IsUnclear() && m_services.sweepStakeService->SweepStakesEventProvider().MayTellSoon())) {
        Stack()->Swap(EndPointFailureFlowStateFactory::Create(m_services, *m_redemptionResult));
    }
}

void FSRedemptionInteraction::StateEntry_Detaching() {
    if (IsUnclear()) ReportWhatBecameOfIt();
    m_services.sweepStakeService->PromotionalPlayService().PromoPlayEndPointMonitor().RemoveInteraction(m_redemptionInteractionObserver);
    FSServicedBase::StateEntry_Detaching();
}

void FSRedemptionInteraction::OnRedeemed(promo_play::RequestResult result, const std::string& emailAddress) {
    m_emailAddress = emailAddress;
    m_redemptionResult = result;
    if (const auto event = m_services.sweepStakeService->SweepStakesEventProvider().CachedCompositeEvent().TryGetPromoPlayEvent()) {
        const auto& sets = event->RedeemableSets.Sets;
        const auto set = std::ranges::find(sets, m_redemption.rewardId, [](const auto& each) { return each.RewardInfo.Id; });
        if (set != sets.end()) ReportPrize(result, set->RewardInfo);
    }
    m_services.signalProvider->Fire(analytics::RedemptionSignal{});
}

void FSRedemptionInteraction::ReportPrize(promo_play::RequestResult result, const promo_play::CollectionRewardInfo& prize) const {
    Report(result, prize, prize.Amount);
    m_services.accountService->Account().Facet<sweepstakes::SweepStakesAccountData>().ModifyRedeemableSetCompletionCount(
        m_redemption.redeemableId, 1);
}

void FSRedemptionInteraction::ReportWhatBecameOfIt() const {
    if (!IsPrizeOnItsWay()) return Report(*m_redemptionResult, m_redemption.rewardInfo, 0);
    ReportPrize(promo_play::RequestResult::Success, m_redemption.rewardInfo);
    m_services.signalProvider->Fire(analytics::RedemptionSignal{});
}

void FSRedemptionInteraction::OnRefused(promo_play::RequestResult result) {
    m_redemptionResult = result;
    // The set may be gone all the same: only the answer was lost, or another device has redeemed it. The number of prizes that are
    // left tells.
    if (result != promo_play::RequestResult::FailedMissingPlayerEmail)
        m_services.sweepStakeService->SweepStakesEventProvider().RefreshAfterChange();
    if (!IsUnclear()) Report(result, m_redemption.rewardInfo, 0);
    foundation::LogUtils::WarningLog(
        fmt::format("PromoPlay: FSSweepStakesPrizesScreen unable to redeem prize. redeemableId: {}, rewardId: {}. Reason {}",
                    m_redemption.redeemableId, m_redemption.rewardId, engine::EnumName(result)));
}

void FSRedemptionInteraction::Report(promo_play::RequestResult result, const promo_play::CollectionRewardInfo& prize, int amount) const {
    m_services.signalProvider->Fire(
        analytics::SweepStakesRedemptionSignal{engine::EnumName(result), amount, prize.RewardTypes, prize.Id, m_redemption.redeemableId});
}

}  // namespace sweepstakes
