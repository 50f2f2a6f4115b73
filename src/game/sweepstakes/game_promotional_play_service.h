#pragma once

#include "game/sweepstakes/end_point_monitor.h"
#include "kit/framework/services/service.h"
#include "services/promo_play/promotional_play_service.h"

namespace foundation {
class ICustomLogger;
}

namespace sweepstakes {

struct SweepStakesForcedEndPointResponses;

// The game's one way to the partner's sweepstakes. It knows the event of the player's country. Without one, and for one that
// the partner has denied knowing in this run, it answers FailedEventNotFound without asking.
class GamePromotionalPlayService : public engine::Living, public framework::IService, public framework::ILateUpdateSubscriber {
public:
    using RequestResult = promo_play::RequestResult;
    template <class T>
    using RecordTask = engine::Task<promo_play::RecordAnswer<T>>;

    static constexpr const char* k_noneZENDRYEventIdentifier = "";

    GamePromotionalPlayService(promo_play::IPromotionalPlayAdapter& adapter, promo_play::PromotionalPlayService& facade,
                               foundation::ICustomLogger& logger, const SweepStakesForcedEndPointResponses& forcedResponses);

    engine::Task<> Initialise();
    bool Initialised() const { return m_initialised; }

    // The partner's id of the present event; none until it is first set.
    const std::optional<std::string>& CurrentZENDRYEventIdentifier() const { return m_currentEventIdentifier; }
    void SetZENDRYEventIdentifier(const std::string& eventIdentifier);
    // Why requests for the present event aren't sent; none while they are.
    std::optional<RequestResult> IsCurrentEventIDRejected() const;

    RecordTask<promo_play::PromotionalPlayBaseInfo> TryGetEventInfo();
    RecordTask<promo_play::PromotionalPlayEvent> TryGetActiveEvent();

    RecordTask<promo_play::EventCardState> TryGetEventCardState();
    RecordTask<promo_play::EventCardState> TryStartPlay();
    RecordTask<promo_play::ScratchResult> TryScratch(int selectedSlot);

    RecordTask<promo_play::AMOEState> TryGetAMOEStatus();
    RecordTask<promo_play::AMOEState> TryAMOERequest(std::string entryMethod);
    RecordTask<engine::List<promo_play::PromotionalBundle>> TryGetPromotionalBundles();
    RecordTask<promo_play::RestrictionsResponse> TryGetPurchaseRestrictions();
    void SetIapProductIds(engine::List<std::string> productIds) { m_facade.SetIapProductIds(std::move(productIds)); }

    engine::Task<promo_play::Answer<std::string>> InitiateRedemption(std::string redemptionItemId);
    engine::Task<RequestResult> TryUpdateEmail(std::string email);

    // Gives a tester tickets. Only the simulated partner can do so; with the real one a warning is logged.
    void AddEntryTokens(int amount);

    engine::Listeners<> PlayStarted;
    engine::Listeners<RequestResult, const std::optional<promo_play::ScratchResult>&> OnTryScratchResultEvent;
    engine::Listeners<const promo_play::ScratchResult&> UncoveredScratchReward;
    engine::Listeners<const std::string&> RewardRedeemed;
    engine::Listeners<const std::string&> ZENDRYEventIdentifierSet;  // raised also when the id is the same as before
    engine::Listeners<RequestResult, const std::optional<promo_play::PromotionalPlayEvent>&> TryGetActiveEventCompleted;

    sweepstakes::PromoPlayEndPointMonitor& PromoPlayEndPointMonitor() { return m_promoPlayEndPointMonitor; }
    // The partner's client itself, whatever the event.
    promo_play::PromotionalPlayService& BrisaPromotionalPlayService() const { return m_facade; }

    void LateUpdate() override { m_promoPlayEndPointMonitor.Update(); }

private:
    std::optional<RequestResult> HasEventIDBeenRejected(const char* memberName) const;
    void ConsiderRequestResultForEventIDBlacklisting(RequestResult result, const std::string& id);
    template <class T, class Send>
    engine::Task<promo_play::Answer<T>> Request(const char* memberName, promo_play::Answer<T> forced, Send send);

    promo_play::IPromotionalPlayAdapter& m_promotionalPlayAdapter;
    promo_play::PromotionalPlayService& m_facade;
    foundation::ICustomLogger& m_customLogger;
    const SweepStakesForcedEndPointResponses& m_forced;
    sweepstakes::PromoPlayEndPointMonitor m_promoPlayEndPointMonitor;
    engine::OrderedMap<std::string, RequestResult> m_rejectedEventIDs{{k_noneZENDRYEventIdentifier, RequestResult::FailedEventNotFound}};
    std::optional<std::string> m_currentEventIdentifier;
    bool m_initialised = false;
};

}  // namespace sweepstakes
