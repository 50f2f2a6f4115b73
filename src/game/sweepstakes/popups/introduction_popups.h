#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"

// The popups that tell what the sweepstakes are.
namespace sweepstakes {

// Announces the event before it begins, once a day.
class FSSweepStakesComingSoonPopup : public framework::Screen<FSSweepStakesBase, class FMSweepStakesComingSoonPopup> {
public:
    explicit FSSweepStakesComingSoonPopup(ISweepStakeServicesPackage& services);

protected:
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

// Introduces the event, once; the medallion comes only after it. "OK" leads to the main screen.
class FSSweepStakesIntroductionPopup : public framework::Screen<FSSweepStakesBase, class FMSweepStakesIntroductionPopup> {
public:
    explicit FSSweepStakesIntroductionPopup(ISweepStakeServicesPackage& services);

protected:
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

// Explains how to play. At the first visit it is uncovered together with the main screen.
class FSSweepStakesInfoPopup : public framework::Screen<FSSweepStakesBase, class FMSweepStakesInfoPopup, class FVSweepStakesInfoPopup> {
public:
    static constexpr const char* k_termsButtonMessage = "Terms";

    explicit FSSweepStakesInfoPopup(ISweepStakeServicesPackage& services);

protected:
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    bool m_savePending = false;
};

}  // namespace sweepstakes
