#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "game/sweepstakes/redemption/redemption.h"
#include "services/promo_play/request_result.h"

// The popups on the way of a prize, which comes by e-mail.
namespace sweepstakes {

// Whether a text can be an address: it has an at sign and a full stop, and nothing that the partner couldn't be sent as it was typed.
bool IsValidEmail(std::string_view text);

// Asks for the address, twice. When the partner has taken it, the prize is asked for again.
class FSSweepStakeEmailVerification
    : public framework::Screen<FSSweepStakesBase, class FMSweepStakeEmailVerification, class FVSweepStakeEmailVerification> {
public:
    FSSweepStakeEmailVerification(ISweepStakeServicesPackage& services, Redemption redemption);

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const Redemption m_redemption;
    std::optional<engine::Task<promo_play::RequestResult>> m_emailVerificationTask;
};

// Tells that the prize is on its way.
class FSSweepStakesCongratulationsPopup
    : public framework::Screen<FSSweepStakesBase, class FMSweepStakesCongratulationsPopup, class FVSweepStakesCongratulationsPopup> {
public:
    FSSweepStakesCongratulationsPopup(ISweepStakeServicesPackage& services, std::string emailAddress, Redemption redemption);

protected:
    void OnViewProvided() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const std::string m_emailAddress;
    const Redemption m_redemption;
};

}  // namespace sweepstakes
