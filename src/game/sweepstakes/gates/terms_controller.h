#pragma once

#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "rules/account/game_account_provider.h"
#include "services/promo_play/promotional_play_event.h"
#include "services/promo_play/request_result.h"

namespace engine {
class IDeviceClock;
}

namespace foundation {
class ICustomLogger;
}

namespace promo_play {
class PromotionalPlayService;
}

namespace sweepstakes {

enum class SweepStakeTermsApprovalContextStatus { Unknown, NotApproved, Approved };
enum class SweepStakesTermsApprovalStatus { NonApprovalCached, NonApprovalVerified, ApprovalCached, ApprovalVerified };
enum class SweepStakesTermsDocumentsProvisionStatus { NotProvided, Provided };

// Whether the player has approved the event's legal documents: as the partner said in this run, else as it said last, else not.
class SweepStakeTermsController : public engine::Living {
public:
    using Status = SweepStakeTermsApprovalContextStatus;

    struct ApproveTermsResult {
        promo_play::RequestResult RequestResult{};
        bool Success = false;
        std::string Message;  // only when the request itself broke down
    };

    // The names of the links in the terms' texts.
    static constexpr const char* k_termsLinkId = "terms";
    static constexpr const char* k_locationsLinkId = "locations";

    SweepStakeTermsController(account::GameAccountProvider& accounts, promo_play::PromotionalPlayService& promotionalPlay,
                              const engine::IDeviceClock& clock, foundation::ICustomLogger& logger)
        : m_accounts(accounts), m_promotionalPlay(promotionalPlay), m_clock(clock), m_logger(logger) {}

    bool Approved() const { return (StatusVerified() ? m_sessionStatus : CachedApprovalStatus()) == Status::Approved; }
    // Whether the player has ever approved the event's terms. That counts also when they have changed since, as he may have tickets
    // and sets.
    bool HasTakenPart() const;
    bool StatusVerified() const { return m_sessionStatus != Status::Unknown; }
    Status CachedApprovalStatus() const;
    SweepStakesTermsApprovalStatus TermsApprovalStatus() const { return m_termsApprovalStatus; }
    void SetTermsApprovalStatus(SweepStakesTermsApprovalStatus status) { m_termsApprovalStatus = status; }
    void ApproveTerms(std::string context) { SetSessionStatus(Status::Approved, std::move(context)); }
    void DisapproveTerms(std::string context) { SetSessionStatus(Status::NotApproved, std::move(context)); }
    // Forgets whether the last player has approved the terms. What the next one's account tells holds until the partner is asked.
    void ForgetPlayer() { m_sessionStatus = Status::Unknown; }
    engine::Listeners<> OnTermsApprovalChanged;

    void SetDocumentsList(engine::List<promo_play::DocumentInfo> documents);
    void SetDocumentsFromTermsCache(const promo_play::TermsAndConditionsResponse& response);
    SweepStakesTermsDocumentsProvisionStatus TermsDocumentsProvisionStatus() const { return m_provisionStatus; }
    // The document that the links open.
    std::optional<promo_play::DocumentInfo> CachedLeadDocument() const;

    // Tells the partner that the player approves all documents.
    engine::Task<ApproveTermsResult> TryApproveTerms();

private:
    void SetSessionStatus(Status status, std::string changeNote);
    void CacheStatus();

    account::GameAccountProvider& m_accounts;
    promo_play::PromotionalPlayService& m_promotionalPlay;
    const engine::IDeviceClock& m_clock;
    foundation::ICustomLogger& m_logger;
    Status m_sessionStatus{};
    std::string m_changeNote;
    SweepStakesTermsApprovalStatus m_termsApprovalStatus{};  // a note for testers; it decides nothing
    engine::List<promo_play::DocumentInfo> m_documents;
    SweepStakesTermsDocumentsProvisionStatus m_provisionStatus{};
};

}  // namespace sweepstakes
