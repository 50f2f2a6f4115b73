#include "game/analytics/game_analytics_service.h"

#include "game/analytics/catalogue/event_catalogue.h"
#include "game/analytics/sessions/analytics_session_model_provider.h"
#include "game/profiling/game_hitch_tracking_service.h"
#include "game/tutorial/courses/game_ftue_step_instance.h"
#include "game/tutorial/game_ftue_service.h"
#include "rules/account/rewards/reward_cards.h"
#include "rules/analytics/signals/board_signals.h"
#include "rules/board/cards/card_handler.h"
#include "rules/shop/game_ad_service.h"
#include "rules/social/game_social_service.h"
#include "services/analytics/providers/attribution_adapter.h"

namespace analytics {

FTUEStepAnalyticData FTUEStepAnalyticData::Of(const tutorial::GameFTUEStepInstance& step) {
    return {step.GetStructuredName(), step.GlobalStepIndex(),
            static_cast<int>(step.TimeTaken().value_or(engine::TimeSpan()).TotalSeconds())};
}

GameAnalyticsService::GameAnalyticsService(const Setup& setup)
    : AnalyticsService(setup.analyticsManager, setup.settingsProvider, setup.userPropertiesProvider, setup.sessionModel), m_setup(setup) {
    setup.signalProvider.Subscribe<LoginSignal>(this, &GameAnalyticsService::OnLogin);
}

template <class Signal>
void GameAnalyticsService::Send(EventBase (*makeEvent)(const Signal&)) {
    m_senders.push_back(std::make_shared<AnalyticsSender<Signal>>(*this, m_setup.signalProvider, makeEvent));
}

template <class Signal>
void GameAnalyticsService::Send(EventBase (*makeEvent)(const Signal&, const foundation::BuildData&)) {
    const auto forThisBuild = [makeEvent, &build = m_setup.build](const Signal& signal) { return makeEvent(signal, build); };
    m_senders.push_back(std::make_shared<AnalyticsSender<Signal>>(*this, m_setup.signalProvider, forThisBuild));
}

void GameAnalyticsService::RegisterEvents() {
    if (!m_senders.empty()) return;
    CreateSenders();
    m_setup.ftueService.OnStepCompletedEvent.Add(this, &GameAnalyticsService::OnFTUEStepCompleted);
    m_setup.gameSocialService.SocialSignInCompletedEvent.Add(this, &GameAnalyticsService::OnSocialSignInCompleted);
    m_setup.signalProvider.Subscribe<AdWatchedSignal>(this, &GameAnalyticsService::TrackAdRevenue);
}

// Has each event sent when its signal is fired. Where one signal makes two events, they go out in this order.
void GameAnalyticsService::CreateSenders() {
    Send(FirstLaunchEvent);
    Send(SessionAccountEvent);
    Send(DailyStartEvent);
    Send(RewardClaimedEvent);
    Send(EventRewardClaimedEvent);
    Send(CurrencySpentEvent);
    Send(PosOrNegSocialFeatureEvent);
    Send(DiceRollEvent);
    Send(GameReadyEvent);
    Send(LevelAccountEvent);
    Send(PlayEvent);
    Send(FTUEM3Event);
    Send(FTUEEvent);
    Send(RevenueEvent);
    Send(EventInteractionEvent);
    Send(GdprPopupShownEvent);
    Send(GdprPopupAcceptedEvent);
    Send(AttributionCompleteRegistrationEvent);
    Send(AttributionRedemptionEvent);
    Send(AttributionLoginEvent);
    Send(AttributionSessionEvent);
    Send(AttributionInstallEvent);
    Send(AttributionOpenEvent);
    Send(PopupShownEvent);
    Send(BoardCompletedEvent);
    Send(LevelStartEvent);
    Send(SocialSignInEvent);
    Send(SocialSignInRegistrationEvent);
    Send(SocialSignInStartedEvent);
    Send(SocialSignInCancelledEvent);
    Send(StoreInteractionEvent);
    Send(RateUsEvent);
    Send(AdRequestedEvent);
    Send(AdWatchedEvent);
    Send(AdReturnedEvent);
    Send(AdClickedEvent);
    Send(SweepStakesTokensAddedEvent);
    Send(SweepStakesTokensRemovedEvent);
    Send(SweepStakesRedemptionEvent);
    Send(SocialInteractionEvent);
    Send(OfferPopupShownEvent);
    Send(ZENDRYAuthExceptionEvent);
    Send(ShopInteractionEvent);
    Send(EventCurrencyCacheUsedEvent);
    Send(PromoPlayGetActiveEvent);
    Send(PerformanceEvent);
    Send(AdOpportunityEvent);
    Send(PurchaseEvent);
    Send(AdImpressionEvent);
    Send(SignUpEvent);
    Send(ShardRewardPackAwardedEvent);
    Send(BoardShardSourceTriggeredEvent);
}

void GameAnalyticsService::AnnounceOpening() {
    if (!m_setup.latches.CheckAndLatchInstalledFlag()) m_setup.signalProvider.Fire(AppInstalledSignal());
    if (!m_setup.latches.CheckAndLatchOpenedFlag()) m_setup.signalProvider.Fire(AppOpenedSignal());
    m_hasAnnouncedOpening = true;
    if (std::exchange(m_isLoginUntold, false)) m_setup.signalProvider.Fire(LoginSignal());
}

// A quick backend may answer the login before there is a provider. The login event is kept for then.
void GameAnalyticsService::OnLogin(const LoginSignal&) { m_isLoginUntold = !m_hasAnnouncedOpening; }

bool GameAnalyticsService::TrySendNewSessionEvent() {
    if (std::exchange(m_newSessionEventSent, true) && m_setup.sessionModel.SessionCount() > 0) return false;
    m_setup.sessionTrackerService.SendSessionSignal();
    m_setup.sessionTrackerService.TrySendRetentionSignal();
    m_setup.sessionTrackerService.StartNewSession();
    m_setup.sessionModel.ResetMeasurements();
    m_setup.sessionModel.Save();
    return true;
}

void GameAnalyticsService::OnFTUEStepCompleted(const tutorial::GameFTUEStepInstance& step, int levelIndex) {
    m_setup.signalProvider.Fire(FTUESignal{FTUEStepAnalyticData::Of(step), levelIndex});
}

void GameAnalyticsService::OnSocialSignInCompleted(const std::string& result, const std::string& errorMessage,
                                                   const std::string& socialLinkType, bool /*isConflicted*/, bool isRegistration) {
    if (!isRegistration) return m_setup.signalProvider.Fire(SocialSignInSignal{result, errorMessage, socialLinkType});
    m_setup.signalProvider.Fire(SocialSignInRegistrationSignal{socialLinkType});
    if (result == "Success") m_setup.signalProvider.Fire(SignUpSignal{socialLinkType});
}

void GameAnalyticsService::TrackAdRevenue(const AdWatchedSignal& signal) {
    if (const auto revenue = AdRevenueOf(signal)) m_analyticsManager.TrackAdRevenue(*revenue);
}

}  // namespace analytics
