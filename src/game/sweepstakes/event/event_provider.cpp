/*
 * Joins the partner's answers and the studio's live event in one composite event, and hands that
 * out by phase. A refresh goes from RefreshEvent, which may drop it, to RefreshCompositeEvent,
 * which awaits the partner, then takes the live event and last tells the listeners. The request as
 * the player comes first; public information stands in when that fails. The player's own changes
 * are counted in m_changes: a new count makes a waiting request start over, and the noted states
 * show whether an answer is older than a change. Update must keep running, as it notices a new
 * live event.
 */
#include "game/sweepstakes/event/event_provider.h"

#include "engine/app/device_clock.h"
#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/promo_play_log.h"
#include "kit/framework/time/pause.h"
#include "kit/framework/time/time_provider.h"

namespace sweepstakes {

// Waited after a refresh has ended, before LookAgain asks once more.
static constexpr int k_secondsUntilPartnerKnows = 3;
// Counted from the end of the last refresh, whether it succeeded or not, so a partner who fails
// isn't asked every frame.
static constexpr int k_secondsBetweenQuestions = 30;
static constexpr int k_mostSecondsUntilTold = 8;

// The phases go by timeProvider, while cooldowns and pauses in this class go by the device clock.
engine::Maybe<SweepStakeCompositeEvent> SweepStakesEventProvider::TryGetActiveCachedCompositeEvent() {
    return m_compositeEvent.IsEventValid() && m_compositeEvent.IsEventActive(m_setup.timeProvider.UtcNow()) ? &m_compositeEvent : nullptr;
}

engine::Maybe<SweepStakeCompositeEvent> SweepStakesEventProvider::TryGetCachedPreregistrationEvent() {
    // A valid event has the partner's part, so the next line may use it without a check.
    if (!m_compositeEvent.IsEventValid()) return {};
    return m_compositeEvent.TryGetPromoPlayInfo()->IsInPreRegistration(m_setup.timeProvider.UtcNow()) ? &m_compositeEvent : nullptr;
}

engine::Maybe<SweepStakeCompositeEvent> SweepStakesEventProvider::TryGetCachedPreregistrationOrActiveEvent() {
    const auto announced = TryGetCachedPreregistrationEvent();
    return announced ? announced : TryGetActiveCachedCompositeEvent();
}

engine::Maybe<SweepStakeCompositeEvent> SweepStakesEventProvider::TryGetEventWithRefresh() {
    RefreshEvent();
    return TryGetActiveCachedCompositeEvent();
}

void SweepStakesEventProvider::Update() {
    CheckForGMCEventChanges();
    m_compositeEvent.Update();
}

void SweepStakesEventProvider::CheckForGMCEventChanges() {
    const auto earliest = m_setup.eventService.GetEarliestEventByType<SweepStakeGMCEvent>();
    const auto held = m_compositeEvent.TryGetGMCEvent();
    // The events are compared as objects, not by id. Two nulls are equal as well, so if there is
    // no earliest event below, the held one exists and its id can be logged.
    if (earliest.get() == held.Get()) return;
    if (earliest) {
        Log(m_setup.logger,
            "Earliest event in GameBrisaEventService with id {} isn't equal to the GMC Event stored in the composite event {}. Refreshing "
            "the event...",
            earliest->Id(), held ? "with id " + held->Id() : "which is null");
        // This asks only for what is public. The new live event goes in at the end of that
        // refresh, in RefreshGMCEvent; until then the two still differ, and the calls from later
        // updates are dropped.
        RefreshEvent(false);
    } else {
        Log(m_setup.logger,
            "No event of type SweepStakeGMCEvent returned from GameBrisaEventService, replacing existing GMC Event in composite event (id "
            "{}) with null",
            held->Id());
        m_compositeEvent.Set(nullptr);
    }
}

// The request as the player and the one as anybody have their own times, so a recent one of one
// kind doesn't hold back the other.
void SweepStakesEventProvider::RefreshEvent(bool useAuthenticated, PromoPlayEventRequestCooldownTypeEnum cooldownType) {
    if (!m_setup.availability.Enabled()) return;
    if (m_isRefreshActive) {
        LogWarning(m_setup.logger, "A refresh of the Promo Play composite event is already active, skipping this one.");
    } else if (!CheckCooldownForRefreshSkip(cooldownType, useAuthenticated ? m_authenticated : m_unauthenticated)) {
        RefreshCompositeEvent(useAuthenticated);
    }
}

void SweepStakesEventProvider::RefreshAfterChange(const std::function<void(SweepStakeCompositeEvent&)>& change) {
    if (change) change(m_compositeEvent);
    // The change has to be made before this, as the state noted here is the one it has left. The
    // raised count also tells a request that is still waiting that its answer will be outdated,
    // which matters because RefreshEvent drops the new request in that case.
    m_changes.Add(m_compositeEvent.TryGetPromoPlayEvent());
    m_changeTime = m_setup.clock.UtcNow();
    RefreshEvent();
    LookAgain(m_changes.Count());
}

// Only the look for the newest change asks. After two quick changes with counts 1 and 2, the first
// look finds 2 instead of 1 and ends, and the second asks.
engine::Task<> SweepStakesEventProvider::LookAgain(int change) {
    ++m_looksAhead;
    // The counter goes down when this function ends, which is just after the request is sent. An
    // answer that has to be waited for thus finds no look ahead, and TakePlayersEvent believes it
    // even if it repeats an old state.
    const engine::Undo hasLooked([this] { --m_looksAhead; });
    co_await engine::WaitUntil([this] { return !m_isRefreshActive; });
    co_await engine::Delay(m_setup.clock, engine::TimeSpan::Seconds(k_secondsUntilPartnerKnows));
    if (change == m_changes.Count() && m_compositeEvent.TryGetPromoPlayEvent()) RefreshEvent();
}

bool SweepStakesEventProvider::IsOutdated() const {
    const engine::TimeSpan hour = engine::TimeSpan::Hours(1);
    // A public answer counts here too: with the player's at 9:30 and a public one at 10:00, the
    // hour runs until 11:00. The player's changes are judged apart from it, by m_changes.
    const engine::DateTime told = std::max(m_authenticated.success, m_unauthenticated.success);
    return !m_changes.IsAllTold() || framework::IsPauseOver(m_setup.clock.UtcNow(), told + hour, hour);
}

bool SweepStakesEventProvider::MayTellSoon() const {
    const engine::TimeSpan most = engine::TimeSpan::Seconds(k_mostSecondsUntilTold);
    // The seconds run from the change itself, so repeated requests don't lengthen them.
    return (m_isRefreshActive || m_looksAhead > 0) && !framework::IsPauseOver(m_setup.clock.UtcNow(), m_changeTime + most, most);
}

void SweepStakesEventProvider::KeepUpToDate() {
    const engine::TimeSpan pause = engine::TimeSpan::Seconds(k_secondsBetweenQuestions);
    if (m_isRefreshActive || !IsOutdated() || !framework::IsPauseOver(m_setup.clock.UtcNow(), m_refreshEnd + pause, pause)) return;
    RefreshEvent();
}

void SweepStakesEventProvider::ForgetPartnerEvent() {
    // The times are cleared as well, or else the cooldown could hold back the next fetch.
    m_authenticated = m_unauthenticated = {};
    m_changes.ForgetWhatWasTold();
    m_compositeEvent.SetUnauthenticatedPromotionalPlayEvent(std::nullopt);
    m_compositeEvent.RefreshObservables();
}

bool SweepStakesEventProvider::CheckCooldownForRefreshSkip(PromoPlayEventRequestCooldownTypeEnum cooldownType,
                                                           const RequestTimes& times) const {
    using enum PromoPlayEventRequestCooldownTypeEnum;
    // With 45 seconds elapsed a request is skipped, with 60 it goes ahead. For None the value is
    // worked out but not used.
    const double elapsed = (m_setup.clock.UtcNow() - (cooldownType == SinceLastRequestStart ? times.start : times.success)).TotalSeconds();
    if (cooldownType == None || elapsed >= k_cooldownSeconds) return false;
    Log(m_setup.logger,
        "Skipping Composite Event Refresh because time since last refresh started {} is less than minimum requested cooldown {}.", elapsed,
        k_cooldownSeconds);
    return true;
}

engine::Task<> SweepStakesEventProvider::RefreshCompositeEvent(bool useAuthenticated) {
    bool changed = false;
    {
        // The refresh ends before the listeners hear of it, as they may ask for the next one.
        m_isRefreshActive = true;
        // This runs however the block is left, so an error during the request can't keep the flag
        // set and block later refreshes.
        const engine::Undo ended([this] {
            m_isRefreshActive = false;
            m_refreshEnd = m_setup.clock.UtcNow();
        });
        (useAuthenticated ? m_authenticated : m_unauthenticated).start = m_setup.clock.UtcNow();
        Log(m_setup.logger, "Refreshing Composite event!");
        changed = co_await RefreshPartnerEvent(useAuthenticated);
        // The live event is read after the wait, so it is the earliest one at this moment. The
        // operator doesn't short-circuit: the studio's part is taken over even if the partner's
        // has changed already.
        changed |= RefreshGMCEvent();
    }
    // This goes out after a failed request too; only EventChanged needs another event.
    EventRefreshed.Raise(m_compositeEvent);
    if (!changed) co_return Log(m_setup.logger, "Refresh of composite event complete! The active Event has not changed.");
    Log(m_setup.logger, "Refresh of composite event complete! Event changed, notifying subscribers that event is Available!");
    EventChanged.Raise(m_compositeEvent);
}

// Asks the partner for the event. True when it is another event now; a failure leaves the event as it is.
engine::Task<bool> SweepStakesEventProvider::RefreshPartnerEvent(bool useAuthenticated) {
    using enum PromoPlayEventRequestResultEnum;
    using promo_play::RequestResult;
    // An answer may be outdated when it comes: the player may have travelled meanwhile, and play another event, or have played on,
    // and have fewer tickets.
    const auto isOutdated = [this, event = m_setup.promotionalPlay.CurrentZENDRYEventIdentifier(), changes = m_changes.Count()] {
        return event != m_setup.promotionalPlay.CurrentZENDRYEventIdentifier() || changes != m_changes.Count();
    };
    promo_play::RecordAnswer<promo_play::PromotionalPlayEvent> own;
    if (useAuthenticated) own = co_await m_setup.promotionalPlay.TryGetActiveEvent();
    // The new call notes the identifier and count afresh, and so repeats until nothing has changed
    // during a request. It asks as the player even if this call didn't, since his changes are what
    // the answer must show.
    if (isOutdated()) co_return co_await RefreshPartnerEvent(/*useAuthenticated*/ true);
    if (own.result == RequestResult::Success) {
        m_authenticated.success = m_setup.clock.UtcNow();
        Report({.mainResult = own.result, .outcome = SuccessAuthorised});
        co_return TakePlayersEvent(std::move(own.value));
    }

    const auto [result, info] = co_await m_setup.promotionalPlay.TryGetEventInfo();
    if (isOutdated()) co_return co_await RefreshPartnerEvent(/*useAuthenticated*/ true);
    const bool hasSucceeded = result == RequestResult::Success;
    if (hasSucceeded) m_unauthenticated.success = m_setup.clock.UtcNow();
    Report({own.result, result, hasSucceeded ? SuccessUnauthorizedOnly : Failure});
    // A refresh that asked only for public information has no result of its own here and counts as
    // signed in, so it doesn't cost the player his known tickets.
    const bool hasSignedIn = own.result != RequestResult::FailedNoAccessToken;
    // No answer about the player's own changes is to be expected: the partner tells nothing of a guest, nor of a player who hasn't
    // approved the terms.
    if (!hasSignedIn || own.result == RequestResult::FailedTermsAndConditions) m_changes.SetNothingToTell();
    co_return hasSucceeded&& TakePublicInfo(info, hasSignedIn);
}

bool SweepStakesEventProvider::TakePlayersEvent(std::optional<promo_play::PromotionalPlayEvent> told) {
    // This compares with the event held so far, so it must come before the setters below.
    const bool isAnother = told && IsAnotherPartnerEvent(told->EventId, true);
    const auto his = m_compositeEvent.TryGetPromoPlayEvent();
    // Say the player had 5 tickets and gave 1. An answer of 5 is from before, so he keeps his 4
    // and the change stays untold. Once no look is ahead, the same 5 is taken as the truth, so a
    // wrong guess here can't last.
    if (told && his && m_looksAhead > 0 && m_changes.IsFromBefore(*told)) {
        UnheardChanges::KeepPlayersPart(*told, *his);
    } else {
        m_changes.SetAllTold(told);
    }
    if (told) {
        m_compositeEvent.SetFullyAuthenticatedPromotionalPlayEvent(std::move(*told));
    } else {
        m_compositeEvent.SetUnauthenticatedPromotionalPlayEvent(std::nullopt);
    }
    return isAnother;
}

bool SweepStakesEventProvider::TakePublicInfo(const std::optional<promo_play::PromotionalPlayBaseInfo>& info, bool hasSignedIn) {
    // While the partner can't tell of a player who has signed in, he keeps the tickets and stickers that he was last known to have.
    const auto his = m_compositeEvent.TryGetPromoPlayEvent();
    if (info && his && his->EventId == info->EventId && hasSignedIn) {
        // The held event is shared and const, so a copy is changed and set in its place.
        promo_play::PromotionalPlayEvent event = *his;
        // This assigns the public base part only; tickets, stickers and the rest of the player's
        // part stay as they were. The changes aren't marked as told, since this answer says
        // nothing of them.
        static_cast<promo_play::PromotionalPlayBaseInfo&>(event) = *info;
        m_compositeEvent.SetFullyAuthenticatedPromotionalPlayEvent(std::move(event));
        return false;
    }
    const bool isAnother = info && IsAnotherPartnerEvent(info->EventId, false);
    m_compositeEvent.SetUnauthenticatedPromotionalPlayEvent(info);
    return isAnother;
}

// Listeners are called before the answer is put into the composite event and while the refresh
// still counts as active, so a RefreshEvent from one of them is dropped.
void SweepStakesEventProvider::Report(const RequestOutcome& request) {
    LogWarning(m_setup.logger,
               "BrisaPromotionalPlayService TryGetActiveEvent result {} (main request result {},  unauthorised request result {})",
               engine::EnumName(request.outcome), engine::EnumName(request.mainResult), engine::EnumName(request.unauthenticatedResult));
    OnPromoPlayEventRequestResult.Raise(request);
}

bool SweepStakesEventProvider::IsAnotherPartnerEvent(const std::string& eventId, bool isAuthenticated) const {
    const auto& held = m_compositeEvent.TryGetPromoPlayInfo();
    // The same id still counts as another event when the player's part appears or goes, as screens
    // then have different things to show.
    if (held && held->EventId == eventId && isAuthenticated == (m_compositeEvent.TryGetPromoPlayEvent() != nullptr)) return false;
    Log(m_setup.logger, "Setting the zendry promo play event on the composite event!");
    return true;
}

bool SweepStakesEventProvider::RefreshGMCEvent() {
    const auto earliest = m_setup.eventService.GetEarliestEventByType<SweepStakeGMCEvent>();
    if (earliest.get() == m_compositeEvent.TryGetGMCEvent().Get()) return false;
    Log(m_setup.logger, "Setting the GMC promo play event on the composite event!");
    m_compositeEvent.Set(earliest.get());
    return true;
}

}  // namespace sweepstakes
