#include "game/sweepstakes/gates/terms_controller.h"

#include "engine/app/device_clock.h"
#include "game/sweepstakes/promo_play_log.h"
#include "rules/account/game_account.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"
#include "services/promo_play/promotional_play_service.h"

namespace sweepstakes {

SweepStakeTermsApprovalContextStatus SweepStakeTermsController::CachedApprovalStatus() const {
    const auto& account = m_accounts.ActiveAccount();
    const std::optional<bool> approved =
        account ? account->Facet<sweepstakes::SweepStakesAccountData>().CachedTermsApprovalStatus() : std::nullopt;
    return !approved ? Status::Unknown : *approved ? Status::Approved : Status::NotApproved;
}

bool SweepStakeTermsController::HasTakenPart() const {
    const auto& account = m_accounts.ActiveAccount();
    return Approved() || (account && account->Facet<sweepstakes::SweepStakesAccountData>().HasJoinedEvent());
}

void SweepStakeTermsController::SetSessionStatus(Status status, std::string changeNote) {
    m_changeNote = std::move(changeNote);
    const bool hasChanged = std::exchange(m_sessionStatus, status) != status;
    // The account gets the status even if the session's hasn't changed: it may be another account by now, or have forgotten its
    // last event.
    if (CachedApprovalStatus() != status) CacheStatus();
    if (hasChanged) OnTermsApprovalChanged.Raise();
}

void SweepStakeTermsController::CacheStatus() {
    const auto& account = m_accounts.ActiveAccount();
    if (!account) return;
    SweepStakesAccountData& data = account->Facet<sweepstakes::SweepStakesAccountData>();
    data.CacheTermsApproval(Approved());
    if (Approved()) data.SetEventJoinDate({(m_clock.UtcNow() + m_clock.UtcOffset()).ticks, engine::DateTimeKind::Local});
}

void SweepStakeTermsController::SetDocumentsList(engine::List<promo_play::DocumentInfo> documents) {
    m_documents = std::move(documents);
    m_provisionStatus = SweepStakesTermsDocumentsProvisionStatus::Provided;
}

void SweepStakeTermsController::SetDocumentsFromTermsCache(const promo_play::TermsAndConditionsResponse& response) {
    m_documents = response.documents.value_or(engine::List<promo_play::DocumentInfo>());
}

std::optional<promo_play::DocumentInfo> SweepStakeTermsController::CachedLeadDocument() const {
    return m_documents.empty() ? std::nullopt : std::optional(m_documents.front());
}

engine::Task<SweepStakeTermsController::ApproveTermsResult> SweepStakeTermsController::TryApproveTerms() {
    if (Approved()) {
        LogWarning(m_logger, "Trying to approve documents while Approved = true (session status {} ({})  cached status {}",
                   engine::EnumName(m_sessionStatus), m_changeNote, engine::EnumName(CachedApprovalStatus()));
    }
    engine::List<std::string> ids;
    for (const promo_play::DocumentInfo& document : m_documents) ids.Add(document.documentId);

    const engine::Task<promo_play::RequestResult> approval = m_promotionalPlay.TryApproveDocuments(ids);
    promo_play::RequestResult result{};
    try {
        result = co_await approval;
    } catch (const engine::Error&) {
        const std::string status = engine::EnumName(approval.Status());
        LogWarning(m_logger, "ApproveDocumentsTask did not complete successfully (status: {}) ", status);
        co_return {.Message = "task failed with status " + status};
    }
    if (IsAnySuccess(result)) {
        ApproveTerms("TryApproveTerms");
    } else {
        LogWarning(m_logger, "Task had unsuccessful RequestResult: {}", engine::EnumName(result));
    }
    co_return {result, IsAnySuccess(result)};
}

}  // namespace sweepstakes
