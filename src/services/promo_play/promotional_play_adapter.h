#pragma once

#include "engine/base/task.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/promotional_play_event.h"
#include "services/promo_play/request_result.h"

namespace promo_play {

// A service that runs sweepstakes, whoever's it is. It works for one event at a time. Refusals, silence and unreadable answers are
// results, never errors. Entries are counted in whole numbers.
class IPromotionalPlayAdapter {
public:
    virtual ~IPromotionalPlayAdapter() = default;

    virtual engine::Task<bool> Initialise() = 0;
    virtual bool IsInitialised() const = 0;
    virtual void SetEventId(const std::string& eventId) = 0;
    virtual std::string GetEventId() const = 0;

    virtual engine::Task<Answer<bool>> IsEventInPreRegistration() = 0;
    virtual engine::Task<Answer<bool>> IsEventActive() = 0;
    virtual engine::Task<Answer<bool>> IsEventInGracePeriod() = 0;
    virtual engine::Task<Answer<bool>> IsEventInAmoeCutoff() = 0;
    // TryGetActiveEvent needs the player's sign-in, TryGetEventInfo doesn't.
    virtual engine::Task<RecordAnswer<PromotionalPlayEvent>> TryGetActiveEvent() = 0;
    virtual engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> TryGetEventInfo() = 0;
    virtual engine::Task<Answer<int>> TryGetEntryTokenBalance() = 0;

    virtual engine::Task<RecordAnswer<AMOEState>> TryGetAMOEStatus() = 0;
    // Asks for a free entry, and answers the state after the grant.
    virtual engine::Task<RecordAnswer<AMOEState>> TryAMOERequest(std::string entryMethod) = 0;
    virtual engine::Task<Answer<int>> TryGetNumberOfTokensGrantedPerAMOERequest() = 0;

    virtual engine::Task<RecordAnswer<EventRedeemableSets>> TryGetActiveRedeemableSets() = 0;
    // Takes a set's RewardId, and answers the e-mail address that the prize goes to.
    virtual engine::Task<Answer<std::string>> TryInitiateRedemption(std::string redemptionItemId) = 0;

    // Pays for a new card, unless one is in progress.
    virtual engine::Task<RecordAnswer<EventCardState>> TryStartPlay() = 0;
    virtual engine::Task<RecordAnswer<EventCardState>> TryGetEventCardState() = 0;
    virtual engine::Task<RecordAnswer<ScratchResult>> TryScratch(int selectedSlot) = 0;

    virtual engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> TryGetPromotionalBundles() = 0;
    virtual engine::Task<RecordAnswer<RestrictionsResponse>> TryGetPurchaseRestrictions() = 0;
    // Names the store's products whose purchase the service must approve.
    virtual void SetIapProductIds(engine::List<std::string> productIds) = 0;

    virtual engine::Task<RequestResult> TryApproveDocuments(engine::List<std::string> documents) = 0;
    // The documents that came with the last FailedTermsAndConditions.
    virtual std::optional<TermsAndConditionsResponse> TryGetCachedTermsAndConditionsResponse() const = 0;
    virtual engine::Task<RequestResult> TryUpdateEmail(std::string email) = 0;

    // The request ids and bodies of the last operation's answers, for support. They change with the next one.
    virtual const engine::List<std::string>& GetTnvIds() const = 0;
    virtual const engine::List<std::string>& GetResponseBodies() const = 0;
};

// What an adapter for testers can do besides.
class IEntryTokenSource {
public:
    virtual ~IEntryTokenSource() = default;
    virtual void AddEntryTokens(int amount) = 0;
};

}  // namespace promo_play
