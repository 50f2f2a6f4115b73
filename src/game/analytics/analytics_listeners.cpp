#include "game/analytics/analytics_listeners.h"

#include "game/analytics/properties/live_event_figures.h"
#include "game/rewards/ceremonies/reward_ceremony.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/time_provider.h"
#include "rules/account/game_account.h"
#include "rules/analytics/signals/shop_signals.h"
#include "rules/analytics/signals/social_signals.h"

namespace analytics {

AnalyticsInventoryListener::AnalyticsInventoryListener(const framework::SignalService& signals,
                                                       account::GameAccountProvider& gameAccountService)
    : m_signals(signals), m_gameAccountService(gameAccountService) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &AnalyticsInventoryListener::OnActiveGameAccountChanged);
}

void AnalyticsInventoryListener::OnActiveGameAccountChanged(account::GameAccount& account) {
    if (const auto before = std::exchange(m_watchedAccount, m_gameAccountService.ActiveAccount()).lock()) {
        before->Inventory().RemoveDelegate({this, &AnalyticsInventoryListener::OnInventoryChanged});
    }
    account.Inventory().AddDelegate({this, &AnalyticsInventoryListener::OnInventoryChanged});
}

void AnalyticsInventoryListener::OnInventoryChanged(account::InventoryTypeEnum type, std::int64_t, std::int64_t delta,
                                                    const account::CurrencyTransactionInfo& info) {
    using enum account::CurrencyChangeReason;
    const bool isPaid = info.currencyChangeReason == Purchase || info.currencyChangeReason == Tax;
    if (type != account::InventoryTypeEnum::Money || delta >= 0 || !isPaid) return;
    m_signals.Fire(CurrencySpentSignal{m_gameAccountService, info, static_cast<int>(-delta)});
}

RewardingAnalyticsListener::RewardingAnalyticsListener(const framework::SignalService& signals, account::RewardHandler& rewardHandler,
                                                       const events::GameBrisaEventService& eventService)
    : m_signals(signals), m_eventService(eventService) {
    rewardHandler.RewardHandled.Add(this, &RewardingAnalyticsListener::OnRewardHandled);
}

void RewardingAnalyticsListener::OnRewardHandled(const account::RewardContextProvider& context,
                                                 const account::RewardHandler::Items& granted) {
    using enum account::CurrencyChangeReason;
    const account::RewardHandler::Items items = rewards::WorthShowing(granted);
    if (items.empty() || context.CurrencyChangeReason == Purchase) return;
    if (context.CurrencyChangeReason != EventReward) return m_signals.Fire(RewardClaimedSignal{context.AnalyticsContext, items});

    const auto standing = FinalStanding(context.AnalyticsContext, m_eventService);
    if (!standing)
        foundation::LogUtils::ErrorLog("Unhandled event type for reward with analytics context of  `" + context.AnalyticsContext + "`");
    m_signals.Fire(EventRewardClaimedSignal{context.AnalyticsContext, items, standing->position, standing->trophies,
                                            context.RewardedForWatchingAd, context.ClaimSource});
}

ElectiveStoreVisitListener::ElectiveStoreVisitListener(account::GameAccountProvider& gameAccountService, framework::SignalService& signals,
                                                       const framework::ITimeProvider& timeProvider)
    : m_gameAccountService(gameAccountService), m_timeProvider(timeProvider) {
    signals.Subscribe<StoreInteractionSignal>(this, &ElectiveStoreVisitListener::OnStoreInteraction);
}

void ElectiveStoreVisitListener::OnStoreInteraction(const StoreInteractionSignal& signal) {
    if (signal.Context != "MetaHUDTab" && signal.Outcome != "SuccessfulPurchase") return;
    account::GameAccountStoreVisitHistory& history = m_gameAccountService.Account().StoreVisitHistory();
    history.SetLastElectiveStoreVisitTime(
        std::max(history.TryGetLastElectiveStoreVisitTime().value_or(engine::DateTime()), m_timeProvider.UtcNow()));
}

PosOrNegSocialFeatureListener::PosOrNegSocialFeatureListener(const framework::SignalService& signals, ActionPerformed& actionPerformed,
                                                             const backend::GameManagerService& gameManagerService)
    : m_signals(signals), m_gameManagerService(gameManagerService) {
    actionPerformed.Add(this, &PosOrNegSocialFeatureListener::OnActionPerformed);
}

void PosOrNegSocialFeatureListener::OnActionPerformed(const std::string&, const std::string& playerName,
                                                      social::PosOrNegSocialFeatureActions action) {
    m_signals.Fire(PosOrNegSocialFeatureSignal{action, playerName, m_gameManagerService});
}

}  // namespace analytics
