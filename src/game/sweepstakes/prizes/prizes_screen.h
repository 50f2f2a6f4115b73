#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "game/sweepstakes/screens/sweep_stakes_messages.h"

namespace sweepstakes {

struct Redemption;

// The main screen's second tab: the event's collections, and the way to redeem a full one. "Close" closes both screens, and so does
// the event's end.
class FSSweepStakesPrizesScreen
    : public framework::Screen<FSSweepStakesBase, class FMSweepStakesPrizesScreen, class FVSweepStakesPrizesScreen> {
public:
    static constexpr const char* k_returnToCollection = "ReturnToCollection";

    FSSweepStakesPrizesScreen(ISweepStakeServicesPackage& services, IBackgroundedStateMessageReceiver& mainScreen,
                              std::string launchContext);

protected:
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void ShowCMQOrAttemptPrizeRedeem(const Redemption& redemption);
    void CloseWithParentClose();

    IBackgroundedStateMessageReceiver& m_backgroundedStateMessageReceiver;
    const std::string m_launchContext;
    bool m_closePending = false;  // the player has been told that there is no connection
};

}  // namespace sweepstakes
