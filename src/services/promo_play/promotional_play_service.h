/*
 * Gives the game one place to ask about promotional play, and passes the work to an adapter. Calls
 * written out here go straight to the adapter, while most of those defined in the .cpp file first
 * check that it is initialised. Initialise therefore has to succeed before the guarded calls can
 * answer anything but Failed. The service has no state besides its two references: the event id,
 * the cached documents and the support texts are all asked of the adapter.
 */
#pragma once

#include "kit/foundation/service_manager.h"
#include "services/promo_play/promotional_play_adapter.h"

namespace framework {
// A declaration is enough for the reference kept below; the .cpp file includes the full type for
// UtcNow.
class ITimeProvider;
}

namespace promo_play {

// The way to promotional play, over whichever adapter. While that isn't ready, questions about the event and the player's
// account are answered with Failed.
class PromotionalPlayService : public engine::Living, public foundation::IService {
public:
    // Both are kept by reference and not owned, so they must outlive the service and its running
    // tasks.
    PromotionalPlayService(IPromotionalPlayAdapter& adapter, const framework::ITimeProvider& timeProvider)
        : m_adapter(adapter), m_timeProvider(timeProvider) {}

    // Calls made through this reference bypass the service's own checks.
    IPromotionalPlayAdapter& Adapter() const { return m_adapter; }
    engine::Task<bool> Initialise() { return m_adapter.Initialise(); }
    void SetEventId(const std::string& eventId) { m_adapter.SetEventId(eventId); }
    std::string GetEventId() const { return m_adapter.GetEventId(); }

    // These three have no readiness check here: what they answer before Initialise is up to the
    // adapter.
    engine::Task<Answer<bool>> IsEventActive() { return m_adapter.IsEventActive(); }
    engine::Task<Answer<bool>> IsEventInGracePeriod() { return m_adapter.IsEventInGracePeriod(); }
    engine::Task<Answer<bool>> IsEventInAmoeCutoff() { return m_adapter.IsEventInAmoeCutoff(); }
    engine::Task<RecordAnswer<PromotionalPlayEvent>> TryGetActiveEvent();
    engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> TryGetEventInfo();
    engine::Task<Answer<int>> GetEntryTokenBalance();
    // Whether the player could start a card now.
    engine::Task<Answer<bool>> IsEligibleToPlay();

    engine::Task<RecordAnswer<EventRedeemableSets>> TryGetActiveRedeemableSets();
    engine::Task<RequestResult> TryUpdateEmail(std::string email);
    engine::Task<Answer<std::string>> TryInitiateRedemption(std::string redemptionItemId);

    // IsEligibleToPlay isn't consulted here, so a caller who wants to know beforehand has to ask
    // it first.
    engine::Task<RecordAnswer<EventCardState>> TryStartPlay() { return m_adapter.TryStartPlay(); }
    engine::Task<RecordAnswer<ScratchResult>> TryScratch(int selectedSlot) { return m_adapter.TryScratch(selectedSlot); }
    engine::Task<RecordAnswer<EventCardState>> TryGetEventCardState() { return m_adapter.TryGetEventCardState(); }

    engine::Task<RecordAnswer<AMOEState>> TryGetAMOEStatus() { return m_adapter.TryGetAMOEStatus(); }
    engine::Task<RecordAnswer<AMOEState>> TryAMOERequest(std::string entryMethod) { return m_adapter.TryAMOERequest(entryMethod); }
    engine::Task<Answer<int>> GetNumberOfTokensGrantedPerAMOERequest() { return m_adapter.TryGetNumberOfTokensGrantedPerAMOERequest(); }

    engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> TryGetPromotionalBundles();
    engine::Task<RecordAnswer<RestrictionsResponse>> TryGetPurchaseRestrictions() { return m_adapter.TryGetPurchaseRestrictions(); }
    void SetIapProductIds(engine::List<std::string> productIds) { m_adapter.SetIapProductIds(std::move(productIds)); }

    // Sends no request and returns at once, so it can be called straight after a
    // FailedTermsAndConditions.
    std::optional<TermsAndConditionsResponse> TryGetCachedTermsAndConditionsResponse() const {
        return m_adapter.TryGetCachedTermsAndConditionsResponse();
    }
    // Approves documents; Failed for an empty list.
    engine::Task<RequestResult> TryApproveDocuments(engine::List<std::string> documents);

    // Both return references to the adapter's lists, which change with the next operation. Copy
    // them to keep them across another call.
    const engine::List<std::string>& GetTnvIds() const { return m_adapter.GetTnvIds(); }
    const engine::List<std::string>& GetResponseBodies() const { return m_adapter.GetResponseBodies(); }

private:
    // Defined in the .cpp file, so only code there can use it.
    template <class T, class... Args>
    engine::Task<T> IfInitialised(engine::Task<T> (IPromotionalPlayAdapter::*operation)(Args...), Args... args);

    IPromotionalPlayAdapter& m_adapter;
    // Read only by IsEligibleToPlay, to place the present moment within the event.
    const framework::ITimeProvider& m_timeProvider;
};

}  // namespace promo_play
