#pragma once

#include "game/sweepstakes/gates/terms_controller.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"

namespace sweepstakes {

// Asks a player who has signed in to approve the event's legal documents. It leaves when the partner has taken the approval, and
// at the cut-off.
class FSSweepStakeTermsPopup : public framework::Screen<FSSweepStakesBase, class FMSweepStakeTermsPopup, class FVSweepStakeTermsPopup> {
public:
    explicit FSSweepStakeTermsPopup(ISweepStakeServicesPackage& services);

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    using Approval = engine::Task<SweepStakeTermsController::ApproveTermsResult>;

    // Tells the player and analytics how the approval went.
    bool EvaluateApproval(const Approval& approval);

    std::optional<Approval> m_approveDocumentsTask;
};

}  // namespace sweepstakes
