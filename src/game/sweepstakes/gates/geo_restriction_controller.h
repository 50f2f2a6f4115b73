#pragma once

#include <string>

#include "engine/base/listeners.h"
#include "rules/account/game_account_provider.h"
#include "services/promo_play/request_result.h"

namespace sweepstakes {

enum class SweepStakeGeoRestrictionContextStatus { Unknown, Restricted, Allowed };

// Whether the event's requests are let through where the player is: as the partner said in this run, else as it said last, else
// not.
class SweepStakeGeoRestrictionController {
public:
    using Status = SweepStakeGeoRestrictionContextStatus;

    explicit SweepStakeGeoRestrictionController(account::GameAccountProvider& accounts) : m_accounts(accounts) {}

    bool Allowed() const { return (StatusVerified() ? m_sessionStatus : CachedRestrictionStatus()) == Status::Allowed; }
    bool StatusVerified() const { return m_sessionStatus != Status::Unknown; }
    Status CachedRestrictionStatus() const;
    const std::string& ChangeNote() const { return m_changeNote; }

    // Takes in an answer of the partner. Only a success and FailedGeoBlocked say anything about the place.
    void UpdateFromRequestResult(promo_play::RequestResult result, const std::string& context);
    void Restrict(std::string context) { SetSessionStatus(Status::Restricted, std::move(context)); }
    void Allow(std::string context) { SetSessionStatus(Status::Allowed, std::move(context)); }
    engine::Listeners<> OnGeoRestrictionChanged;

private:
    void SetSessionStatus(Status status, std::string changeNote);

    account::GameAccountProvider& m_accounts;
    Status m_sessionStatus{};
    std::string m_changeNote;
};

}  // namespace sweepstakes
