/*
 * Passes questions on to the adapter once it is initialised, and answers Failed by itself before
 * that. IsEligibleToPlay builds on these guarded calls: it combines the event, the clock and the
 * balance into one answer.
 */
#include "services/promo_play/promotional_play_service.h"

#include "engine/base/waits.h"
#include "kit/framework/time/time_provider.h"

namespace promo_play {

// T is either a plain RequestResult or an Answer, and T{Failed} builds both, leaving an Answer's
// value at its default. Args are deduced from the operation and from the arguments alike, so the
// types must agree exactly: strings are passed by value and moved. Readiness is checked once, at
// the call.
template <class T, class... Args>
engine::Task<T> PromotionalPlayService::IfInitialised(engine::Task<T> (IPromotionalPlayAdapter::*operation)(Args...), Args... args) {
    return m_adapter.IsInitialised() ? (m_adapter.*operation)(std::move(args)...) : engine::CompletedTask(T{RequestResult::Failed});
}

engine::Task<RecordAnswer<PromotionalPlayEvent>> PromotionalPlayService::TryGetActiveEvent() {
    return IfInitialised(&IPromotionalPlayAdapter::TryGetActiveEvent);
}

engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> PromotionalPlayService::TryGetEventInfo() {
    return IfInitialised(&IPromotionalPlayAdapter::TryGetEventInfo);
}

engine::Task<Answer<int>> PromotionalPlayService::GetEntryTokenBalance() {
    return IfInitialised(&IPromotionalPlayAdapter::TryGetEntryTokenBalance);
}

engine::Task<Answer<bool>> PromotionalPlayService::IsEligibleToPlay() {
    const RecordAnswer<PromotionalPlayEvent> event = co_await TryGetActiveEvent();
    // The event's own failure is passed on, so the caller learns the reason and not just "no".
    if (event.result != RequestResult::Success) co_return {event.result};
    // With a grace period from 18:00 and an end at 20:00, 18:00 sharp is already refused. The
    // balance isn't asked for then.
    if (event.value.value().IsInGracePeriod(m_timeProvider.UtcNow())) co_return {RequestResult::FailedInGracePeriod};
    const Answer<int> balance = co_await GetEntryTokenBalance();
    // An exact balance is enough: at a cost of 3, a balance of 3 gives true and 2 gives false.
    co_return {RequestResult::Success, balance.value >= event.value->EntryTokenCost};
}

engine::Task<RecordAnswer<EventRedeemableSets>> PromotionalPlayService::TryGetActiveRedeemableSets() {
    return IfInitialised(&IPromotionalPlayAdapter::TryGetActiveRedeemableSets);
}

engine::Task<RequestResult> PromotionalPlayService::TryUpdateEmail(std::string email) {
    return IfInitialised(&IPromotionalPlayAdapter::TryUpdateEmail, std::move(email));
}

engine::Task<Answer<std::string>> PromotionalPlayService::TryInitiateRedemption(std::string redemptionItemId) {
    return IfInitialised(&IPromotionalPlayAdapter::TryInitiateRedemption, std::move(redemptionItemId));
}

engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> PromotionalPlayService::TryGetPromotionalBundles() {
    return IfInitialised(&IPromotionalPlayAdapter::TryGetPromotionalBundles);
}

engine::Task<RequestResult> PromotionalPlayService::TryApproveDocuments(engine::List<std::string> documents) {
    // An empty list ends here, without a call to the adapter.
    return documents.empty() ? engine::CompletedTask(RequestResult::Failed) : m_adapter.TryApproveDocuments(std::move(documents));
}

}  // namespace promo_play
