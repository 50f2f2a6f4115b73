#pragma once

#include "game/analytics/sessions/session_tracker_service.h"
#include "rules/analytics/signals/ad_signals.h"
#include "rules/analytics/signals/attribution_signals.h"
#include "rules/analytics/signals/board_signals.h"
#include "rules/analytics/signals/economy_signals.h"
#include "rules/analytics/signals/event_signals.h"
#include "rules/analytics/signals/match_game_signals.h"
#include "rules/analytics/signals/rate_us_signal.h"
#include "rules/analytics/signals/shop_signals.h"
#include "rules/analytics/signals/sign_in_signals.h"
#include "rules/analytics/signals/social_signals.h"
#include "rules/analytics/signals/start_up_signals.h"
#include "rules/analytics/signals/sweepstakes_signals.h"
#include "rules/analytics/signals/tutorial_signals.h"
#include "services/analytics/analytics_provider.h"

namespace account {
struct ShardRewardPackAwardedSignal;
}

namespace board {
struct BoardShardSourceTriggeredSignal;
}

namespace shop {
struct AdOpportunitySignal;
}

// Every event that the game sends, each made of its signal. Those who read them downstream go by names, keys and types: change
// none without telling them.
namespace analytics {

struct PerformanceSignal;

// The next functions are defined in session_events.cpp.
EventBase FirstLaunchEvent(const FirstLaunchSignal& signal);
EventBase SessionAccountEvent(const SessionAccountSignal& signal);
EventBase DailyStartEvent(const RetentionSignal& signal);
EventBase GdprPopupShownEvent(const GdprPopupShownSignal& signal);
EventBase GdprPopupAcceptedEvent(const GdprPopupAcceptedSignal& signal);
EventBase PopupShownEvent(const PopupShownSignal& signal);
EventBase RateUsEvent(const RateUsSignal& signal);
EventBase FTUEEvent(const FTUESignal& signal);
EventBase PerformanceEvent(const PerformanceSignal& signal);

EventBase AttributionInstallEvent(const AppInstalledSignal& signal);
EventBase AttributionOpenEvent(const AppOpenedSignal& signal);
EventBase AttributionSessionEvent(const SessionAccountSignal& signal);
EventBase AttributionLoginEvent(const LoginSignal& signal);
EventBase AttributionCompleteRegistrationEvent(const CompleteRegistrationSignal& signal);
EventBase AttributionRedemptionEvent(const RedemptionSignal& signal);

// The next functions are defined in level_events.cpp.
EventBase GameReadyEvent(const GameReadySignal& signal, const foundation::BuildData& build);
EventBase PlayEvent(const PlaySignal& signal, const foundation::BuildData& build);
EventBase LevelStartEvent(const LevelStartSignal& signal);
EventBase FTUEM3Event(const FTUEM3Signal& signal);
EventBase LevelAccountEvent(const LevelAccountSignal& signal);

// The next functions are defined in revenue_events.cpp.
EventBase RevenueEvent(const RevenueSignal& signal, const foundation::BuildData& build);
EventBase PurchaseEvent(const PurchaseSignal& signal);
EventBase ShopInteractionEvent(const ShopInteractionSignal& signal);
EventBase StoreInteractionEvent(const StoreInteractionSignal& signal);
EventBase OfferPopupShownEvent(const OfferPopupShownSignal& signal);

EventBase AdOpportunityEvent(const shop::AdOpportunitySignal& signal);
EventBase AdRequestedEvent(const AdRequestedSignal& signal);
EventBase AdReturnedEvent(const AdReturnedSignal& signal);
EventBase AdClickedEvent(const AdClickedSignal& signal);
EventBase AdWatchedEvent(const AdWatchedSignal& signal);
EventBase AdImpressionEvent(const AdImpressionSignal& signal);
// What an advert has earned; none when the mediation has told nothing of it.
std::optional<AdRevenue> AdRevenueOf(const AdWatchedSignal& signal);

// The next functions are defined in board_events.cpp.
EventBase DiceRollEvent(const DiceRollSignal& signal);
EventBase BoardCompletedEvent(const BoardCompletedSignal& signal);
EventBase CurrencySpentEvent(const CurrencySpentSignal& signal);
EventBase RewardClaimedEvent(const RewardClaimedSignal& signal);
EventBase EventRewardClaimedEvent(const EventRewardClaimedSignal& signal);
EventBase EventCurrencyCacheUsedEvent(const EventCurrencyCacheUsedSignal& signal);
EventBase ShardRewardPackAwardedEvent(const account::ShardRewardPackAwardedSignal& signal);
EventBase BoardShardSourceTriggeredEvent(const board::BoardShardSourceTriggeredSignal& signal);
EventBase PosOrNegSocialFeatureEvent(const PosOrNegSocialFeatureSignal& signal);
EventBase SocialInteractionEvent(const SocialInteractionSignal& signal);
EventBase EventInteractionEvent(const EventInteractionSignal& signal);

// The next functions are defined in partner_events.cpp.
EventBase SweepStakesTokensAddedEvent(const SweepStakesTokensAddedSignal& signal);
EventBase SweepStakesTokensRemovedEvent(const SweepStakesTokensRemovedSignal& signal);
EventBase SweepStakesRedemptionEvent(const SweepStakesRedemptionSignal& signal);
EventBase PromoPlayGetActiveEvent(const PromoPlayGetActiveEventSignal& signal);

EventBase SocialSignInStartedEvent(const SocialSignInStartedSignal& signal);
EventBase SocialSignInEvent(const SocialSignInSignal& signal);
EventBase SocialSignInRegistrationEvent(const SocialSignInRegistrationSignal& signal);
EventBase SignUpEvent(const SignUpSignal& signal);
EventBase SocialSignInCancelledEvent(const SocialSignInCancelledSignal& signal);
EventBase ZENDRYAuthExceptionEvent(const ZENDRYAuthExceptionSignal& signal);

}  // namespace analytics
