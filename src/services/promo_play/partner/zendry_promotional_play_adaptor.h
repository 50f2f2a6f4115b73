#pragma once

#include "services/inventory/store/receipt_verificator.h"
#include "services/promo_play/partner/http_request_retry_controller.h"
#include "services/promo_play/partner/wire_records.h"
#include "services/promo_play/promotional_play_adapter.h"
#include "services/promo_play/sign_in/zendry_authenticator.h"

namespace backend {
class IOnlineAuthenticator;
}

namespace framework {
class ITimeProvider;
}

namespace promo_play {

struct PartnerRoute;

// Promotional play at the partner's: its REST routes, and the play service that the answer to an entry names. It also has the
// partner approve the purchase of a bundle with entries. A player's token that has run out is renewed as soon as the partner
// refuses it. Nothing else of it outlasts the run.
class ZendryPromotionalPlayAdaptor : public engine::Living, public IPromotionalPlayAdapter, public inventory::IiapReceiptVerificator {
public:
    static constexpr int k_maxRequestRetries = 3;
    static constexpr int k_playStateExpirySeconds = 3600;

    struct Setup {
        ZendrySignInContext& signIn;
        HttpRequestRetryController& requests;
        const framework::ITimeProvider& timeProvider;
        const backend::IOnlineAuthenticator& onlineAuthenticator;
    };

    explicit ZendryPromotionalPlayAdaptor(Setup setup) : m_setup(std::move(setup)) {}

    engine::Task<bool> Initialise() override { co_return true; }
    bool IsInitialised() const override { return true; }
    void SetEventId(const std::string& eventId) override;
    std::string GetEventId() const override { return m_workingEventId; }

    engine::Task<Answer<bool>> IsEventInPreRegistration() override { return IsEventIn(&PromotionalPlayBaseInfo::IsInPreRegistration); }
    engine::Task<Answer<bool>> IsEventActive() override { return IsEventIn(&PromotionalPlayBaseInfo::IsActive); }
    engine::Task<Answer<bool>> IsEventInGracePeriod() override { return IsEventIn(&PromotionalPlayBaseInfo::IsInGracePeriod); }
    engine::Task<Answer<bool>> IsEventInAmoeCutoff() override { return IsEventIn(&PromotionalPlayBaseInfo::IsInAmoeCutoff); }
    engine::Task<RecordAnswer<PromotionalPlayEvent>> TryGetActiveEvent() override;
    engine::Task<RecordAnswer<PromotionalPlayBaseInfo>> TryGetEventInfo() override;
    engine::Task<Answer<int>> TryGetEntryTokenBalance() override;

    engine::Task<RecordAnswer<AMOEState>> TryGetAMOEStatus() override;
    engine::Task<RecordAnswer<AMOEState>> TryAMOERequest(std::string entryMethod) override;
    engine::Task<Answer<int>> TryGetNumberOfTokensGrantedPerAMOERequest() override;

    engine::Task<RecordAnswer<EventRedeemableSets>> TryGetActiveRedeemableSets() override;
    engine::Task<Answer<std::string>> TryInitiateRedemption(std::string redemptionItemId) override;
    engine::Task<RequestResult> TryUpdateEmail(std::string email) override;

    engine::Task<RecordAnswer<EventCardState>> TryStartPlay() override;
    engine::Task<RecordAnswer<EventCardState>> TryGetEventCardState() override;
    engine::Task<RecordAnswer<ScratchResult>> TryScratch(int selectedSlot) override;

    engine::Task<RequestResult> TryApproveDocuments(engine::List<std::string> documents) override;
    std::optional<TermsAndConditionsResponse> TryGetCachedTermsAndConditionsResponse() const override { return m_termsAndConditions; }

