#include "game/analytics/catalogue/event_catalogue.h"

namespace analytics {

EventBase SweepStakesTokensAddedEvent(const SweepStakesTokensAddedSignal& signal) {
    return {"tokens_added",
            {{"token_reason", signal.TokenReason},
             {"token_type", signal.TokenType},
             {"token_amount", signal.TokenAmount},
             {"token_balance", signal.TokenBalance}}};
}

EventBase SweepStakesTokensRemovedEvent(const SweepStakesTokensRemovedSignal& signal) {
    return {"tokens_removed",
            {{"token_reason", signal.TokenReason},
             {"token_type", signal.TokenType},
             {"token_source", "CardPickerMinigame"},
             {"token_amount", signal.TokenAmount},
             {"token_balance", signal.TokenBalance}}};
}

EventBase SweepStakesRedemptionEvent(const SweepStakesRedemptionSignal& signal) {
    return {"redemption",
            {{"status", signal.Status},
             {"redemption_amount", signal.RedemptionAmount},
             {"redeem_item_type", signal.RedeemItemTypes.empty() ? PropertyValue() : engine::Join(signal.RedeemItemTypes, ",")},
             {"redeem_item_name", signal.RedeemItemName},
             {"provider", "Prizeout"},
             {"context", signal.Context}}};
}

EventBase PromoPlayGetActiveEvent(const PromoPlayGetActiveEventSignal& signal) {
    return {"promo_play_event_updated",
            {{"promo_play_event_id", signal.EventId}, {"time_stamp", signal.TimeStamp}, {"raw_response", signal.RawResponse}}};
}

EventBase SocialSignInStartedEvent(const SocialSignInStartedSignal&) { return {"login_started"}; }

EventBase SocialSignInEvent(const SocialSignInSignal& signal) {
    return {"login", {{"status", signal.Status}, {"status_message", signal.StatusMessage}, {"login_type", signal.LoginType}}};
}

EventBase SocialSignInRegistrationEvent(const SocialSignInRegistrationSignal& signal) {
    return {"registration", {{"login_type", signal.LoginType}}};
}

EventBase SignUpEvent(const SignUpSignal& signal) { return {"sign_up", {{"method", engine::ToLower(signal.RegistrationMethod)}}}; }

EventBase SocialSignInCancelledEvent(const SocialSignInCancelledSignal& signal) {
    // What follows the address is left out: it holds the code with which the player signs in.
    const std::string link = signal.DeepLinkURL.substr(0, signal.DeepLinkURL.find_first_of("?#"));
    return {"login_cancelled",
            {{"context", signal.Context},
             {"time_started", signal.StartedTime},
             {"time_cancelled", signal.CancelledTime},
             {"actioned", signal.Actioned},
             {"lost_focus_count", signal.LostFocusCount},
             {"lost_focus_history", signal.LostFocusHistory},
             {"gained_focus_count", signal.GainedFocusCount},
             {"gained_focus_history", signal.GainedFocusHistory},
             {"deep_link_detected", signal.DeepLinkDetected},
             {"deep_link_time", signal.DeepLinkDetectedTime},
             {"deep_link_url", link},
             {"cancellation_timer_value", signal.CancellationTimerValue},
             {"cancellation_deep_link_seen", signal.CancellationDeepLinkSeen},
             {"cancellation_deep_link_seen_timer_value", signal.CancellationDeepLinkSeenTimerValue}}};
}

EventBase ZENDRYAuthExceptionEvent(const ZENDRYAuthExceptionSignal& signal) {
    return {"zendry_auth_exception", {{"context", signal.Context}, {"error", signal.Error}, {"message", signal.Message}}};
}

}  // namespace analytics
