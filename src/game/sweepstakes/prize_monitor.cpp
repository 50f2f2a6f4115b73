/*
 * Keeps the number of prizes that wait to be redeemed. A redeemed prize, an uncovered scratch
 * reward or a changed event makes it ask the event for a new count, and the answer comes back
 * through OnObservableChanged.
 */
#include "game/sweepstakes/prize_monitor.h"

#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/game_promotional_play_service.h"

namespace sweepstakes {

SweepStakePrizeMonitor::SweepStakePrizeMonitor(SweepStakesEventProvider& eventProvider, GamePromotionalPlayService& promotionalPlay)
    : m_event(eventProvider.CachedCompositeEvent()) {
    promotionalPlay.RewardRedeemed.Add(this, &SweepStakePrizeMonitor::OnRewardRedeemed);
    promotionalPlay.UncoveredScratchReward.Add(this, &SweepStakePrizeMonitor::OnRewardUncovered);
    eventProvider.EventChanged.Add(this, &SweepStakePrizeMonitor::OnEventChanged);
    m_event.ObservableChangedEvent.Add(this, &SweepStakePrizeMonitor::OnObservableChanged);
    // Comes last, so that OnObservableChanged is already listening when the first count is
    // reported.
    Recount();
}

void SweepStakePrizeMonitor::OnObservableChanged(SweepStakeEventObservablesEnum type, std::int64_t value, const std::monostate&) {
    if (type != SweepStakeEventObservablesEnum::RedeemablesCount) return;
    m_pendingPrizeCount = static_cast<int>(value);
    NotificationsCountChanged.Raise(m_pendingPrizeCount);
}

}  // namespace sweepstakes