    engine::Task<RecordAnswer<engine::List<PromotionalBundle>>> TryGetPromotionalBundles() override;
    engine::Task<RecordAnswer<RestrictionsResponse>> TryGetPurchaseRestrictions() override;
    void SetIapProductIds(engine::List<std::string> productIds) override { m_iapProductIds = std::move(productIds); }
    engine::Task<RecordAnswer<ApprovalResponse>> TryApprovePurchaseIos(IosApprovalRequest request);
    engine::Task<RecordAnswer<ApprovalResponse>> TryApprovePurchaseAndroid(AndroidApprovalRequest request);
    // Asks the partner about a bundle with entries. Other products pass unasked, and so do orders of which the game knows that they bring
    // no tickets.
    engine::Task<> VerifyPurchase(inventory::StoreProduct product, inventory::OrderInfo order, Verdict callback) override;

    const engine::List<std::string>& GetTnvIds() const override { return m_setup.requests.GetTnvRequestIds(); }
    const engine::List<std::string>& GetResponseBodies() const override { return m_setup.requests.GetResponseBodies(); }

private:
    // How a call ended. The response is empty when nothing was sent.
    struct Reply {
        RequestResult result{};
        backend::HttpResponse response;

        // Reads a reply. A success without a record is FailedInvalidState.
        template <class T>
        RecordAnswer<T> As() const;
    };

    struct PlayAccess {
        std::string url, token, gameInstanceId;
    };

    template <class T>
    struct CachedPlayState {
        T value;
        engine::DateTime expiryTime;
    };

    engine::Task<Reply> Send(PartnerRoute route, std::string url, std::string token, std::string body);
    engine::Task<Reply> Call(PartnerRoute route, std::string path, std::string body = {});
    std::string EventPath(const char* prefix) const;

    engine::Task<RecordAnswer<PromotionalPlayInfo>> TryGetPromotionalPlayEventInfo();
    engine::Task<RecordAnswer<PromotionalPlayState>> TryGetPromotionalPlayState();
    RequestResult KeepTermsAndConditions(const std::string& body);
    engine::Task<Answer<bool>> IsEventIn(bool (PromotionalPlayBaseInfo::*phase)(engine::DateTime) const);
    engine::Task<RecordAnswer<AMOEState>> CallInAmoeTime(PartnerRoute route, std::string body);

    template <class T>
    CachedPlayState<T> Cached(T value) const;
    bool IsFresh(const auto& cache) const;
    engine::Task<RecordAnswer<PlayAccess>> EnterPlayService();
    engine::Task<RecordAnswer<GameStateInit>> TryGameInit(PlayAccess access);
    engine::Task<RecordAnswer<EventCardState>> TryGetEventCardStateInternal(PlayAccess access);
    engine::Task<RecordAnswer<EventCardState>> TryGetCardEndedUnseen(PlayAccess access);
    engine::Task<RecordAnswer<GameStatePlay>> SendScratch(PlayAccess access, GamePlayRequest request);
    bool IsScratchUnanswered(const PlayAccess& access) const {
        return m_unansweredScratch && m_unansweredScratch->gameInstanceId == access.gameInstanceId;
    }

    engine::Task<Reply> TryApprovePurchase(std::string eventId, std::string body, const char* platform);

    const Setup m_setup;
    ZendryAuthenticator m_authenticator{m_setup.signIn, /*useFacebookClientLogin*/ false};  // used only to renew the tokens
    std::string m_workingEventId;
    engine::List<std::string> m_iapProductIds;
    std::optional<TermsAndConditionsResponse> m_termsAndConditions;
    bool m_hasJustApproved = false;  // whether the player has approved documents and not entered since
    // What is kept of a card in play, which spares an entry and an init before each scratch.
    std::optional<CachedPlayState<PlayAccess>> m_gameTokenCache;
    std::optional<CachedPlayState<std::string>> m_roundIdCache;
    std::string m_playAccount;  // the account to which the two caches above belong
    // The last scratch, while it isn't known what it has revealed. It may have won something that only this game can give.
    std::optional<GamePlayRequest> m_unansweredScratch;
};

}  // namespace promo_play
