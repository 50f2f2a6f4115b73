#pragma once

#include <functional>

#include "engine/base/task.h"
#include "game/sweepstakes/event/composite_event.h"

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

// Keeps the composite event fresh. One refresh runs at a time; one that is asked for meanwhile is dropped.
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

    // How a refresh went: the results of the request as the player and of the one as anybody; None for one that wasn't made.
    struct RequestOutcome {
        promo_play::RequestResult mainResult{}, unauthenticatedResult{};
        PromoPlayEventRequestResultEnum outcome{};
    };

    explicit SweepStakesEventProvider(const Setup& setup) : m_setup(setup) {}

    // The event is always there, though perhaps without parts. The functions below give it only while it is valid and in that phase.
    SweepStakeCompositeEvent& CachedCompositeEvent() { return m_compositeEvent; }
    engine::Maybe<SweepStakeCompositeEvent> TryGetActiveCachedCompositeEvent();
    engine::Maybe<SweepStakeCompositeEvent> TryGetCachedPreregistrationEvent();
    engine::Maybe<SweepStakeCompositeEvent> TryGetCachedPreregistrationOrActiveEvent();
    // The active event as it is now; the refresh isn't waited for.
    engine::Maybe<SweepStakeCompositeEvent> TryGetEventWithRefresh();

    // Asks the partner for the event. Nothing happens while the feature is switched off.
    void RefreshEvent(bool useAuthenticated = true, PromoPlayEventRequestCooldownTypeEnum cooldownType = {});
    // The same after something that has changed what the partner would answer: an answer under way is older, and is asked for again. There
    // is a second look a little later, unless something else has changed by then. Until it, an answer that tells of the player what was
    // true before a change is taken for an old one, and he keeps what he has just got: `change` tells the composite event of it.
    void RefreshAfterChange(const std::function<void(SweepStakeCompositeEvent&)>& change = {});
    // Whether the partner hasn't told of the player since the last change, or of the event for an hour: it may have been lengthened.
    bool IsOutdated() const;
    // Whether he may tell in a moment what the last change has left. A partner who is down needs a minute to say nothing.
    bool MayTellSoon() const;
    // Called once a frame by a screen that shows the event: then the partner is asked again from time to time until he can tell.
    void KeepUpToDate();
    bool IsRefreshActive() const { return m_isRefreshActive; }
    // With the player's tickets and prizes. The next one is fetched like the first.
    void ForgetPartnerEvent();

    // Raised in this order. A changed event is another one, or the same one as seen by a player who has signed in or out.
    engine::Listeners<const RequestOutcome&> OnPromoPlayEventRequestResult;
    engine::Listeners<SweepStakeCompositeEvent&> EventRefreshed, EventChanged;

    void Update();

private:
    static constexpr int k_nothingTold = -1;

    struct RequestTimes {
        engine::DateTime start, success;
    };

    void CheckForGMCEventChanges();
    bool CheckCooldownForRefreshSkip(PromoPlayEventRequestCooldownTypeEnum cooldownType, const RequestTimes& times) const;
    engine::Task<> LookAgain(int change);
    engine::Task<> RefreshCompositeEvent(bool useAuthenticated);
    engine::Task<bool> RefreshPartnerEvent(bool useAuthenticated);
    void Report(const RequestOutcome& request);
    bool IsAnotherPartnerEvent(const std::string& eventId, bool isAuthenticated) const;
    bool RefreshGMCEvent();
    bool IsFromBeforeChange(const promo_play::PromotionalPlayEvent& told) const;

    const Setup m_setup;
    SweepStakeCompositeEvent m_compositeEvent;
    RequestTimes m_authenticated, m_unauthenticated;
    engine::DateTime m_changeTime, m_refreshEnd;
    bool m_isRefreshActive = false;
    int m_changes = 0, m_changesTold = k_nothingTold, m_looksAhead = 0;
    // What the partner has told last of the player, and how it has been after each change since.
    engine::List<promo_play::PromotionalPlayEvent> m_sinceLastTold;
};

}  // namespace sweepstakes
