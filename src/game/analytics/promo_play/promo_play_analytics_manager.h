#pragma once

#include <optional>

#include "engine/base/ref.h"
#include "rules/account/game_account_provider.h"
#include "rules/analytics/signals/sweepstakes_signals.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/promotional_play_event.h"
#include "services/promo_play/request_result.h"

namespace framework {
class SignalService;
}

namespace sweepstakes {
class GamePromotionalPlayService;
class SweepStakeCompositeEvent;
}  // namespace sweepstakes

namespace analytics {

// How long the player took over the slots of a card.
struct SweepStakesMetricsRecorder {
    std::vector<float> ElapsedCardRevealTimes;  // in seconds

    // How long the player took for the slots, as texts; empty when no slot was revealed.
    std::string ElapsedCardRevealTimesToString() const;
    std::string AverageCardRevealTimesToString() const;
};

// Tells analytics of the tickets that come and go and of the cards that are played, and counts the tickets that were bought
// in the partner's present window.
class PromoPlayAnalyticsManager : public engine::Living {
public:
    PromoPlayAnalyticsManager(const framework::SignalService& signals, sweepstakes::GamePromotionalPlayService& promotionalPlayService,
                              account::GameAccountProvider& gameAccountService);

    void SetCompositeEvent(sweepstakes::SweepStakeCompositeEvent& compositeEvent);
    // Called whenever the shop has asked the partner what may be bought.
    void OnIAPInfoRefreshed(const std::optional<promo_play::RestrictionsResponse>& restrictions);

    // Tell analytics of tickets that came or went, but not while the live event has no name for its tickets.
    void FireSweepStakeTokensAddedAnalytic(SweepStakesTokensAddedContext context, int amount);
    void FireSweepStakeTokensRemovedAnalytic(SweepStakesTokensRemovedContext context, int amount);
    std::optional<std::string> TryGetTokenName() const;

    // The number of the player's tickets: what the partner said last, and what has come and gone since.
    int CachedTicketQuantity() const { return m_cachedTicketQuantity; }
    void SetCachedTicketQuantity(int quantity) { m_cachedTicketQuantity = quantity; }
    int IapTokensGainedInTumblingWindow() const;

    analytics::SweepStakesMetricsRecorder SweepStakesMetricsRecorder;

private:
    void OnPlayStarted();
    void OnTryScratchResult(promo_play::RequestResult result, const std::optional<promo_play::ScratchResult>& scratch);
    // What one card costs; none for a player who has not signed in.
    std::optional<int> EntryTokenCost() const;

    const framework::SignalService& m_signals;
    account::GameAccountProvider& m_gameAccountService;
    engine::Ref<sweepstakes::SweepStakeCompositeEvent> m_compositeEvent;
    int m_cachedTicketQuantity = 0;
};

}  // namespace analytics
