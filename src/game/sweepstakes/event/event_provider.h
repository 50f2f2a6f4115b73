#pragma once

#include <functional>

#include "engine/base/task.h"
#include "game/sweepstakes/event/composite_event.h"
#include "game/sweepstakes/event/unheard_changes.h"

namespace engine {
class IDeviceClock;
}

namespace events {
class GameBrisaEventService;
}

namespace foundation {
class ICustomLogger;
}

namespace framework {
class ITimeProvider;
}

namespace sweepstakes {

class GamePromotionalPlayService;
class SweepStakeAvailabilityController;

enum class PromoPlayEventRequestCooldownTypeEnum { None, SinceLastRequestStart, SinceLastRequestSuccess };
enum class PromoPlayEventRequestResultEnum { Failure, SuccessUnauthorizedOnly, SuccessAuthorised };

// Keeps the composite event fresh: its studio's part by the live events, the partner's by asking him. One refresh runs at a time; one that
// is asked for meanwhile is dropped.
class SweepStakesEventProvider : public engine::Living {
public:
    static constexpr float k_cooldownSeconds = 60;

    struct Setup {
        events::GameBrisaEventService& eventService;
        GamePromotionalPlayService& promotionalPlay;
        const SweepStakeAvailabilityController& availability;
        const framework::ITimeProvider& timeProvider;
        const engine::IDeviceClock& clock;
        foundation::ICustomLogger& logger;
    };

    explicit SweepStakesEventProvider(const Setup& setup) : m_setup(setup) {}

    // The event is always there, though perhaps without parts. The next three give it only while it is valid and in that phase.
    SweepStakeCompositeEvent& CachedCompositeEvent() { return m_compositeEvent; }
    engine::Maybe<SweepStakeCompositeEvent> TryGetActiveCachedCompositeEvent();
    engine::Maybe<SweepStakeCompositeEvent> TryGetCachedPreregistrationEvent();
    engine::Maybe<SweepStakeCompositeEvent> TryGetCachedPreregistrationOrActiveEvent();

    // Asks the partner for the event. Nothing happens while the feature is switched off.
    void RefreshEvent(bool useAuthenticated = true, PromoPlayEventRequestCooldownTypeEnum cooldownType = {});
    // Asks the partner for the event, and gives the active event as it is now, without waiting for the answer.
    engine::Maybe<SweepStakeCompositeEvent> TryGetEventWithRefresh();
    bool IsRefreshActive() const { return m_isRefreshActive; }

    // Call this when the player has got or given something at the partner's. `change` does the same to the composite event, so that he sees
    // it at once. Then the partner is asked, and once more some seconds later, when he has surely heard of it. What he tells before that
    // doesn't take away again what the player has just got.
    void RefreshAfterChange(const std::function<void(SweepStakeCompositeEvent&)>& change = {});
    // Whether the event has to be asked for again: the partner hasn't told of the player since his last change, or not of the event
    // for an hour, in which it may have been lengthened.
    bool IsOutdated() const;
    // Whether the partner may tell in a moment what the player's last change has left. That is given up after some seconds, as a
    // partner who is down needs a minute to say nothing.
    bool MayTellSoon() const;
    // Called once a frame by a screen that shows the event: then the partner is asked again from time to time until he can tell.
    void KeepUpToDate();
    // Forgets the partner's event, with the player's tickets and prizes. The next one is fetched like the first.
    void ForgetPartnerEvent();

    // How a refresh went: the results of the request as the player and of the one as anybody; None for one that wasn't made.
    struct RequestOutcome {
        promo_play::RequestResult mainResult{}, unauthenticatedResult{};
        PromoPlayEventRequestResultEnum outcome{};
    };
    // Raised in this order. A changed event is another one, or the same one as seen by a player who has signed in or out.
    engine::Listeners<const RequestOutcome&> OnPromoPlayEventRequestResult;
    engine::Listeners<SweepStakeCompositeEvent&> EventRefreshed, EventChanged;

    void Update();

private:
    struct RequestTimes {
        engine::DateTime start, success;
    };

    bool CheckCooldownForRefreshSkip(PromoPlayEventRequestCooldownTypeEnum cooldownType, const RequestTimes& times) const;
    engine::Task<> RefreshCompositeEvent(bool useAuthenticated);

    // Take over the studio's part. The second function says whether it is another event now.
    void CheckForGMCEventChanges();
    bool RefreshGMCEvent();

    // The partner's part; each function says whether it is another event now. TakePlayersEvent takes in all of an event, and
    // TakePublicInfo what anybody may know, when the partner couldn't tell of the player.
    engine::Task<bool> RefreshPartnerEvent(bool useAuthenticated);
    bool TakePlayersEvent(std::optional<promo_play::PromotionalPlayEvent> told);
    bool TakePublicInfo(const std::optional<promo_play::PromotionalPlayBaseInfo>& info, bool hasSignedIn);
    bool IsAnotherPartnerEvent(const std::string& eventId, bool isAuthenticated) const;
    engine::Task<> LookAgain(int change);
    void Report(const RequestOutcome& request);

    const Setup m_setup;
    SweepStakeCompositeEvent m_compositeEvent;
    bool m_isRefreshActive = false;
    engine::DateTime m_refreshEnd;
    RequestTimes m_authenticated, m_unauthenticated;  // when the event was last asked for as the player, and when as anybody
    UnheardChanges m_changes;
    engine::DateTime m_changeTime;  // when the player's last change was made
    int m_looksAhead = 0;           // requests that are yet to be repeated after a change
};

}  // namespace sweepstakes
