/*
 * Declares a listener that turns news of prizes into a number for the badges. Its handlers ask the
 * event to count again; the number itself changes when the event reports it.
 */
#pragma once

#include "game/sweepstakes/event/composite_event.h"
#include "kit/framework/widgets/notifications.h"

namespace promo_play {
struct ScratchResult;
}

namespace sweepstakes {

class GamePromotionalPlayService;
class SweepStakesEventProvider;

// Counts the prizes that wait to be redeemed, for the badges. The count follows a frame late.
class SweepStakePrizeMonitor : public engine::Living, public framework::INotificationEvaluator {
public:
    SweepStakePrizeMonitor(SweepStakesEventProvider& eventProvider, GamePromotionalPlayService& promotionalPlay);

    int GetPendingNotificationsCount() const override { return m_pendingPrizeCount; }

private:
    // Returns no count: m_pendingPrizeCount keeps its old value until OnObservableChanged gets the
    // new one.
    void Recount() { m_event.RefreshObservable(SweepStakeEventObservablesEnum::RedeemablesCount); }
    void OnEventChanged(SweepStakeCompositeEvent&) { Recount(); }
    void OnRewardRedeemed(const std::string&) { Recount(); }
    void OnRewardUncovered(const promo_play::ScratchResult&) { Recount(); }
    void OnObservableChanged(SweepStakeEventObservablesEnum type, std::int64_t value, const std::monostate&);

    // Held by reference, so the event has to outlive the monitor.
    SweepStakeCompositeEvent& m_event;
    int m_pendingPrizeCount = 0;
};

}  // namespace sweepstakes
