/*
 * Sends requests about the current event to the facade and tells listeners what came of them. Most
 * go through Request, which answers at once for an identifier that was rejected earlier or when a
 * forced response is set, and otherwise sends. The two requests that fetch the event also feed the
 * list of rejected identifiers, which then stops the other requests for the same event. Setting
 * another identifier opens the way again, as the list is kept by identifier.
 */
#include "game/sweepstakes/game_promotional_play_service.h"

#include "engine/base/waits.h"
#include "game/sweepstakes/promo_play_log.h"
#include "game/sweepstakes/sweep_stake_settings.h"

namespace sweepstakes {

template <class T>
using RecordTask = GamePromotionalPlayService::RecordTask<T>;

GamePromotionalPlayService::GamePromotionalPlayService(promo_play::IPromotionalPlayAdapter& adapter,
                                                       promo_play::PromotionalPlayService& facade, foundation::ICustomLogger& logger,
                                                       const SweepStakesForcedEndPointResponses& forcedResponses)
    : m_promotionalPlayAdapter(adapter), m_facade(facade), m_customLogger(logger), m_forced(forcedResponses) {}

engine::Task<> GamePromotionalPlayService::Initialise() {
    if (!co_await m_facade.Initialise()) co_return;
    // An identifier that was set while the facade was starting is kept. If the facade fails, this
    // object stays uninitialised and sets nothing.
    if (!m_currentEventIdentifier) SetZENDRYEventIdentifier(k_noneZENDRYEventIdentifier);
    m_initialised = true;
}

void GamePromotionalPlayService::SetZENDRYEventIdentifier(const std::string& eventIdentifier) {
    m_currentEventIdentifier = eventIdentifier;
    // The adapter learns the identifier before the listeners do, so a request made by a listener
    // already concerns the new event.
    m_promotionalPlayAdapter.SetEventId(eventIdentifier);
    ZENDRYEventIdentifierSet.Raise(eventIdentifier);
}

std::optional<promo_play::RequestResult> GamePromotionalPlayService::IsCurrentEventIDRejected() const {
    // Before any identifier is set, the one that stands for no event is looked up.
    const RequestResult* const result = m_rejectedEventIDs.Find(m_currentEventIdentifier.value_or(k_noneZENDRYEventIdentifier));
    return result ? std::optional(*result) : std::nullopt;
}

std::optional<promo_play::RequestResult> GamePromotionalPlayService::HasEventIDBeenRejected(const char* memberName) const {
    const std::optional<RequestResult> result = IsCurrentEventIDRejected();
    // The warning needs an identifier to name, but the rejection is returned with or without one.
    if (result && m_currentEventIdentifier) {
        LogWarning(m_customLogger,
                   "ZENDRY Event Identifier {} is invalid or was previously rejected with result {}, {} will return failed.",
                   *m_currentEventIdentifier, engine::EnumName(*result), memberName);
    }
    return result;
}

void GamePromotionalPlayService::ConsiderRequestResultForEventIDBlacklisting(RequestResult result, const std::string& id) {
    // Only an event that wasn't found is rejected for good; after other failures the same
    // identifier can be asked for again. TryAdd fails for one that is already listed, so each is
    // logged once.
    if (result != RequestResult::FailedEventNotFound || !m_rejectedEventIDs.TryAdd(id, result)) return;
    LogWarning(m_customLogger, "ZENDRY Event Identifier {} was rejected with result {}, adding to blacklist for session.", id,
               engine::EnumName(result));
}

template <class T, class Send>
engine::Task<promo_play::Answer<T>> GamePromotionalPlayService::Request(const char* memberName, promo_play::Answer<T> forced, Send send) {
    // A rejection comes before a forced response, so forcing a success doesn't help an event that
    // was rejected.
    if (const auto rejection = HasEventIDBeenRejected(memberName)) return engine::CompletedTask(promo_play::Answer<T>{*rejection});
    // The result None means that nothing is forced for this request, even while forcing is
    // enabled.
    if (m_forced.Enabled && forced.result != RequestResult::None) return engine::CompletedTask(std::move(forced));
    return send();
}

template <class T>
static promo_play::RecordAnswer<T> Forced(promo_play::RequestResult result, T payload = {}) {
    return {result, std::move(payload)};
}

// The result counts for the event that was asked for, which may not be the present one any more.
RecordTask<promo_play::PromotionalPlayBaseInfo> GamePromotionalPlayService::TryGetEventInfo() {
    const std::string id = m_currentEventIdentifier.value_or(k_noneZENDRYEventIdentifier);
    const auto forced = Forced<promo_play::PromotionalPlayBaseInfo>(m_forced.TryGetUnauthenticatedEventResult);
    const auto answer = co_await Request("TryGetEventInfo", forced, [this] { return m_facade.TryGetEventInfo(); });
    ConsiderRequestResultForEventIDBlacklisting(answer.result, id);
    co_return answer;
}

RecordTask<promo_play::PromotionalPlayEvent> GamePromotionalPlayService::TryGetActiveEvent() {
    // A rejected event ends here, without TryGetActiveEventCompleted. Forced and sent requests do
    // raise it, failures included.
    if (const auto rejection = HasEventIDBeenRejected("TryGetActiveEvent")) co_return {*rejection};
    const std::string id = *m_currentEventIdentifier;
    const auto forced = Forced<promo_play::PromotionalPlayEvent>(m_forced.TryGetAuthenticatedEventResult);
    const auto answer = co_await Request("TryGetActiveEvent", forced, [this] { return m_facade.TryGetActiveEvent(); });
    ConsiderRequestResultForEventIDBlacklisting(answer.result, id);
    TryGetActiveEventCompleted.RaiseEach("TryGetActiveEventCompleted", answer.result, answer.value);
    co_return answer;
}

RecordTask<promo_play::EventCardState> GamePromotionalPlayService::TryGetEventCardState() {
    const auto forced = Forced<promo_play::EventCardState>(m_forced.TryGetEventCardStateResult);
    return Request("TryGetEventCardState", forced, [this] { return m_facade.TryGetEventCardState(); });
}

// Here and below the listeners are called with RaiseEach: an error in one of them must not cost the player the answer.
RecordTask<promo_play::EventCardState> GamePromotionalPlayService::TryStartPlay() {
    const auto forced = Forced<promo_play::EventCardState>(m_forced.TryStartPlayResult);
    const auto answer = co_await Request("TryStartPlay", forced, [this] { return m_facade.TryStartPlay(); });
    if (answer.result == RequestResult::Success) PlayStarted.RaiseEach("PlayStarted");
    co_return answer;
}

RecordTask<promo_play::ScratchResult> GamePromotionalPlayService::TryScratch(int selectedSlot) {
    // The forced payload is a plain success and no reward, so forcing this request doesn't raise
    // UncoveredScratchReward.
    const auto forced = Forced(m_forced.TryScratchResult, promo_play::ScratchResult{promo_play::ScratchResultType::Success});
    const auto answer = co_await Request("TryScratch", forced, [&] { return m_facade.TryScratch(selectedSlot); });
    OnTryScratchResultEvent.RaiseEach("OnTryScratchResultEvent", answer.result, answer.value);
    // A successful request may still have no value or a scratch without a reward, so all three are
    // checked before the value is read and passed on.
    if (answer.result == RequestResult::Success && answer.value && answer.value->Result == promo_play::ScratchResultType::Reward) {
        UncoveredScratchReward.RaiseEach("UncoveredScratchReward", *answer.value);
    }
    co_return answer;
}

RecordTask<promo_play::AMOEState> GamePromotionalPlayService::TryGetAMOEStatus() {
    // The default answer has the result None, so this request can't be forced and goes out unless
    // the event is rejected.
    return Request("TryGetAMOEStatus", promo_play::RecordAnswer<promo_play::AMOEState>(), [this] { return m_facade.TryGetAMOEStatus(); });
}

RecordTask<promo_play::AMOEState> GamePromotionalPlayService::TryAMOERequest(std::string entryMethod) {
    const auto forced = Forced<promo_play::AMOEState>(m_forced.AmoePurchaseResult);
    // Request calls the lambda before it returns, so the lambda can hold the argument by
    // reference.
    return Request("TryAMOERequest", forced, [&] { return m_facade.TryAMOERequest(entryMethod); });
}

RecordTask<engine::List<promo_play::PromotionalBundle>> GamePromotionalPlayService::TryGetPromotionalBundles() {
    return Request("TryGetPromotionalBundles", promo_play::RecordAnswer<engine::List<promo_play::PromotionalBundle>>(),
                   [this] { return m_facade.TryGetPromotionalBundles(); });
}

RecordTask<promo_play::RestrictionsResponse> GamePromotionalPlayService::TryGetPurchaseRestrictions() {
    const TryGetPurchaseRestrictionsResponse& set = m_forced.TryGetPurchaseRestrictionsResult;
    // The limit and the end of the window come from the settings, so a forced answer can show a
    // chosen restriction.
    const auto forced =
        Forced(set.RequestResult, promo_play::RestrictionsResponse{.limit = set.Limit, .tumblingWindow = {.endsAt = set.EndsAt}});
    return Request("TryGetPurchaseRestrictions", forced, [this] { return m_facade.TryGetPurchaseRestrictions(); });
}

engine::Task<promo_play::Answer<std::string>> GamePromotionalPlayService::InitiateRedemption(std::string redemptionItemId) {
    // The text only has to be non-empty: a forced success then passes the check below and raises
    // RewardRedeemed like a real one.
    const promo_play::Answer<std::string> forced{m_forced.RedemptionResult, "Blah"};
    const auto answer = co_await Request("InitiateRedemption", forced, [&] { return m_facade.TryInitiateRedemption(redemptionItemId); });
    // A success with an empty answer isn't announced as a redemption, though the caller still gets
    // it.
    if (answer.result == RequestResult::Success && !answer.value.empty()) RewardRedeemed.RaiseEach("RewardRedeemed", redemptionItemId);
    co_return answer;
}

engine::Task<promo_play::RequestResult> GamePromotionalPlayService::TryUpdateEmail(std::string email) {
    const auto rejection = HasEventIDBeenRejected("TryUpdateEmail");
    // This answers with a bare result and doesn't go through Request, so it knows rejections but
    // no forced response.
    return rejection ? engine::CompletedTask(*rejection) : m_facade.TryUpdateEmail(std::move(email));
}

void GamePromotionalPlayService::AddEntryTokens(int amount) {
    // Only an adapter that is also a token source can add tokens; with another one the call
    // changes nothing and logs a warning.
    if (auto* const source = dynamic_cast<promo_play::IEntryTokenSource*>(&m_promotionalPlayAdapter)) return source->AddEntryTokens(amount);
    LogWarning(m_customLogger, "Unable to add entry tokens!");
}

}  // namespace sweepstakes
