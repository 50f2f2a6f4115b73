#pragma once

#include <deque>
#include <memory>
#include <variant>

#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "game/sweepstakes/sweep_stake_settings.h"
#include "kit/presentation/counters/observable.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

class SweepStakeEventComponentProxy;
class SweepStakeGMCEvent;

enum class SweepStakeEventObservablesEnum { Token, RedeemablesCount, StickerCount };

// The present sweepstakes: the studio's live event and the partner's. There is one for the whole run; only its parts change.
class SweepStakeCompositeEvent : public engine::Living,
                                 public presentation::IObservable<SweepStakeEventObservablesEnum, std::int64_t, std::monostate> {
public:
    using Observables = SweepStakeEventObservablesEnum;

    // Whether the event has both its parts, the studio's and the partner's.
    bool IsEventValid() const { return m_gmcEvent && m_baseInfo; }
    bool IsEventActive(engine::DateTime now) const { return m_baseInfo && m_baseInfo->IsActive(now); }

    engine::Maybe<SweepStakeGMCEvent> TryGetGMCEvent() const { return m_gmcEvent.Get(); }
    // The live event's texts and pictures. Use them at once, they are good for the call.
    engine::Maybe<SweepStakeEventComponentProxy> TryGetComponentProxy() const;
    // What the partner has told of the event: the part that is for everybody, and all of it, when the last answer was for a player
    // who has signed in.
    const std::shared_ptr<const promo_play::PromotionalPlayBaseInfo>& TryGetPromoPlayInfo() const { return m_baseInfo; }
    const std::shared_ptr<const promo_play::PromotionalPlayEvent>& TryGetPromoPlayEvent() const { return m_fullEvent; }
    const std::optional<SweepStakeEmbeddedClientEventModel>& TryGetEmbeddedClientEvent() const { return m_embedded; }

    // The times are the embedded event's, or else the partner's, or else the live event's.
    std::optional<engine::DateTime> TryGetStartTime() const;
    std::optional<engine::DateTime> TryGetAmoeCutOffTime() const;
    std::optional<engine::DateTime> TryGetLastChanceTime() const;  // when the grace period begins
    std::optional<engine::DateTime> TryGetEndTime() const;

    std::int64_t GetCurrent(Observables type) const override;
    // Tells observers the value of this moment; they hear it at the next update.
    void RefreshObservable(Observables type);
    void RefreshObservables();
    engine::Listeners<int> OnTokenQuantityUpdated;  // raised at once, and not with the next update
    engine::Listeners<const promo_play::PromotionalPlayEvent&> FullyAuthenticatedPromotionalPlayEventSet;

    // Loads the live event's art and texts, a step each frame. False while that runs, or when there are none.
    bool TryInitiateResourceCachingProcess();

    // The first set with that sticker that can be redeemed now.
    std::optional<promo_play::RedeemableSet> CheckRedeemableSetComplete(const std::string& stickerRewardIdentifier) const;

    // Changes the player's tickets and stickers by what he has just got, or has given for a card or a reward. The partner will soon
    // tell the same.
    void Add(const promo_play::PlayReward& reward);
    void AddTickets(int count);
    void TakeTicketsForCard();
    void TakeSetFor(const std::string& rewardId);

    // Only the provider sets the parts.
    void Set(const SweepStakeEmbeddedClientEventModel& embedded) { m_embedded = embedded; }
    void Set(engine::Maybe<SweepStakeGMCEvent> gmcEvent);
    void SetUnauthenticatedPromotionalPlayEvent(std::optional<promo_play::PromotionalPlayBaseInfo> info);
    void SetFullyAuthenticatedPromotionalPlayEvent(promo_play::PromotionalPlayEvent event);
    void Update();

private:
    template <class Change>
    void ChangePlayersPart(Change change);

    engine::Ref<SweepStakeGMCEvent> m_gmcEvent;
    std::shared_ptr<const promo_play::PromotionalPlayBaseInfo> m_baseInfo;
    std::shared_ptr<const promo_play::PromotionalPlayEvent> m_fullEvent;
    std::optional<SweepStakeEmbeddedClientEventModel> m_embedded;
    std::deque<std::pair<Observables, std::int64_t>> m_pendingUpdates;
    std::optional<engine::Routine> m_cachingProcess;
};

}  // namespace sweepstakes
