#include "game/sweepstakes/gates/geo_restriction_controller.h"

#include "rules/account/game_account.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"

namespace sweepstakes {

SweepStakeGeoRestrictionContextStatus SweepStakeGeoRestrictionController::CachedRestrictionStatus() const {
    const auto& account = m_accounts.ActiveAccount();
    const std::optional<bool> allowed =
        account ? account->Facet<sweepstakes::SweepStakesAccountData>().CachedGeoRestrictionStatus() : std::nullopt;
    return !allowed ? Status::Unknown : *allowed ? Status::Allowed : Status::Restricted;
}

void SweepStakeGeoRestrictionController::UpdateFromRequestResult(promo_play::RequestResult result, const std::string& context) {
    if (!IsAnySuccess(result) && result != promo_play::RequestResult::FailedGeoBlocked) return;
    const Status status = IsAnySuccess(result) ? Status::Allowed : Status::Restricted;
    SetSessionStatus(status, "UpdateFromRequestResult - " + context + ": " + engine::EnumName(result));
}

void SweepStakeGeoRestrictionController::SetSessionStatus(Status status, std::string changeNote) {
    m_changeNote = std::move(changeNote);
    const bool hasChanged = std::exchange(m_sessionStatus, status) != status;
    // The account gets the status even if the session's hasn't changed: it may be another account by now, or have forgotten its
    // last event.
    if (const auto& account = m_accounts.ActiveAccount())
        account->Facet<sweepstakes::SweepStakesAccountData>().CacheGeoRestrictionStatus(status == Status::Allowed);
    if (hasChanged) OnGeoRestrictionChanged.Raise();
}

}  // namespace sweepstakes
