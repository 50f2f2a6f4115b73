#include "game/sweepstakes/event/composite_event.h"

#include "game/sweepstakes/event/event_utils.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/play_rewards.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "services/promo_play/partner/wire_records.h"

namespace sweepstakes {

engine::Maybe<SweepStakeEventComponentProxy> SweepStakeCompositeEvent::TryGetComponentProxy() const {
    return m_gmcEvent ? m_gmcEvent->TryGetComponentProxy() : nullptr;
}

std::optional<engine::DateTime> SweepStakeCompositeEvent::TryGetStartTime() const {
    if (m_embedded) return m_embedded->StartTime;
    if (m_baseInfo) return m_baseInfo->StartTime;
    return m_gmcEvent ? std::optional(m_gmcEvent->StartTime()) : std::nullopt;
}

std::optional<engine::DateTime> SweepStakeCompositeEvent::TryGetAmoeCutOffTime() const {
    if (m_embedded) return m_embedded->AmoeCutoffTime;
    if (m_baseInfo) return m_baseInfo->AmoeCutoffTime;
    const auto proxy = TryGetComponentProxy();
    return proxy ? proxy->TryGetAMOECutOff() : std::nullopt;
}

std::optional<engine::DateTime> SweepStakeCompositeEvent::TryGetLastChanceTime() const {
    if (m_embedded) return m_embedded->LastChanceTime;
    return m_baseInfo ? std::optional(m_baseInfo->GraceStartTime) : std::nullopt;
}

std::optional<engine::DateTime> SweepStakeCompositeEvent::TryGetEndTime() const {
    if (m_embedded) return m_embedded->EndTime;
    if (m_baseInfo) return m_baseInfo->EndTime;
    return m_gmcEvent ? std::optional(m_gmcEvent->EndTime()) : std::nullopt;
}

std::int64_t SweepStakeCompositeEvent::GetCurrent(Observables type) const {
    if (!m_fullEvent || type == Observables::StickerCount) return 0;
    return type == Observables::Token ? m_fullEvent->EntryTokenBalance : PromotionalPlayEventUtils::RedeemablesCount(*m_fullEvent);
}

void SweepStakeCompositeEvent::RefreshObservable(Observables type) {
    if (type == Observables::StickerCount) return;
    const std::int64_t value = GetCurrent(type);
    if (type == Observables::Token) OnTokenQuantityUpdated.Raise(static_cast<int>(value));
    m_pendingUpdates.emplace_back(type, value);
}

void SweepStakeCompositeEvent::RefreshObservables() {
    RefreshObservable(Observables::Token);
    RefreshObservable(Observables::RedeemablesCount);
}

bool SweepStakeCompositeEvent::TryInitiateResourceCachingProcess() {
    const auto proxy = TryGetComponentProxy();
    if (m_cachingProcess || !proxy) return false;
    m_cachingProcess = proxy->CacheAllContent();
    return true;
}

std::optional<promo_play::RedeemableSet> SweepStakeCompositeEvent::CheckRedeemableSetComplete(
    const std::string& stickerRewardIdentifier) const {
    if (!m_fullEvent) return std::nullopt;
    for (const promo_play::RedeemableSet& set : m_fullEvent->RedeemableSets.Sets) {
        if (set.IsRedeemable() && set.ItemBalances.SetItemBalances.Contains(stickerRewardIdentifier)) return set;
    }
    return std::nullopt;
}

template <class Change>
void SweepStakeCompositeEvent::ChangePlayersPart(Change change) {
    if (!m_fullEvent) return;
    promo_play::PromotionalPlayEvent event = *m_fullEvent;
    change(event);
    SetFullyAuthenticatedPromotionalPlayEvent(std::move(event));
}

void SweepStakeCompositeEvent::Add(const promo_play::PlayReward& reward) {
    if (PlayRewardUtils::ToClientRewardIdentifier(reward) == "SweepStakeCurrency") {
        return AddTickets(reward.quantity / promo_play::ZendryConstants::tokenAdjustmentFactor);
    }
    ChangePlayersPart([&](promo_play::PromotionalPlayEvent& event) {
        for (promo_play::RedeemableSet& set : event.RedeemableSets.Sets) set.Add(reward.rewardType, reward.quantity);
    });
}

void SweepStakeCompositeEvent::AddTickets(int count) {
    ChangePlayersPart([&](promo_play::PromotionalPlayEvent& event) { event.EntryTokenBalance += count; });
}

void SweepStakeCompositeEvent::TakeTicketsForCard() {
    ChangePlayersPart([](promo_play::PromotionalPlayEvent& event) {
        event.EntryTokenBalance = std::max(event.EntryTokenBalance - event.EntryTokenCost, 0);
    });
}

void SweepStakeCompositeEvent::TakeSetFor(const std::string& rewardId) {
    ChangePlayersPart([&](promo_play::PromotionalPlayEvent& event) {
        for (promo_play::RedeemableSet& set : event.RedeemableSets.Sets) {
            if (set.RewardId == rewardId) set.TakeOneOfEach();
        }
    });
}

void SweepStakeCompositeEvent::Set(engine::Maybe<SweepStakeGMCEvent> gmcEvent) { m_gmcEvent = gmcEvent.Get(); }

void SweepStakeCompositeEvent::SetUnauthenticatedPromotionalPlayEvent(std::optional<promo_play::PromotionalPlayBaseInfo> info) {
    m_fullEvent = nullptr;
    m_baseInfo = info ? std::make_shared<promo_play::PromotionalPlayBaseInfo>(std::move(*info)) : nullptr;
}

void SweepStakeCompositeEvent::SetFullyAuthenticatedPromotionalPlayEvent(promo_play::PromotionalPlayEvent event) {
    const auto stored = std::make_shared<promo_play::PromotionalPlayEvent>(std::move(event));
    m_baseInfo = m_fullEvent = stored;
    RefreshObservables();
    FullyAuthenticatedPromotionalPlayEventSet.Raise(*stored);
}

void SweepStakeCompositeEvent::Update() {
    if (m_pendingUpdates.empty() && !m_cachingProcess) return;
    for (const auto& [type, value] : std::exchange(m_pendingUpdates, {})) ObservableChangedEvent.Raise(type, value, {});
    if (m_cachingProcess && !m_cachingProcess->Step()) m_cachingProcess.reset();
}

}  // namespace sweepstakes
